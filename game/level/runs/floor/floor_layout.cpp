/*
 * Builds one random floor on a hex grid, or gives nothing when the draws end in a dead end. Run
 * keeps a fixed order: main path, a seed cell for each branch, growth in rounds, links between
 * touching cells, a last test of the shortest way. All steps share the cell list and a map from
 * place to index, which Add alone extends. Main path cells come first, so an index up to EndCell
 * marks one of them.
 */
#include "game/level/runs/floor/floor_layout.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/base/random.h"
#include "game/data/list_tools.h"

namespace ember {
namespace {

constexpr int kBareEnds = 2;  // cells at each end of the main path that no branch touches
constexpr int kBranchesOfACell = 2;
constexpr int kMostNeighboursOfARoot = 3;
constexpr float kLeastHeading = 0.001f;
constexpr float kHeadingLeeway = 0.65f;  // of a cell: how much less than the best step a step may lead forward

struct Branch {
  struct Shoot {
    Hex place;
    int depth;
  };
  Hex root;  // on the main path
  int side;  // of the forward line through the root: -1 or 1
  std::vector<Shoot> shoots;
};

class Attempt {
 public:
  // A third of the main path, rounded down: 10 cells let a branch grow 3 deep, and 2 cells still
  // give 1.
  explicit Attempt(const FloorPlan& plan) : plan_(plan), deepest_(std::max(1, plan.mainPathCount / 3)) {
    floor_.mainPathCount = plan.mainPathCount;
  }

  std::optional<Floor> Run() {
    if (!LayMainPath()) return {};
    SeedBranches();
    if (branches_.empty()) return {};
    ExtendBranches();
    if (MissingCells() != 0) return {};
    ConnectAllNeighborGrids();
    // Links between branches can open a shorter way. With 10 main cells the end has index 9, so
    // its shortest way must still take 9 steps.
    if (std::ssize(floor_.FindPlayerPath(Floor::kStartCell, floor_.EndCell())) != floor_.EndCell()) return {};
    return std::move(floor_);
  }

 private:
  bool LayMainPath() {
    Add({0, 0});
    floor_.cells[Floor::kStartCell].content.gridType = GridType::Born;
    while (std::ssize(floor_.cells) < plan_.mainPathCount) {
      const std::vector<Hex> steps = NextMainPathPositions(floor_.cells.back().Position);
      if (steps.empty()) return false;
      Add(RandomOf(steps));
    }
    return true;
  }

  std::vector<Hex> NextMainPathPositions(Hex current) const {
    const auto heading = [&](Hex place) { return glm::dot(plan_.forward, (place - current).Place(plan_.distance)); };
    std::vector<Hex> steps = FreePlacesAround(current, [&](Hex place) {
      return place.y >= current.y && NeighboursOf(place).size() == 1 && heading(place) > kLeastHeading;
    });
    if (steps.empty()) return steps;
    // Steps are rated by how far they go along forward. With cells 100 wide and rows 90 apart the
    // leeway is 58.5: if the best step gains 90, one that gains 40 stays in the draw and one that
    // gains 20 drops out.
    const float leeway = kHeadingLeeway * std::min(plan_.distance.x, plan_.distance.y);
    const float least = heading(std::ranges::max(steps, {}, heading)) - leeway;
    std::erase_if(steps, [&](Hex place) { return heading(place) < least; });
    return steps;
  }

  void SeedBranches() {
    if (plan_.mainPathCount <= 2 * kBareEnds || MissingCells() < 1) return;
    std::vector<int> roots(plan_.mainPathCount - 2 * kBareEnds);
    std::iota(roots.begin(), roots.end(), kBareEnds);
    // As many branches as needed if each grew to full depth without forks, rounded up. With 10
    // main cells of 30, 20 are missing and the depth is 3: 7 branches, under the limit of 12 for 6
    // roots. It never exceeds the missing cells, so seeding cannot overfill the floor.
    const size_t wanted = std::min<size_t>(kBranchesOfACell * roots.size(), (MissingCells() + deepest_ - 1) / deepest_);
    // Each round offers a root one branch at most, so second branches wait until all roots had a
    // turn; a round without success ends it.
    for (bool seeded = true; seeded && branches_.size() < wanted;) {
      seeded = false;
      Shuffle(roots);
      for (const int root : roots) {
        if (branches_.size() < wanted) seeded |= TrySeedBranch(floor_.cells[root].Position);
      }
    }
  }

  // On the side that has fewer branches, if there is room.
  bool TrySeedBranch(Hex root) {
    if (std::ranges::count(branches_, root, &Branch::root) >= kBranchesOfACell) return false;
    if (NeighboursOf(root).size() > kMostNeighboursOfARoot) return false;
    int balance = 0;
    for (const Branch& branch : branches_) balance += branch.side;
    // Right is side -1, so a sum above 0 means more branches on the left; a tie is drawn.
    const bool prefersRight = balance == 0 ? RandomFloat(0, 1) < 0.5f : balance > 0;
    for (const int side : prefersRight ? std::array{-1, 1} : std::array{1, -1}) {
      const std::vector<Hex> seeds = FreePlacesAround(root, [&](Hex place) {
        return IsInRows(place) && IsValidBranchSeedCandidate(place) && side * Leaning(place - root) > 0;
      });
      if (seeds.empty()) continue;
      branches_.push_back({root, side, {{Add(RandomOf(seeds)), 1}}});
      return true;
    }
    return false;
  }

  // It touches one cell of the main path, or two that follow each other, and none of its ends.
  bool IsValidBranchSeedCandidate(Hex place) const {
    // Needs a place beside the main path, as minmax must not get an empty list. One that touches
    // cells 3 and 4 passes, one that touches 3 and 5 fails.
    const auto [first, last] = std::ranges::minmax(MainPathNeighboursOf(place));
    return first >= kBareEnds && last <= floor_.EndCell() - kBareEnds && last - first <= 1;
  }

  void ExtendBranches() {
    for (bool grown = true; grown && MissingCells() > 0;) {
      grown = false;
      Shuffle(branches_);
      for (Branch& branch : branches_) {
        if (MissingCells() > 0) grown |= TryExtendBranch(branch);
      }
    }
  }

  bool TryExtendBranch(Branch& branch) {
    Shuffle(branch.shoots);
    for (const auto [from, depth] : branch.shoots) {
      if (depth >= deepest_) continue;
      const std::vector<Hex> places = FreePlacesAround(from, [&](Hex place) {
        return IsInRows(place) && MainPathNeighboursOf(place).empty() &&
               branch.side * Leaning(place - branch.root) > kLeastHeading;
      });
      if (places.empty()) continue;
      // This may move the shoots in memory, so the loop must end right here. Older shoots stay in
      // the list and can sprout again, which is how a branch forks.
      branch.shoots.push_back({Add(RandomOf(places)), depth + 1});
      return true;
    }
    return false;
  }

  void ConnectAllNeighborGrids() {
    // Runs after the last Add, so that no later cell lacks its links; it also joins cells of
    // different branches.
    for (FloorCell& cell : floor_.cells) cell.neighborGrids = NeighboursOf(cell.Position);
  }

  Hex Add(Hex place) {
    indexes_[place] = static_cast<int>(floor_.cells.size());
    floor_.cells.push_back({place});
    return place;
  }

  int MissingCells() const { return plan_.totalCount - static_cast<int>(floor_.cells.size()); }
  // Between the rows of the start and of the end.
  bool IsInRows(Hex place) const { return place.y >= 0 && place.y <= floor_.cells[floor_.EndCell()].Position.y; }

  // The sine of the angle from the forward direction to this one: above 0 to its left.
  float Leaning(Hex offset) const {
    // The offset must not be zero, which has no direction. With forward (0, 1), an offset along
    // (-1, 0) gives 1, and one along (1, 0) gives -1.
    const Vec2 way = glm::normalize(offset.Place(plan_.distance));
    return plan_.forward.x * way.y - plan_.forward.y * way.x;
  }

  std::vector<int> NeighboursOf(Hex place) const {
    std::vector<int> neighbours;
    for (const Hex direction : kHexDirections) {
      if (const auto found = indexes_.find(place + direction); found != indexes_.end()) {
        neighbours.push_back(found->second);
      }
    }
    return neighbours;
  }

  std::vector<int> MainPathNeighboursOf(Hex place) const {
    std::vector<int> neighbours = NeighboursOf(place);
    std::erase_if(neighbours, [&](int cell) { return cell > floor_.EndCell(); });
    return neighbours;
  }

  template <class Test>
  std::vector<Hex> FreePlacesAround(Hex middle, Test suits) const {
    std::vector<Hex> places;
    for (const Hex direction : kHexDirections) {
      const Hex place = middle + direction;
      if (!indexes_.contains(place) && suits(place)) places.push_back(place);
    }
    return places;
  }

  const FloorPlan plan_;
  const int deepest_;  // that a branch may grow
  Floor floor_;
  std::map<Hex, int> indexes_;
  std::vector<Branch> branches_;
};

}  // namespace

std::optional<Floor> TryCreateHuanjinMap(const FloorPlan& plan) { return Attempt(plan).Run(); }

}  // namespace ember
