/*
 * Converts between angles, rotations and directions, and moves points in bounded steps.
 */
#include "engine/base/geometry.h"

#include <algorithm>
#include <cmath>

namespace ember {

Quat RotationOf(Vec3 angles) {
  const Vec3 radians = glm::radians(angles);
  return glm::angleAxis(radians.y, kUp) * glm::angleAxis(radians.x, kRight) * glm::angleAxis(radians.z, kForward);
}

Vec3 AnglesOf(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(rotation);
  // The third column is where "forward" lands, and its y is minus the sine of the x angle.
  // Rounding can push it past 1, where asin gives not-a-number.
  const float sine = std::clamp(-m[2].y, -1.f, 1.f);
  // Looking straight up or down, y and z turn about the same axis: y takes it all.
  const bool vertical = std::abs(sine) > 0.999999f;
  const Vec3 radians = vertical ? Vec3(std::copysign(glm::half_pi<float>(), sine), std::atan2(-m[0].z, m[0].x), 0)
                                : Vec3(std::asin(sine), std::atan2(m[2].x, m[2].z), std::atan2(m[0].y, m[1].y));
  // Negative angles come round: -90 becomes 270.
  return glm::mod(glm::degrees(radians) + 360.f, 360.f);
}

Quat RotationTowards(Vec3 direction) {
  const float level = std::hypot(direction.x, direction.z);
  // A positive turn about x tips "forward" down, hence the minus.
  return RotationOf(glm::degrees(Vec3(std::atan2(-direction.y, level), std::atan2(direction.x, direction.z), 0)));
}

Vec3 Direction(Vec3 vector) {
  const float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vec3(0);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const float distance = glm::distance(from, to);
  // The test for zero keeps a negative step from dividing by zero.
  return distance <= step || distance == 0 ? to : from + (to - from) / distance * step;
}

}  // namespace ember
