// The sound of a press. The kit's styles bring the usual one along; any other widget sounds only with this component,
// which can also give another clip, or with the empty name none.
#pragma once

#include <string>

#include "engine/ui/control.h"

namespace ember {

class SignClickSound : public Component, public GestureListener {
 public:
  static constexpr const char* kUsualClip = "yisell";
  // For Control::AnyClicked.
  static void PlayFor(Control& control);

  void OnClick() const;
  bool Takes(const Gesture& gesture) const override {
    return gesture.IsPrimary() && gesture.kind == GestureKind::Click;
  }
  void OnGesture(const Gesture&) override;

  EMBER_FIELDS(soundName)

  std::string soundName = kUsualClip;
};

}  // namespace ember
