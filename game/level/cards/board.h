// The board: square cells for each side, and what stands on them. A cell is unlocked exactly when its object is active,
// and is never locked again.
#pragma once

#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "game/level/cards/card_type.h"

namespace ember {

class Building;
class StatusC;

class MyGrid : public Component {
 public:
  bool IsUnlocked() const { return Owner().IsActive(); }
  bool HoldsTroop() const { return CardType == ember::CardType::Troop && !Units.empty(); }
  // A hero or a troop.
  bool HoldsUnits() const { return HoldsTroop() || (CardType == ember::CardType::Hero && !Units.empty()); }

  // So many more units may join its troop, but for those of a merge.
  int Room() const;
  // That of its building, or of its troop, as merging has raised it. With a hero 1, and empty 0.
  int Level() const;

  // Appends them.
  void SetUnit(const std::vector<Ref<StatusC>>& units, ember::CardType cardType);
  void SetBuilding(Ref<Building> built);
  // Empties the cell, but for its building.
  void RemoveUnit();
  // With their people.
  void ExchangeUnits(MyGrid& other);
  // People gather on a troop's cell, and every `UpLeader` of them become one more unit like the first. Where a hundred
  // stand nobody else finds room.
  void AddPeople(int people, bool useYearBuildingFloatTextOffset);

  // Unlocks it before the player's eyes: its thicket shrinks away in a puff of leaves.
  void Win();

  void OnEnabled() override;

  EMBER_FIELDS(index, thicket)

  ember::CardType CardType = ember::CardType::NUll;
  Vec2 index{0};  // column towards the other side, and row towards the back
  std::vector<Ref<StatusC>> Units;
  int CurPeople = 0;
  Ref<Building> building;
  int filling = 0;      // rises with each cell that is filled, or filled anew by an exchange
  Ref<Object> thicket;  // stands in its place while it is locked
};

using Cells = std::vector<Ref<MyGrid>>;

enum class GridDir { Up, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight };

class GridSystem : public Component {
 public:
  // Gives ground, thickets and frame the colours of this land: "cell0" becomes "MapShaMo_cell0" where there is one.
  void InitMapTex(std::string_view mapName);

  bool IsEnemyGrid(Ref<MyGrid> cell) const;
  // The unlocked ones, in the order of the scene.
  Cells GetActiveGrids() const;
  Cells GetActiveEnemyGrids() const;
  // Locked or not; none when there is no such cell.
  Ref<MyGrid> FindGridByIndex(Vec2 index) const;
  Ref<MyGrid> FindEnemyGridByIndex(Vec2 index) const;

  // Unlocked neighbours on the cell's own side.
  static Vec2 GetDir(GridDir dir);
  Ref<MyGrid> GetGroundCell(Ref<MyGrid> cell, GridDir dir) const;
  Cells GetGroundCells4(Ref<MyGrid> cell) const;
  Cells GetGroundCells8(Ref<MyGrid> cell) const;

  // At most so many of the player's locked cells, drawn at random: of those that touch an unlocked one, or of all.
  Cells GetAdjacentUnlockedGrids(int count) const;
  Cells GetRandomUnUseGrids(int count) const;
  Ref<MyGrid> GetRandomUnUseGrid() const;

  // Where the units of a troop stand on their cell when it uses 1 to 7 places; else none.
  std::vector<Vec3> GetTroopPosition(int troopCount) const;

  void OnCreated() override;

  EMBER_FIELDS(MyGrids, EnemyGrids, TroopPositions, defenderScale, defenderAngles)

  Cells AllGrids, AllGrids_Enemy;
  Ref<Object> MyGrids, EnemyGrids;
  Ref<Object> TroopPositions;  // its nth child holds n markers
  // What a defender needs to stand upright, and at his own size, on an enemy cell.
  Vec3 defenderScale{2.f / 3};
  Vec3 defenderAngles{0, -90, 90};
};

// Those that hold units or a building, on both sides, in the order in which they were filled; none without a board.
Cells FilledCells();
Ref<MyGrid> CellOf(Ref<StatusC> unit);
// The unlocked cell under a point of the screen, on either side; none beside the board.
Ref<MyGrid> CellAt(Vec2 screenPoint);

}  // namespace ember
