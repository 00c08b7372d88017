// The missions of one type as they stand, for screens.
#pragma once

#include <vector>

#include "game/player/player_data_controller.h"

namespace ember {

struct MissionProgress {
  int id = 0, done = 0, target = 0;
  int state = kMissionOpen;
};

// The claimable ones, then the open, then the claimed. Sends nothing.
std::vector<MissionProgress> MissionsOf(MissionType type);
bool HasClaimableMission(MissionType type);

}  // namespace ember
