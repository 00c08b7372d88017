// The world is seen by one orthographic camera, which looks along its object's forward axis; scenes turn it by 45°
// about x, to look down. The screen is the canvas, so screen points are canvas units.
#pragma once

#include "engine/draw/paint.h"
#include "engine/object/object.h"
#include "engine/space/ray.h"

namespace ember {

class Camera : public Component {
 public:
  // The oldest running camera. There may be none.
  static Ref<Camera> Main();

  // x and y on the screen, z the depth in front of the camera.
  Vec3 ToScreen(Vec3 worldPoint) const;
  Vec3 ToWorld(Vec3 screenPointWithDepth) const;
  Ray RayAt(Vec2 screenPoint) const;
  Vec3 Right() const { return Owner().Right(); }
  Vec3 Up() const { return Owner().Up(); }
  // Canvas units that one world unit covers.
  float Zoom() const;

  // The object's x and y on the screen: standing towards the camera with its scale, or lying as it is turned.
  Plane UprightPlane(const Object& object) const;
  Plane LyingPlane(const Object& object) const;

  void OnEnabled() override;
  void OnDisabled() override;

  EMBER_FIELDS(size, background)

  float size = 5;  // world units from the middle of the screen to its top
  Color background = Color::Hex(0);
};

}  // namespace ember
