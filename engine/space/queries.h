// Asking for colliders. Every query sees the places of this moment, and only what is enabled and active.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/space/collider.h"
#include "engine/space/layers.h"
#include "engine/space/ray.h"

namespace ember {

struct ColliderFilter {
  LayerMask layers = kAllLayers;
  std::string_view tag;  // empty: any
  bool skipTriggers = false;
};

struct ColliderHit {
  Ref<Collider> collider;
  Ref<Component> subject;
  Vec3 place{0};  // of the collider's object

  // What Collider::SetSubject named; none when that is gone or no T.
  template <class T>
  Ref<T> Subject() const {
    T* const found = subject ? As<T>(*subject) : nullptr;
    return found ? Ref<T>(found, *subject) : Ref<T>();
  }
};

// Fills `found` with all that touch the sphere, oldest object first. A list that is used again allocates nothing.
void FindOverlaps(Vec3 center, float radius, const ColliderFilter& filter, std::vector<ColliderHit>& found);
std::vector<ColliderHit> FindOverlaps(Vec3 center, float radius, const ColliderFilter& filter = {});

struct RayHit : ColliderHit {
  Vec3 point{0};
  float distance = 0;
};

// A ray does not hit a collider in which it begins. Of equally near hits the older comes first.
std::optional<RayHit> NearestHit(const Ray& ray, float length, const ColliderFilter& filter = {});
// Nearest first.
std::vector<RayHit> AllHits(const Ray& ray, float length, const ColliderFilter& filter = {});
std::optional<RayHit> HitOn(const Collider& collider, const Ray& ray, float length);

}  // namespace ember
