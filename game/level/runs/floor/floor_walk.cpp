// The token's walk, and what the cells do when it steps on them. It walks on real time, but not while the game is
// paused.
#include "engine/base/log.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board_save.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/floor_rewards.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {

void HuanJinMap::TryMovePlayerToGrid(int target) {
  if (!CanWalk()) return;
  std::vector<int> path = floor_.FindPlayerPath(currentPlayerGrid, target);
  if (!path.empty()) walk_ = StartRoutine(MovePlayerAlongPath(std::move(path)));
}

std::optional<int> HuanJinMap::NearestGrid(GridType type) const {
  std::optional<int> nearest;
  size_t fewestSteps = floor_.cells.size();
  for (int cell = 0; cell < std::ssize(floor_.cells); ++cell) {
    if (floor_.cells[cell].content.gridType != type) continue;
    const size_t steps = floor_.FindPlayerPath(currentPlayerGrid, cell).size();
    if (steps == 0 || steps >= fewestSteps) continue;
    nearest = cell;
    fewestSteps = steps;
  }
  return nearest;
}

// A run that has been left meanwhile is not changed any more.
Routine HuanJinMap::MovePlayerAlongPath(std::vector<int> path) {
  for (const int cell : path) {
    while (!StepTowards(cell)) co_await NextFrame();
    const int previous = std::exchange(currentPlayerGrid, cell);
    if (Battle().isGameOver || TryEnter(cell, previous)) co_return;
    if (cell == floor_.EndCell()) co_return EnterNextLevel();
    ThisRun().tokenCell = cell;
  }
}

Routine HuanJinMap::MovePlayerBackToGrid(int cell) {
  while (!StepTowards(cell)) co_await NextFrame();
  currentPlayerGrid = cell;
}

// True when the token stands there, which it does not reach while the game is paused.
bool HuanJinMap::StepTowards(int cell) {
  if (Game().GamePause) return false;
  const Vec3 goal(PlaceOf(cell), 0);
  if (tokenPlace_ == goal) return true;
  tokenPlace_ = MoveTowards(tokenPlace_, goal, PlayerHeroMoveSpeed * Clock::RealDelta());
  return false;
}

// Whether the cell ends the walk. A shop or an event that the card battle refuses does not.
bool HuanJinMap::TryEnter(int cell, int previous) {
  const auto clearIf = [&](bool isUsed) {
    if (isUsed) ClearGrid(cell);
    return isUsed;
  };
  const CellContent& content = floor_.cells[cell].content;
  switch (content.gridType) {
    case GridType::Reward: {
      const SeededDraws draws = DrawsOfFloor(CurLevel(), cell);
      if (clearIf(TryCollectHuanJinReward())) RefreshOuterRewardShow();
      return true;
    }
    case GridType::Shop: return clearIf(Game().EnterHuanJinShop());
    case GridType::Event: return clearIf(Game().EnterHuanJinEvent(content.EventId));
    case GridType::Enemy:
      pendingEnemyGrid = cell;
      enemyRetreatGrid = previous;
      View().ShowEncounter(true);
      return true;
    default: return false;
  }
}

void HuanJinMap::ClearGrid(int cell) {
  TempDataSave& run = ThisRun();
  run.tokenCell = cell;
  run.usedCells.push_back(cell);
  floor_.cells[cell].content = {};
  View().ClearFloorCell(cell);
}

bool HuanJinMap::IsEncounterOpen() const { return pendingEnemyGrid && !Game().IsHuanJinEnemyBattleActive; }

void HuanJinMap::ConfirmEnterEnemyBattle() {
  if (!pendingEnemyGrid) return;
  const CellContent& enemy = floor_.cells[*pendingEnemyGrid].content;
  GameManager& game = Game();
  if (!game.unitManager->SetHuanJinEnemyBattleData(enemy.EnemyTroopData, enemy.EnemyDifficulty, enemy.IsEliteEnemy,
                                                   enemy.IsBossEnemy)) {
    LogError("幻境敌人格缺少有效战斗数据：层数={}，怪物={}", CurLevel(), enemy.EnemyTroopData);
    return RetreatFromEnemyGrid();
  }
  if (game.EnterHuanJinEnemyBattle()) View().ShowEncounter(false);
}

void HuanJinMap::RetreatFromEnemyGrid() {
  View().ShowEncounter(false);
  pendingEnemyGrid = {};
  const std::optional<int> retreat = std::exchange(enemyRetreatGrid, {});
  if (!retreat) return;
  Stop(walk_);
  walk_ = StartRoutine(MovePlayerBackToGrid(*retreat));
}

void HuanJinMap::ResolveEnemyBattle(bool playerWon) {
  if (playerWon && pendingEnemyGrid) {
    ClearGrid(*pendingEnemyGrid);
    enemyRetreatGrid = {};
  }
  RetreatFromEnemyGrid();
}

// All in one frame: floor, board and finds are on disk together or not at all.
void HuanJinMap::EnterNextLevel() {
  MiGongManager& master = Master();
  if (CurLevel() >= ThisLevel()->DiffcultId) return master.EndLevel(true);
  Audio().Play("LampGate", SoundLayer::UI);
  master.GoToNextLevel(1);
  if (const Ref<StatusC> hero = Battle().playerStatus) master.ChangeStone(hero->baseSkillAttr.buchaqian);
  CardGameSaveLoad::Save();
  master.LevelPassUpdateToServer();
  CreateHuanjinByCurLevel();
}

}  // namespace ember
