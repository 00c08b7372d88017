#pragma once

#include <algorithm>

#include "engine/base/geometry.h"

namespace ember {

// How a picture fades out towards the sides of what it lies in: clear outside the first box, whole inside the second.
// At first it fades nowhere. Things that lie on each other fade one by one, and two half clear ones hide more than one
// does. So each clears quickly at first, and together they fade evenly.
struct SoftEdges {
  static constexpr float kFarAway = 1e6f;

  Box clear{Vec2(-kFarAway), Vec2(kFarAway)};
  Box whole = clear;

  SoftEdges Within(const SoftEdges& other) const { return {clear.Within(other.clear), whole.Within(other.whole)}; }
  bool LeaveWhole(const Box& box) const { return box.Within(whole) == box; }
  // How much is left at a place along one axis. The shares of both axes multiply.
  float ShareAt(int axis, float place) const {
    const auto between = [](float way, float length) { return length > 0 ? std::clamp(way / length, 0.f, 1.f) : 1; };
    const float share = between(place - clear.min[axis], whole.min[axis] - clear.min[axis]) *
                        between(clear.max[axis] - place, clear.max[axis] - whole.max[axis]);
    return share * share;
  }

  bool operator==(const SoftEdges&) const = default;
};

}  // namespace ember
