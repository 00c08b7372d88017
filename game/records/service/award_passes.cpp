// The end of a level: its reward and the progress. A level's BossReward holds several reward lists, whose meaning goes
// by the mode. Progress is the id of the next level to beat, and never falls.
#include <algorithm>

#include "engine/base/text.h"
#include "game/data/model_records.h"
#include "game/data/rewards.h"
#include "game/data/wan_fa_type.h"
#include "game/records/service/award.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

constexpr int kWithThreeStars = 1;
constexpr int kSweep = -1;
constexpr int kTroopOfFirstLevel = 1002;
constexpr int kLevelBoundRow = 1015;

constexpr std::pair<int, int PlayerBaseInfo::*> kDungeons[] = {
    {WanFaType::GoldDungeon, &PlayerBaseInfo::BattleMoneyMaxLevel},
    {WanFaType::SkillDungeon, &PlayerBaseInfo::BattleSkillMaxLevel},
    {WanFaType::ExpDungeon, &PlayerBaseInfo::BattleExpMaxLevel},
    {WanFaType::EquipDungeon, &PlayerBaseInfo::BattleEquipMaxLevel},
};

Rec<Migong> LevelOf(const Award& award) { return ServiceTables().GetMigongDataById(award.awardId); }

// Fails, and the award with it, when the level has no such list.
std::vector<RewardEntry> Rewards(const Migong& level, LevelReward which) {
  return ParseRewardList(Split(level.BossReward, '#').at(which));
}

void Raise(int& progress, const Migong& level) { progress = std::max(progress, level.NextLevel); }

// The screens see to it that there is energy.
void PayCampaignLevel(Award& award, const Migong& level, bool isFirstPass) {
  GrantItem(award.Base(), kEnergy, -1);
  award.Grant(Rewards(level, isFirstPass ? kFirstClearReward : kClearReward));
  if (award.oherID == kWithThreeStars) award.Grant(Rewards(level, kThreeStarReward));
  GrantItem(award.Base(), kPlayerExp, kExpOfCampaignWin);
}

void PutFirstTroopIntoFormation(Award& award) {
  if (!DataCacheComponent::Has<PlayerFormationInfo>()) return;
  const auto& formations = award.draft.Change<PlayerFormationInfo>().FormationList;
  for (const auto& main : AllWith(formations, &PlayerFormationData::formationId, kMainFormation)) {
    main->formation = StartingFormation(kTroopOfFirstLevel);
  }
  award.reply.formationList = formations;
}

// A sweep never clears a level: the hard campaign, from which it may come, can be ahead of the normal one.
void PassCampaignLevel(Award& award) {
  const auto level = LevelOf(award);
  int& progress = award.Base().pveMaxLevel;
  const bool isFirstPass = award.oherID != kSweep && level->MiGongID >= progress;
  PayCampaignLevel(award, *level, isFirstPass);
  if (!isFirstPass || level->NextLevel >= ServiceTables().GetGlobalByID(kLevelBoundRow)->Value1) return;
  if (progress == kFirstCampaignLevel) PutFirstTroopIntoFormation(award);
  Raise(progress, *level);
}

// Without its record every level counts as new.
void PassHardLevel(Award& award) {
  const auto level = LevelOf(award);
  const auto record = award.OneEventToChange(OneEventEnums::PVEKunNan);
  const bool isFirstPass = !record || level->MiGongID >= record->extend;
  PayCampaignLevel(award, *level, isFirstPass);
  if (record && isFirstPass) Raise(record->extend, *level);
}

void PassDungeon(Award& award) {
  const auto level = LevelOf(award);
  for (const auto& [mode, progress] : kDungeons) {
    if (mode == level->LevelType) Raise(award.Base().*progress, *level);
  }
  award.Grant(Rewards(*level, kClearReward));
}

// DiffcultId is the number of floors or waves of a whole run.
template <int PlayerBaseInfo::* kProgress>
void EndEndlessRun(Award& award) {
  const auto level = LevelOf(award);
  const bool isWhole = award.oherID == -1 || award.oherID == -2;
  if (isWhole) {
    Raise(award.Base().*kProgress, *level);
    award.Grant(Rewards(*level, kClearReward));
  }
  const int floors = isWhole ? level->DiffcultId : std::min(std::max(award.oherID, 0), level->DiffcultId);
  award.Grant(Multiplied(Rewards(*level, kStageReward), floors));
}

void PayGemsForDamage(Award& award) { GrantItem(award.Base(), kGems, GemsForDamage(award.awardId)); }

constexpr AwardRule kRules[] = {
    {ConfigGetAward::OTherTonguan, &PassDungeon},
    {ConfigGetAward::PveTonguan, &PassCampaignLevel},
    {ConfigGetAward::ShenyuanTongguan, &EndEndlessRun<&PlayerBaseInfo::WujinPataMaxLevel>},
    {ConfigGetAward::WujinShouhu, &EndEndlessRun<&PlayerBaseInfo::WujinShouhuMaxLevel>},
    {ConfigGetAward::PveKNTonguan, &PassHardLevel},
    {ConfigGetAward::PassDadiAward, &PayGemsForDamage},
};

}  // namespace

std::span<const AwardRule> PassRules() { return kRules; }

}  // namespace ember
