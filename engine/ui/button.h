#pragma once

#include "engine/ui/control.h"

namespace ember {

class Button : public Control {
 public:
  // A handler may rebind, hide or destroy its own button.
  Handlers<> clicked;

  // Raises the handlers, locked or not.
  void Click() { clicked.Raise(PathOf(*this)); }

 protected:
  void OnUse(const Gesture& gesture) override {
    if (gesture.kind == GestureKind::Click) Click();
  }
};

}  // namespace ember
