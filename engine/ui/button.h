#pragma once

#include "engine/time/clock.h"
#include "engine/ui/control.h"

namespace ember {

class Button : public Control {
 public:
  // A handler may rebind, hide or destroy its own button.
  Handlers<> clicked;
  // After a click it takes no other for so long, where a double click would pay twice.
  float deafSeconds = 0;

  // Raises the handlers, locked or not.
  void Click() { clicked.Raise(PathOf(*this)); }

  void Fields(auto& v) {
    Control::Fields(v);
    EMBER_VISIT(v, deafSeconds);
  }

 protected:
  void OnUse(const Gesture& gesture) override {
    if (gesture.kind != GestureKind::Click || Clock::Steady() < deafUntil_) return;
    deafUntil_ = Clock::Steady() + deafSeconds;
    Click();
  }

 private:
  double deafUntil_ = 0;
};

}  // namespace ember
