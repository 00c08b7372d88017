// Decides for troops, monsters and summons: it looks for the nearest enemy now and then, walks there and attacks at a
// slightly uneven pace. A chase that leads too far is given up, and the unit walks home.
#pragma once

#include <string_view>

#include "game/combat/ai/marcher.h"

namespace ember {

class AIsetC : public Marcher {
 public:
  enum class AIState { Moving, Pausing, Idle };
  static constexpr float kReady = 10;  // seconds, longer than any pause between attacks

  void SetAreaBattleMode() override;
  void PrepareAreaBattleMovement() override;
  void StartAreaBattleMovement() override;
  void ExitAreaBattleModeAfterEnemyFound() override;
  void ResetAIState();
  // Chooses the target, and gives its distance on the ground; infinity without one.
  float FindClosestEnemy();

  void OnStart() override;
  void Step() override;
  // "AtkNear" and "AtkNearEvent": the hit moment.
  bool OnMessage(std::string_view name) override;

  AIState followState = AIState::Idle;
  float detectRange = 50;
  float lostSight = 55;        // the longest chase
  float tempAtkTime = kReady;  // since its last attack
  Vec3 startPos{0};            // home
  Ref<Object> master;          // whom it follows
  bool isFuYouZhiXin = false;  // a companion heart: it floats beside its master
  float fuYouFollowDistance = 3;

 private:
  enum class Leash { None, Waiting, WalkingHome };

  bool ClearInvalidTarget();
  Ref<StatusC> ChooseTarget() const;
  void SearchWhenDue(bool atOnce);
  void Fight();
  void Attack();
  bool GivesUpChase(float distance);
  void WaitThenGoHome();
  void WalkHome();
  void StepAsHeart();
  void LookAtTarget();
  void SetSight(float range);
  void StandDown();

  // The march (ai_set_march.cpp).
  void March();
  bool TryResolveAreaBattleDestination();
  bool RequestMarchPath(Agent& agent);
  void RefreshAreaBattlePathWhenBlocked(Agent& agent);

  struct MarchState {
    bool goalKnown = false;
    bool pathRequested = false;
    float blockedTime = 0;
    float repathCooldown = 0;
  };
  MarchState march_;
  Leash leash_ = Leash::None;
  float leashTime_ = 0;  // of the wait, or of the walk home
  float nearHomeTime_ = 0;
  float findEnemyCdTime_ = 1;
};

}  // namespace ember
