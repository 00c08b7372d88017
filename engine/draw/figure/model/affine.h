// A placement in the plane of a drawing: x right, y down, angles in degrees and clockwise.
#pragma once

#include <cmath>
#include <glm/trigonometric.hpp>
#include <glm/vec2.hpp>

namespace ember {

struct Affine {
  glm::vec2 x{1, 0}, y{0, 1}, origin{0, 0};

  // Scales, then turns, then moves.
  static Affine Of(glm::vec2 place, float degrees = 0, glm::vec2 scale = {1, 1}) {
    const float c = std::cos(glm::radians(degrees)), s = std::sin(glm::radians(degrees));
    return {glm::vec2(c, s) * scale.x, glm::vec2(-s, c) * scale.y, place};
  }

  glm::vec2 operator*(glm::vec2 point) const { return origin + Turned(point); }
  Affine operator*(const Affine& inner) const { return {Turned(inner.x), Turned(inner.y), *this * inner.origin}; }
  glm::vec2 Turned(glm::vec2 direction) const { return x * direction.x + y * direction.y; }
  float Determinant() const { return x.x * y.y - x.y * y.x; }
  float Degrees() const { return glm::degrees(std::atan2(x.y, x.x)); }

  Affine Inverse() const {
    const float d = Determinant();
    Affine inverse{glm::vec2(y.y, -x.y) / d, glm::vec2(-y.x, x.x) / d, {0, 0}};
    inverse.origin = -inverse.Turned(origin);
    return inverse;
  }
};

}  // namespace ember
