// What the deciding components of troops and of heroes share: a target, the pace of attacks, and the march with which
// a side begins a fight. It walks straight at the other side until it meets somebody or has passed them all.
#pragma once

#include <vector>

#include "game/combat/unit/status.h"

namespace ember {

class Marcher : public Component {
 public:
  static constexpr int kOrder = kDecidingOrder;

  // In this order, each for all units before the next: get ready, ask for the path and hold, go.
  virtual void SetAreaBattleMode() = 0;
  virtual void PrepareAreaBattleMovement() = 0;
  virtual void StartAreaBattleMovement() = 0;
  // As after a search that found somebody: no more marching, waiting or walking home.
  virtual void ExitAreaBattleModeAfterEnemyFound() = 0;

  void OnCreated() override { myStatusC = Owner().Get<StatusC>(); }

  Ref<StatusC> myStatusC;
  Ref<StatusC> followTarget;
  std::vector<Ref<StatusC>> fenlieTargetList;  // all in range, for attacks with several shots
  bool areaBattleMode = false;                 // marching
  Vec3 areaBattleDestination{0};
  float currentAtkCd = 1;  // drawn at the last attack

 protected:
  static constexpr float kMarchLength = 50;
  static constexpr float kSightInFight = 50;

  float GetRandomAtkCd() const;
  bool HasNoEnemyUnits() const;
  // Puts the agent onto the mesh, and holds it there.
  void HoldForMarch();
  // How far it looks while it marches: close fighters march blind. None for a creature of another kind.
  std::optional<float> SightOnMarch() const;
  // It is so far past the last enemy, or at the end of the field.
  bool IsMarchOver(float pastLastEnemy) const;
  // Answers whether it is stunned, charmed or the like, or `held` by something else, and then shows that.
  bool IsControlled(bool held = false);
  // Stands still without a target, once until `battleMovementStopped_` is cleared.
  void StopBattleMovement();
  void DropTarget();

  bool battleMovementStopped_ = false;
};

// Where one goes to strike: to the target, or for a walker one step in front of a building.
Vec3 ApproachPoint(const StatusC& unit, const StatusC& target);

}  // namespace ember
