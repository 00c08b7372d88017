/*
 * Settles a won level in one pass. PassLevel works out the experience of player and heroes, then
 * calls the Passing method that the mode's rules point to. Such a method fills the rows that the
 * result shows and, in most modes, requests the award by a separate call, so a change to one
 * usually needs the same change to the other. The methods share the Passing object, which holds
 * the level, the run, the state of the bag and the result.
 */
#include "game/level/runs/level_pass.h"

#include <algorithm>
#include <climits>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/pickups/add_item.h"
#include "game/core/preference_keys.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/passing.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/auto_sale.h"
#include "game/player/campaign_progress.h"
#include "game/player/player_data_controller.h"
#include "game/player/prizes.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using PlayerBaseHelper::OnGetAwardByConfigAsync;

constexpr float kFirstClearDelay = 0.7f;
constexpr float kThreeStarDelay = 0.3f;
constexpr float kLateDelay = 1;
constexpr int kBossEquipLevelBonus = 5;
// Stands in the argument where the campaign hands over whether its three-star reward is due.
constexpr int kAllStages = -2;
constexpr int kCampaignWinMissions = 29;
constexpr int kStoryAlways = 2, kStoryAtFirstWin = 3;

bool IsThreeStarConditionMet(const std::vector<std::string>& conditions, size_t index) {
  const ThreeStarConditionProgress goal = ParseThreeStarCondition(conditions, index);
  // A goal that is not configured, or a missing card game, counts as not met and costs the star.
  const Ref<GameManager> game = GameManager::Instance;
  return goal.isConfigured && game && game->IsThreeStarConditionMet(goal.conditionType, goal.targetValue);
}

// With the level's own experience.
int ExpOfMainHero() {
  MiGongManager& master = Master();
  // Comes before `zongExp` is read, so that the sum includes it.
  master.AddExp(1);
  const Ref<HeroExp> experience = master.spawnPlayerC->heroExpLv;
  return experience ? experience->zongExp : 0;
}

std::vector<HeroGain> CalWinHeroExp(int gain) {
  const HeroList& heroes = ThisRun().tempHeroDataList;
  std::vector<HeroGain> gains;
  // Each hero gets the whole gain, not a share of it. The run's own records are changed in place,
  // so a second call would add the gain again.
  for (const Rec<PlayerHeroData>& hero : heroes) {
    const auto gained =
        ExpGain::Of(Tables().GetEXPList(), hero->heroLv, hero->heroExp, gain, Player().GetHeroMaxlevel());
    hero->heroLv = gained.newLv;
    hero->heroExp = gained.newExp;
    gains.push_back({hero->heroId, gained});
  }
  Player().AddPlayerHeroDatasServer(heroes);
  return gains;
}

// In the hall a card shows the skill or troop that a first win has brought, but not what was given in its place.
void SpareTheCardOf(const Migong& level) {
  const std::vector<RewardEntry> rewards = RewardsOf(level, kFirstClearReward);
  // Just the last entry is compared. If AsGiven leaves it unchanged, the card is still to be shown
  // and nothing is stored.
  if (rewards.empty() || AsGiven(rewards.back()) == rewards.back()) return;
  Preferences::SetInt(PreferenceKey::DropShown(Player().PlayerBaseData->userid, level.MiGongID), 1);
}

void AddRow(RewardRows& block, const RewardEntry& reward) {
  // The block's delay must be set before its first row: with 0.7 and two rows present, the third
  // appears at 0.7 + 0.2 * 2 = 1.1 seconds.
  block.rows.push_back({reward, block.delay + kRevealInterval * block.rows.size()});
}

}  // namespace

void Passing::Campaign() {
  const CampaignProgress progress = CampaignProgress::Of(static_cast<CampaignDifficulty>(run.pveNandu));
  pass.stars = CalculateEndStar(level);
  // Asked before OpenLevel below, while the progress still points at the level just won.
  pass.isFirstClear = progress.nextLevel == level.MiGongID;
  pass.hasStory = level.JuQingType == kStoryAlways ||
                  (level.JuQingType == kStoryAtFirstWin && pass.isFirstClear && !progress.isHard);
  ShowGroup(pass.isFirstClear ? kFirstClearReward : kClearReward, pass.isFirstClear ? kFirstClearDelay : 0);
  if (pass.isFirstClear) SpareTheCardOf(level);

  const int oldStars = progress.StarsOfLevel(level.MiGongID);
  // The old stars are read before StoreStars replaces them. Going from 2 to 3 brings the reward,
  // winning again with 3 does not.
  const bool threeStar = pass.stars == kStarsOfALevel && oldStars != kStarsOfALevel;
  if (threeStar) Show3StarReward();
  // A poorer repeat leaves the better record alone.
  if (pass.stars > oldStars) progress.StoreStars(level.MiGongID, pass.stars);

  const ConfigGetAward award = progress.isHard ? ConfigGetAward::PveKNTonguan : ConfigGetAward::PveTonguan;
  // Takes the same flag that decided on the three-star rows, so that what is shown and what is
  // asked for agree.
  OnGetAwardByConfigAsync(award, level.MiGongID, threeStar);
  if (pass.isFirstClear) progress.OpenLevel(level.NextLevel);
  Player().MissionListStr(kDailyMissions, kCampaignWinMissions, 1, false);
}

void Passing::Tower() {
  // Floors count from 0: a win on floor 9 pays ten stages.
  ShowStages(run.migongFloor + 1);
  // The finished run must not be offered for continuing.
  Preferences::SetInt(PreferenceKey::SavedLevel(run.wanfa), 0);
  run.UpdateHuanJinLevelServer();
  OnGetAwardByConfigAsync(ConfigGetAward::ShenyuanTongguan, run.migongId, kAllStages);
}

void Passing::GuardWar() {
  ShowStages(Master().wujinLevel);
  run.UpdateWujinShouhuLevelServer();
  OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, run.migongId, kAllStages);
}

void Passing::Dungeon() {
  ShowGroup(kClearReward);
  PayDungeon();
}

// Each box is opened twice.
void Passing::EquipDungeon() {
  // Rows are appended and both rounds set the same delay, so the second round's pieces follow the
  // first's in the usual rhythm.
  for (int i = 0; i < 2; ++i) ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
  PayDungeon();
}

void Passing::PayDungeon() {
  OnGetAwardByConfigAsync(ConfigGetAward::OTherTonguan, run.migongId, 0);
  const Rec<PlayerOneEventData> tickets = Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum);
  --tickets->Extend;
  Player().SingerUpDatePlayerOneEventServerDict({tickets});
}

void Passing::TroopOfTheDay() {
  // A level id ending in 3 gives three cards. The same number is shown and handed over.
  const int cards = level.MiGongID % 10;
  ShowNormalReward({{RewardType::Troop, run.wanfaTroopId, cards}}, kLateDelay);
  ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
  Player().UpDataServerPlayerBuduiDataList({TakeTroopCards(run.wanfaTroopId, cards)});
}

void Passing::GemBoss() {
  // The gems shown and the award asked for start from this one figure.
  const int damage = run.endBossIndexHurt / kDamageUnit;
  ShowNormalReward({{RewardType::Item, kGems, GemsForDamage(damage)}}, kLateDelay);
  ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
  OnGetAwardByConfigAsync(ConfigGetAward::PassDadiAward, damage, 0);
}

void Passing::EndlessField() {
  ShowStages(Master().wujinLevel);
  run.UpdateJixieWujinShouhuLevelServer();
  OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, run.migongId, kAllStages);
}

void Passing::EquipBoss() {
  LogMessage("总伤害 = {}", run.endBossIndexHurt);
  const int box = BoxForDamage(run.endBossIndexHurt / kDamageUnit);
  // For box 4, boxes 3 and 4 are opened.
  ShowEquipReward({{RewardType::Box, box - 1, 1}, {RewardType::Box, box, 1}}, kLateDelay, kBossEquipLevelBonus);
  ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay, kBossEquipLevelBonus);
}

void Passing::ShowGroup(LevelReward which, float delay) {
  // Both calls get the same list and each picks its part: first what is not a box, with the run's
  // finds behind it, then the pieces out of the boxes.
  ShowNormalReward(RewardsOf(level, which), delay);
  ShowEquipReward(RewardsOf(level, which), delay);
}

void Passing::ShowStages(int stages) {
  ShowGroup(kClearReward);
  // These rows continue the count of the group above, whose delay is 0.
  for (const RewardEntry& reward : Multiplied(RewardsOf(level, kStageReward), stages)) AddRow(pass.rewards, reward);
}

void Passing::ShowNormalReward(const std::vector<RewardEntry>& rewards, float delay) {
  pass.rewards.delay = delay;
  for (const RewardEntry& reward : rewards) {
    // Boxes are left to ShowEquipReward, which shows their contents instead.
    if (reward.type != RewardType::Box) AddRow(pass.rewards, AsGiven(reward));
  }
  // Adds the run's finds at every call, so a mode that called this twice would list them twice.
  for (const RewardEntry& find : ParseRewardList(Join(run.RewardToShowStr(), "|"))) AddRow(pass.rewards, find);
}

void Passing::Show3StarReward() {
  pass.threeStarRewards.delay = kThreeStarDelay;
  for (const RewardEntry& reward : RewardsOf(level, kThreeStarReward)) AddRow(pass.threeStarRewards, reward);
}

void Passing::ShowEquipReward(std::vector<RewardEntry> boxes, float delay, int levelBonus) {
  std::erase_if(boxes, [](const RewardEntry& reward) { return reward.type != RewardType::Box; });
  // Leaves before the bag is looked at, so a win without boxes never reports a full one.
  if (boxes.empty()) return;
  pass.rewards.delay = delay;
  pass.isBagFull = wasBagFull;
  if (wasBagFull) return;
  // The bonus cannot lift a piece above the highest item level.
  const int pieceLevel = std::min(Tables().GetEquipLevelByPveLevel(0, 0, 0) + levelBonus, kHighestItemLevel);
  for (const RewardEntry& piece : OpenBoxes(boxes, pieceLevel)) AddRow(pass.rewards, piece);
}

// One free place in the bag takes all the pieces of a win.
LevelPass PassLevel(const Migong& level) {
  // Goes first, so that whatever it takes is in place before the bag is counted and the finds are
  // listed.
  AddItemC::TakeAll();
  const ModeRules& rules = Rules();
  // The bag is measured once, ahead of any opened box; pieces added later do not change the
  // answer.
  Passing passing{level, ThisRun(), Player().ReturePlayerItemList().size() >= kBagLimit};
  const PlayerBaseData& player = *Player().PlayerBaseData;
  // INT_MAX stands where the heroes' level cap is passed, so the player's level has no cap of its
  // own here.
  passing.pass.playerExperience =
      ExpGain::Of(Tables().GetPlayerEXPList(), player.PlayerLevel, player.PlayerExp, rules.playerExp, INT_MAX);
  passing.pass.heroes = CalWinHeroExp(ExpOfMainHero());
  // A mode without this pointer still gets its experience and the run's finds.
  if (rules.payWin) (passing.*rules.payWin)();
  if (rules.attempt) Player().huodongkouchishu(*rules.attempt);
  passing.run.RewardToServer();
  return passing.pass;
}

int CalculateEndStar(const Migong& level) {
  const std::vector<std::string> conditions = Split(level.ThreeStar, '#');
  // Each goal met counts as 1: none gives one star, both give three.
  return 1 + IsThreeStarConditionMet(conditions, 0) + IsThreeStarConditionMet(conditions, 1);
}

}  // namespace ember
