// What a run hands to the player's records: kills, finds, and the best results of the ranked levels.
#include <algorithm>
#include <utility>

#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/auto_sale.h"
#include "game/player/mission_kinds.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"

namespace ember {
namespace {

constexpr int kMonsterMissions = 40, kBossMissions = 41;
// The ids of the levels that are scored; runs on other levels leave the rankings alone.
constexpr int kRankedTower = 203, kRankedGuardWar = 303, kRankedField = 801;
constexpr int kPointsPerStage = 100, kPointsPerDifficulty = 200, kPointsPerWave = 1000;
constexpr int kSecondsThatCount = 3600;
constexpr int kMostPayments = 100;  // more only a damaged save would ask for

void CountForMissions(int subType, int kills) {
  if (kills <= 0) return;
  for (const int type : {kDailyMissions, kChapterMissions}) Player().MissionListStr(type, subType, kills, false);
}

void HandOverMoney(int gold, int gems) {
  // Splits the sum by the limits for one payment: if the limit were 1000, then 2500 gold would go
  // as 1000, 1000 and 500. Gems travel in the same payments, as 0 once they are used up. What is
  // left after the last permitted payment is dropped.
  for (int payment = 0; payment < kMostPayments && (gold > 0 || gems > 0); ++payment) {
    const int goldNow = std::min(gold, kMostGoldAtOnce), gemsNow = std::min(gems, kMostGemsAtOnce);
    PlayerBaseHelper::OnUpdateMoneyOrGemAsync(goldNow, gemsNow);
    gold -= goldNow;
    gems -= gemsNow;
  }
}

void HandOverTroops(const std::vector<int>& ids) {
  Records<PlayerBuduiData> touched;
  for (const int id : ids) touched.push_back(TakeTroopCards(id, 1));
  // One upload covers all the cards, and an empty list sends nothing.
  if (!touched.empty()) Player().UpDataServerPlayerBuduiDataList(touched);
}

std::string RankedArmy(const TempDataSave& run) {
  return TempDataSave::GetBattleFormation(run.heroCurFormations) + "#" + TempDataSave::GetAllSkillOutJiban();
}

// Stores and sends the score if it is the best so far.
bool BeatsBest(int oneEventId, int score) {
  const Rec<PlayerOneEventData> best = Player().GetFindOneEventData(oneEventId);
  // An equal score doesn't count. Since the new best is stored at once, asking again with the same
  // score answers false, so this may be called just once for a result. The event's record must
  // exist.
  if (score <= best->Extend) return false;
  best->Extend = score;
  Player().SingerUpDatePlayerOneEventServerDict({best});
  return true;
}

}  // namespace

void TempDataSave::HandOverKills() {
  SpawnPlayerC& factory = Factory();
  // Reading the counters also clears them, so kills that were handed over aren't counted again at
  // the next call.
  const int bosses = std::exchange(factory.shaBossNum, 0), monsters = std::exchange(factory.shaGuaiNum, 0);
  if (bosses > 0 || monsters > 0) AddKills(bosses, monsters);
  CountForMissions(kBossMissions, bosses);
  CountForMissions(kMonsterMissions, monsters);
}

void TempDataSave::RewardToServer() {
  // The kills are counted by the level's factory, so outside a level there are none to fetch.
  if (MiGongManager::Instance) HandOverKills();
  // Each find is emptied as it is taken, here and below, so a second call pays nothing twice.
  HandOverMoney(std::exchange(outCoin, 0), std::exchange(outCrystal, 0));
  HandOverEquipment(std::exchange(outEquipDataList, {}));
  HandOverTroops(std::exchange(outTroopRewardList, {}));
}

// Leaves the finds in place. It has to be called before RewardToServer, after which there is
// nothing to show. Troop cards get a row each, even when the id repeats.
std::vector<std::string> TempDataSave::RewardToShowStr() const {
  std::vector<std::string> rows;
  const auto add = [&](RewardEntry entry) {
    if (entry.count > 0) rows.push_back(RewardListText({entry}));
  };
  add({RewardType::Item, kGems, outCrystal});
  add({RewardType::Item, kGold, outCoin});
  for (const Rec<PlayerItemData>& piece : outEquipDataList) add({RewardType::Equipment, piece->itemid, 1});
  for (const int id : outTroopRewardList) add({RewardType::Troop, id, 1});
  return rows;
}

void TempDataSave::UpdateHuanJinLevelServer() const {
  ScoreTowerRun(migongId, migongFloor, huanjinNandu, [this] { return RankedArmy(*this); });
}

void TempDataSave::ScoreTowerRun(int levelId, int floor, int difficulty, const std::function<std::string()>& army) {
  // Floor 12 at difficulty 2 gives 1200 + 400 = 1600: one step of difficulty weighs as much as two
  // floors.
  const int score = floor * kPointsPerStage + difficulty * kPointsPerDifficulty;
  // The level is tested first, because BeatsBest stores the score. The army's text is built only
  // after both tests have passed.
  if (levelId != kRankedTower || !BeatsBest(OneEventEnums::WujinPataDate, score)) return;
  Player().AddWujinpataDataServer(score, army());
  WujinpataHelper::OnGetHighPlayerListAsync();
}

void TempDataSave::UpdateWujinShouhuLevelServer() const {
  if (migongId != kRankedGuardWar) return;
  // Wave 30 at difficulty 1 gives 3000 + 200 = 3200.
  const int score = Master().wujinLevel * kPointsPerStage + wujinNandu * kPointsPerDifficulty;
  if (!BeatsBest(OneEventEnums::ShouhuModelTongGuo, score)) return;
  Player().AddHighPlayerDataServer(score, RankedArmy(*this));
  HighPlayerHelper::OnGetHighPlayerListAsync();
}

void TempDataSave::UpdateJixieWujinShouhuLevelServer() const {
  if (migongId != kRankedField) return;
  const MiGongManager& master = Master();
  // Past the hour the spare time stays at 0 rather than eating into the points for waves. Wave 12
  // at second 1500 gives 12000 + 2100 = 14100.
  const int spareSeconds = std::max(kSecondsThatCount - master.clock.secondIndex, 0);
  // Sent without a comparison with the best so far, unlike the other two rankings.
  Player().AddJixieHighPlayerDataServer(master.wujinLevel * kPointsPerWave + spareSeconds, RankedArmy(*this));
}

std::string TempDataSave::GetBattleFormation(std::string_view runFormation) {
  const RunFormation formation = ParseRunFormation(runFormation);
  std::vector<int> ids(formation.heroes.begin(), formation.heroes.end());
  for (const RunTroop& troop : formation.troops) {
    // A troop's base id is exchanged for the id that belongs to its present level, while heroes
    // keep theirs. The player must have a record of the troop.
    ids.push_back(Tables().GetTrueTroopidByBaseID(troop.id, Player().GeBuduiDataById(troop.id)->buduiLevel));
  }
  return JoinInts(ids, '|');
}

std::string TempDataSave::GetAllSkillOutJiban() {
  if (!MiGongManager::Instance) return "";
  std::vector<int> ids;
  // Takes the ids without their levels, from the skills as they stood when the scene began.
  for (const auto& [id, row] : Master().AllSkillDic) ids.push_back(id);
  return JoinInts(ids, '|');
}

}  // namespace ember
