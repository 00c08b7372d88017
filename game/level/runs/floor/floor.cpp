/*
 * Finds shortest walks by a breadth-first search that notes for each cell where it was entered
 * from; a path is then read backwards from the target and reversed.
 */
#include "game/level/runs/floor/floor.h"

#include <algorithm>

namespace ember {

std::vector<int> Floor::WaysFrom(int start) const {
  std::vector<int> ways(cells.size(), kUnreached);
  ways.at(start) = start;
  std::vector<int> queue{start};
  for (size_t next = 0; next < queue.size(); ++next) {
    const int from = queue[next];
    for (const int to : cells[from].neighborGrids) {
      // The first entry into a cell stands, so the order of neighbours decides between equal
      // walks. The start names itself and is not entered again.
      if (ways[to] != kUnreached || cells[to].content.IsBlocked()) continue;
      ways[to] = from;
      queue.push_back(to);
    }
  }
  return ways;
}

std::vector<int> Floor::FindPlayerPath(int start, int target) const {
  const std::vector<int> ways = WaysFrom(start);
  if (ways.at(target) == kUnreached) return {};
  std::vector<int> path;
  for (int cell = target; cell != start; cell = ways[cell]) path.push_back(cell);
  std::ranges::reverse(path);
  return path;
}

}  // namespace ember
