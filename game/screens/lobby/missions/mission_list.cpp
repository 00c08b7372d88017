/*
 * Asks the player model for the missions of one type, which come as texts, and turns each into
 * numbers. The test for a claimable mission builds the same list and looks only at its front.
 */
#include "game/screens/lobby/missions/mission_list.h"

#include "game/data/text_forms.h"

namespace ember {

std::vector<MissionProgress> MissionsOf(MissionType type) {
  std::vector<MissionProgress> missions;
  for (const std::string& entry : Player().MissionListStr(type, -1, 0, true)) {
    const std::vector<int> fields = ParseInts(entry, '+');
    // "12+3+5+0" is mission 12 with 3 of 5 done and state 0. An entry with fewer than four fields
    // throws.
    missions.push_back({fields.at(0), fields.at(1), fields.at(2), fields.at(3)});
  }
  return missions;
}

bool HasClaimableMission(MissionType type) {
  const std::vector<MissionProgress> missions = MissionsOf(type);
  // Enough only because the claimable missions come first; another order would need a search
  // through the list.
  return !missions.empty() && missions.front().state == kMissionComplete;
}

}  // namespace ember
