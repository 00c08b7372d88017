// The tower's floor as the player sees and walks it. A floor is laid out and filled in numbers (floor.h), and then gets
// an object for each cell. The hero's token walks to the cell that is tapped; the first cell with content stops it and
// acts, and the end cell leads to the next floor. The card battle shows and hides the map's root.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/time/routine.h"
#include "engine/ui/gesture.h"
#include "game/level/runs/floor/floor.h"

namespace ember {

class Button;
class Figure;
class HuanJinMap;
class Image;
class Label;
class Rect;

// The object of one cell.
class HuanjinGrid : public Component, public GestureListener {
 public:
  const CellContent& Content() const;
  void SetModel(Sprite model);

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;

  EMBER_FIELDS(Ground, Model, signPicture, signboard, gateLight)

  Ref<Image> Ground, Model, signPicture;
  Ref<Object> signboard, gateLight;
  Ref<HuanJinMap> ownerMap;
  int index = 0;  // among the cells of the floor
};

// Asks whether to fight the enemy that the token has met.
class EventTanChuangUI : public Component {
 public:
  void Show(std::function<void()> enterAction, std::function<void()> exitAction);
  void Hide() { Owner().SetActive(false); }

  EMBER_FIELDS(Enter, Exit)

  Ref<Button> Enter, Exit;
};

class HuanJinMap : public Component {
 public:
  // Building (huanjin_map.cpp)

  void InitializeForPlayer(int level, int heroId);
  void CreateHuanjinByCurLevel(int level);
  void RefreshOuterRewardShow();
  const Floor& CurrentFloor() const { return floor_; }

  void OnStart() override;
  void LateStep() override;

  // Walking (floor_walk.cpp)

  // A tap on the cell. Ignored unless CanWalk, and for a cell to which no way leads.
  void TryMovePlayerToGrid(Ref<HuanjinGrid> target);
  bool CanWalk() const { return token_ && !walk_ && !pendingEnemyGrid; }
  // Of the cells of this kind, other than the token's own, the one with the shortest way; none when there is none.
  Ref<HuanjinGrid> NearestGrid(GridType type) const;
  // While it is, the pop-up's two buttons are the way on.
  bool IsEncounterOpen() const { return eventTanChuangUI->Owner().IsActive(); }
  void ConfirmEnterEnemyBattle();
  void RetreatFromEnemyGrid();
  // With the map shown again.
  void ResolveEnemyBattle(bool playerWon);
  // What the end cell does: saves the run and builds the next floor, or ends the last one as a win.
  void EnterNextLevel();

  EMBER_FIELDS(SpawnFirst, SpawnEnd, GridPrefab, huanjin, horizontalDistance, verticalDistance, GroundSprites,
               EventSprites, EnemySprites, TreeSprites, ObstacleSprites, RewardSprites, EventMapping, ShopSprite,
               BossSprite, Born, eventTanChuangUI, gold, diamond, CurLevel, ArriveEndGridCount,
               LevelAdArriveEndGridCount, InitGridCount, LevelAdGridCount, RandomEventCount, EnemyEventCount,
               RewardEventCount, EliteEnemyProbability, ShopRefreshLevelRange, HasThingMaxCount, BoundarySpawnTreePer,
               BoundarySpawnObstaclePer, PlayerHeroScale, PlayerHeroOffset, PlayerHeroMoveSpeed, LockCameraToPlayer,
               HuanJinCameraScale, HuanJinCameraOffset, HuanJinCameraFollowSpeed)

  Vec2 SpawnFirst{0}, SpawnEnd{0};  // the main path heads from the first to the second, whose x each floor draws anew
  Ref<HuanjinGrid> GridPrefab;
  Ref<Rect> huanjin;  // the viewport
  float horizontalDistance = 0, verticalDistance = 0;
  std::vector<Sprite> GroundSprites, EventSprites, TreeSprites, ObstacleSprites, RewardSprites;
  std::vector<Sprite> EnemySprites;  // the elite, then the ordinary enemy
  std::vector<int> EventMapping;     // the pool of each of EventSprites
  Sprite ShopSprite = nullptr, BossSprite = nullptr, Born = nullptr;
  Ref<EventTanChuangUI> eventTanChuangUI;
  Ref<Label> gold, diamond;
  int CurLevel = 1;
  int ArriveEndGridCount = 0, LevelAdArriveEndGridCount = 0;  // cells of the main path on floor 1, and more a floor
  int InitGridCount = 0, LevelAdGridCount = 0;                // the same for all cells
  Vec2 RandomEventCount{0}, EnemyEventCount{0}, RewardEventCount{0};
  float EliteEnemyProbability = 20;
  Vec2 ShopRefreshLevelRange{2, 3};
  int HasThingMaxCount = 0;
  float BoundarySpawnTreePer = 80, BoundarySpawnObstaclePer = 0;
  float PlayerHeroScale = 0.1f;
  Vec2 PlayerHeroOffset{0};
  float PlayerHeroMoveSpeed = 350;
  bool LockCameraToPlayer = true;
  float HuanJinCameraScale = 0.8f;
  Vec2 HuanJinCameraOffset{0};
  float HuanJinCameraFollowSpeed = 12;

  std::vector<Ref<HuanjinGrid>> huanjinGrids;  // by the index of their cells
  Ref<HuanjinGrid> currentPlayerGrid, currentEndGrid;

 private:
  void ClearGeneratedGrids();
  std::optional<Floor> LayOut();
  void Fill(Floor& floor);
  std::vector<int> UsableEventPools() const;
  void MakeGrids();
  Sprite GetModelSprite(const CellContent& content) const;
  void AlignGeneratedMapBottomToParent();
  void SpawnPlayerHeroAtStart();
  void UpdateHuanJinCamera(bool immediate);

  Vec3 TokenPlaceOn(const HuanjinGrid& grid) const;
  bool StepTowards(const HuanjinGrid& grid);
  Routine MovePlayerAlongPath(std::vector<int> path);
  Routine MovePlayerBackToGrid(Ref<HuanjinGrid> grid);
  void PlayPlayerHeroAnimation(std::string_view name);
  bool TryEnter(HuanjinGrid& grid, Ref<HuanjinGrid> previous);
  void ClearGrid(HuanjinGrid& grid);

  Floor floor_;
  bool initializedByGameManager = false;
  int playerHeroId = 0;
  float bottomAlignedMapY = 0;  // the map never rises above it
  Ref<Figure> token_;
  RoutineHandle walk_;
  Ref<HuanjinGrid> pendingEnemyGrid, enemyRetreatGrid;  // from the encounter to the end of its battle
};

}  // namespace ember
