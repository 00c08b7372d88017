// The levels that the traveller plays, each from the hall and back, as the keen player.
#pragma once

#include <optional>

namespace ember::traveller {

// Its stars; none when it was lost.
std::optional<int> PlayCampaignLevel(int levelId);
// Turns the energy that is left into the rewards of this level.
void SweepCampaignLevel(int levelId);
// The day's dungeons, tower, guard war and events, as far as they are open.
void PlayOtherModes();

}  // namespace ember::traveller
