// Plays a running level through the game's own operations, one move at a time.
//
// The plain player puts each card on the first cell that takes it and else sells it, takes the first offer, buys
// nothing, and chooses the first thing that he can pay. The keen one merges first, keeps shooters behind, sets
// buildings where most troops stand, picks what he can merge, and buys while gold is left. The devoted one plays like
// him, but gives all that he can to one squad: the largest that shoots. The lone one plays like him too, but sells
// every troop. In the tower they visit every stop of a floor, then its end cell. In real time they leave the hero to
// himself.
#pragma once

#include <array>
#include <functional>
#include <string_view>

namespace ember {

enum class PlayStyle { Plain, Keen, Devoted, Lone };
constexpr auto EnumNames(PlayStyle) { return std::array{"plain", "keen", "devoted", "lone"}; }

// card, battle, reward, expand, shop, event, plan or end. Empty while no level runs, and before its first phase.
std::string_view PhaseName();
inline bool HasLevelEnded() { return PhaseName() == "end"; }

// On the tower's floor: to the next stop, or into the fight. Needs no HUD. False while the floor is closed.
bool WalkTheFloor();

class LevelPlayer {
 public:
  explicit LevelPlayer(PlayStyle style) : style_(style) {}
  // Once a frame. He takes a moment for each move.
  void Step();
  // Lets frames pass. Throws when it has not come to hold within that game time.
  void PlayUntil(const std::function<bool()>& condition, float mostSeconds);

 private:
  void Move() const;

  PlayStyle style_;
  int framesToMove_ = 0;
};

}  // namespace ember
