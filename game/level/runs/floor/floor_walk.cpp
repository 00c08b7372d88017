// The token's walk, and what the cells do when it steps on them. It walks on real time, but not while the game is
// paused.
#include "engine/base/log.h"
#include "engine/draw/figure/figure.h"
#include "game/combat/battle_scene.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board_save.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/floor/floor_rewards.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kLeastTurningStep = 0.01f;

}  // namespace

void HuanJinMap::TryMovePlayerToGrid(Ref<HuanjinGrid> target) {
  if (!target || !CanWalk()) return;
  std::vector<int> path = floor_.FindPlayerPath(currentPlayerGrid->index, target->index);
  if (!path.empty()) walk_ = StartRoutine(MovePlayerAlongPath(std::move(path)));
}

Ref<HuanjinGrid> HuanJinMap::NearestGrid(GridType type) const {
  Ref<HuanjinGrid> nearest;
  size_t fewestSteps = huanjinGrids.size();
  for (const Ref<HuanjinGrid>& grid : huanjinGrids) {
    if (grid->Content().gridType != type) continue;
    const size_t steps = floor_.FindPlayerPath(currentPlayerGrid->index, grid->index).size();
    if (steps == 0 || steps >= fewestSteps) continue;
    nearest = grid;
    fewestSteps = steps;
  }
  return nearest;
}

// A run that has been left meanwhile is not changed any more.
Routine HuanJinMap::MovePlayerAlongPath(std::vector<int> path) {
  for (const int index : path) {
    const Ref<HuanjinGrid> grid = huanjinGrids[index];
    PlayPlayerHeroAnimation("move");
    while (!StepTowards(*grid)) co_await NextFrame();
    const Ref<HuanjinGrid> previous = std::exchange(currentPlayerGrid, grid);
    if (Battle().isGameOver) break;
    if (grid->Content().IsContent() || index == path.back()) PlayPlayerHeroAnimation("idle");
    if (TryEnter(*grid, previous)) co_return;
    if (grid == currentEndGrid) co_return EnterNextLevel();
    TempDataSave::Instance->tokenCell = index;
  }
}

Routine HuanJinMap::MovePlayerBackToGrid(Ref<HuanjinGrid> grid) {
  PlayPlayerHeroAnimation("move");
  while (!StepTowards(*grid)) co_await NextFrame();
  currentPlayerGrid = grid;
  PlayPlayerHeroAnimation("idle");
}

Vec3 HuanJinMap::TokenPlaceOn(const HuanjinGrid& grid) const {
  return grid.Owner().LocalPosition() + Vec3(PlayerHeroOffset, 0);
}

// True when the token stands there, which it does not reach while the game is paused.
bool HuanJinMap::StepTowards(const HuanjinGrid& grid) {
  if (GameManager::Instance->GamePause) return false;
  const Vec3 place = token_->Owner().LocalPosition();
  const Vec3 goal = TokenPlaceOn(grid);
  if (place == goal) return true;
  if (std::abs(goal.x - place.x) > kLeastTurningStep) token_->scaleX = std::copysign(token_->scaleX, goal.x - place.x);
  token_->Owner().SetLocalPosition(MoveTowards(place, goal, PlayerHeroMoveSpeed * Clock::RealDelta()));
  return false;
}

void HuanJinMap::PlayPlayerHeroAnimation(std::string_view name) {
  if (token_->CurrentAnimation() != name) token_->Play(name, {.loop = true});
}

// Whether the cell ends the walk. A shop or an event that the card battle refuses does not.
bool HuanJinMap::TryEnter(HuanjinGrid& grid, Ref<HuanjinGrid> previous) {
  const auto clearIf = [&](bool isUsed) {
    if (isUsed) ClearGrid(grid);
    return isUsed;
  };
  switch (grid.Content().gridType) {
    case GridType::Reward:
      if (clearIf(TryCollectHuanJinReward(floor_))) RefreshOuterRewardShow();
      return true;
    case GridType::Shop: return clearIf(GameManager::Instance->EnterHuanJinShop());
    case GridType::Event: return clearIf(GameManager::Instance->EnterHuanJinEvent(grid.Content().EventId));
    case GridType::Enemy:
      pendingEnemyGrid = grid;
      enemyRetreatGrid = previous;
      eventTanChuangUI->Show([this] { ConfirmEnterEnemyBattle(); }, [this] { RetreatFromEnemyGrid(); });
      return true;
    default: return false;
  }
}

void HuanJinMap::ClearGrid(HuanjinGrid& grid) {
  TempDataSave& run = *TempDataSave::Instance;
  run.tokenCell = grid.index;
  run.usedCells.push_back(grid.index);
  floor_.cells[grid.index].content = {};
  grid.SetModel(nullptr);
}

void HuanJinMap::ConfirmEnterEnemyBattle() {
  if (!pendingEnemyGrid) return;
  const CellContent& enemy = pendingEnemyGrid->Content();
  GameManager& game = *GameManager::Instance;
  if (!game.unitManager->SetHuanJinEnemyBattleData(enemy.EnemyTroopData, enemy.EnemyDifficulty, enemy.IsEliteEnemy,
                                                   enemy.IsBossEnemy)) {
    LogError("幻境敌人格缺少有效战斗数据：层数={}，怪物={}", CurLevel, enemy.EnemyTroopData);
    return RetreatFromEnemyGrid();
  }
  if (game.EnterHuanJinEnemyBattle()) eventTanChuangUI->Hide();
}

void HuanJinMap::RetreatFromEnemyGrid() {
  eventTanChuangUI->Hide();
  pendingEnemyGrid = nullptr;
  const Ref<HuanjinGrid> retreat = std::exchange(enemyRetreatGrid, {});
  if (!retreat) return;
  Stop(walk_);
  walk_ = StartRoutine(MovePlayerBackToGrid(retreat));
}

void HuanJinMap::ResolveEnemyBattle(bool playerWon) {
  if (playerWon && pendingEnemyGrid) {
    ClearGrid(*pendingEnemyGrid);
    enemyRetreatGrid = nullptr;
  }
  RetreatFromEnemyGrid();
}

// All in one frame: floor, board and finds are on disk together or not at all.
void HuanJinMap::EnterNextLevel() {
  MiGongManager& master = *MiGongManager::Instance;
  if (CurLevel >= master._migong->DiffcultId) return master.EndLevel(true);
  Audio().Play("LampGate", SoundLayer::UI);
  master.GoToNextLevel(1);
  CardGameSaveLoad::Save();
  master.LevelPassUpdateToServer();
  CreateHuanjinByCurLevel(CurLevel + 1);
}

}  // namespace ember
