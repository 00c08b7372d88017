/*
 * In each step the hero chooses a target anew, walks to it if he moves by himself, and strikes
 * when his countdown is below zero and the target is in range. Without a target he marches. While
 * he is steered this choice is skipped, yet the countdown and the watch over his present target go
 * on. FindClosestEnemy keeps the target, the range flag and the list of targets in step with each
 * other, and the hit moment in OnMessage uses what it left there.
 */
#include "game/combat/ai/attack_trigger.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/object/types.h"
#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

const RegisterComponent<AttackTriggerC> kRegistered("AttackTriggerC");

constexpr float kSightWhenSteered = 10;
constexpr float kSightByHimself = 999;
constexpr float kRepathInterval = 0.5f;
constexpr float kTargetKeptUpTo = 1.5f;  // times his range
constexpr float kPastLastEnemy = 1;
// The countdown stops about here instead of running on without end.
constexpr float kLeastAtkTime = -20;
constexpr float kMoment = 0.2f;

}  // namespace

// An attack needs a countdown below zero, so from 0 he can strike in the second step at the
// earliest.
void AttackTriggerC::OnStart() {
  tempAtkTime = 0;
  currentAtkCd = myStatusC->totalHData.AtkCd;
}

bool AttackTriggerC::OnMessage(std::string_view name) {
  if (name != "AtkNearEvent") return false;
  myStatusC->AtkBaseNear(followTarget, fenlieTargetList);
  return true;
}

// The exchange tells whether the mode held already. SetAreaBattleMode raises the same flag, so
// after it this call changes nothing, sight included. A flyer's agent is left alone.
void AttackTriggerC::ChangeToUseAi() {
  if (std::exchange(isInAiMove, true)) return;
  if (myStatusC->myAgent && !myStatusC->isfly) myStatusC->myAgent->SetEnabled(true);
  searchRange = kSightByHimself;
}

void AttackTriggerC::ChangeToNoAi() {
  if (!std::exchange(isInAiMove, false)) return;
  myStatusC->Stand();
  if (myStatusC->myAgent && !myStatusC->isfly) myStatusC->myAgent->SetEnabled(false);
  searchRange = kSightWhenSteered;
}

void AttackTriggerC::MeleeDash() { StartRoutine(RaiseForAMoment(&AttackTriggerC::meleefwd)); }

void AttackTriggerC::Flinch(Vec3 direction) {
  knock = direction;
  StartRoutine(RaiseForAMoment(&AttackTriggerC::flinch));
  myStatusC->DoHurtAni();
}

// A routine that sleeps between raising and lowering. The flag comes as a pointer to member, so
// one body serves both.
Routine AttackTriggerC::RaiseForAMoment(bool AttackTriggerC::* flag) {
  this->*flag = true;
  co_await Seconds(kMoment);
  this->*flag = false;
}

void AttackTriggerC::Step() {
  const BattleScene& battle = Battle();
  const StatusC& hero = *myStatusC;
  if (battle.isGameOver) return StopBattleMovement();
  if (!battle.isGameStart || hero.isDead) return;
  if (IsControlled()) {
    // The countdown is put back to the whole pause, so after control ends he has to wait before he
    // strikes, unlike the units of AIsetC, which are ready at once.
    tempAtkTime = currentAtkCd;
    return;
  }
  // During a skill the countdown stands still too, and the target is not watched.
  if (hero.myAniType == AniStatus::skill) return;
  // A defender in a player battle decides for himself even when he is marked as steered.
  if (!hero.isInController || hero.isPvpDefend) Decide();
  if (tempAtkTime > kLeastAtkTime) tempAtkTime -= Clock::Delta();
  // The id still tells of a target whose object has gone; WatchTarget then clears it.
  if (followTarget.Id() != 0) WatchTarget();
}

void AttackTriggerC::Decide() {
  FindClosestEnemy();
  if (!followTarget) return March();
  // Range was settled by the search just above, so walking and striking judge by the same target.
  if (isInAiMove) MoveToFight();
  if (tempAtkTime < 0 && isInAtkRange && !myStatusC->isSheep) Attack();
}

// He walks only when he is ready to strike.
void AttackTriggerC::MoveToFight() {
  StatusC& hero = *myStatusC;
  xunluTime_ += Clock::Delta();
  // While the countdown runs he stands even when the target is out of range. An attack clip is
  // left to play out.
  if (tempAtkTime >= 0 || isInAtkRange) {
    hero.Stand();
    if (hero.myAniType != AniStatus::atk) hero.DoIdleAni();
    // Set to the full interval, so the first walking step asks for the way without delay.
    xunluTime_ = kRepathInterval;
    return;
  }
  // On foot and against a unit the way is renewed twice a second; a flyer, or whoever heads for a
  // building, gets it in every step.
  if (xunluTime_ >= kRepathInterval || hero.isfly || followTarget->isBuild) {
    xunluTime_ = 0;
    hero.SetDestination(ApproachPoint(hero, *followTarget));
  }
  hero.DoMoveAni();
}

// He is ready, so an attack that still waits for its hit moment has lost it.
void AttackTriggerC::Attack() {
  if (myStatusC->myAniType == AniStatus::atk) myStatusC->myAniType = AniStatus::idle;
  // Both get the same value: one counts down, the other keeps the length of the pause for Step to
  // restore after control.
  tempAtkTime = currentAtkCd = GetRandomAtkCd();
  myStatusC->DoAtkAni(true);
}

// Runs after Decide, and for a steered hero as well. It clears a target that is gone or may no
// longer be struck, and turns a hero who is not steered.
void AttackTriggerC::WatchTarget() {
  StatusC& hero = *myStatusC;
  if (!followTarget || !hero.CanStrike(*followTarget)) {
    DropTarget();
    isInAtkRange = false;
    if (!hero.isInController) hero.DoIdleAni();
    return;
  }
  const Vec3 there = followTarget->Position();
  if (!hero.isInController)
    isInAtkRange ? SetFacingDirection(there.x - hero.Position().x) : UpdateMovementFacing(there);
  // With a range of 4 a target at 5 is kept and one at 6.5 starts a new search. This gives the
  // steered hero a nearer target, since Decide does not run for him.
  if (glm::distance(hero.Position(), there) > kTargetKeptUpTo * hero.totalHData.AtkRange) FindClosestEnemy();
}

bool AttackTriggerC::FindClosestEnemy() {
  StatusC& hero = *myStatusC;
  const float range = hero.totalHData.AtkRange;
  const BattleTeam enemy = Opposite(hero.FightSide());
  // On a march the sight may stay shorter than his range, so that SightOnMarch can make him pass
  // enemies by.
  if (!areaBattleMode) searchRange = std::max(searchRange, range);
  DropTarget();
  isInAtkRange = false;

  const Ref<StatusC> chosen = Battle().isAtkCastle ? TargetAtCastle(enemy) : TargetInTheOpen(enemy);
  if (!chosen) return false;
  isInAtkRange = IsInRange(*chosen);
  // Must precede the list, which takes the side to look for from the target. Out of range the list
  // stays empty.
  followTarget = hero.myTarget = chosen;
  if (isInAtkRange && hero.HasMultiTargetAttack()) ListTargetsInRange();
  // Any target ends the march, even one out of range, and the sight becomes kSightInFight whatever
  // it was before.
  ExitAreaBattleModeAfterEnemyFound();
  return isInAtkRange;
}

bool AttackTriggerC::IsInRange(const StatusC& other) const {
  // Height counts here, unlike in the distance on the ground that AIsetC uses.
  return glm::distance(myStatusC->Position(), other.Position()) <= myStatusC->totalHData.AtkRange;
}

Ref<StatusC> AttackTriggerC::TargetInTheOpen(BattleTeam enemy) const {
  const Ref<StatusC> nearest = NearestUnit(enemy, myStatusC->Position(), searchRange);
  // With a range of 3 an enemy at 2 is taken. If the nearest is at 5, he goes for the oldest in
  // sight, though it may stand at 9.
  return !nearest || IsInRange(*nearest) ? nearest : OldestUnit(enemy, myStatusC->Position(), searchRange);
}

// Until a building has fallen only a nearer unit in range draws him from the oldest in sight; then units come first.
Ref<StatusC> AttackTriggerC::TargetAtCastle(BattleTeam enemy) const {
  const Vec3 place = myStatusC->Position();
  if (Battle().canAtkInCastleEnemy > 0) return NearestUnitOrElseBuilding(enemy, place, searchRange);
  Ref<StatusC> chosen;
  float best = 0;
  for (const Ref<StatusC>& other : UnitsWithin(enemy, place, searchRange)) {
    const float distance = glm::distance(place, other->Position());
    // The first entry is taken at any distance, a building too; a later one must be in range and
    // closer than the best so far. With a range of 5, a first unit at 10 gives way to one at 4,
    // and that to one at 3.
    if (chosen && (distance >= best || !IsInRange(*other))) continue;
    if (!chosen || !other->isBuild) chosen = other;
    best = distance;
  }
  return chosen;
}

// Nearest first; buildings only when there is nothing else.
void AttackTriggerC::ListTargetsInRange() {
  const Vec3 place = myStatusC->Position();
  fenlieTargetList = UnitsWithin(followTarget->FightSide(), place, myStatusC->totalHData.AtkRange);
  const auto isBuilding = [](Ref<StatusC> unit) { return unit->isBuild; };
  // An empty list passes the test as well and is left alone.
  if (!std::ranges::all_of(fenlieTargetList, isBuilding)) std::erase_if(fenlieTargetList, isBuilding);
  // A stable sort keeps the found order among targets at equal distance.
  std::ranges::stable_sort(fenlieTargetList, {},
                           [&](Ref<StatusC> unit) { return glm::distance(place, unit->Position()); });
}

void AttackTriggerC::ExitAreaBattleModeAfterEnemyFound() {
  areaBattleMode = battleMovementStopped_ = false;
  searchRange = kSightInFight;
}

// March walks only with isInAiMove set, so it is raised here whatever the mode was before.
void AttackTriggerC::SetAreaBattleMode() {
  HoldForMarch();
  searchRange = SightOnMarch().value_or(searchRange);
  isInAiMove = true;
  isInAtkRange = hasLoggedMarch_ = false;
  xunluTime_ = kRepathInterval;
}

void AttackTriggerC::PrepareAreaBattleMovement() {
  Agent* agent = myStatusC->UsableAgent();
  if (!areaBattleMode || !agent) return;
  // The mesh may end long before the march does.
  areaBattleDestination =
      SceneMesh().Nearest(areaBattleDestination, kMarchLength, agent->areas).value_or(areaBattleDestination);
  // He is halted first and gets his way while standing; StartAreaBattleMovement releases the
  // agent.
  myStatusC->Halt();
  agent->SetDestination(areaBattleDestination);
}

void AttackTriggerC::StartAreaBattleMovement() {
  if (Agent* agent = myStatusC->UsableAgent(); agent && areaBattleMode) agent->SetStopped(false);
}

void AttackTriggerC::March() {
  StatusC& hero = *myStatusC;
  // The flag is used up only by a defender, so each march logs its lines once.
  const bool logs = hero.isPvpDefend && !std::exchange(hasLoggedMarch_, true);
  if (logs) LogMessage("MoveToAreaBattleDestination1");
  // A defender marches on even when no enemy units are left.
  if (!areaBattleMode || hero.isBuild || (!hero.isPvpDefend && HasNoEnemyUnits())) return StopBattleMovement();
  if (logs) LogMessage("MoveToAreaBattleDestination2");
  // He still walks in this step. In the next one areaBattleMode is off, and StopBattleMovement
  // takes effect because the call here has cleared its flag.
  if (IsMarchOver(kPastLastEnemy)) ExitAreaBattleModeAfterEnemyFound();
  if (!isInAiMove) return;
  hero.SetDestination(areaBattleDestination);
  hero.DoMoveAni();
  UpdateMovementFacing(areaBattleDestination);
}

void AttackTriggerC::SetFacingDirection(float directionX) {
  // Small differences are ignored, so he does not flicker from side to side above or below his
  // target.
  if (std::abs(directionX) > 0.1f) myStatusC->Face(directionX);
}

void AttackTriggerC::UpdateMovementFacing(Vec3 destination) {
  Agent* agent = myStatusC->UsableAgent();
  const Vec3 velocity = agent ? agent->Velocity() : Vec3(0);
  // A moving hero looks where he is going, which may lead away from the goal on a detour; at a
  // standstill he looks towards the goal.
  SetFacingDirection(glm::dot(velocity, velocity) > 0.001f ? velocity.x : destination.x - myStatusC->Position().x);
}

}  // namespace ember
