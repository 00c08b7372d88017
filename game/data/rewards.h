// What is won and gathered, as a screen shows it and the record service gives it. Each asks with its own tables.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/rec.h"
#include "game/data/text_forms.h"

namespace ember {

class AllConfigController;
struct Migong;
struct PlayerBuduiData;
struct PlayerSkillData;
struct XunLianChang;

// The lists of a level's BossReward, in their order.
enum LevelReward {
  kClearReward,
  kFirstClearReward,
  kThreeStarReward,
  kStageReward = kFirstClearReward,  // in an endless level, for each floor or wave
};
// Empty when the level has no such list.
std::vector<RewardEntry> RewardsOf(const Migong& level, LevelReward which);
// Each of them so many times.
std::vector<RewardEntry> Multiplied(std::vector<RewardEntry> rewards, int times);
// The player's own experience, beside them.
inline constexpr int kExpOfCampaignWin = 20;

// What the boss of a daily event pays for the damage to him, in whole units: gems, or the better of two boxes.
inline constexpr int kDamageUnit = 10'000;
int GemsForDamage(int units);
int BoxForDamage(int units);

// Skills and troops of these qualities can be drawn.
inline constexpr int kLowestDrawnQuality = 2, kBestDrawnQuality = 4;
constexpr bool IsDrawn(int quality) { return quality >= kLowestDrawnQuality && quality <= kBestDrawnQuality; }
// One that the tables lack can always rise.
bool IsAtLastLevel(const AllConfigController& tables, const PlayerSkillData& book);
// The skill points for a skill of this quality whose book is at its last level.
int RefundOf(int quality);
// What is given in place of such a skill, and of a hero who is owned already.
RewardEntry WorthOf(const AllConfigController& tables, const RewardEntry& prize);

// Cards of the troop `id`. The first is the troop itself, the others are kept for its upgrades. The record of a troop
// that is not owned has the id 0.
void AddCards(PlayerBuduiData& troop, int id, int cards);

inline constexpr int kMostTrainingHours = 11;
// Those of the nearest campaign level, at or below this one, that has a row. None when the first has none.
Rec<XunLianChang> TrainingRates(const AllConfigController& tables, int campaignLevel);
// What the training ground has gathered after this time: gems, gold and hero experience.
std::vector<RewardEntry> TrainingYield(const XunLianChang& rates, int64_t seconds);

}  // namespace ember
