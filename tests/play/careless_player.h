// A player who presses, drags and types at random, with dice of his own.
#pragma once

#include "engine/base/geometry.h"
#include "engine/base/random.h"
#include "tests/play/level_player.h"

namespace ember {

class CarelessPlayer {
 public:
  explicit CarelessPlayer(int seed) : dice_(seed) {}

  // One input.
  void Act();
  // For a while he plays as one should, so that levels get on.
  void Attend(int frames);
  // By the ways out that he sees, and else by chance. Also true when he has quit the game.
  bool FindsTheHall();

 private:
  Vec2 AnyPoint();
  // Of what a press would reach.
  Vec2 PointOfSomething();

  Dice dice_;
  LevelPlayer attentive_{PlayStyle::Plain};
};

// Starts the game with a veteran for whom the arena is open too, in an empty data folder.
void BeginWithEverythingOpen();

}  // namespace ember
