#pragma once

#include "engine/object/object.h"

namespace ember {

// Keeps its widget over a point of an object of the world, and destroys the widget when that object is gone.
class PointFollower : public Component {
 public:
  // The widget stands there at once.
  void Follow(Ref<Object> target);

  void LateStep() override;

  EMBER_FIELDS(target_, offset)

  Vec3 offset{0};  // from the object's place, in the world

 private:
  Ref<Object> target_;
};

}  // namespace ember
