/*
 * Turns a solid in the object's units into a hull in the world, and reports changes to the
 * collider rows. The setters only store and note; the row is recomputed when the rows are next
 * read.
 */
#include "engine/space/collider.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/space/collider_rows.h"

namespace ember {
namespace {

const RegisterComponent<Collider> kRegistered("Collider");

}  // namespace

// Round forms stay round under an uneven scale: they take the largest.
Hull Solid::PlacedAt(const Transform& transform) const {
  const Vec3 place = transform.ToWorld(center);
  // A mirrored object has a negative scale, which must not make negative sizes.
  const Vec3 scale = glm::abs(transform.Scale());
  if (form == SolidForm::Sphere) return Hull::Sphere(place, radius * std::max({scale.x, scale.y, scale.z}));
  const glm::mat3 axes = glm::mat3_cast(transform.Rotation());
  if (form == SolidForm::Box) return {place, glm::abs(size) * scale * 0.5f, 0, axes};
  // Height includes the caps, so the thickness comes off each half. Radius 0.25 and height 1.2 at
  // scale 1 leave 0.35; at an x scale of 3 the thickness is 0.75 and the rest is held at 0, a
  // ball.
  const float thickness = radius * std::max(scale.x, scale.z);
  return {place, kUp * std::max(height * scale.y * 0.5f - thickness, 0.f), thickness, axes};
}

void Collider::SetSolid(const Solid& solid) {
  solid_ = solid;
  ColliderRows::Get().NoteChange(*this);
}

void Collider::SetTrigger(bool trigger) {
  trigger_ = trigger;
  ColliderRows::Get().NoteChange(*this);
}

void Collider::SetBody(bool body) {
  body_ = body;
  ColliderRows::Get().NoteChange(*this);
}

void Collider::SetSubject(Ref<Component> subject) {
  subject_ = subject;
  ColliderRows::Get().NoteChange(*this);
}

void Collider::ForgetWay() {
  // Computed afresh, since the row's own hull may still be waiting for its update.
  if (ColliderRow* row = ColliderRows::Get().RowOf(*this)) row->wayStart = InWorld().center;
}

void Collider::OnEnabled() { ColliderRows::Get().Add(*this); }

void Collider::OnDisabled() { ColliderRows::Get().Remove(*this); }

// Whoever made it has placed it by now, and its first step is still to come.
void Collider::OnStart() { ForgetWay(); }

void Collider::OnMoved() { ColliderRows::Get().NoteChange(*this); }

}  // namespace ember
