#include "game/combat/hero/example_actor.h"

#include <utility>

#include "engine/draw/figure/animator.h"
#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/space/queries.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/touch_button.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/battle_scene.h"
#include "game/core/build_settings.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"

namespace ember {
namespace {

const RegisterComponent<ExampleActor> kRegistered("ExampleActor");

constexpr std::array kSkillKeys{Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6};
constexpr std::array kTroopKeys{Key::Digit7, Key::Digit8, Key::Digit9};

// Counts the frame, and answers whether a whole period has gone by.
bool IsDue(float& timer, float period) {
  timer += Clock::Delta();
  if (timer < period) return false;
  timer = 0;
  return true;
}

constexpr int kWallLayer = 11;
constexpr float kBodyRadius = 0.5f;
constexpr float kSlideAngles[] = {0, 20, -20, 40, -40, 60, -60, 80, -80};

bool TouchesWall(Vec3 place) {
  return !FindOverlaps(place + kUp * kBodyRadius, kBodyRadius, {.layers = MaskOf(kWallLayer), .skipTriggers = true})
              .empty();
}

// The part of a step that walls leave: he slides along them. Whoever stands in one may walk out.
Vec3 StepAlongWalls(Vec3 place, Vec3 step) {
  if (TouchesWall(place)) return step;
  for (const float angle : kSlideAngles) {
    const Vec3 turned = RotationOf({0, angle, 0}) * step * std::cos(glm::radians(angle));
    if (!TouchesWall(place + turned)) return turned;
  }
  return Vec3(0);
}

}  // namespace

void ExampleActor::InitStart(Object& hero) {
  CancelManualSkillTargeting();
  myStatus_ = hero.Get<StatusC>();
  Show(inputMove, !IsSteam());
  Show(troopCanceller, false);
  InitSkillsButton();
  InitTroopsButton();
}

void ExampleActor::ResetPosition() { myStatus_->Owner().SetPosition(kUp); }

void ExampleActor::LetGo() {
  EndPlacing();
  CancelManualSkillTargeting();
}

// The game is slow while the player aims, and a disabled component would miss the release that ends it.
void ExampleActor::OnDisabled() { LetGo(); }

Vec3 ExampleActor::CheckOutSide(Vec3 place) {
  const float x = std::clamp(place.x, -29.f, 31.f);
  const float depth = 18 + (30 - std::abs(x - 1)) / 1.76f;
  return {x, place.y, std::clamp(place.z, -depth, depth)};
}

bool ExampleActor::TakesOrders() { return Battle().IsFighting() && Clock::Scale() > 0; }

void ExampleActor::Show(Ref<Object> object, bool shown) {
  if (object) object->SetActive(shown);
}

void ExampleActor::Tint(const Object& marker, bool cancels) const {
  if (const Ref<Drawable> picture = marker.GetBelow<Drawable>()) {
    picture->color = cancels ? cannotCastColor : canCastColor;
  }
}

void ExampleActor::Bind(Handlers<int>& handlers, std::function<void(ExampleActor&, int)> call) {
  handlers.Clear();
  handlers.Add([self = Ref(this), call](int index) {
    if (self) call(*self, index);
  });
}

Ref<Object> ExampleActor::HolderOf(const TouchButton& button) {
  const Ref<Object> parent = button.Owner().Parent();
  return parent ? parent->Parent() : parent;
}

bool ExampleActor::IsOutOfHand() const {
  if (!myStatus_) return true;
  const StatusC& hero = *myStatus_;
  return hero.isDead || hero.isMeihuo || hero.isKongju || hero.stun || hero.mabi;
}

void ExampleActor::Step() {
  if (IsOutOfHand()) CancelManualSkillTargeting();
  if (IsOutOfHand() || myStatus_->myAniType == AniStatus::skill) {
    Show(dirMarker, false);
    MoveSkillMarker();  // the next order can be aimed before this cast is done
    MoveTroopMarker();
    return ReadKeys(false);
  }
  if (IsDue(boundCheckTime_, 0.5f)) {
    const Vec3 inside = CheckOutSide(myStatus_->Position());
    if (inside != myStatus_->Position()) myStatus_->Owner().SetPosition(inside);
  }
  Steer();
  ReadKeys(true);
  MoveSkillMarker();
  MoveTroopMarker();
  UpdateCooldown();
}

void ExampleActor::Steer() {
  const Ref<TouchButton> stick = inputMove ? inputMove->Get<TouchButton>() : Ref<TouchButton>();
  const bool byStick = TakesOrders() && stick && stick->IsHeld();
  const bool byKeys = TakesOrders() && !byStick && Input::AnyKeyHeld();
  myStatus_->isInController = byStick || byKeys;
  Vec3 input(0);
  if (byStick) input = stick->Direction();
  if (byKeys) input = {Input::AxisValue(Axis::Horizontal), 0, Input::AxisValue(Axis::Vertical)};
  const bool moves = input != Vec3(0);
  if (byStick || (moves && Battle().isPlayerAiMove)) SwitchAutoMoveOff();
  if (moves) Walk(input);
  if (std::exchange(wasWalking_, moves) && !moves) myStatus_->DoIdleAni();
  Show(dirMarker, moves);
  if (!moves || !dirMarker) return;
  dirMarker->SetPosition(myStatus_->Position() + input);
  dirMarker->SetRotation(RotationTowards(input));
}

void ExampleActor::Walk(Vec3 input) {
  StatusC& hero = *myStatus_;
  // A fight sets him marching whether auto-move is on or not. His agent would pull against the player, and his own
  // soldiers would hem it in.
  const Ref<AttackTriggerC> trigger = hero.Owner().Get<AttackTriggerC>();
  if (trigger) trigger->ChangeToNoAi();
  hero.TurnTo(input);
  const bool isEntangled = hero.inChanRaoBuffs > 0;
  const Vec3 step = input * hero.totalHData.Move * Clock::Delta();
  if (!isEntangled) {
    const Vec3 from = hero.Position();
    hero.Owner().SetPosition(CheckOutSide(from + (hero.isfly ? step : StepAlongWalls(from, step))));
  }
  if (isEntangled && input.x == 0) return;

  hero.DoMoveAni();
  if (trigger) trigger->tempAtkTime = 0.1f;
  // A clip that ran out may have left the figure standing while the state still says that it walks.
  if (hero.myAniType != AniStatus::move || !IsDue(inAniChangeTime_, 0.1f)) return;
  if (hero.isDracula || !hero.animator || hero.animator->CurrentClip() != "idle") return;
  hero.myAniType = AniStatus::idle;
  hero.DoMoveAni();
}

void ExampleActor::SwitchAutoMoveOff() {
  Battle().isPlayerAiMove = false;
  Battle().ChangeToNoAi();
  Preferences::SetInt(PreferenceKey::kHeroMovesByHimself, 0);
  SendEvent(UINotifEnum::SHOW_GAME_FIGHT_ZI_DONG_BTN);
}

// Letting go of a troop key counts even when the hero cannot act, or the game would stand still for good.
void ExampleActor::ReadKeys(bool canAct) {
  for (int slot = 0; canAct && slot < std::ssize(kSkillKeys); ++slot) {
    if (Input::KeyPressed(kSkillKeys[slot])) OnSkillButtonPressed(slot);
    if (Input::KeyReleased(kSkillKeys[slot])) OnActivateSkill(slot);
  }
  for (int group = 0; group < std::ssize(kTroopKeys); ++group) {
    if (canAct && Input::KeyPressed(kTroopKeys[group])) OnTroopButtonPressed(group);
    if (Input::KeyReleased(kTroopKeys[group])) OnActivateTroops(group);
  }
}

}  // namespace ember
