// The tower's floor, and the hero's way over it. A floor is laid out and filled in numbers (floor.h). The hero's token
// walks to the cell that the player names; the first one with content stops it and acts, and the end cell leads to the
// next floor. The card battle opens and closes the floor with the object that holds this component. The HUD shows it.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "engine/time/routine.h"
#include "game/level/runs/floor/floor.h"

namespace ember {

// While this stands, draws come from the run's seed: a floor is the same whenever it is made, and so is a cell's find.
SeededDraws DrawsOfFloor(int level, int cell = Floor::kStartCell);

class HuanJinMap : public Component {
 public:
  // Building (huanjin_map.cpp)

  // The floor that the run has reached, counted from 1.
  int CurLevel() const;
  void InitializeForPlayer(int heroId);
  void CreateHuanjinByCurLevel();
  void RefreshOuterRewardShow();
  const Floor& CurrentFloor() const { return floor_; }
  Vec2 PlaceOf(int cell) const { return floor_.cells.at(cell).Position.Place(Distance()); }

  void OnStart() override;

  // Walking (floor_walk.cpp). Cells are named by their index.

  // Ignored unless CanWalk, and for a cell to which no way leads.
  void TryMovePlayerToGrid(int target);
  bool CanWalk() const { return HasToken() && !IsWalking() && !pendingEnemyGrid; }
  bool HasToken() const { return playerHeroId > 0 && !floor_.cells.empty(); }
  bool IsWalking() const { return static_cast<bool>(walk_); }
  Vec3 TokenPlace() const { return tokenPlace_; }
  // Of the cells of this kind, other than the token's own, the one with the shortest way; none when there is none.
  std::optional<int> NearestGrid(GridType type) const;
  // An enemy bars the way. While he does, the next two are the way on.
  bool IsEncounterOpen() const;
  void ConfirmEnterEnemyBattle();
  void RetreatFromEnemyGrid();
  // With the floor open again.
  void ResolveEnemyBattle(bool playerWon);
  // What the end cell does: saves the run and builds the next floor, or ends the last one as a win.
  void EnterNextLevel();

  EMBER_FIELDS(SpawnFirst, SpawnEnd, horizontalDistance, verticalDistance, EventSprites, EventMapping,
               ArriveEndGridCount, LevelAdArriveEndGridCount, InitGridCount, LevelAdGridCount, RandomEventCount,
               EnemyEventCount, RewardEventCount, EliteEnemyProbability, ShopRefreshLevelRange, HasThingMaxCount,
               BoundarySpawnTreePer, BoundarySpawnObstaclePer, PlayerHeroMoveSpeed)

  Vec2 SpawnFirst{0}, SpawnEnd{0};  // the main path heads from the first to the second, whose x each floor draws anew
  float horizontalDistance = 0, verticalDistance = 0;
  std::vector<int> EventMapping;                              // pools of events
  std::vector<Sprite> EventSprites;                           // the picture of each
  int ArriveEndGridCount = 0, LevelAdArriveEndGridCount = 0;  // cells of the main path on floor 1, and more a floor
  int InitGridCount = 0, LevelAdGridCount = 0;                // the same for all cells
  Vec2 RandomEventCount{0}, EnemyEventCount{0}, RewardEventCount{0};
  float EliteEnemyProbability = 20;
  Vec2 ShopRefreshLevelRange{2, 3};
  int HasThingMaxCount = 0;
  float BoundarySpawnTreePer = 80, BoundarySpawnObstaclePer = 0;
  float PlayerHeroMoveSpeed = 350;

  int playerHeroId = 0;  // whose figure the token is
  int currentPlayerGrid = Floor::kStartCell;

 private:
  Vec2 Distance() const { return {horizontalDistance, verticalDistance}; }
  void ClearGeneratedGrids();
  std::optional<Floor> LayOut();
  void Fill(Floor& floor);
  std::vector<int> UsableEventPools() const;
  void GoOnAsLeft();

  bool StepTowards(int cell);
  Routine MovePlayerAlongPath(std::vector<int> path);
  Routine MovePlayerBackToGrid(int cell);
  bool TryEnter(int cell, int previous);
  void ClearGrid(int cell);

  Floor floor_;
  bool initializedByGameManager = false;
  Vec3 tokenPlace_{0};
  RoutineHandle walk_;
  std::optional<int> pendingEnemyGrid, enemyRetreatGrid;  // from the encounter to the end of its battle
};

}  // namespace ember
