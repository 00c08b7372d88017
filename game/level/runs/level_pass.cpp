#include "game/level/runs/level_pass.h"

#include <algorithm>
#include <climits>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/pickups/add_item.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/auto_sale.h"
#include "game/player/campaign_progress.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/player/troops.h"

namespace ember {
namespace {

using Rewards = std::vector<RewardEntry>;
using PlayerBaseHelper::OnGetAwardByConfigAsync;

// The daily modes, as their attempts are stored.
enum Attempt { kBossAttempt, kTroopAttempt, kEndlessAttempt, kEquipAttempt };

constexpr float kFirstClearDelay = 0.7f;
constexpr float kThreeStarDelay = 0.3f;
constexpr float kLateDelay = 1;
constexpr int kBossEquipLevelBonus = 5;
constexpr int kAllStages = -2;
constexpr int kCampaignWinMissions = 29;
constexpr int kStoryAlways = 2, kStoryAtFirstWin = 3;

bool IsThreeStarConditionMet(const std::vector<std::string>& conditions, size_t index) {
  const ThreeStarConditionProgress goal = ParseThreeStarCondition(conditions, index);
  const Ref<GameManager> game = GameManager::Instance;
  return goal.isConfigured && game && game->IsThreeStarConditionMet(goal.conditionType, goal.targetValue);
}

// With the level's own experience.
int ExpOfMainHero() {
  MiGongManager& master = *MiGongManager::Instance;
  master.AddExp(1);
  const Ref<HeroExp> experience = master.spawnPlayerC->heroExpLv;
  return experience ? experience->zongExp : 0;
}

std::vector<HeroGain> CalWinHeroExp(int gain) {
  const HeroList& heroes = TempDataSave::Instance->tempHeroDataList;
  std::vector<HeroGain> gains;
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

// The passing of one level. Its first eight operations are those of the modes.
struct Passing {
  void Campaign() {
    const CampaignProgress progress = CampaignProgress::Of(static_cast<CampaignDifficulty>(run.pveNandu));
    pass.stars = CalculateEndStar(level);
    pass.isFirstClear = progress.nextLevel == level.MiGongID;
    pass.hasStory = level.JuQingType == kStoryAlways ||
                    (level.JuQingType == kStoryAtFirstWin && level.MiGongID == Player().PlayerBaseData->pveMaxLevel);
    ShowGroup(pass.isFirstClear ? kFirstClearReward : kClearReward, pass.isFirstClear ? kFirstClearDelay : 0);

    const int oldStars = progress.StarsOfLevel(level.MiGongID);
    const bool threeStar = pass.stars == kStarsOfALevel && oldStars != kStarsOfALevel;
    if (threeStar) Show3StarReward();
    if (pass.stars > oldStars) progress.StoreStars(level.MiGongID, pass.stars);

    const ConfigGetAward award = progress.isHard ? ConfigGetAward::PveKNTonguan : ConfigGetAward::PveTonguan;
    OnGetAwardByConfigAsync(award, level.MiGongID, threeStar);
    if (pass.isFirstClear) progress.OpenLevel(level.NextLevel);
    Player().MissionListStr(kDailyMissions, kCampaignWinMissions, 1, false);
  }

  void Tower() {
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
    if (run.wanfa == WanFaType::EquipDungeon) {
      ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
      ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
    } else {
      ShowGroup(kClearReward);
    }
    OnGetAwardByConfigAsync(ConfigGetAward::OTherTonguan, run.migongId, 0);
    const Rec<PlayerOneEventData> tickets = Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum);
    --tickets->Extend;
    Player().SingerUpDatePlayerOneEventServerDict({tickets});
  }

  void TroopOfTheDay() {
    const int cards = level.MiGongID % 10;
    ShowNormalReward({{RewardType::Troop, run.wanfaTroopId, cards}}, kLateDelay);
    ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
    Player().huodongkouchishu(kTroopAttempt);
    Player().UpDataServerPlayerBuduiDataList({TakeTroopCards(run.wanfaTroopId, cards)});
  }

  void GemBoss() {
    const int damage = run.endBossIndexHurt / kDamageUnit;
    ShowNormalReward({{RewardType::Item, kGems, GemsForDamage(damage)}}, kLateDelay);
    ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
    Player().huodongkouchishu(kBossAttempt);
    OnGetAwardByConfigAsync(ConfigGetAward::PassDadiAward, damage, 0);
  }

  void EndlessField() {
    ShowGroup(kClearReward);
    Player().huodongkouchishu(kEndlessAttempt);
    run.UpdateJixieWujinShouhuLevelServer();
    OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, run.migongId, kAllStages);
  }

  void EquipBoss() {
    LogMessage("总伤害 = {}", run.endBossIndexHurt);
    const int box = BoxForDamage(run.endBossIndexHurt / kDamageUnit);
    ShowEquipReward({{RewardType::Box, box - 1, 1}, {RewardType::Box, box, 1}}, kLateDelay);
    ShowEquipReward(RewardsOf(level, kClearReward), kLateDelay);
    Player().huodongkouchishu(kEquipAttempt);
  }

  void ShowGroup(LevelReward which, float delay = 0) {
    ShowNormalReward(RewardsOf(level, which), delay);
    ShowEquipReward(RewardsOf(level, which), delay);
  }

  // The clear reward, and that of a floor or wave so many times.
  void ShowStages(int stages) {
    ShowGroup(kClearReward);
    for (const RewardEntry& reward : Multiplied(RewardsOf(level, kStageReward), stages)) AddRow(pass.rewards, reward);
  }

  // All but boxes, and then the finds of the run.
  void ShowNormalReward(const Rewards& rewards, float delay) {
    pass.rewards.delay = delay;
    for (const RewardEntry& reward : rewards) {
      if (reward.type != RewardType::Box) AddRow(pass.rewards, reward);
    }
    for (const RewardEntry& find : ParseRewardList(Join(run.RewardToShowStr(), "|"))) AddRow(pass.rewards, find);
  }

  void Show3StarReward() {
    pass.threeStarRewards.delay = kThreeStarDelay;
    for (const RewardEntry& reward : RewardsOf(level, kThreeStarReward)) AddRow(pass.threeStarRewards, reward);
  }

  // Each box among them becomes a piece, which goes into the bag or is sold at once.
  void ShowEquipReward(Rewards boxes, float delay) {
    std::erase_if(boxes, [](const RewardEntry& reward) { return reward.type != RewardType::Box; });
    if (boxes.empty()) return;
    pass.rewards.delay = delay;
    pass.isBagFull = wasBagFull;
    if (wasBagFull) return;
    for (const RewardEntry& piece : OpenBoxes(boxes, EquipLevel())) AddRow(pass.rewards, piece);
  }

  int EquipLevel() const {
    const int bonus = run.wanfa == WanFaType::OnlyBossEquip ? kBossEquipLevelBonus : 0;
    return std::min(Tables().GetEquipLevelByPveLevel(0, 0, 0) + bonus, kHighestItemLevel);
  }

  static void AddRow(RewardRows& block, const RewardEntry& reward) {
    block.rows.push_back({reward, block.delay + kRevealInterval * block.rows.size()});
  }

  const Migong& level;
  TempDataSave& run = *TempDataSave::Instance;
  // One free place takes all the pieces of a win.
  const bool wasBagFull = Player().ReturePlayerItemList().size() >= kBagLimit;
  LevelPass pass;
};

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
  if (row == std::end(kModes)) Fail("there is no play mode {}", mode);
  return *row;
}

}  // namespace

LevelPass PassLevel(const Migong& level) {
  AddItemC::TakeAll();
  Passing passing{level};
  const ModeRow& mode = RowOfMode(passing.run.wanfa);
  const PlayerBaseData& player = *Player().PlayerBaseData;
  passing.pass.playerExperience =
      ExpGain::Of(Tables().GetPlayerEXPList(), player.PlayerLevel, player.PlayerExp, mode.end.playerExp, INT_MAX);
  passing.pass.heroes = CalWinHeroExp(ExpOfMainHero());
  if (mode.pass) (passing.*mode.pass)();
  passing.run.RewardToServer();
  return passing.pass;
}

int CalculateEndStar(const Migong& level) {
  const std::vector<std::string> conditions = Split(level.ThreeStar, '#');
  return 1 + IsThreeStarConditionMet(conditions, 0) + IsThreeStarConditionMet(conditions, 1);
}

const ModeEnd& EndOfMode(int mode) { return RowOfMode(mode).end; }

}  // namespace ember
