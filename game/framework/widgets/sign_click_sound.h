// The sound of a press. Every button and toggle makes the usual one by itself; this component gives one of them another
// clip, or with the empty name none, and lets any other widget sound.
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
