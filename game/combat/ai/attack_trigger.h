// Decides for a hero: he searches every frame, takes the nearest enemy in range and else heads for the oldest in
// reach. While the player steers him he only strikes.
#pragma once

#include <string_view>
#include <vector>

#include "engine/time/routine.h"
#include "game/combat/ai/marcher.h"

namespace ember {

class AttackTriggerC : public Marcher {
 public:
  void SetAreaBattleMode() override;
  void PrepareAreaBattleMovement() override;
  void StartAreaBattleMovement() override;
  void ExitAreaBattleModeAfterEnemyFound() override;
  // Chooses the target, and answers whether it is in range.
  bool FindClosestEnemy();
  // Between moving by himself and being steered. Each does nothing when it holds already.
  void ChangeToUseAi();
  void ChangeToNoAi();
  // Each raises its flag for a moment.
  void MeleeDash();
  void Flinch(Vec3 direction);

  void OnStart() override;
  void Step() override;
  // "AtkNearEvent": the hit moment.
  bool OnMessage(std::string_view name) override;

  EMBER_FIELDS(armyParentTrans)

  Ref<Object> armyParentTrans;  // holds the places of his followers
  std::vector<std::vector<Ref<Object>>> armyTransList;
  bool isInAiMove = false;  // he moves by himself
  bool isInAtkRange = false;
  float searchRange = 10;
  float tempAtkTime = 0;  // counts down: he may attack below 0
  bool meleefwd = false, flinch = false;
  Vec3 knock{0};  // the direction of the last Flinch

 private:
  void Decide();
  void MoveToFight();
  void Attack();
  void WatchTarget();
  bool IsInRange(const StatusC& other) const;
  Ref<StatusC> TargetInTheOpen(BattleTeam enemy) const;
  Ref<StatusC> TargetAtCastle(BattleTeam enemy) const;
  Routine RaiseForAMoment(bool AttackTriggerC::* flag);
  void ListTargetsInRange();
  void March();
  void SetFacingDirection(float directionX);
  void UpdateMovementFacing(Vec3 destination);

  float xunluTime_ = 0;  // since he last asked for the way
  bool hasLoggedMarch_ = false;
};

}  // namespace ember
