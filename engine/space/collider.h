// The solid of an object, by which rays, overlaps (engine/space/queries.h) and contacts find it while it is enabled
// and active. It follows the object's place, rotation and scale, and has the object's tag and layer.
//
//   <Collider form="capsule" radius="0.25" height="1.2" center="0 0.6 0" body="true"/>
//   <Collider form="box" size="80 1 80" center="0 -0.5 0"/>
//   <Collider radius="0.2" trigger="true" body="true"/>
#pragma once

#include <array>

#include "engine/object/object.h"
#include "engine/space/hull.h"

namespace ember {

enum class SolidForm { Sphere, Box, Capsule };
constexpr auto EnumNames(SolidForm) { return std::array{"sphere", "box", "capsule"}; }

// In the object's own units.
struct Solid {
  SolidForm form = SolidForm::Sphere;
  Vec3 center{0};
  float radius = 0.5f;  // of a sphere or capsule
  float height = 2;     // of a capsule, along y, with both caps
  Vec3 size{1};         // of a box

  Hull PlacedAt(const Transform& transform) const;

  EMBER_FIELDS(form, center, radius, height, size)
};

class Collider : public Component {
 public:
  void SetSolid(const Solid& solid);
  Hull InWorld() const { return solid_.PlacedAt(Owner()); }

  // Two colliders have a contact when their layers meet, one of them is a trigger, and one has a body.
  void SetTrigger(bool trigger);
  void SetBody(bool body);

  // The component that the collider stands for. Hits bring it along, which spares each of them a look-up.
  void SetSubject(Ref<Component> subject);
  // Contacts test the whole way moved in a frame. Call this when the object has jumped and touched nothing between.
  void ForgetWay();

  void Fields(auto& v) {
    solid_.Fields(v);
    EMBER_VISIT(v, trigger_, body_);
  }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStart() override;
  void OnMoved() override;

 private:
  friend class ColliderRows;

  Solid solid_;
  bool trigger_ = false;
  bool body_ = false;
  bool stale_ = false;  // its row is waiting to be brought up to date
  Ref<Component> subject_;
};

// A component that also derives from this hears when a collider of its object begins to touch another, also while the
// component is disabled. The contacts of a frame are told in the order in which they happened along the way.
class ContactListener {
 public:
  virtual void OnContact(Collider& other) = 0;

 protected:
  ~ContactListener() = default;
};

}  // namespace ember
