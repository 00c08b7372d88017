/*
 * What both kinds of marching fighters share: entering a march, judging when it is over, yielding
 * to control effects and letting go of a target. HoldForMarch opens a march with a rough goal that
 * the derived class then fits to the mesh. StopBattleMovement closes it and works once, until
 * battleMovementStopped_ is cleared again.
 */
#include "game/combat/ai/marcher.h"

#include "engine/base/random.h"
#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/unit_search.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

constexpr float kBlindSight = 1.2f;
constexpr float kMeshReach = 5;

}  // namespace

// An AtkCd of 2 gives a pause between 1.8 and 2.2 seconds.
float Marcher::GetRandomAtkCd() const { return myStatusC->totalHData.AtkCd * RandomFloat(0.9f, 1.1f); }

bool Marcher::HasNoEnemyUnits() const { return Battle().HasNoEnemyUnits(myStatusC->myTeam); }

void Marcher::HoldForMarch() {
  StatusC& unit = *myStatusC;
  // In tower defense the agent is left as it is, but the target is dropped and the march flags are
  // set all the same.
  if (Agent* agent = unit.myAgent.Get(); agent && unit.myCamp != CampTeam::TowerDefense) {
    agent->SetEnabled(true);
    if (!agent->IsOnMesh()) {
      // The agent is enabled first and then put on the mesh if a spot lies within 5; otherwise it
      // stays where it is.
      if (const auto place = SceneMesh().Nearest(unit.Position(), kMeshReach, agent->areas)) agent->Warp(*place);
    }
    unit.Halt();
  }
  DropTarget();
  areaBattleDestination = unit.Position() + kRight * (kMarchLength * MarchDirection(unit.myTeam));
  areaBattleMode = true;
  battleMovementStopped_ = false;
}

std::optional<float> Marcher::SightOnMarch() const {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(myStatusC->characterId);
  // Other kinds, or an unknown creature, give no answer, and the caller keeps its own sight.
  if (!creature || creature->BaseType < 1 || creature->BaseType > 3) return std::nullopt;
  return creature->BaseType == 1 ? kSightInFight : kBlindSight;
}

bool Marcher::IsMarchOver(float pastLastEnemy) const {
  const float direction = MarchDirection(myStatusC->myTeam);
  const float x = myStatusC->Position().x;
  if (direction > 0 ? x > Battle().marchBounds[1] : x < Battle().marchBounds[0]) return true;
  const Ref<StatusC> last = HindmostUnit(Opposite(myStatusC->myTeam));
  // The sign makes ahead positive for both sides. Marching right at 30 with the hindmost enemy at
  // 24 gives 6, over a limit of 5; marching left at 10 with that enemy at 16 gives 6 as well.
  // Without such an enemy only the bounds end the march.
  return last && (x - last->Position().x) * direction > pastLastEnemy;
}

// Charm and fear have sent the agent on its way themselves.
bool Marcher::IsControlled(bool held) {
  StatusC& unit = *myStatusC;
  held = held || unit.stun || unit.mabi;
  if (!held && !unit.isMeihuo && !unit.isKongju) return false;
  // A charmed or frightened unit keeps walking unless something holds it or it flinches. The
  // answer true tells the caller to leave the rest of its step out.
  if (Agent* agent = unit.UsableAgent()) agent->SetStopped(held || unit.flinch);
  held ? unit.DoIdleAni() : unit.DoMoveAni();
  return true;
}

void Marcher::StopBattleMovement() {
  if (std::exchange(battleMovementStopped_, true)) return;
  DropTarget();
  myStatusC->Halt();
  myStatusC->DoIdleAni();
}

void Marcher::DropTarget() {
  // The unit's status holds the same target, so both are cleared together.
  followTarget = myStatusC->myTarget = {};
  fenlieTargetList.clear();
}

Vec3 ApproachPoint(const StatusC& unit, const StatusC& target) {
  if (!target.isBuild || unit.isfly) return target.Position();
  // For a walker the point is moved from the building's centre towards the side he comes from.
  return target.Position() + Direction(unit.Position() - target.Position());
}

}  // namespace ember
