#pragma once

#include "engine/draw/paint.h"
#include "engine/object/object.h"

namespace ember {

// Whatever is drawn: sprites, figures, particles, images, labels. In the world the camera draws the running ones by
// their order, equal orders by age; on a canvas the canvas draws them at their place in the tree.
// A type that overrides OnEnabled, OnDisabled or OnParentChanged calls this one's too.
class Drawable : public Component {
 public:
  // `plane` is the object's own x and y: in the world upright towards the camera, with the object's scale and
  // without its rotation; on a canvas as the object lies. `alpha` comes from the fade groups above it.
  virtual void Draw(Paint& paint, const Plane& plane, float alpha) const = 0;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override;

  EMBER_FIELDS(color, order)

  Color color;
  int order = 0;  // in the world only
};

}  // namespace ember
