#pragma once

#include "engine/draw/drawable.h"

namespace ember {

// A sprite stretched from its object's place to another point of the world, its right side at that end.
class WorldLine : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;
  // In the world. A line that follows something answers for itself.
  virtual Vec3 End() const { return Owner().ToWorld(end); }

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, sprite, end, width, blend);
  }

  Sprite sprite = nullptr;
  Vec3 end = kForward;  // both in the object's own units
  float width = 0.2f;
  Blend blend = Blend::Normal;
};

}  // namespace ember
