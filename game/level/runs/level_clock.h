// The mode's clock. It counts game time while a fight runs, each tick drops what is over the second, and a countdown
// that has run out ends the level.
#pragma once

namespace ember {

class LevelClock {
 public:
  enum class Kind { None, Elapsed, Arena, BossTrial };

  // When the run is known.
  void Start();
  void Step();

  Kind kind = Kind::None;
  int secondIndex = 0;  // left of a countdown, else gone by

 private:
  float sinceTick_ = 0;
};

}  // namespace ember
