// The levels that the traveller plays, each from the hall and back.
#pragma once

#include <optional>

#include "tests/play/level_player.h"

namespace ember::traveller {

// The same in every level of his journey.
inline PlayStyle howHePlays = PlayStyle::Keen;

// Its stars; none when it was lost.
std::optional<int> PlayCampaignLevel(int levelId);
// Turns the energy that is left into the rewards of this level.
void SweepCampaignLevel(int levelId);
// The day's dungeons, tower, guard war and events, as far as they are open.
void PlayOtherModes();

}  // namespace ember::traveller
