// What a reward brings the player. For a hero whom he owns and a skill that can rise no further the service gives their
// worth, so a screen asks here before it asks for the reward.
#pragma once

#include <string>
#include <string_view>

#include "game/data/text_forms.h"

namespace ember {

RewardEntry AsGiven(const RewardEntry& reward);
std::string AsGiven(std::string_view rewardList);

}  // namespace ember
