// The march of a troop. Its goal is the farthest point straight ahead that it can really reach; when it is held up, it
// asks for the way again, but not every frame.
#include <algorithm>

#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "engine/time/clock.h"
#include "game/combat/ai/ai_set.h"

namespace ember {
namespace {

// From far to near, since the first share that can be reached is taken.
constexpr std::array kSharesOfMarch = {1.f, 0.8f, 0.6f, 0.4f, 0.2f, 0.1f};
// How far from the wanted point the mesh may offer a substitute.
constexpr float kGoalReach = 8;
constexpr float kBlockedRepathTime = 0.35f;
constexpr float kRepathInterval = 0.25f;
constexpr float kPastLastEnemy = 5;

}  // namespace

// The order matters: HoldForMarch puts the agent on the mesh and halts it, and the goal is
// measured from startPos, so both come before the goal is sought. Clearing march_ later would
// forget the goal again. The timer at 1 makes the first step search.
void AIsetC::SetAreaBattleMode() {
  HoldForMarch();
  startPos = Owner().Position();
  march_ = {};
  TryResolveAreaBattleDestination();
  SetSight(SightOnMarch().value_or(detectRange));
  leash_ = Leash::None;
  findEnemyCdTime_ = 1;
  followState = AIState::Moving;
}

// Shares are measured from where the march began, the way from where the unit stands now, so a
// retry on the road tries the same row of points. With a march of 100 they lie at 100, 80, 60, 40,
// 20 and 10. On failure the earlier goal is left untouched.
bool AIsetC::TryResolveAreaBattleDestination() {
  const Agent* agent = myStatusC->UsableAgent();
  if (!agent) return false;
  const Vec3 way = kRight * (kMarchLength * MarchDirection(myStatusC->myTeam));
  for (const float share : kSharesOfMarch) {
    const std::optional<Vec3> goal = SceneMesh().Nearest(startPos + way * share, kGoalReach, agent->areas);
    if (!goal) continue;
    const WalkPath path = SceneMesh().FindPath(Owner().Position(), *goal, agent->areas);
    // A partial path would end at an obstacle, and one with fewer than two corners has no stretch
    // to walk.
    if (path.state != PathState::Complete || path.corners.size() < 2) continue;
    areaBattleDestination = *goal;
    return march_.goalKnown = true;
  }
  return false;
}

bool AIsetC::RequestMarchPath(Agent& agent) {
  agent.DropPath();
  march_.blockedTime = 0;
  // If the agent refuses, the goal is forgotten as well, so March looks for another one.
  return march_.goalKnown = march_.pathRequested = agent.SetDestination(areaBattleDestination);
}

// The agent is stopped before it gets its path, so the way is ready while the unit still stands;
// StartAreaBattleMovement lets it go.
void AIsetC::PrepareAreaBattleMovement() {
  Agent* agent = myStatusC->UsableAgent();
  if (!areaBattleMode || !agent || !(march_.goalKnown || TryResolveAreaBattleDestination())) return;
  agent->SetStopped(true);
  RequestMarchPath(*agent);
}

void AIsetC::StartAreaBattleMovement() {
  if (!march_.pathRequested) PrepareAreaBattleMovement();
  // Without a path the agent stays stopped.
  if (Agent* agent = myStatusC->UsableAgent(); agent && march_.pathRequested) agent->SetStopped(false);
}

void AIsetC::March() {
  StatusC& unit = *myStatusC;
  if (IsMarchOver(kPastLastEnemy)) {
    // The march ends and the unit stands down in this same step.
    areaBattleMode = false;
    SetSight(kSightInFight);
  }
  if (!areaBattleMode || unit.isBuild) return StandDown();
  Agent* agent = unit.UsableAgent();
  if (!agent) return unit.DoIdleAni();

  followState = AIState::Moving;
  agent->SetStopped(false);
  march_.repathCooldown -= Clock::Delta();
  if (!march_.goalKnown) {
    // Seeking a goal can take several path searches, so it is tried four times a second at most.
    if (march_.repathCooldown <= 0) {
      march_.repathCooldown = kRepathInterval;
      TryResolveAreaBattleDestination();
    }
    return unit.DoIdleAni();
  }
  // The agent may have been sent elsewhere meanwhile, so its destination is compared with the goal
  // and the way is asked for again when they differ.
  const bool onItsWay = march_.pathRequested && glm::distance(agent->Destination(), areaBattleDestination) <= 0.1f;
  if (onItsWay || RequestMarchPath(*agent)) RefreshAreaBattlePathWhenBlocked(*agent);
  // Read again here, because the refresh above may have given up the path.
  march_.pathRequested ? unit.DoMoveAni() : unit.DoIdleAni();
}

void AIsetC::RefreshAreaBattlePathWhenBlocked(Agent& agent) {
  // Until the answer is there, standing still is no sign of being blocked.
  if (agent.IsPathPending()) return;
  // A unit at its goal stands still too and must not count as blocked. A stopping distance of 1
  // gives a reach of 1.3, one of 0 gives 0.5.
  if (PlanarDistance(Owner().Position(), areaBattleDestination) <= std::max(agent.stoppingDistance + 0.3f, 0.5f)) {
    march_.blockedTime = 0;
    return;
  }
  // One step of real movement sets the count back to zero.
  march_.blockedTime = glm::length(agent.Velocity()) <= 0.1f ? march_.blockedTime + Clock::Delta() : 0;
  const bool hasWay = agent.Path() == PathState::Complete;
  // With a complete way the unit must have stood for 0.35 seconds; without one only the cooldown
  // holds it back.
  if (march_.repathCooldown > 0 || (hasWay && march_.blockedTime < kBlockedRepathTime)) return;
  march_.repathCooldown = kRepathInterval;
  if (hasWay || TryResolveAreaBattleDestination()) {
    RequestMarchPath(agent);
  } else {
    // The cooldown survives the reset, or March would seek a goal again in the very next step.
    march_ = {.repathCooldown = kRepathInterval};
  }
}

}  // namespace ember
