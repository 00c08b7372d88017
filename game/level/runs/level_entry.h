// The one way into a level. A screen first does what is its own (tickets, records, hiding itself).
#pragma once

#include "game/data/wan_fa_type.h"

namespace ember {

inline constexpr int kArenaDrillLevel = 16;
inline constexpr int kArenaAttackLevel = 999;

struct LevelChoice {
  int mode = WanFaType::Normal;
  int levelId = 0;
  int difficulty = 0;         // of campaign (1 is hard), tower and guard wars (0 to 5)
  int troopOfTheDay = 0;      // of WanFaType::OnlyTroop
  bool continuesRun = false;  // the saved run of the tower goes on; else the mode's saved run is dropped
};

// Writes the run's state, closes the hub and changes to the scene "MiGong". An attack in the arena needs
// TempDataSave::GoToPvpBattle besides.
void EnterLevel(const LevelChoice& choice);

}  // namespace ember
