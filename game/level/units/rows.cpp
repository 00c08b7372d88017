// Both sides line up in rows, in three areas each. The units of a board stand by its columns, those nearest to the
// other side in front; the player's walk there, a defender's are there at once. The year's enemies are made in their
// rows, each group by its cell of their grid.
#include <algorithm>
#include <map>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/space/ground.h"
#include "engine/time/tween.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/units/level_links.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr int kMiddleRowOfBoard = 2;
// The index of a row is its column times this plus its number in the column, so a column has room
// for 100 rows before it runs into the next.
constexpr int kRowsInColumn = 100;
constexpr float kSecondsToRows = 1;
constexpr float kReachOfField = 15;

// On the board, where the middle row is 2, rows 0 and 1 are Bottom and rows above 2 are Top.
FormationArea AreaOfRow(int row, int middleRow) {
  return row > middleRow ? FormationArea::Top : row == middleRow ? FormationArea::Center : FormationArea::Bottom;
}

// The grid of the year's enemies has its middle at row 1: 0 is Bottom and 2 is Top.
FormationArea AreaOf(const EnemyFormationGroup& group) { return AreaOfRow(group.GridIndex.y, 1); }

// Where no walkable ground lies within reach, the place is kept unchanged.
Vec3 GetBattleFormationPosition(Vec3 place) {
  return SceneMesh().Nearest(place, kReachOfField, kWalkingArea).value_or(place);
}

// A long row whose end would stand beyond the edge of the field stands farther in as a whole.
std::vector<Vec3> PlacesOfRow(const Placement& anchor, int length, float spacing, float depth) {
  // The length must be at least 1, since the first and last place are read below.
  std::vector<Vec3> places;
  for (int i = 0; i < length; ++i) {
    places.push_back(*anchor.position + *anchor.rotation * PlaceInRow(i, length, spacing, depth));
  }
  const Vec3 first = places.front(), last = places.back();
  // Adds up what each end needs to get back onto the ground. If the last place is 2 beyond the
  // edge and the first is fine, the whole row moves by 2 and keeps its spacing. Each place is then
  // fitted to the ground once more.
  const Vec3 inwards = GetBattleFormationPosition(first) - first + GetBattleFormationPosition(last) - last;
  for (Vec3& place : places) place = GetBattleFormationPosition(place + inwards);
  return places;
}

}  // namespace

FormationArea GetLeftFormationArea(Vec2 cellIndex) { return AreaOfRow(Round(cellIndex.y), kMiddleRowOfBoard); }

std::optional<Placement> UnitManager::AnchorOf(BattleTeam side, FormationArea area) const {
  const bool left = side == BattleTeam::BlueTeam;
  // The order must be that of FormationArea, whose value is the index.
  const std::array areas = left ? std::array{LeftSpawnArea_Top, LeftSpawnArea_Center, LeftSpawnArea_Bottom}
                                : std::array{RightSpawnArea_Top, RightSpawnArea_Center, RightSpawnArea_Bottom};
  const Ref<Object> own = areas[static_cast<int>(area)];
  const Ref<Object> center = left ? spawnLeftCenterPoint : spawnRightCenterPoint;
  // The position comes from the area's own point, but the rotation from the centre, so that all
  // three areas face the same way. If one of the two is missing, the other supplies both.
  if (own || center) return Placement{{}, (own ? own : center)->Position(), (center ? center : own)->Rotation()};
  LogError("[UnitManager] {}部队出生区域未配置。", left ? "我方" : "敌方");
  return std::nullopt;
}

// The player's from his highest column down, a defender's from his lowest up.
std::vector<UnitRow> UnitManager::BuildRows(BattleTeam side, FormationArea area) const {
  const bool left = side == BattleTeam::BlueTeam;
  Cells cells;
  for (const Ref<MyGrid>& cell : FilledCells()) {
    // For the player this accepts cells that are not the enemy's, for a defender only the enemy's.
    const bool takesPart = cell->HoldsUnits() && IsEnemyCell(cell) != left;
    if (takesPart && GetLeftFormationArea(cell->index) == area) cells.push_back(cell);
  }
  // The order of the cells becomes the order of the units within a column, which is then cut into
  // rows.
  std::ranges::stable_sort(cells, {}, [](Ref<MyGrid> cell) { return cell->index.y; });
  std::map<int, UnitList> columns;
  for (const Ref<MyGrid>& cell : cells) {
    UnitList& column = columns[Round(cell->index.x)];
    std::ranges::copy_if(cell->Units, std::back_inserter(column), [](auto unit) { return bool{unit}; });
  }

  std::vector<UnitRow> rows;
  for (const auto& [x, units] : columns) {
    auto next = units.begin();
    int number = 0;
    for (const int length : RowLengths(std::ssize(units), maxUnitsPerRow)) {
      // A defender's second row in column 3 gets 301. The player's rows in that column all get
      // 300.
      rows.push_back({area, x * kRowsInColumn + (left ? 0 : number++), {next, next + length}});
      next += length;
    }
  }
  // Column 4 now comes before column 3. The sort must be stable, because the rows of one column
  // have equal indices and would otherwise lose their order.
  if (left) std::ranges::stable_sort(rows, std::greater(), &UnitRow::rowIndex);
  return rows;
}

void UnitManager::ClearSide(BattleTeam side) {
  (side == BattleTeam::BlueTeam ? unitRows : RightUnitRows).clear();
  for (const FormationArea area : kFormationAreas) AreaUnits(side, area).clear();
}

// The side is read from the unit, so its team must be set before.
void UnitManager::Enlist(StatusC& unit, const UnitRow& row) {
  unit.rowIndex = row.rowIndex;
  RegisterBattleUnit(unit, unit.myTeam == BattleTeam::BlueTeam);
  AreaUnits(unit.myTeam, row.area).push_back(unit);
}

void UnitManager::SpawnFormation(bool isDefender) {
  const BattleTeam side = isDefender ? BattleTeam::RedTeam : BattleTeam::BlueTeam;
  // The lists are only appended to below, so what an earlier formation left must go first.
  ClearSide(side);
  if (!isDefender) {
    reviveAreaUnitLists_.clear();
    marchingToRows_.clear();
    for (const Ref<StatusC>& unit : BoardUnits()) unit->skillWindow->ReapplyPassiveEffects();
  }
  for (const FormationArea area : kFormationAreas) {
    const std::optional<Placement> anchor = AnchorOf(side, area);
    if (!anchor) continue;
    float depth = 0;
    for (const UnitRow& row : BuildRows(side, area)) {
      // The depth grows from row to row across all columns of an area and starts anew in the next
      // area. With a spacing of 2 the player's rows stand at -2, -4 and -6, a defender's at 2, 4
      // and 6.
      depth += isDefender ? defaultRowSpacing : -defaultRowSpacing;
      const std::vector<Vec3> places = PlacesOfRow(*anchor, std::ssize(row.units), columnSpacing, depth);
      for (size_t i = 0; i < places.size(); ++i) {
        StatusC& unit = *row.units[i];
        // The player's unit is enlisted at once, while it is still walking to its place.
        isDefender ? unit.Owner().SetPosition(places[i]) : MarchToRow(unit, places[i]);
        Enlist(unit, row);
      }
      (isDefender ? RightUnitRows : unitRows).push_back(row);
    }
  }
  if (isDefender) RightFormationComplete = true;
}

// Its agent stays off until the fight is set up.
void UnitManager::MarchToRow(StatusC& unit, Vec3 place) {
  // The unit stays in this list until its walk ends, so the list shows who is still on the way.
  marchingToRows_.push_back(unit);
  unit.Face(1);
  unit.DoMoveAni();
  // The callback runs after this method has returned, so it holds Refs instead of the reference
  // parameter.
  MoveTo(unit.Owner(), place, kSecondsToRows)->OnComplete([self = Ref(this), unit = Ref(unit)] {
    unit->DoIdleAni();
    std::erase(self->marchingToRows_, unit);
  });
}

// Column 0 stands a row before the anchor and column 2 one behind it; further rows of a group stand before its first.
void UnitManager::SpawnRightFormation(const EnemyFormation& formation) {
  ClearSide(BattleTeam::RedTeam);
  EnemyFormation groups = formation;
  // Sorts a copy by area and then by column, which gives `RightUnitRows` the same order as the
  // rows of a board.
  std::ranges::stable_sort(groups, {}, [](const auto& group) { return std::pair(AreaOf(group), group.GridIndex.x); });
  for (const EnemyFormationGroup& group : groups) {
    const std::optional<Placement> anchor = AnchorOf(BattleTeam::RedTeam, AreaOf(group));
    if (!anchor) continue;
    const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(group.UnitId);
    int number = 0;
    for (const int length : RowLengths(group.UnitCount, maxUnitsPerRow)) {
      // With a row spacing of 3 and a column spacing of 1, column 0 stands at 3, column 1 at 0 and
      // column 2 at -3. A second row of column 0 stands at 4.
      const float depth = defaultRowSpacing * (1 - group.GridIndex.x) + columnSpacing * number;
      UnitRow row{AreaOf(group), group.GridIndex.x * kRowsInColumn + number++};
      for (const Vec3 place : PlacesOfRow(*anchor, length, columnSpacing, depth)) {
        StatusC& unit = SpawnTroop(creature, true, place, group.Dif, group.IsBoss, group.BossSkill);
        // Applied before the unit is enlisted.
        ApplyHuanJinEliteMonster(unit);
        Enlist(unit, row);
        row.units.push_back(unit);
      }
      // The row is moved into the list only after its units have been added, as it is empty
      // afterwards.
      RightUnitRows.push_back(std::move(row));
    }
  }
  RightFormationComplete = true;
}

}  // namespace ember
