/*
 * Works out what level wins, boss damage, duplicates, troop cards and training time bring. Level
 * rewards are parsed from the row's text, and damage is looked up in ascending bands. For
 * training, TrainingRates picks the row whose rates TrainingYield multiplies by the capped hours.
 * Only AddCards changes a record, the one handed to it.
 */
#include "game/data/rewards.h"

#include <algorithm>
#include <limits>
#include <span>

#include "engine/base/number.h"
#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/tables/table_set.h"

namespace ember {
namespace {

constexpr float kSecondsAnHour = 3600;
constexpr int kRefundPerQuality = 10;

struct DamageBand {
  int upTo;
  int prize;
};
constexpr int kNoBound = std::numeric_limits<int>::max();
constexpr DamageBand kGemsByDamage[] = {{1, 50}, {10, 100}, {50, 150}, {100, 200}, {200, 250}, {kNoBound, 300}};
constexpr DamageBand kBoxByDamage[] = {{1, 3}, {10, 5}, {30, 7}, {50, 9}, {80, 11}, {kNoBound, 13}};

// Takes the first band whose bound is not below the damage, so bounds are inclusive: 10 units pay
// 100 gems, 11 pay 150. Bands must ascend and end with kNoBound, or the search could run past the
// last.
int PrizeFor(int damage, std::span<const DamageBand> bands) {
  return std::ranges::lower_bound(bands, damage, {}, &DamageBand::upTo)->prize;
}

}  // namespace

std::vector<RewardEntry> RewardsOf(const Migong& level, LevelReward which) {
  return ParseRewardList(RewardGroup(level.BossReward, which));
}

std::vector<RewardEntry> Multiplied(std::vector<RewardEntry> rewards, int times) {
  for (RewardEntry& reward : rewards) reward.count = ClampedProduct(reward.count, times);
  return rewards;
}

int GemsForDamage(int units) { return PrizeFor(units, kGemsByDamage); }
int BoxForDamage(int units) { return PrizeFor(units, kBoxByDamage); }

bool IsAtLastLevel(const AllConfigController& tables, const PlayerSkillData& book) {
  const Rows<Skills>& levels = tables.GetSkillIDList(book.skillId);
  return !levels.empty() && book.level >= std::ssize(levels);
}

int RefundOf(int quality) { return IsDrawn(quality) ? quality * kRefundPerQuality : 0; }

RewardEntry WorthOf(const AllConfigController& tables, const RewardEntry& prize) {
  if (prize.type == RewardType::Hero) return {RewardType::Item, kGems, tables.GetBaseCreatureDataByID(prize.id)->Shop};
  return {RewardType::Item, kSkillPoints, RefundOf(tables.GetSkillsLvid(prize.id, 1)->Quality)};
}

void AddCards(PlayerBuduiData& troop, int id, int cards) {
  // Read before the id is overwritten. Ten cards leave 9 on a new troop, but raise an owned one
  // from 4 to 14.
  const bool unlocks = troop.buduiId == 0;
  troop.buduiId = id;
  troop.buduiNum = ClampedSum(troop.buduiNum, unlocks ? cards - 1 : cards);
}

Rec<XunLianChang> TrainingRates(const AllConfigController& tables, int campaignLevel) {
  Rec<XunLianChang> best;
  for (const auto& [id, rates] : tables.All().XunLianChangDict) {
    // A level below the first campaign level counts as the first, and rows with lower ids are
    // passed over.
    const bool isReached = id >= kFirstCampaignLevel && id <= std::max(campaignLevel, kFirstCampaignLevel);
    if (isReached && (!best || id > best->PveId)) best = rates;
  }
  return best;
}

std::vector<RewardEntry> TrainingYield(const XunLianChang& rates, int64_t seconds) {
  // 5400 seconds are 1.5 hours, which at 101 an hour gather 151; time beyond the cap adds nothing.
  const float hours = std::min<float>(static_cast<float>(seconds) / kSecondsAnHour, kMostTrainingHours);
  const auto gathered = [hours](ItemId item, int perHour) {
    return RewardEntry{RewardType::Item, item, Truncate(hours * static_cast<float>(perHour))};
  };
  return {gathered(kGems, rates.Gem), gathered(kGold, rates.Money), gathered(kHeroExp, rates.ExpReward)};
}

}  // namespace ember
