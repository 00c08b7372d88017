// What the level runner weighs a level with. An army's strength is told by the factor on the enemies at which it wins
// half of the seeds (docs/balance.md).
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace ember {

// In this process only: troops, boss and escort. Not for the endless field, which is played for a score.
void ScaleEnemies(int levelId, double factor);

// Stronger enemies after a win and weaker ones after a loss, in steps that shrink each time the luck turns.
class EvenSearch {
 public:
  explicit EvenSearch(double first) : factor_(first) {}
  double Factor() const { return factor_; }
  void Take(bool won);
  // The mean of the factors since the first turn.
  double Even() const;

 private:
  double factor_;
  int turns_ = 0;
  std::optional<bool> wonLast_;
  std::vector<double> sinceTurn_;
};

// The seconds of each fight of a level, from the march to the last blow, and how much of the army fell in it.
class FightClock {
 public:
  // Once a frame.
  void Step();
  std::string Text() const;

 private:
  std::vector<double> seconds_, percentsFallen_;
  bool wasFighting_ = false;
};

}  // namespace ember
