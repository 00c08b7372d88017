// The two counters of a card battle: its years, and its card phases. Both are 0 while the hero is placed and 1 at the
// first deal; after that card phase `Round` is one ahead, except in a tower whose first stop was no fight.
#pragma once

namespace ember {

class Calendar {
 public:
  int Round() const { return round_; }
  int RealRound() const { return realRound_; }

  void PlaceHero() { realRound_ = 1; }
  // Those of the hero and of the first deal count by themselves, all later ones with their year.
  void EndCardPhase() {
    if (round_ <= 1) ++round_;
  }
  void EndYear() { ++round_, ++realRound_; }
  void Restore(int round, int realRound) { round_ = round, realRound_ = realRound; }

 private:
  int round_ = 0;
  int realRound_ = 0;
};

}  // namespace ember
