#pragma once

#include <optional>

#include "engine/base/geometry.h"

namespace ember {

struct Ray {
  Vec3 origin{0};
  Vec3 direction = kForward;  // of length 1

  Vec3 At(float distance) const { return origin + direction * distance; }
  // Where it meets the plane through `point`; none when that is parallel to it or behind it.
  std::optional<Vec3> OnPlane(Vec3 point, Vec3 normal = kUp) const {
    const float slope = glm::dot(direction, normal);
    if (glm::abs(slope) < 1e-6f) return {};
    const float distance = glm::dot(point - origin, normal) / slope;
    if (distance < 0) return {};
    return At(distance);
  }
};

}  // namespace ember
