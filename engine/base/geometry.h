// x runs right, y up, z away from the camera. Angles are degrees, applied about z, then x, then y.
#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace ember {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Quat = glm::quat;

inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, 1};
inline constexpr Quat kUnturned{1, 0, 0, 0};

Quat RotationOf(Vec3 angles);
// Each from 0 to 360.
Vec3 AnglesOf(Quat rotation);
// Turns "forward" into this direction and keeps "up" as far up as it can be.
Quat RotationTowards(Vec3 direction);
// Zero for a vector too short to have a direction.
Vec3 Direction(Vec3 vector);
// At most `step` from `from`, and never past `to`.
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);

// A rectangle whose sides follow the axes.
struct Box {
  Vec2 min{0};
  Vec2 max{0};

  Vec2 Size() const { return max - min; }
  Vec2 Center() const { return (min + max) * 0.5f; }
  bool IsEmpty() const { return max.x <= min.x || max.y <= min.y; }
  float Area() const { return IsEmpty() ? 0 : Size().x * Size().y; }
  bool Contains(Vec2 p) const { return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y; }
  Box Within(const Box& other) const { return {glm::max(min, other.min), glm::min(max, other.max)}; }
  bool Overlaps(const Box& other) const { return !Within(other).IsEmpty(); }
  Box Grown(float rim) const { return {min - rim, max + rim}; }
  // The smallest box around both. An empty one gives way to the other.
  Box Joined(const Box& other) const {
    return IsEmpty() ? other : Box{glm::min(min, other.min), glm::max(max, other.max)};
  }
  bool operator==(const Box&) const = default;
};

// From 0 to 1, with straight alpha.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color Hex(unsigned rgb, float alpha = 1) {
    return {(rgb >> 16 & 255) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, alpha};
  }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  bool operator==(const Color&) const = default;
};

}  // namespace ember
