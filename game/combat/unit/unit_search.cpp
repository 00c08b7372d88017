// A side's grid covers just the box in which its units stand. A search for the nearest walks the rings of cells around
// its place, from the first that touches the box, until no farther ring can hold a nearer unit.
#include "game/combat/unit/unit_search.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/immortal.h"
#include "engine/space/queries.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

// A floor for the cell size, which also keeps CellOf from dividing by zero when all units of a
// side stand on one spot.
constexpr float kLeastCell = 1.5f;
// Bounds the cells however far the units spread: a box 96 wide gets cells of 3, and its far edge
// falls into cell 32, so an axis has up to 33 cells.
constexpr float kMostCellsAcross = 32;

Vec2 OnGround(Vec3 place) { return {place.x, place.z}; }

// A copy of the place at the time of the fill. Distances are measured to it until the next fill,
// even if the unit has walked on.
struct Row {
  Vec2 place;
  StatusC* unit;
};

class Grid {
 public:
  std::vector<Row> byAge;

  // Sorts `byAge` into the cells.
  void Fill() {
    if (byAge.empty()) return;
    Box box{byAge[0].place, byAge[0].place};
    for (const Row& row : byAge) box = {glm::min(box.min, row.place), glm::max(box.max, row.place)};
    origin_ = box.min;
    cell_ = std::max({kLeastCell, box.Size().x / kMostCellsAcross, box.Size().y / kMostCellsAcross});
    last_ = CellOf(box.max);

    // One slot for each cell and one more, which gets no count and ends up as the end of the last
    // cell.
    starts_.assign(IndexOf(last_) + 2, 0);
    for (const Row& row : byAge) ++starts_[IndexOf(CellOf(row.place))];
    // A counting sort. Counts of 2, 0 and 1 become the ends 2, 2, 3 and 3; placing each row lowers
    // its cell's number, which leaves the starts 0, 2, 2 and 3. Within a cell the youngest comes
    // first, so callers that care about age must see to it themselves.
    std::partial_sum(starts_.begin(), starts_.end(), starts_.begin());
    byCell_.resize(byAge.size());
    for (const Row& row : byAge) byCell_[--starts_[IndexOf(CellOf(row.place))]] = row;
  }

  // Calls `visit(unit, distance)` for all within `reach`, the inner rings first. It may shorten the reach.
  template <class Visit>
  void Around(Vec2 from, const float& reach, Visit visit) const {
    if (byAge.empty()) return;
    // May lie outside the grid, with negative numbers or beyond the last cell, when the search
    // starts away from the box.
    const glm::ivec2 center = CellOf(from);
    const auto visitCells = [&](int y, int fromX, int toX) {
      fromX = std::max(fromX, 0);
      toX = std::min(toX, last_.x);
      if (fromX > toX) return;
      // Cells that are neighbours in a row are neighbours in `byCell_` too, so one span covers
      // them all. Only the columns are clamped here; the row must exist.
      for (int i = starts_[IndexOf({fromX, y})]; i < starts_[IndexOf({toX, y}) + 1]; ++i) {
        const float distance = glm::distance(from, byCell_[i].place);
        if (distance <= reach) visit(*byCell_[i].unit, distance);
      }
    };
    const int firstRing = std::max({0, -center.x, -center.y, center.x - last_.x, center.y - last_.y});
    const int lastRing = std::max({center.x, center.y, last_.x - center.x, last_.y - center.y});
    // A place may touch the border of its own cell, so ring 3 can begin just two cells away. With
    // cells of 1.5 and a reach of 2, ring 2 is still searched and ring 3 is not. The reach is read
    // anew for each ring, since a visit may have shortened it.
    for (int ring = firstRing; ring <= lastRing && (ring - 1) * cell_ <= reach; ++ring) {
      for (int y = std::max(center.y - ring, 0); y <= std::min(center.y + ring, last_.y); ++y) {
        // The top and bottom rows are walked in full, those between only at their two ends. Ring 0
        // comes through here as well, so the middle cell is visited once.
        if (std::abs(y - center.y) == ring) {
          visitCells(y, center.x - ring, center.x + ring);
        } else {
          visitCells(y, center.x - ring, center.x - ring);
          visitCells(y, center.x + ring, center.x + ring);
        }
      }
    }
  }

 private:
  // Rounds down and not toward zero: half a cell left of the box is column -1, not column 0.
  glm::ivec2 CellOf(Vec2 place) const { return glm::floor((place - origin_) / cell_); }
  int IndexOf(glm::ivec2 cell) const { return cell.y * (last_.x + 1) + cell.x; }

  Vec2 origin_{0};
  float cell_ = kLeastCell;
  glm::ivec2 last_{0};
  std::vector<int> starts_;  // of each cell in `byCell_`, and its end
  std::vector<Row> byCell_;
};

struct Field {
  std::vector<StatusC*> units;         // the running ones, oldest first
  std::array<Grid, 2> grids;           // by the side that they fight for
  std::array<StatusC*, 2> hindmost{};  // by their own team
  std::optional<int> filledInFrame;

  void Fill() {
    hindmost = {};
    for (Grid& grid : grids) grid.byAge.clear();
    for (StatusC* unit : units) {
      if (!unit->CanBeTarget()) continue;
      const Vec3 place = unit->Position();
      grids[static_cast<int>(unit->FightSide())].byAge.push_back({OnGround(place), unit});
      StatusC*& last = hindmost[static_cast<int>(unit->myTeam)];
      // A negative product means farther back: marching toward +x, a unit at 2 replaces one at 5.
      // At equal places the older one stays, as it came first.
      if (!last || (place.x - last->Position().x) * MarchDirection(unit->myTeam) < 0) last = unit;
    }
    for (Grid& grid : grids) grid.Fill();
    filledInFrame = Clock::Frame();
  }
};

const Field& CurrentField() {
  Field& field = Immortal<Field>();
  if (field.filledInFrame != Clock::Frame()) field.Fill();
  return field;
}

const Grid& GridOf(BattleTeam side) { return CurrentField().grids[static_cast<int>(side)]; }

// Asked again, since a unit may have died or turned since the grid was filled.
bool FightsFor(const StatusC& unit, BattleTeam side) { return unit.FightSide() == side && unit.CanBeTarget(); }

}  // namespace

void EnterSearches(StatusC& unit) {
  std::vector<StatusC*>& units = Immortal<Field>().units;
  // Inserted by Id, because Fill, OldestUnit and the choice between equal units in Field rely on
  // this order.
  units.insert(std::ranges::upper_bound(units, unit.Id(), {}, &StatusC::Id), &unit);
  NoteUnitMoved();
}

void LeaveSearches(StatusC& unit) {
  std::erase(Immortal<Field>().units, &unit);
  NoteUnitMoved();
}

// Only drops the fill. The next search pays for a new one, so several changes in a row cost a
// single fill.
void NoteUnitMoved() { Immortal<Field>().filledInFrame.reset(); }

Ref<StatusC> NearestUnit(BattleTeam side, Vec3 from, float reach, Buildings buildings) {
  StatusC* nearest = nullptr;
  // `reach` is this function's own copy and is passed by reference, so each nearer unit found also
  // ends the walk over the rings sooner.
  GridOf(side).Around(OnGround(from), reach, [&](StatusC& unit, float distance) {
    // At the same distance the lower Id wins, whatever order the cells give. A first unit exactly
    // at the full reach is still accepted.
    if (nearest && distance == reach && nearest->Id() < unit.Id()) return;
    if (!FightsFor(unit, side) || (unit.isBuild && buildings == Buildings::Skip)) return;
    nearest = &unit;
    reach = distance;
  });
  return nearest;
}

Ref<StatusC> NearestUnitOrElseBuilding(BattleTeam side, Vec3 from, float reach) {
  const Ref<StatusC> unit = NearestUnit(side, from, reach, Buildings::Skip);
  return unit ? unit : NearestUnit(side, from, reach);
}

Ref<StatusC> OldestUnit(BattleTeam side, Vec3 from, float reach) {
  // Goes through the units by age and stops at the first that fits, so it needs no cells.
  for (const Row& row : GridOf(side).byAge) {
    if (glm::distance(OnGround(from), row.place) <= reach && FightsFor(*row.unit, side)) return row.unit;
  }
  return {};
}

std::vector<Ref<StatusC>> UnitsWithin(BattleTeam side, Vec3 from, float reach) {
  std::vector<Ref<StatusC>> found;
  GridOf(side).Around(OnGround(from), reach, [&](StatusC& unit, float) {
    if (FightsFor(unit, side)) found.push_back(unit);
  });
  // The rings deliver the units by cell, not by age.
  std::ranges::sort(found);
  return found;
}

Ref<StatusC> HindmostUnit(BattleTeam team) { return CurrentField().hindmost[static_cast<int>(team)]; }

std::vector<Ref<StatusC>> UnitsTouched(BattleTeam side, Vec3 center, float radius) {
  std::vector<Ref<StatusC>> found;
  for (const ColliderHit& hit : FindOverlaps(center, radius)) {
    if (const auto unit = hit.Subject<StatusC>(); unit && FightsFor(*unit, side)) found.push_back(unit);
  }
  return found;
}

}  // namespace ember
