/*
 * Exchanges a reward that the player already has in full for its worth and passes other rewards
 * through unchanged. The text form parses the list, exchanges it entry by entry and writes it back
 * as text.
 */
#include "game/player/prizes.h"

#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/skill_slots.h"

namespace ember {
namespace {

bool HasInFull(const RewardEntry& reward) {
  if (reward.type == RewardType::Hero) return Player().GetIPlayerHeroDict().contains(reward.id);
  // Reward types other than heroes and skills leave the book null, which counts as not held in
  // full.
  const Rec<PlayerSkillData> book = reward.type == RewardType::Skill ? BookOf(reward.id) : nullptr;
  return book && IsAtLastLevel(Tables(), *book);
}

}  // namespace

RewardEntry AsGiven(const RewardEntry& reward) { return HasInFull(reward) ? WorthOf(Tables(), reward) : reward; }

std::string AsGiven(std::string_view rewardList) {
  std::vector<RewardEntry> rewards = ParseRewardList(rewardList);
  for (RewardEntry& reward : rewards) reward = AsGiven(reward);
  return RewardListText(rewards);
}

}  // namespace ember
