/*
 * Each step runs through a fixed order of checks: the state of the battle, the validity of the
 * target, control effects, the companion heart, the leash and the master, and only then the search
 * and the fight or march. FindClosestEnemy sets the target that Fight works on, and Fight moves
 * between Moving, Pausing and Idle. An attack only starts its clip here; the blow falls when the
 * hit moment comes back through OnMessage. The leash takes over after a chase that was given up,
 * and until the unit is home again no search is made.
 */
#include "game/combat/ai/ai_set.h"

#include <algorithm>
#include <limits>

#include "engine/object/types.h"
#include "engine/space/agent.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

const RegisterComponent<AIsetC> kRegistered("AIsetC");

constexpr float kSearchWithoutTarget = 0.1f;  // seconds between searches
constexpr float kSearchWithTarget = 1;
constexpr float kChaseBeyondSight = 20;
constexpr float kUnitsBeforeBuildings = 8;
constexpr float kWaitBeforeGoingHome = 3;
constexpr float kLongestWayHome = 20;  // seconds

}  // namespace

// Sight is never shorter than the attack range, or a unit could not see what it can already hit.
// The first pause is the plain AtkCd; the uneven pace begins with the first attack.
void AIsetC::OnStart() {
  startPos = Owner().Position();
  SetSight(std::max(detectRange, myStatusC->totalHData.AtkRange));
  followState = AIState::Idle;
  currentAtkCd = myStatusC->totalHData.AtkCd;
}

// Both ranges change together, so the chase limit stays 20 beyond sight: a sight of 50 gives 70.
void AIsetC::SetSight(float range) {
  detectRange = range;
  lostSight = range + kChaseBeyondSight;
}

// The search timer is set to the longer of the two intervals, so the next search is due at once.
// Home and sight stay as they are.
void AIsetC::ResetAIState() {
  DropTarget();
  tempAtkTime = kReady;
  march_ = {};
  leash_ = Leash::None;
  areaBattleMode = battleMovementStopped_ = false;
  followState = AIState::Idle;
  findEnemyCdTime_ = kSearchWithTarget;
}

// FindClosestEnemy calls this for every target it finds, not only on a march. That is why it also
// ends the leash and takes back backMiss, which WaitThenGoHome had set.
void AIsetC::ExitAreaBattleModeAfterEnemyFound() {
  march_ = {};
  leash_ = Leash::None;
  areaBattleMode = battleMovementStopped_ = myStatusC->backMiss = false;
  SetSight(kSightInFight);
  findEnemyCdTime_ = kSearchWithTarget;
}

bool AIsetC::OnMessage(std::string_view name) {
  if (!IsEnabled() || (name != "AtkNearEvent" && name != "AtkNear")) return false;
  myStatusC->AtkBaseNear(followTarget, fenlieTargetList);
  return true;
}

void AIsetC::Step() {
  const BattleScene& battle = Battle();
  StatusC& unit = *myStatusC;
  // These exits come before anything that reads the target or moves the unit. StandDown can be
  // called in every step, since StopBattleMovement acts once until its flag is cleared.
  if (battle.isGameOver) return StandDown();
  if (!battle.isGameStart || unit.isDead) return;
  if (HasNoEnemyUnits()) return StandDown();

  // The answer is kept for SearchWhenDue, so that a lost target is replaced in the same step.
  const bool dropped = ClearInvalidTarget();
  if (IsControlled(unit.flinch)) {
    // The time since the last attack is set to the full pause, so the unit is ready to strike as
    // soon as control ends, and an interrupted attack clip no longer counts as striking.
    tempAtkTime = currentAtkCd;
    return;
  }
  if (isFuYouZhiXin && master) return StepAsHeart();
  if (leash_ == Leash::Waiting) return WaitThenGoHome();
  if (master) {
    // A follower walks after its master beyond a distance of 2 but still searches below; a fight
    // later in this step can give it another destination or make it stand.
    if (glm::distance(unit.Position(), master->Position()) > 2) unit.SetDestination(master->Position());
  } else if (leash_ == Leash::WalkingHome) {
    return WalkHome();
  }

  SearchWhenDue(dropped);
  if (followTarget) return Fight();
  if (areaBattleMode) return March();
  // The exchange makes the idle clip start once, on the step in which the unit comes to rest. A
  // follower is not told to stand, because it may be on its way to its master.
  if (std::exchange(followState, AIState::Idle) == AIState::Idle) return;
  if (!master) unit.Stand();
  unit.DoIdleAni();
}

void AIsetC::StandDown() {
  march_ = {};
  followState = AIState::Idle;
  StopBattleMovement();
}

// An ally is invalid too, so when mind control begins or ends, the unit and all who aim at it search anew.
bool AIsetC::ClearInvalidTarget() {
  // The id is tested apart from the reference, so a target whose object has gone still counts as
  // one that has to be cleared.
  const bool hadTarget = followTarget.Id() != 0 || followState == AIState::Pausing;
  if (!hadTarget || (followTarget && myStatusC->CanStrike(*followTarget))) return false;
  DropTarget();
  // Moving, not Idle: if no new target turns up, Step sees the change and plays the idle clip. The
  // agent is released because FindClosestEnemy had stopped it.
  followState = AIState::Moving;
  march_.pathRequested = false;
  if (Agent* agent = myStatusC->UsableAgent()) agent->SetStopped(false);
  return true;
}

// The timer counts up between searches. Without a target and at 0.04 seconds a step it reaches
// 0.04, 0.08 and 0.12, and the fourth call searches. It is zeroed after the search, because
// finding a target sets it to 1.
void AIsetC::SearchWhenDue(bool atOnce) {
  if (!atOnce && findEnemyCdTime_ < (followTarget ? kSearchWithTarget : kSearchWithoutTarget)) {
    findEnemyCdTime_ += Clock::Delta();
    return;
  }
  FindClosestEnemy();
  findEnemyCdTime_ = 0;
}

// In range anything will do. Farther away, close fighters on foot pass buildings by until the first has fallen; from
// then on all close fighters take them, unless a unit is near.
Ref<StatusC> AIsetC::ChooseTarget() const {
  const StatusC& unit = *myStatusC;
  const BattleTeam enemy = Opposite(unit.FightSide());
  const Vec3 place = unit.Position();
  const Ref<StatusC> nearest = NearestUnit(enemy, place, detectRange);
  // Only a building that is nearest to a close fighter needs more thought; any other result, none
  // included, is final.
  if (!nearest || !nearest->isBuild || unit.baseHData.AtkRange >= kRangedAbove) return nearest;
  if (PlanarDistance(place, nearest->Position()) <= unit.totalHData.AtkRange) return nearest;
  if (Battle().canAtkInCastlePlayer == 0) {
    // A walker may get no target here although a building is in sight; it then goes on with its
    // march or stands.
    return unit.isfly ? nearest : NearestUnit(enemy, place, detectRange, Buildings::Skip);
  }
  // With an attack range of 2 and a building at 5, a unit at 7 is preferred to it, but one at 9 is
  // not.
  const Ref<StatusC> near = NearestUnit(enemy, place, std::min(detectRange, kUnitsBeforeBuildings), Buildings::Skip);
  return near ? near : nearest;
}

float AIsetC::FindClosestEnemy() {
  StatusC& unit = *myStatusC;
  const Ref<StatusC> target = ChooseTarget();
  // The old target goes first, so a search without result leaves no target and an empty list.
  // Infinity then fails every range check of the caller.
  DropTarget();
  if (!target) return std::numeric_limits<float>::infinity();

  ExitAreaBattleModeAfterEnemyFound();
  followTarget = unit.myTarget = target;
  if (unit.HasMultiTargetAttack()) {
    // The list is measured from the attacker, not from the target, and is renewed only by a
    // search, so it can be empty while the target is still out of range.
    fenlieTargetList = UnitsWithin(target->FightSide(), unit.Position(), unit.totalHData.AtkRange);
  }
  if (Agent* agent = unit.UsableAgent()) {
    agent->SetStopped(true);
    agent->SetVelocity(Vec3(0));
  }
  LookAtTarget();
  return PlanarDistance(unit.Position(), target->Position());
}

// Needs a target. The 0.1 moves the turning point: a target at the same x, or less than 0.1 to its
// right, gives a negative direction.
void AIsetC::LookAtTarget() { myStatusC->Face(followTarget->Position().x - myStatusC->Position().x - 0.1f); }

void AIsetC::Fight() {
  StatusC& unit = *myStatusC;
  const float distance = PlanarDistance(unit.Position(), followTarget->Position());
  const bool inRange = distance <= unit.totalHData.AtkRange;
  const bool ready = tempAtkTime >= currentAtkCd;
  // An attack clip holds the unit in place until the pause is over, even when the target has left
  // its range.
  const bool isStriking = unit.myAniType == AniStatus::atk && !ready;  // until the hit moment
  if (followState == AIState::Pausing && !inRange) followState = AIState::Moving;

  if (followState == AIState::Idle) {
    // Leaving Idle costs one step, in which the attack timer does not advance.
    if (unit.curHp < unit.baseHData.Hp || distance < detectRange) {
      followState = AIState::Moving;
      return;
    }
  } else if (followState == AIState::Pausing) {
    // The pause ends here, but the next attack is made from Moving in a later step.
    if (ready) {
      unit.DoIdleAni();
      followState = AIState::Moving;
    }
  } else if (isStriking) {
    unit.Stand();
  } else if (inRange) {
    unit.Stand();
    ready && !unit.isSheep ? Attack() : unit.DoIdleAni();
  } else {
    // Giving up drops the target, so nothing below may read it.
    if (GivesUpChase(distance)) return;
    unit.SetDestination(ApproachPoint(unit, *followTarget));
    unit.DoMoveAni();
  }
  tempAtkTime += Clock::Delta();
}

void AIsetC::Attack() {
  // The time restarts and a new pause is drawn for each attack, so units that began together drift
  // apart.
  tempAtkTime = 0;
  currentAtkCd = GetRandomAtkCd();
  followState = AIState::Pausing;
  LookAtTarget();
  myStatusC->DoAtkAni(false);
}

// Two distances count, that to the target and that from home, and either one beyond lostSight ends
// the chase. A follower has no leash. Who gives up is healed to full and then waits.
bool AIsetC::GivesUpChase(float distance) {
  StatusC& unit = *myStatusC;
  if (master || (distance <= lostSight && glm::distance(unit.Position(), startPos) <= lostSight)) return false;
  unit.curHp = unit.totalHData.Hp;
  unit.UpdateHpShow();
  unit.Stand();
  unit.DoIdleAni();
  DropTarget();
  followState = AIState::Idle;
  leash_ = Leash::Waiting;
  leashTime_ = 0;
  return true;
}

void AIsetC::WaitThenGoHome() {
  leashTime_ += Clock::Delta();
  if (leashTime_ <= kWaitBeforeGoingHome) return;
  leash_ = Leash::WalkingHome;
  // The same timer measures the wait and then the walk, so it has to start again from zero.
  leashTime_ = nearHomeTime_ = 0;
  followState = AIState::Moving;
  myStatusC->backMiss = true;
  myStatusC->diejiaDict.clear();
  WalkHome();
}

// Who is stuck near home, or cannot get there at all, counts as arrived after a while.
void AIsetC::WalkHome() {
  StatusC& unit = *myStatusC;
  unit.SetDestination(startPos);
  unit.DoMoveAni();
  const float distance = glm::distance(unit.Position(), startPos);
  leashTime_ += Clock::Delta();
  if (distance < 3) nearHomeTime_ += Clock::Delta();
  // Three ways to arrive: within 1 of home, more than 3 seconds in all spent within 3 of it, or 20
  // seconds of walking. A unit held up at a distance of 2 is done after just over 3 seconds, one
  // held up at 10 after 20.
  if (distance > 1 && nearHomeTime_ <= 3 && leashTime_ < kLongestWayHome) return;
  leash_ = Leash::None;
  unit.backMiss = false;
}

// A heart needs neither agent nor clip.
void AIsetC::StepAsHeart() {
  StatusC& unit = *myStatusC;
  const float distance = FindClosestEnemy();
  unit.Halt();
  const Vec3 place = unit.Position();
  // Its own height is kept, so the gap is measured and closed on the level only.
  const Vec3 beside(master->Position().x, place.y, master->Position().z);
  if (const float gap = glm::distance(place, beside) - fuYouFollowDistance; gap > 0) {
    // At least 1 is used for its speed, so a heart slowed to nothing still follows. The step is
    // cut to the gap: at a distance of 5 with a follow distance of 3 it moves 2 at most and never
    // comes closer than 3.
    const float step = std::max(unit.totalHData.Move, 1.f) * Clock::Delta();
    Owner().SetPosition(MoveTowards(place, beside, std::min(step, gap)));
    unit.DoMoveAni();
  }
  if (distance <= unit.totalHData.AtkRange && !unit.isSheep && tempAtkTime >= unit.totalHData.AtkCd) {
    tempAtkTime = 0;
    // The blow falls at once, with no clip to wait for, and at the even pace of AtkCd.
    unit.AtkBaseNear(followTarget, fenlieTargetList);
  }
  tempAtkTime += Clock::Delta();
}

}  // namespace ember
