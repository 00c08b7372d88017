// Starting levels from the hall, as their screens do.
#pragma once

#include <string_view>

namespace ember {

struct LevelWish {
  int id = 11;
  int difficulty = 0;  // 1 is the hard campaign
  bool continuesRun = false;
  std::string_view years;  // "1|11|5" in place of its own
};

// Open or not, with the records that its own screen makes first. Only begins the change of scene.
void SetOutFor(const LevelWish& level);
// The same, and waits until the level stands.
void StartLevel(const LevelWish& level);

// "101@5 1001@1 2001@1": heroes and troops with their levels become the player's, and his main formation.
void TakeArmy(std::string_view army);

}  // namespace ember
