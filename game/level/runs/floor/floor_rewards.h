// What lies on a reward cell is drawn from the level's BoxAndMonsterReward when the token steps on it.
#pragma once

#include <optional>
#include <string_view>

#include "game/combat/pickups/reward_entry.h"

namespace ember {

// One entry by its weight. What is no valid entry is left out, with a warning; none when nothing is left.
std::optional<PickupEntry> TryRollHuanJinReward(std::string_view text);
// Draws a reward, adds it to the run and tells the player. False when the cell keeps its reward for another try.
bool TryCollectHuanJinReward();

}  // namespace ember
