// What buttons, toggles, sliders and input fields share: they can be locked, and they show their state. A frame of the
// theme on the control's object changes its sprite; any other picture of it gets lighter, darker or grey.
#pragma once

#include <string>

#include "engine/base/handlers.h"
#include "engine/ui/gesture.h"

namespace ember {

enum class ControlState { Normal, Pointed, Pressed, Locked };
constexpr auto EnumNames(ControlState) { return std::array{"normal", "pointed", "pressed", "locked"}; }

// Whoever reads its object's path only when a handler fails.
inline auto PathOf(const Component& component) {
  return [&component] { return component.Owner().Path(); };
}

class Control : public Component, public GestureListener {
 public:
  bool interactable = true;
  bool showsState = true;
  ControlState restingState = ControlState::Normal;  // shown while no pointer is at it

  // Running, interactable, and below no fade group that is not.
  bool IsUsable() const;
  ControlState ShownState() const;
  // A toggle that is on, a field that has the focus.
  virtual bool IsOn() const { return false; }

  // Told of a player's click on any usable control, before the control acts.
  static Handlers<Control&>& AnyClicked();

  // Takes the primary pointer's presses and clicks, also while it is locked.
  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;
  void OnDisabled() override;

  EMBER_FIELDS(interactable, showsState, restingState)

 protected:
  // Only while it is usable.
  virtual void OnUse(const Gesture& gesture) = 0;

 private:
  bool pointed_ = false;
  bool pressed_ = false;
};

}  // namespace ember
