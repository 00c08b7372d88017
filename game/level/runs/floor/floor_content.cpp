/*
 * Fills the cells beside the main path in two passes. First the events, enemies, rewards and shop
 * go to shuffled places, then trees and obstacles are drawn for open cells at the edge. The order
 * matters: each tree or obstacle is tested against the things already laid, and is taken back if
 * it cuts one off from the start.
 */
#include "game/level/runs/floor/floor_content.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "game/data/list_tools.h"

namespace ember {
namespace {

int GetRandomCount(Vec2 range) {
  // Only whole numbers inside the range count: 1.2 to 3.8 gives 2 or 3. The 1 is added because
  // RandomInt leaves out its upper bound.
  return RandomInt(std::max(0, Truncate(std::ceil(range.x))), Truncate(std::floor(range.y)) + 1);
}

// Takes percent or fraction: 25 becomes 0.25, and 0.25 stays. Exactly 1 means certain, not one
// percent.
float NormalizeProbability(float chance) { return std::clamp(chance > 1 ? chance / 100 : chance, 0.f, 1.f); }

// The shop first, then the others in no order, as many as the floor may have.
std::vector<GridType> DrawThings(const ContentPlan& plan) {
  std::vector<GridType> things(GetRandomCount(plan.events), GridType::Event);
  things.insert(things.end(), GetRandomCount(plan.enemies), GridType::Enemy);
  things.insert(things.end(), GetRandomCount(plan.rewards), GridType::Reward);
  // Shuffled before the cut, so that the limit does not always strike the kinds added last. The
  // shop joins in front afterwards and therefore survives it.
  Shuffle(things);
  if (plan.hasShop) things.insert(things.begin(), GridType::Shop);
  // A shop raises the limit to at least 1, and a negative limit becomes 0 before it is turned into
  // an unsigned size.
  things.resize(std::min<size_t>(things.size(), std::max(plan.mostThings, plan.hasShop ? 1 : 0)));
  return things;
}

CellContent MakeThing(GridType type, const ContentPlan& plan) {
  if (type == GridType::Event) return plan.makeEvent();
  if (type == GridType::Enemy) return plan.makeEnemy();
  return {type};
}

bool IsAllContentReached(const Floor& floor) {
  const std::vector<int> ways = floor.WaysFrom(Floor::kStartCell);
  for (size_t cell = 0; cell < ways.size(); ++cell) {
    if (floor.cells[cell].content.IsContent() && ways[cell] == Floor::kUnreached) return false;
  }
  return true;
}

void AssignBoundaryGridTypes(Floor& floor, const ContentPlan& plan) {
  const float trees = NormalizeProbability(plan.treeChance);
  // One draw decides both. With chances of 0.3 and 0.2 a draw below 0.3 is a tree, below 0.5 an
  // obstacle, and from there on the cell stays open.
  const float treesOrObstacle = trees + NormalizeProbability(plan.obstacleChance);
  for (size_t index = floor.mainPathCount; index < floor.cells.size(); ++index) {
    FloorCell& cell = floor.cells[index];
    GridType& type = cell.content.gridType;
    // A cell with all six neighbours lies inside the floor and is left alone, as is one that
    // already holds something.
    if (type != GridType::OpenSpace || cell.neighborGrids.size() == kHexDirections.size()) continue;
    const float draw = RandomFloat(0, 1);
    if (draw >= treesOrObstacle) continue;
    type = draw < trees ? GridType::Trees : GridType::Obstacle;
    // Tested after every single cell, since two blocks that are harmless alone can close a way
    // together.
    if (!IsAllContentReached(floor)) type = GridType::OpenSpace;
  }
}

}  // namespace

void AssignRandomGridTypes(Floor& floor, const ContentPlan& plan) {
  // Places are counted from mainPathCount, so the main path itself stays free of things.
  std::vector<int> places(floor.cells.size() - floor.mainPathCount);
  std::iota(places.begin(), places.end(), floor.mainPathCount);
  Shuffle(places);
  const std::vector<GridType> things = DrawThings(plan);
  // When places run out, the surplus things are dropped. The shop is first in the list, so it
  // needs only one place to appear.
  for (size_t i = 0; i < std::min(places.size(), things.size()); ++i) {
    floor.cells[places[i]].content = MakeThing(things[i], plan);
  }
  AssignBoundaryGridTypes(floor, plan);
}

int GetRandomShopRefreshInterval(Vec2 range) {
  // The range may come in either order: (5, 3) gives 3 to 5. The lower end is held at 1 or more.
  return RandomInt(std::max(1, Round(std::min(range.x, range.y))), Round(std::max(range.x, range.y)) + 1);
}

}  // namespace ember
