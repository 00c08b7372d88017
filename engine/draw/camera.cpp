/*
 * Maps points between the world and the canvas. ToScreen turns a point into the camera's axes,
 * scales x and y by Zoom and moves the origin to the middle of the canvas; ToWorld undoes these
 * steps in reverse order. Cameras join a shared set while enabled, and Main takes its first.
 */
#include "engine/draw/camera.h"

#include <set>

#include "engine/base/immortal.h"
#include "engine/object/types.h"

namespace ember {
namespace {

struct RunningCameras : std::set<Ref<Camera>> {};  // oldest first

const RegisterComponent<Camera> kRegistered("Camera");

}  // namespace

Ref<Camera> Camera::Main() {
  const auto& cameras = Immortal<RunningCameras>();
  return cameras.empty() ? Ref<Camera>() : *cameras.begin();
}

void Camera::OnEnabled() { Immortal<RunningCameras>().insert(this); }
void Camera::OnDisabled() { Immortal<RunningCameras>().erase(this); }

// The size is half the visible height: on a canvas 1080 high, size 5 gives 108 units for each
// world unit.
float Camera::Zoom() const { return CanvasSize().y / (2 * size); }

Vec3 Camera::ToScreen(Vec3 worldPoint) const {
  const Vec3 seen = glm::conjugate(Owner().Rotation()) * (worldPoint - Owner().Position());
  return {CanvasSize() / 2.f + Vec2(seen) * Zoom(), seen.z};
}

Vec3 Camera::ToWorld(Vec3 screenPointWithDepth) const {
  // Depth is not divided, as it stays in world units both ways.
  const Vec3 seen{(Vec2(screenPointWithDepth) - CanvasSize() / 2.f) / Zoom(), screenPointWithDepth.z};
  return Owner().Position() + Owner().Rotation() * seen;
}

Ray Camera::RayAt(Vec2 screenPoint) const { return {ToWorld({screenPoint, 0}), Owner().Forward()}; }

Plane Camera::UprightPlane(const Object& object) const {
  const Vec3 scale = object.Scale() * Zoom();
  return {ToScreen(object.Position()), {scale.x, 0}, {0, scale.y}};
}

Plane Camera::LyingPlane(const Object& object) const {
  const Quat toView = glm::conjugate(Owner().Rotation());
  return {ToScreen(object.Position()), toView * object.Axes()[0] * Zoom(), toView * object.Axes()[1] * Zoom()};
}

}  // namespace ember
