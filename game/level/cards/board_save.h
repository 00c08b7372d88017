// The card battle of a tower run is two texts in the run's state (board_text.h), which are stored with it. The second
// only adds to the first: without it the board still comes back, at its table values.
#pragma once

namespace ember {

struct CardGameSaveLoad {
  static void Save();
  // For a card battle that has just started. False, and nothing changes, when there is no save that can be read.
  static bool TryRestore();
};

}  // namespace ember
