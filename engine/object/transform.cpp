/*
 * Stores a placement relative to the parent and derives the world placement from it on demand.
 * Local setters end in ForgetWorldPlacement, which marks the subtree as unknown and tells the
 * listeners; the next read runs WorkOutWorld, which asks the parent first. World setters convert
 * into the parent's space and then go through the local setters.
 */
#include "engine/object/transform.h"

#include "engine/object/object.h"

namespace ember {
namespace {

// (6, 4, 1) by (2, 0, 1) with whereZero (9, 9, 9) gives (3, 9, 1).
Vec3 Divided(Vec3 value, Vec3 by, Vec3 whereZero) {
  for (int i = 0; i < 3; ++i) value[i] = by[i] == 0 ? whereZero[i] : value[i] / by[i];
  return value;
}

}  // namespace

void Transform::SetLocalPosition(Vec3 position) {
  if (position == position_) return;
  position_ = position;
  ForgetWorldPlacement();
}

void Transform::SetLocalRotation(Quat rotation) {
  if (rotation == rotation_) return;
  rotation_ = rotation;
  angles_ = AnglesOf(rotation);
  ForgetWorldPlacement();
}

void Transform::SetLocalAngles(Vec3 angles) {
  // Compares angles and not rotations, so a whole turn more still counts as a change and is kept.
  if (angles == angles_) return;
  rotation_ = RotationOf(angles);
  angles_ = angles;
  ForgetWorldPlacement();
}

void Transform::SetLocalScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  ForgetWorldPlacement();
}

void Transform::SetPosition(Vec3 position) { SetLocalPosition(parent_ ? parent_->ToLocal(position) : position); }

void Transform::SetRotation(Quat rotation) {
  SetLocalRotation(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation);
}

void Transform::LookAt(Vec3 point) {
  if (point != Position()) SetRotation(RotationTowards(point - Position()));
}

// Undoes the placements from the root downwards, each in the order position, rotation, scale. At
// (10, 0, 0), unturned and with scale 2, the world point (14, 0, 0) becomes (2, 0, 0). The
// conjugate is the inverse only for a unit quaternion.
Vec3 Transform::ToLocal(Vec3 worldPoint) const {
  const Vec3 inParent = parent_ ? parent_->ToLocal(worldPoint) : worldPoint;
  return Divided(glm::conjugate(rotation_) * (inParent - position_), scale_, Vec3(0));
}

void Transform::SetWorldPlacement(Vec3 position, Quat rotation, Vec3 scale) {
  SetPosition(position);
  SetRotation(rotation);
  // Along an axis where the parent's scale is 0 no local scale could give the wanted one, so the
  // present one stays.
  SetLocalScale(parent_ ? Divided(scale, parent_->Scale(), scale_) : scale);
}

void Transform::ForgetWorldPlacement() {
  // If this placement is unknown, so are those below it, and the walk can stop. Listeners
  // therefore hear of a move once, and again only after somebody has read the placement.
  if (!worldKnown_) return;
  worldKnown_ = false;
  for (Object* child : children_) child->ForgetWorldPlacement();
  for (Component* listener : moveListeners_) listener->OnMoved();
}

void Transform::WorkOutWorld() const {
  glm::mat3 axes = glm::mat3_cast(rotation_);
  // Columns are the object's own axes, so each takes one component of the scale.
  for (int i = 0; i < 3; ++i) axes[i] *= scale_[i];
  if (parent_) {
    const InWorld& above = parent_->World();
    world_ = {above.position + above.axes * position_, above.rotation * rotation_, above.scale * scale_,
              above.axes * axes};
  } else {
    world_ = {position_, rotation_, scale_, axes};
  }
  worldKnown_ = true;
}

}  // namespace ember
