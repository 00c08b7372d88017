// The game's start: `Main` in the start scene sets canvas and frame rate, makes the services and, when tables and
// atlases are there, opens the first screens. It stays to the end of the process.
#pragma once

#include <cstdint>

#include "engine/time/routine.h"
#include "game/core/singletons.h"

namespace ember {

class Main : public SingleInstanceComponent<Main> {
 public:
  void Step() override;
  // Applies the stored volumes.
  static void musicSet();

 private:
  void OnAwake() override;
  void Release() override;
  Routine GameStart();
  void OnPause(bool paused);

  int64_t leavetime = 0;  // the game's clock when it went to the background
  int pauseHandler_ = 0;
  int clickHandler_ = 0;
};

}  // namespace ember
