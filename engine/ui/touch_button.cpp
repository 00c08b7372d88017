/*
 * Follows one pointer from press to release and tells the handlers what became of it. A press on
 * an active button stores the pointer's id, and the button counts as held for as long as that is
 * set. Release and disabling both finish through End; LetGo alone finishes silently.
 */
#include "engine/ui/touch_button.h"

#include "engine/object/types.h"
#include "engine/ui/control.h"

namespace ember {
namespace {

const RegisterComponent<TouchButton> kRegistered("TouchButton");

}  // namespace

TouchButton::State TouchButton::GetState() const {
  // Asked first, so a button made unusable while held stays Pressed until it is let go.
  if (IsHeld()) return State::Pressed;
  return usable_ ? State::Active : State::Inactive;
}

void TouchButton::ShowWait(std::string text, float fill) {
  if (label) label->SetText(std::move(text));
  if (mask) mask->SetFill(fill);
}

Vec3 TouchButton::Direction() const {
  if (!IsHeld()) return Vec3(0);
  const Vec2 way = (position_ - first_) / std::max(aimRadius, 1.f);
  // Shortens but does not lengthen: with a radius of 150, a drag of 75 gives 0.5, and one of 300
  // gives 1.
  return Vec3(way.x, 0, way.y) / std::max(glm::length(way), 1.f);
}

bool TouchButton::IsOverCancelZone() const { return IsHeld() && cancelZone && cancelZone->Contains(position_); }

void TouchButton::LetGo() {
  finger_.reset();
  ShowAim();
}

void TouchButton::ShowAim() {
  if (cancelZone) cancelZone->Owner().SetActive(IsHeld());
  if (aimer) aimer->SetActive(IsHeld());
  if (!pointer) return;
  pointer->SetActive(IsHeld());
  const Vec3 way = Direction() * aimRadius;
  // Direction() puts the screen's upward part in z, so it goes back to y here.
  if (IsHeld()) pointer->SetPosition(Owner().Position() + Vec3(way.x, way.z, 0));
}

bool TouchButton::Takes(const Gesture& gesture) const {
  return gesture.IsPrimary() && (gesture.kind == GestureKind::Down || gesture.kind == GestureKind::DragStart);
}

void TouchButton::OnGesture(const Gesture& gesture) {
  // A held button is Pressed, so a second finger fails this test and is dropped below.
  if (gesture.kind == GestureKind::Down && GetState() == State::Active) {
    finger_ = gesture.pointer;
    first_ = position_ = gesture.position;
    ShowAim();
    return pressed.Raise(PathOf(*this), index);
  }
  // An empty finger_ equals no pointer, so gestures without a press end here too.
  if (finger_ != gesture.pointer) return;
  position_ = gesture.position;
  // The zone is asked before End forgets the finger; afterwards the answer would be false.
  if (gesture.kind == GestureKind::Up) return End(IsOverCancelZone() ? cancelled : released);
  ShowAim();
  if (gesture.kind == GestureKind::Drag) dragged.Raise(PathOf(*this), index);
}

void TouchButton::OnDisabled() {
  if (IsHeld()) End(cancelled);
}

void TouchButton::End(const Handlers<int>& outcome) {
  // Forgets the finger first, so a handler that disables the button does not cause a second
  // outcome.
  LetGo();
  outcome.Raise(PathOf(*this), index);
}

}  // namespace ember
