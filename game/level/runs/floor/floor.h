// A floor of the tower in numbers: hexagonal cells along a main path from the start to the end cell, with side branches
// that hold what there is to find. Cells name each other by their index, which is the order in which they were made.
#pragma once

#include <array>
#include <compare>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace ember {

// Axial coordinates: each row lies half a cell further right than the one below.
struct Hex {
  int x = 0, y = 0;

  Hex operator+(Hex other) const { return {x + other.x, y + other.y}; }
  Hex operator-(Hex other) const { return {x - other.x, y - other.y}; }
  auto operator<=>(const Hex&) const = default;
  // `distance` is that between two cells of a row, and that between two rows.
  Vec2 Place(Vec2 distance) const { return distance * Vec2(x + y / 2.f, y); }
};

// Left top, right top, right, left, left bottom, right bottom. This order decides every tie.
inline constexpr std::array<Hex, 6> kHexDirections{{{-1, 1}, {0, 1}, {1, 0}, {-1, 0}, {0, -1}, {1, -1}}};

enum class GridType { OpenSpace, Trees, Born, Obstacle, Event, Enemy, Reward, Shop };

// What stands on a cell.
struct CellContent {
  GridType gridType = GridType::OpenSpace;
  int EventId = 0;             // a pool of RougeEvent
  std::string EnemyTroopData;  // "creature+people|...", or of a boss "creature+difficulty"
  float EnemyDifficulty = 0;
  bool IsEliteEnemy = false;
  bool IsBossEnemy = false;

  bool IsBlocked() const { return gridType == GridType::Trees || gridType == GridType::Obstacle; }
  // A walk ends on it.
  bool IsContent() const { return gridType >= GridType::Event; }
};

struct FloorCell {
  Hex Position;
  std::vector<int> neighborGrids;  // in the order of the directions
  CellContent content;
};

struct Floor {
  static constexpr int kStartCell = 0;
  static constexpr int kUnreached = -1;

  int EndCell() const { return mainPathCount - 1; }
  // For each cell the one from which a shortest walk comes onto it, or kUnreached. No walk enters a blocked cell.
  std::vector<int> WaysFrom(int start) const;
  // The steps of a shortest walk, without the start. Empty when there is none.
  std::vector<int> FindPlayerPath(int start, int target) const;

  std::vector<FloorCell> cells;  // the main path first
  int mainPathCount = 0;
};

}  // namespace ember
