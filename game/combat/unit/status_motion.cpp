// What is seen of a unit's doing: its figure, the way it faces, its agent, and the states that start its clips.
#include <utility>

#include "engine/base/log.h"
#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/dye.h"
#include "engine/draw/figure/figure.h"
#include "engine/space/agent.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/depth_sorter.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

// Keeps a unit's figure, facing and agent in step with what it is doing. The Do methods check
// whether a change is allowed and then mostly go through EnterState, which records myAniType,
// swaps the moving figure and fires the animator's trigger. Since those checks read myAniType, a
// skill or a blow holds off other actions until something sets the state back. The facing lives in
// forward_ and is copied to the figures by MirrorFigures, while the agent is used only where
// UsableAgent or WalksByAgent allows it.
constexpr int kHeroLayer = 10;
constexpr int kWalkingPriority = 50;
constexpr int kStandingPriority = 20;
constexpr Color kBlueCloth = Color::Hex(0x3c8ce8), kRedCloth = Color::Hex(0xd8342a);

// Where both sides field the same creatures, only this tells them apart. A hero is known by his own colours.
void WearSide(const StatusC& unit) {
  if (unit.isHero || !unit.model) return;
  unit.model->Owner().GetOrAdd<Dye>()->color = unit.myTeam == BattleTeam::BlueTeam ? kBlueCloth : kRedCloth;
}

}  // namespace

void StatusC::JoinSide(BattleTeam side) {
  // Must come before WearSide, which picks the cloth by myTeam.
  myTeam = side;
  Owner().SetTag(TagOf(side));
  Face(MarchDirection(side));
  WearSide(*this);
}

Ref<AniToEvent> StatusC::ChangeModel(std::string_view icon, int creatureId) {
  const Ref<Object> figure = Instantiate(Battle().GetUnitPrefab(icon, creatureId), {Owner()});
  // Without a figure the present model stays in use and the caller gets an empty reference.
  if (!figure) return {};
  const Ref<AniToEvent> relay = figure->Get<AniToEvent>();
  GetNewModelInfo(relay);
  return relay;
}

void StatusC::GetNewModelInfo(Ref<AniToEvent> relay) {
  model = relay;
  animator = relay ? relay->Owner().Get<Animator>() : nullptr;
  // An empty relay clears model and animator, but the shot and the clips of the last model remain.
  if (!relay) return;
  attackPrefab = relay->attackPrefab;
  atkClip = relay->atkClip;
  dieClip = relay->dieClip;
  // A new figure knows nothing of forward_ yet, so it is mirrored and dyed at once.
  MirrorFigures();
  WearSide(*this);
  SortFigure(relay->Owner());
}

void StatusC::SortFigure(const Object& figure) {
  // The first match wins: a hero that is also a boss is sorted as a boss.
  const RendenrType type = isBuild  ? RendenrType::Building
                           : isBoss ? RendenrType::Boss
                           : isHero ? RendenrType::Hero
                                    : RendenrType::Troop;
  if (const auto sorter = Owner().Get<RendenrSort>()) sorter->SetSkeleton(figure.Get<Figure>(), type);
}

Ref<Figure> StatusC::GetSkeletonAnimator() const { return model ? model->Owner().Get<Figure>() : nullptr; }

Vec3 StatusC::AttackPoint() const { return model ? model->AttackPoint() : Position() + kUp * 0.6f; }

// Changes only the mirroring, not the owner's rotation as TurnTo does; 0 counts as left.
void StatusC::Face(float directionX) {
  forward_ = directionX > 0 ? kRight : -kRight;
  MirrorFigures();
}

void StatusC::TurnTo(Vec3 direction) {
  direction = Direction({direction.x, 0, direction.z});
  if (direction == Vec3(0)) return;
  forward_ = direction;
  Owner().SetRotation(RotationTowards(direction));
  // A unit going almost straight up or down the field keeps its side; otherwise x wavering between
  // -0.005 and 0.005 would flip the figure back and forth.
  if (std::abs(direction.x) > 0.01f) MirrorFigures();
}

void StatusC::MirrorFigures() {
  // The hidden one of the two hero figures is mirrored too, so it already faces the right way when
  // ShowMovingFigure swaps them.
  for (const Ref<Object> shown : {model ? Ref(model->Owner()) : nullptr, heroModel, moveChangeModel}) {
    if (const auto figure = shown ? shown->Get<Figure>() : nullptr) figure->scaleX = forward_.x < 0 ? -1 : 1;
  }
}

void StatusC::ShowMovingFigure(bool moving) {
  if (!isDracula || !heroModel || !moveChangeModel) return;
  heroModel->SetActive(!moving);
  moveChangeModel->SetActive(moving);
  SortFigure(moving ? *moveChangeModel : *heroModel);
}

void StatusC::ReturnToStart() {
  if (myAgent) {
    // The agent is off while the owner is put back; in a reset SetFlyOrLand decides afterwards
    // whether it comes on again.
    myAgent->SetEnabled(false);
    AgentChange(true);
  }
  Owner().SetPosition(StartPositoin);
  Owner().SetLocalAngles(StartAngle);
  Face(MarchDirection(myTeam));
}

// On the board nobody walks: agents would push each other off their cells.
void StatusC::SetFlyOrLand() {
  // Off until the areas have been chosen. With battleFlyingNavMeshEnabled false the method returns
  // early and the agent stays off.
  if (myAgent) myAgent->SetEnabled(false);
  isfly = flyOrLand == 1;
  if (isHero) Owner().SetLayer(kHeroLayer);
  ApplyCurrentNavMeshArea();
  if (!battleFlyingNavMeshEnabled) return;
  if (isHero) Battle().SitPlace(isfly, Owner(), Position());
  if (myAgent) myAgent->SetEnabled(WalksByAgent());
}

bool StatusC::WalksByAgent() const {
  if (myCamp == CampTeam::TowerDefense) return false;
  const auto trigger = Owner().Get<AttackTriggerC>();
  // Troops always walk by agent here. A hero with an attack trigger does so only while the AI
  // moves him, and under isPlayerAiMove only if he does not fly.
  return !isHero || !trigger || trigger->isInAiMove || (Battle().isPlayerAiMove && !isfly);
}

void StatusC::ApplyCurrentNavMeshArea() {
  if (myAgent) myAgent->areas = isfly && battleFlyingNavMeshEnabled ? kFlyingArea : kWalkingArea;
}

void StatusC::SetBattleFlyingNavMeshEnabled(bool enabled) {
  battleFlyingNavMeshEnabled = enabled;
  ApplyCurrentNavMeshArea();
}

Agent* StatusC::UsableAgent() const { return myAgent && myAgent->IsOnMesh() ? myAgent.Get() : nullptr; }

void StatusC::SetDestination(Vec3 position) {
  // The exchange lets this through once, until ResetStatus clears the flag.
  if (isPvpDefend && !std::exchange(hasLoggedWay_, true)) LogMessage("SetDestination");
  Agent* agent = UsableAgent();
  if (!agent) return;
  // A new destination also lifts an earlier Halt, except during a flinch, when the unit must not
  // walk against the push.
  agent->SetStopped(flinch);
  agent->SetDestination({position.x, Position().y, position.z});
}

// Drops the path only; Halt also stops the agent and takes away its speed.
void StatusC::Stand() {
  if (myAgent) myAgent->DropPath();
}

void StatusC::Halt() {
  Agent* agent = UsableAgent();
  if (!agent) return;
  agent->SetStopped(true);
  agent->SetVelocity(Vec3(0));
  agent->DropPath();
}

void StatusC::AgentChange(bool givesWay) {
  if (myAgent) myAgent->priority = givesWay ? kWalkingPriority : kStandingPriority;
}

void StatusC::EnterState(AniStatus state, std::string_view trigger) {
  myAniType = state;
  ShowMovingFigure(state == AniStatus::move);
  // Outside a fight moving and standing are recorded in myAniType without firing a trigger.
  const bool keepsItsClip = isOutGameUnit && (state == AniStatus::move || state == AniStatus::idle);
  if (animator && !keepsItsClip) animator->SetTrigger(trigger);
}

void StatusC::DoSkillAni() {
  if (isDead) return;
  EnterState(AniStatus::skill, "UseMagic");
  if (skillWindow) skillWindow->DoMagic();
}

// Who has no clip to wait for strikes at once.
void StatusC::DoAtkAni(bool asHero) {
  if (isBuild && myCamp != CampTeam::TowerDefense) return;
  const auto follower = Owner().Get<AIfriendC>();
  const bool animated = !isBuild && (!isOutGameUnit || (follower && follower->isFuYouZhiXin));
  // A blow under way is not begun again; AtkBaseNear sets the state back to idle and so frees the
  // next one.
  if (animated && (myAniType == AniStatus::atk || myAniType == AniStatus::skill)) return;
  Battle().RequestAttackSound(atkClip, 1, 0.05f);
  if (animated) EnterState(AniStatus::atk, "ToAtk");
  if (!animated || !animator) {
    // With no clip to raise the hit moment, the event is sent from here.
    Owner().Send("AtkNearEvent");
  } else if (!asHero && !isfly) {
    AgentChange(false);
  }
}

void StatusC::DoMoveAni() {
  // Entangled units cannot set off, though DoIdleAni still lets them stand.
  if (isBuild || isDead || inChanRaoBuffs != 0) return;
  if (myAniType == AniStatus::move || myAniType == AniStatus::skill) return;
  EnterState(AniStatus::move, "ToWalk");
  if (!isHero && !isfly) AgentChange(true);
}

void StatusC::DoHurtAni() {
  // Unlike moving and standing, being hurt breaks into a skill or a blow as well.
  if (!isBuild) EnterState(AniStatus::hurt, "ToHurt");
}

void StatusC::DoIdleAni() {
  if (isBuild || isDead || myAniType == AniStatus::idle || myAniType == AniStatus::skill) return;
  EnterState(AniStatus::idle, "ToIdle");
  if (!isHero && !isfly) AgentChange(false);
}

}  // namespace ember
