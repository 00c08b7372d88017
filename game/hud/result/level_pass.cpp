/*
 * Settles a won level: works out experience, stars and rewards, books them, and returns a
 * LevelPass that tells the screen what to show. PassLevel makes one Passing, looks up the play
 * mode in kModes and calls the operation named there. That operation fills the rows of the pass,
 * sends its awards and uses up an attempt or ticket where the mode has one. Hero records, tickets
 * and troop cards are changed on the way, so a second call for the same win would pay again.
 */
#include "game/hud/result/level_pass.h"

#include <algorithm>
#include <climits>
#include <span>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/pickups/add_item.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/auto_sale.h"
#include "game/player/campaign_progress.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using Rewards = std::vector<RewardEntry>;
using PlayerBaseHelper::OnGetAwardByConfigAsync;

// The groups of a level's BossReward.
enum Group { kClear, kFirstClear, kThreeStars, kEachStage = kFirstClear };
// The daily modes, as their attempts are stored.
enum Attempt { kBossAttempt, kTroopAttempt, kEndlessAttempt, kEquipAttempt };

constexpr float kFirstClearDelay = 0.7f;
constexpr float kThreeStarDelay = 0.3f;
constexpr float kLateDelay = 1;
constexpr int kEquipSlots = 6;
constexpr int kMostEquipLevel = 50;
constexpr int kBossEquipLevelBonus = 5;
constexpr int kAllStages = -2;
constexpr int kCampaignWinMissions = 29;
constexpr int kDamageUnit = 10'000;
constexpr int kStoryAlways = 2, kStoryAtFirstWin = 3;

// A band reaches up to and including upTo. Bands must stand in rising order and end with INT_MAX,
// so that PrizeFor finds one for any damage.
struct DamageBand {
  int upTo;
  int prize;
};
constexpr DamageBand kGemsByDamage[] = {{19'999, 50},     {109'999, 100},   {509'999, 150},
                                        {1'009'999, 200}, {2'009'999, 250}, {INT_MAX, 300}};
constexpr DamageBand kBoxByDamage[] = {{19'999, 3},  {109'999, 5},  {309'999, 7},
                                       {509'999, 9}, {809'999, 11}, {INT_MAX, 13}};

// Takes the first band whose upTo is not below the damage. With kGemsByDamage, 19,999 gives 50 and
// 20,000 gives 100; from 2,010,000 on it is 300.
int PrizeFor(int damage, std::span<const DamageBand> bands) {
  return std::ranges::lower_bound(bands, damage, {}, &DamageBand::upTo)->prize;
}

bool IsThreeStarConditionMet(const std::vector<std::string>& conditions, size_t index) {
  const ThreeStarConditionProgress goal = ParseThreeStarCondition(conditions, index);
  const Ref<GameManager> game = GameManager::Instance;
  // A condition that is not configured, or a missing game manager, counts as not met.
  return goal.isConfigured && game && game->IsThreeStarConditionMet(goal.conditionType, goal.targetValue);
}

// With the level's own experience.
int ExpOfMainHero() {
  MiGongManager& master = *MiGongManager::Instance;
  // Has to run before zongExp is read, or the total would lack this part.
  master.AddExp(1);
  const Ref<HeroExp> experience = master.spawnPlayerC->heroExpLv;
  return experience ? experience->zongExp : 0;
}

// Each hero receives the full gain; it is not shared out among them. The records are changed in
// place and then sent together.
std::vector<HeroGain> CalWinHeroExp(int gain) {
  const HeroList& heroes = TempDataSave::Instance->tempHeroDataList;
  std::vector<HeroGain> gains;
  for (const Rec<PlayerHeroData>& hero : heroes) {
    // Worked out from the old level and experience before both are overwritten below. The result
    // keeps the old values too, from which the bars on the screen start to climb.
    const auto gained =
        ExpGain::Of(Tables().GetEXPList(), hero->heroLv, hero->heroExp, gain, Player().GetHeroMaxlevel());
    hero->heroLv = gained.newLv;
    hero->heroExp = gained.newExp;
    gains.push_back({hero->heroId, gained});
  }
  Player().AddPlayerHeroDatasServer(heroes);
  return gains;
}

// The passing of one level. Its first eight operations are those of the modes.
struct Passing {
  void Campaign() {
    // Progress is read before anything is stored. The first clear, the story and the old stars are
    // all judged by the state before this win, so OpenLevel and StoreStars have to stay below.
    const CampaignProgress progress = CampaignProgress::Of(static_cast<CampaignDifficulty>(run.pveNandu));
    pass.stars = CalculateEndStar(level);
    pass.isFirstClear = progress.nextLevel == level.MiGongID;
    pass.hasStory = level.JuQingType == kStoryAlways ||
                    (level.JuQingType == kStoryAtFirstWin && level.MiGongID == Player().PlayerBaseData->pveMaxLevel);
    // The first clear pays its own group in place of the ordinary one, not on top of it.
    ShowGroup(pass.isFirstClear ? kFirstClear : kClear, pass.isFirstClear ? kFirstClearDelay : 0);

    const int oldStars = progress.StarsOfLevel(level.MiGongID);
    // The three-star reward is paid once, on first reaching three stars. From 2 to 3 it is paid
    // and 3 is stored; a later win with 2 neither pays it nor lowers the stored 3.
    const bool threeStar = pass.stars == kStarsOfALevel && oldStars != kStarsOfALevel;
    if (threeStar) Show3StarReward();
    if (pass.stars > oldStars) progress.StoreStars(level.MiGongID, pass.stars);

    const ConfigGetAward award = progress.isHard ? ConfigGetAward::PveKNTonguan : ConfigGetAward::PveTonguan;
    OnGetAwardByConfigAsync(award, level.MiGongID, threeStar);
    if (pass.isFirstClear) progress.OpenLevel(level.NextLevel);
    Player().MissionListStr(kDailyMissions, kCampaignWinMissions, 1, false);
  }

  void Tower() {
    // migongFloor counts from zero here: with 4 in it, five floors are paid.
    ShowStages(run.migongFloor + 1);
    Preferences::SetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin), 0);
    run.UpdateHuanJinLevelServer();
    OnGetAwardByConfigAsync(ConfigGetAward::ShenyuanTongguan, run.migongId, kAllStages);
  }

  void GuardWar() {
    ShowStages(MiGongManager::Instance->wujinLevel);
    run.UpdateWujinShouhuLevelServer();
    OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, run.migongId, kAllStages);
  }

  // In the dungeon of equipment each box is opened twice.
  void Dungeon() {
    // Each call makes its own pieces from the same boxes, so the two rounds can differ. Rewards
    // other than boxes, and the finds of the run, are not listed in this mode.
    if (run.wanfa == WanFaType::EquipDungeon) {
      ShowEquipReward(RewardsOf(kClear), kLateDelay);
      ShowEquipReward(RewardsOf(kClear), kLateDelay);
    } else {
      ShowGroup(kClear);
    }
    OnGetAwardByConfigAsync(ConfigGetAward::OTherTonguan, run.migongId, 0);
    const Rec<PlayerOneEventData> tickets = Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum);
    --tickets->Extend;
    Player().SingerUpDatePlayerOneEventServerDict({tickets});
  }

  // The first card of a troop unlocks it.
  void TroopOfTheDay() {
    // The last digit of the level's id is the number of cards: an id ending in 3 gives three.
    const int cards = level.MiGongID % 10;
    ShowNormalReward({{RewardType::Troop, run.wanfaTroopId, cards}}, kLateDelay);
    ShowEquipReward(RewardsOf(kClear), kLateDelay);
    Player().huodongkouchishu(kTroopAttempt);
    const Rec<PlayerBuduiData> troop = Player().GeBuduiDataById(run.wanfaTroopId);
    // A buduiId of 0 marks a troop not yet owned. One card is spent on unlocking it, so three
    // cards leave 2; an owned troop gets all three added. The id is written afterwards, because
    // this test still needs the old one.
    troop->buduiNum = troop->buduiId == 0 ? cards - 1 : ClampedSum(troop->buduiNum, cards);
    troop->buduiId = run.wanfaTroopId;
    Player().UpDataServerPlayerBuduiDataList({troop});
  }

  void GemBoss() {
    ShowNormalReward({{RewardType::Item, kGems, PrizeFor(run.endBossIndexHurt, kGemsByDamage)}}, kLateDelay);
    ShowEquipReward(RewardsOf(kClear), kLateDelay);
    Player().huodongkouchishu(kBossAttempt);
    // Whole units only, as the division drops the rest: a damage of 25,999 is sent as 2.
    OnGetAwardByConfigAsync(ConfigGetAward::PassDadiAward, run.endBossIndexHurt / kDamageUnit, 0);
  }

  void EndlessField() {
    ShowGroup(kClear);
    Player().huodongkouchishu(kEndlessAttempt);
    run.UpdateJixieWujinShouhuLevelServer();
    OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, run.migongId, kAllStages);
  }

  void EquipBoss() {
    LogMessage("总伤害 = {}", run.endBossIndexHurt);
    // The damage gives a box and the one below it. A damage of 50,000 falls in the band of 5, so
    // boxes 4 and 5 are opened, followed by those of the level itself.
    const int box = PrizeFor(run.endBossIndexHurt, kBoxByDamage);
    ShowEquipReward({{RewardType::Box, box - 1, 1}, {RewardType::Box, box, 1}}, kLateDelay);
    ShowEquipReward(RewardsOf(kClear), kLateDelay);
    Player().huodongkouchishu(kEquipAttempt);
  }

  Rewards RewardsOf(Group group) const { return ParseRewardList(RewardGroup(level.BossReward, group)); }

  // Both calls read the same group: the first leaves the boxes out, the second takes nothing else.
  void ShowGroup(Group group, float delay = 0) {
    ShowNormalReward(RewardsOf(group), delay);
    ShowEquipReward(RewardsOf(group), delay);
  }

  // The clear reward, and that of a floor or wave so many times.
  void ShowStages(int stages) {
    ShowGroup(kClear);
    // The entries are copies, so multiplying the count leaves the level's data alone. A count of
    // 20 over 5 stages becomes 100.
    for (RewardEntry reward : RewardsOf(kEachStage)) {
      reward.count = ClampedProduct(reward.count, stages);
      AddRow(pass.rewards, reward);
    }
  }

  // All but boxes, and then the finds of the run.
  void ShowNormalReward(const Rewards& rewards, float delay) {
    pass.rewards.delay = delay;
    for (const RewardEntry& reward : rewards) {
      if (reward.type != RewardType::Box) AddRow(pass.rewards, reward);
    }
    // The finds are added on every call, whatever was passed in. An operation should therefore
    // call this once, or they would be listed twice.
    for (const RewardEntry& find : ParseRewardList(Join(run.RewardToShowStr(), "|"))) AddRow(pass.rewards, find);
  }

  void Show3StarReward() {
    pass.threeStarRewards.delay = kThreeStarDelay;
    for (const RewardEntry& reward : RewardsOf(kThreeStars)) AddRow(pass.threeStarRewards, reward);
  }

  // Each box among them becomes a piece, which goes into the bag or is sold at once.
  void ShowEquipReward(Rewards boxes, float delay) {
    std::erase_if(boxes, [](const RewardEntry& reward) { return reward.type != RewardType::Box; });
    if (boxes.empty()) return;
    pass.rewards.delay = delay;
    // Set only when there were boxes to open, so a full bag is not reported for a win without any.
    // With a full bag no piece is made at all.
    pass.isBagFull = wasBagFull;
    if (wasBagFull) return;
    Records<PlayerItemData> pieces;
    for (const RewardEntry& box : boxes) {
      const auto piece = Tables().CreateOneEquipByBox(box.id, RandomInt(1, kEquipSlots + 1), EquipLevel());
      // A box that yields no piece is passed over, without a row.
      if (!piece) continue;
      pieces.push_back(piece);
      // A count of 0 tells the row to mark the piece as sold.
      AddRow(pass.rewards, {RewardType::Equipment, piece->itemid, IsSoldAtOnce(*piece) ? 0 : 1});
    }
    HandOverEquipment(pieces);
  }

  int EquipLevel() const {
    const int bonus = run.wanfa == WanFaType::OnlyBossEquip ? kBossEquipLevelBonus : 0;
    // The bonus is added before the limit is applied: 48 and a bonus of 5 give 50, not 53.
    return std::min(Tables().GetEquipLevelByPveLevel(0, 0, 0) + bonus, kMostEquipLevel);
  }

  // Rows follow one another by their place in the block. With a delay of 0.7 the first row comes
  // at 0.7 and the third two intervals later. Rows already there count as well, even if the
  // block's delay has changed since.
  static void AddRow(RewardRows& block, const RewardEntry& reward) {
    block.rows.push_back({reward, block.delay + kRevealInterval * block.rows.size()});
  }

  // Only a reference, so the level must outlive the Passing.
  const Migong& level;
  TempDataSave& run = *TempDataSave::Instance;
  // One free place takes all the pieces of a win.
  const bool wasBagFull = Player().ReturePlayerItemList().size() >= AddItemC::kBagSize;
  LevelPass pass;
};

// One play mode: what its end looks like and which operation settles it. Where pass is null, only
// the steps common to all modes are done.
struct ModeRow {
  int mode;
  ModeEnd end;
  void (Passing::*pass)();
};

using namespace UINotifEnum;

// clang-format off
constexpr ModeRow kModes[] = {
    //                          exp again  home
    {WanFaType::Normal,        {20, true,  OPEN_MAIN_PANEL},    &Passing::Campaign},
    {WanFaType::HuanJin,       {0,  true,  OPEN_WANFA_PANEL},   &Passing::Tower},
    {WanFaType::WuJing,        {0,  true,  OPEN_WANFA_PANEL},   &Passing::GuardWar},
    {WanFaType::GoldDungeon,   {0,  false, OPEN_WANFA_PANEL},   &Passing::Dungeon},
    {WanFaType::SkillDungeon,  {0,  false, OPEN_WANFA_PANEL},   &Passing::Dungeon},
    {WanFaType::ExpDungeon,    {0,  false, OPEN_WANFA_PANEL},   &Passing::Dungeon},
    {WanFaType::EquipDungeon,  {0,  true,  OPEN_WANFA_PANEL},   &Passing::Dungeon},
    {WanFaType::OnlyTroop,     {0,  true,  OPEN_HUODONG_PANEL}, &Passing::TroopOfTheDay},
    {WanFaType::OnlyBoss,      {0,  true,  OPEN_HUODONG_PANEL}, &Passing::GemBoss},
    {WanFaType::JiXieWuJing,   {0,  true,  OPEN_HUODONG_PANEL}, &Passing::EndlessField},
    {WanFaType::OnlyBossEquip, {0,  true,  OPEN_HUODONG_PANEL}, &Passing::EquipBoss},
    {WanFaType::PvpFormation,  {0,  true,  OPEN_PVP_PANEL},     nullptr},
    {WanFaType::PvpZhanGuo,    {0,  false, OPEN_PVP_PANEL},     nullptr},
};
// clang-format on

const ModeRow& RowOfMode(int mode) {
  const auto row = std::ranges::find(kModes, mode, &ModeRow::mode);
  // Without this check a mode missing from the table would read past its end.
  if (row == std::end(kModes)) Fail("there is no play mode {}", mode);
  return *row;
}

}  // namespace

LevelPass PassLevel(const Migong& level) {
  // Comes before Passing is made, because Passing notes at that moment whether the bag is full.
  AddItemC::TakeAll();
  Passing passing{level};
  const ModeRow& mode = RowOfMode(passing.run.wanfa);
  const PlayerBaseData& player = *Player().PlayerBaseData;
  // Reckoned from the player's level and experience as they stand now. INT_MAX stands where the
  // heroes have their highest level, so the player's level is not capped.
  passing.pass.playerExperience =
      ExpGain::Of(Tables().GetPlayerEXPList(), player.PlayerLevel, player.PlayerExp, mode.end.playerExp, INT_MAX);
  passing.pass.heroes = CalWinHeroExp(ExpOfMainHero());
  if (mode.pass) (passing.*mode.pass)();
  // Comes after the mode's operation, which still reads the finds from the run to list them.
  passing.run.RewardToServer();
  return passing.pass;
}

// A win is worth one star, and each of the two conditions adds one if met, so the result lies
// between 1 and 3. A condition left out of the '#' list leaves its star unearned.
int CalculateEndStar(const Migong& level) {
  const std::vector<std::string> conditions = Split(level.ThreeStar, '#');
  return 1 + IsThreeStarConditionMet(conditions, 0) + IsThreeStarConditionMet(conditions, 1);
}

// The reference points into the constant table and stays valid. An unknown mode fails, as in
// PassLevel.
const ModeEnd& EndOfMode(int mode) { return RowOfMode(mode).end; }

}  // namespace ember
