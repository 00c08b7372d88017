// The end of a level: its reward and the progress. A level's BossReward holds several reward lists, whose meaning goes
// by the mode. Progress is the id of the next level to beat, and never falls.
#include <algorithm>
#include <limits>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/client_records.h"
#include "game/records/service/award.h"
#include "game/records/service/record_lists.h"
#include "game/records/service/service_tables.h"

namespace ember {
namespace {

enum CampaignGroup { kRepeatedPass, kFirstPass, kThreeStars };
enum EndlessGroup { kWholeRun, kEachFloor };

constexpr int kWithThreeStars = 1;
constexpr int kSweep = -1;
constexpr int kExperienceOfAPass = 20;
constexpr int kFirstLevel = 11;
constexpr int kTroopOfFirstLevel = 1002;
constexpr int kLevelBoundRow = 1015;

// By LevelType.
constexpr std::pair<int, int PlayerBaseInfo::*> kDungeons[] = {
    {3, &PlayerBaseInfo::BattleMoneyMaxLevel},
    {4, &PlayerBaseInfo::BattleSkillMaxLevel},
    {5, &PlayerBaseInfo::BattleExpMaxLevel},
    {6, &PlayerBaseInfo::BattleEquipMaxLevel},
};

struct GemBand {
  int upTo;
  int gems;
};
constexpr GemBand kGemBands[] = {{1, 50},    {10, 100},  {50, 150},
                                 {100, 200}, {200, 250}, {std::numeric_limits<int>::max(), 300}};

Rec<Migong> LevelOf(const Award& award) { return ServiceTables().GetMigongDataById(award.awardId); }

std::vector<RewardEntry> Rewards(const Migong& level, size_t group) {
  return ParseRewardList(Split(level.BossReward, '#').at(group));
}

void Raise(int& progress, const Migong& level) { progress = std::max(progress, level.NextLevel); }

// The screens see to it that there is energy.
void PayCampaignLevel(Award& award, const Migong& level, bool isFirstPass) {
  GrantItem(award.Base(), kEnergy, -1);
  award.Grant(Rewards(level, isFirstPass ? kFirstPass : kRepeatedPass));
  if (award.oherID == kWithThreeStars) award.Grant(Rewards(level, kThreeStars));
  GrantItem(award.Base(), kPlayerExp, kExperienceOfAPass);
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
  if (progress == kFirstLevel) PutFirstTroopIntoFormation(award);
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
  for (const auto& [levelType, progress] : kDungeons) {
    if (levelType == level->LevelType) Raise(award.Base().*progress, *level);
  }
  award.Grant(Rewards(*level, 0));
}

// DiffcultId is the number of floors or waves of a whole run.
template <int PlayerBaseInfo::* kProgress>
void EndEndlessRun(Award& award) {
  const auto level = LevelOf(award);
  const bool isWhole = award.oherID == -1 || award.oherID == -2;
  if (isWhole) {
    Raise(award.Base().*kProgress, *level);
    award.Grant(Rewards(*level, kWholeRun));
  }
  const int floors = isWhole ? level->DiffcultId : std::min(std::max(award.oherID, 0), level->DiffcultId);
  auto rewards = Rewards(*level, kEachFloor);
  for (RewardEntry& reward : rewards) reward.count = ClampedProduct(reward.count, floors);
  award.Grant(rewards);
}

void PayGemsByBand(Award& award) {
  GrantItem(award.Base(), kGems, std::ranges::lower_bound(kGemBands, award.awardId, {}, &GemBand::upTo)->gems);
}

constexpr AwardRule kRules[] = {
    {ConfigGetAward::OTherTonguan, &PassDungeon},
    {ConfigGetAward::PveTonguan, &PassCampaignLevel},
    {ConfigGetAward::ShenyuanTongguan, &EndEndlessRun<&PlayerBaseInfo::WujinPataMaxLevel>},
    {ConfigGetAward::WujinShouhu, &EndEndlessRun<&PlayerBaseInfo::WujinShouhuMaxLevel>},
    {ConfigGetAward::PveKNTonguan, &PassHardLevel},
    {ConfigGetAward::PassDadiAward, &PayGemsByBand},
};

}  // namespace

std::span<const AwardRule> PassRules() { return kRules; }

}  // namespace ember
