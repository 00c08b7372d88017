// A tower run that is left keeps its card battle in two texts of the play mode (board_text.h), which are written in
// the same frame. The second only adds to the first: without it the board still comes back, at its table values.
#pragma once

namespace ember {

struct CardGameSaveLoad {
  static void Save();
  // For a card battle that has just started. False, and nothing changes, when there is no save that can be read.
  static bool TryRestore();
};

}  // namespace ember
