/*
 * Projects the far end to the screen and spans the sprite's unit square between the plane's origin
 * and that point.
 */
#include "engine/draw/world_line.h"

#include "engine/draw/camera.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<WorldLine> kRegistered("WorldLine");

}  // namespace

void WorldLine::Draw(Paint& paint, const Plane& plane, float alpha) const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec2 along = Vec2(camera->ToScreen(End())) - plane.origin;
  // Below one screen unit there is hardly a direction, and normalizing a zero vector gives NaN.
  if (glm::length(along) < 1) return;
  const Vec2 across = glm::normalize(Vec2(-along.y, along.x)) * width * plane.Scale();
  paint.AddSprite(sprite, {plane.origin, along, across}, {{0, -0.5f}, {1, 0.5f}},
                  {color.WithAlpha(color.a * alpha), blend});
}

}  // namespace ember
