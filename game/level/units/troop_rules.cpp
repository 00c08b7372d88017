/*
 * Plain arithmetic for where units stand, free of scene and state except for the random numbers
 * that scatter large groups.
 */
#include "game/level/units/troop_rules.h"

#include "engine/base/random.h"

namespace ember {

std::vector<int> RowLengths(int units, int longestRow) {
  std::vector<int> lengths;
  // The lower bound of 1 keeps a longestRow of 0 from looping forever.
  for (; units > 0; units -= lengths.back()) lengths.push_back(std::clamp(longestRow, 1, units));
  return lengths;
}

Vec3 PlaceInRow(int index, int length, float spacing, float depth) {
  // Centres the row: three units with a spacing of 2 stand at -2, 0 and 2.
  return {spacing * index - spacing * (length - 1) * 0.5f, 0, depth};
}

std::vector<Vec3> CalSumPosList(Vec3 center, int count) {
  constexpr float d = 0.56f;
  static const std::vector<Vec2> kPatterns[] = {
      {},
      {{0, 0}},
      {{-0.35f, 0}, {0.35f, 0}},
      {{-d, 0}, {d, 0}, {0, 0}},
      {{d, d}, {-d, d}, {d, -d}, {-d, -d}},
      {{d, d}, {-d, d}, {d, -d}, {-d, -d}, {0, 0}},
      {{d, d}, {-d, d}, {0, d}, {d, -d}, {-d, -d}, {0, -d}},
  };
  const auto scattered = [] { return 0.7f * RandomFloat(-1.5f, 1.5f); };
  std::vector<Vec3> places;
  for (int i = 0; i < count; ++i) {
    // The table is indexed by count and ends at 6, so 7 or more are scattered within 1.05 on each
    // axis.
    const bool hasPattern = count < std::ssize(kPatterns);
    const float x = hasPattern ? kPatterns[count][i].x : scattered();
    const float z = hasPattern ? kPatterns[count][i].y : scattered();
    places.push_back(center + Vec3(x, 0, z));
  }
  return places;
}

}  // namespace ember
