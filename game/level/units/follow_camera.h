#pragma once

#include "engine/object/object.h"

namespace ember {

// On the main camera: it glides after the hero on a map. It is stored switched off, and switches itself off when its
// target is gone.
class FollowCamera : public Component {
 public:
  // That of the main camera; none when it has none.
  static Ref<FollowCamera> Main();

  void OnStart() override;
  void Step() override;

  EMBER_FIELDS(target, offset, speed)

  Ref<Object> target;
  Vec3 offset{0};
  float speed = 2;  // the share of the gap that it closes in a second
};

}  // namespace ember
