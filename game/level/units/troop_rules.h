// Small rules of troops that need no scene: their places on a cell and in a row, and their kind.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/geometry.h"

namespace ember {

// The highest level of a troop or building on the board.
inline constexpr int kTopBoardLevel = 3;

// How many places so many units take on their cell; unit i stands on place i modulo this.
constexpr int TroopSlotCount(int quality, int units) {
  const int slots = quality >= 2 && quality <= 4 ? 11 - 2 * quality : 1;
  return std::clamp(units, 1, slots);
}

// 1203 gives 1003: all branches of a troop count as one kind.
constexpr int TroopIdWithoutBranch(int id) { return id / 1000 * 1000 + id % 10; }

// 40 units in rows of at most 15 give 15, 15 and 10.
std::vector<int> RowLengths(int units, int longestRow);
// Of unit `index` in a row of `length` that lies across its anchor, `depth` along the anchor's z.
Vec3 PlaceInRow(int index, int length, float spacing, float depth);
// Up to six summons stand in a pattern around the centre, more are scattered.
std::vector<Vec3> CalSumPosList(Vec3 center, int count);

}  // namespace ember
