// What the sub-types of missions measure.
#pragma once

namespace ember {

// Whether it advances by reported events. The others are read from the player (MissionCompete), or never advance.
bool IsCountedMission(int subType);
// Whether MissionCompete can read it from the player.
bool IsMeasuredMission(int subType);
// Whether that needs the mission's `UseId`.
bool TakesUseId(int subType);

// To the counts of all runs. Sends.
void AddKills(int bosses, int monsters);

}  // namespace ember
