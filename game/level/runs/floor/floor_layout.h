// The shape of a floor. The main path heads forward, never down, and never touches itself. Side branches sprout from
// all its cells but the first two and the last two, on both sides alike, and grow in turn until the floor has its
// cells. An attempt fails when it gets stuck, or when a branch cuts the main path short.
#pragma once

#include <optional>

#include "game/level/runs/floor/floor.h"

namespace ember {

struct FloorPlan {
  int mainPathCount = 0;
  int totalCount = 0;
  Vec2 distance{0};    // between two cells of a row, and between two rows
  Vec2 forward{0, 1};  // of length 1
};

// One attempt. All cells but the start are open.
std::optional<Floor> TryCreateHuanjinMap(const FloorPlan& plan);

}  // namespace ember
