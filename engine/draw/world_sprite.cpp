/*
 * Turns a sprite's size, pivot and density into a box on a plane, and hands it to the painter
 * whole or for tiling.
 */
#include "engine/draw/world_sprite.h"

#include "engine/draw/camera.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<WorldSprite> kRegistered("WorldSprite");

}  // namespace

Box WorldSprite::Area() const {
  if (!sprite) return {};
  const Edges& out = sprite->out;
  const Vec2 own = (sprite->size - Vec2(out.left + out.right, out.top + out.bottom)) / density;
  const Vec2 shown = size == Vec2(0) ? own : size;
  // With pivot (0.5, 0), a size of 2 by 3 reaches from (-1, 0) to (1, 3).
  return {-pivot * shown, (1.f - pivot) * shown};
}

void WorldSprite::Draw(Paint& paint, const Plane& plane, float alpha) const {
  const Ref<Camera> camera = lying && !Owner().IsOnCanvas() ? Camera::Main() : Ref<Camera>();
  const Plane own = camera ? camera->LyingPlane(Owner()) : plane;
  // Slices and tiles are measured in units of the drawing.
  const Plane drawing{own.origin, own.x / density, own.y / density};
  // The axes were divided by density, so the box is multiplied by it and covers the same place.
  const Box area{Area().min * density, Area().max * density};
  const Brush brush{color.WithAlpha(color.a * alpha), blend, grey};
  if (tiled) return paint.AddTiled(sprite, drawing, area, brush);
  paint.AddSprite(sprite, drawing, area, brush);
}

}  // namespace ember
