// Every solid is a box swollen by a radius: a sphere's box is a point, a capsule's a line, and a plain box has no
// radius. So one distance function answers overlaps, rays and sweeps for all pairs of forms.
#pragma once

#include <optional>

#include "engine/base/geometry.h"
#include "engine/space/ray.h"

namespace ember {

struct Hull {
  Vec3 center{0};
  Vec3 half{0};  // of the box, along its own axes
  float radius = 0;
  glm::mat3 axes{1};  // a rotation

  static Hull Sphere(Vec3 center, float radius) { return {center, Vec3(0), radius}; }
  // How far it reaches from its center along the world's axes.
  Vec3 Reach() const;
  bool operator==(const Hull&) const = default;
};

bool Touch(const Hull& a, const Hull& b);
// The part of `way`, 0 to 1, that `moving` has gone when it first touches `standing`.
std::optional<float> FirstTouch(Hull moving, Vec3 way, const Hull& standing);
// The distance at which the ray enters. A ray that begins inside does not hit.
std::optional<float> Entry(const Ray& ray, float length, const Hull& hull);

}  // namespace ember
