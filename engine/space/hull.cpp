#include "engine/space/hull.h"

#include <algorithm>
#include <limits>

namespace ember {
namespace {

constexpr float kTouching = 1e-4f;

float Square(Vec3 vector) { return glm::dot(vector, vector); }

// A "gap" is the shortest vector from something to a hull's box, radius left aside.
Vec3 GapFromPoint(Vec3 point, const Hull& hull) {
  const Vec3 local = (point - hull.center) * hull.axes;
  return hull.axes * (glm::clamp(local, -hull.half, hull.half) - local);
}

// Along a line the distance to a box falls and then rises, so halving finds its least.
Vec3 GapFromLine(Vec3 middle, Vec3 half, const Hull& hull) {
  for (int round = 0; round < 24; ++round) {
    const float slope = glm::dot(GapFromPoint(middle, hull), half);
    if (slope == 0) break;
    half *= 0.5f;
    middle += slope > 0 ? half : -half;
  }
  return GapFromPoint(middle, hull);
}

Vec3 GapFromEdges(const Hull& box, const Hull& hull) {
  Vec3 least(std::numeric_limits<float>::infinity());
  for (int axis = 0; axis < 3; ++axis) {
    const auto half = [&](int turn) { return box.axes[(axis + turn) % 3] * box.half[(axis + turn) % 3]; };
    for (const Vec3 aside : {half(1) + half(2), half(1) - half(2), half(2) - half(1), -half(1) - half(2)}) {
      const Vec3 gap = GapFromLine(box.center + aside, half(0), hull);
      if (Square(gap) < Square(least)) least = gap;
    }
  }
  return least;
}

bool IsPoint(const Hull& hull) { return hull.half == Vec3(0); }
bool IsLine(const Hull& hull) { return hull.half.x == 0 && hull.half.z == 0; }

Vec3 Gap(const Hull& a, const Hull& b) {
  if (IsPoint(a)) return GapFromPoint(a.center, b);
  if (IsPoint(b)) return -GapFromPoint(b.center, a);
  if (IsLine(a)) return GapFromLine(a.center, a.axes[1] * a.half.y, b);
  if (IsLine(b)) return -GapFromLine(b.center, b.axes[1] * b.half.y, a);
  // Where two boxes are nearest, one of them has an edge.
  const Vec3 there = GapFromEdges(a, b), back = GapFromEdges(b, a);
  return Square(there) <= Square(back) ? there : -back;
}

}  // namespace

Vec3 Hull::Reach() const {
  return glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z + (radius + kTouching);
}

bool Touch(const Hull& a, const Hull& b) { return glm::length(Gap(a, b)) - a.radius - b.radius <= kTouching; }

// Both are convex, so nothing touches before the present gap is used up: go that far, and look again.
std::optional<float> FirstTouch(Hull moving, Vec3 way, const Hull& standing) {
  const Vec3 start = moving.center;
  float gone = 0;
  for (int round = 0; round < 32; ++round) {
    const Vec3 gap = Gap(moving, standing);
    const float distance = glm::length(gap);
    const float free = distance - moving.radius - standing.radius;
    if (free <= kTouching) return gone;
    const float approach = glm::dot(way, gap) / distance;
    if (!(approach > 0) || gone == 1) return {};
    gone = std::min(gone + free / approach, 1.f);
    moving.center = start + way * gone;
  }
  return {};
}

std::optional<float> Entry(const Ray& ray, float length, const Hull& hull) {
  // Keeps an endless ray computable.
  length = std::min(length, glm::distance(ray.origin, hull.center) + glm::length(hull.Reach()));
  const std::optional<float> part = FirstTouch(Hull::Sphere(ray.origin, 0), ray.direction * length, hull);
  if (!part || *part == 0) return {};
  return *part * length;
}

}  // namespace ember
