// Where a scene object stands: a placement relative to its parent, and from it one in the world, which is worked out
// when it is read. Widgets and things in the world share one tree; under a canvas a world unit is a canvas unit.
#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ember {

class Component;
class Object;

class Transform {
 public:
  Vec3 LocalPosition() const { return position_; }
  Quat LocalRotation() const { return rotation_; }
  // As they were set, also beyond a whole turn.
  Vec3 LocalAngles() const { return angles_; }
  Vec3 LocalScale() const { return scale_; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalAngles(Vec3 angles);
  void SetLocalScale(Vec3 scale);

  Vec3 Position() const { return World().position; }
  Quat Rotation() const { return World().rotation; }
  // The product of the scales up the tree.
  Vec3 Scale() const { return World().scale; }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetAngles(Vec3 angles) { SetRotation(RotationOf(angles)); }

  Vec3 Forward() const { return Rotation() * kForward; }
  Vec3 Up() const { return Rotation() * kUp; }
  Vec3 Right() const { return Rotation() * kRight; }
  // Does nothing for the object's own place.
  void LookAt(Vec3 point);

  // The object's own x, y and z in the world, scale included.
  const glm::mat3& Axes() const { return World().axes; }
  Vec3 ToWorld(Vec3 localPoint) const { return Position() + Axes() * localPoint; }
  // Along an axis of scale 0 the answer is 0.
  Vec3 ToLocal(Vec3 worldPoint) const;

 protected:
  // After a change of parent: puts the object back where it stood.
  void SetWorldPlacement(Vec3 position, Quat rotation, Vec3 scale);
  void ForgetWorldPlacement();

  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  std::vector<Component*> moveListeners_;

 private:
  struct InWorld {
    Vec3 position;
    Quat rotation;
    Vec3 scale;
    glm::mat3 axes;
  };
  const InWorld& World() const {
    if (!worldKnown_) WorkOutWorld();
    return world_;
  }
  void WorkOutWorld() const;

  Vec3 position_{0};
  Quat rotation_ = kUnturned;
  Vec3 angles_{0};
  Vec3 scale_{1};
  mutable InWorld world_{};
  mutable bool worldKnown_ = false;  // never true below an object for which it is false
};

}  // namespace ember
