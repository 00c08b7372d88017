/*
 * Decides whether a control can be used and which state it shows. OnGesture updates the pointer
 * flags before it asks IsUsable, so a locked control still notices Leave and Up. What gets past
 * that check raises the common click handlers first, if it is a click, and then reaches OnUse.
 */
#include "engine/ui/control.h"

#include "engine/base/immortal.h"
#include "engine/object/types.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

namespace ember {
namespace {

const RegisterComponent<Button> kButton("Button");

}  // namespace

bool Control::IsUsable() const {
  if (!interactable || !IsRunning()) return false;
  for (Ref<Object> object = Owner(); object; object = object->Parent()) {
    const Ref<FadeGroup> group = object->Get<FadeGroup>();
    if (group && group->IsEnabled() && !group->interactable) return false;
  }
  return true;
}

ControlState Control::ShownState() const {
  if (!showsState) return ControlState::Normal;
  // Only the control's own flag shows as locked. Below a fade group that blocks it, an unpressed
  // control shows its resting state, even with the pointer on it.
  if (!interactable) return ControlState::Locked;
  if (pressed_) return ControlState::Pressed;
  return pointed_ && IsUsable() ? ControlState::Pointed : restingState;
}

bool Control::Takes(const Gesture& gesture) const {
  using enum GestureKind;
  return gesture.IsPrimary() && (gesture.kind == Down || gesture.kind == Click || gesture.kind == Enter);
}

void Control::OnGesture(const Gesture& gesture) {
  using enum GestureKind;
  if (gesture.kind == Enter || gesture.kind == Leave) pointed_ = gesture.kind == Enter;
  if (gesture.kind == Down || gesture.kind == Up) pressed_ = gesture.kind == Down && IsUsable();
  if (!IsUsable()) return;
  if (gesture.kind == Click) AnyClicked().Raise(PathOf(*this), *this);
  OnUse(gesture);
}

Handlers<Control&>& Control::AnyClicked() { return Immortal<Handlers<Control&>>(); }

void Control::OnDisabled() { pointed_ = pressed_ = false; }

}  // namespace ember
