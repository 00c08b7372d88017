/*
 * Builds the tower's floor for the run's current level and puts the run back where it left off.
 * CreateHuanjinByCurLevel is the hub: it prepares a boss if one is due, lays out the cells, fills
 * them, sets the boss over that, then empties used cells and places the token. From the layout to
 * the display one seeded source of draws stands, so the same run, level and settings give the same
 * floor, and a draw added or moved changes those that follow it.
 */
#include "game/level/runs/floor/huanjin_map.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/object/types.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/floor_content.h"
#include "game/level/runs/floor/floor_layout.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<HuanJinMap> kRegistered("HuanJinMap");

constexpr int kAttempts = 50;
constexpr float kMostTilt = 800;  // of the end marker, to either side
constexpr int kEliteFactor = 2;
constexpr uint64_t kSeedsOfACell = 1000;  // one for each floor

// Shops stand a few floors apart.
bool HasShop(int level, Vec2 interval) {
  // Replays the intervals from 0 with one fixed seed, so all floors agree on where the shops are.
  // Intervals 2, 3, 2 put them on 2, 5 and 7; asked for floor 4, the sum goes 2, 5 and misses it.
  const SeededDraws draws = DrawsOfFloor(0);
  int withShop = 0;
  while (withShop < level) withShop += GetRandomShopRefreshInterval(interval);
  return withShop == level;
}

// A run may have left off on a floor that another version of the game has drawn.
bool IsReached(const Floor& floor, int cell) {
  return cell >= 0 && cell < std::ssize(floor.cells) && floor.WaysFrom(Floor::kStartCell)[cell] != Floor::kUnreached;
}

CellContent MakeEnemy(int level, float elitePercent) {
  const auto enemy = Armies().TryCreateHuanJinEnemyTroopData(level);
  if (!enemy) {
    LogWarning("幻境第 {} 层敌人格生成失败，已改为空地。请检查 Migong.TroopLib 配置。", level);
    return {};
  }
  // With 20 percent, a draw of 13 makes an elite: difficulty 1.5 becomes 3, while the troop text
  // stays as it was.
  const bool isElite = RandomFloat(0, 100) < elitePercent;
  return {.gridType = GridType::Enemy,
          .EnemyTroopData = enemy->troopData,
          .EnemyDifficulty = enemy->difficulty * (isElite ? kEliteFactor : 1),
          .IsEliteEnemy = isElite};
}

std::optional<CellContent> TryPrepareBossGridData(int level) {
  const Rec<Migong> row = ThisLevel();
  const std::string bossLib = row ? row->BossLib : "";
  const std::optional<BossEntry> boss = ParseBossEntry(bossLib);
  if (!boss) {
    LogError("幻境Boss事件生成失败：BossLib配置无效，MigongId={}，BossLib={}", ThisRun().migongId, bossLib);
    return {};
  }
  const std::optional<float> difficulty = Armies().TryGetHuanJinEnemyDifficulty(level);
  if (!difficulty) {
    LogError("幻境Boss事件生成失败：无法计算第 {} 层Boss强度。", level);
    return {};
  }
  return CellContent{.gridType = GridType::Enemy,
                     .EnemyTroopData = fmt::format("{}+{}", boss->id, ShortestText(*difficulty)),
                     .EnemyDifficulty = *difficulty,
                     .IsBossEnemy = true};
}

}  // namespace

SeededDraws DrawsOfFloor(int level, int cell) {
  // Cell 3 of floor 5 adds 3005 to the run's seed, the floor itself only 5, so the two do not
  // share a sequence below floor 1000. Level 0, which is no floor, is left for the shops.
  return SeededDraws(kSeedsOfACell * cell + level + ThisRun().towerSeed);
}

void HuanJinMap::OnStart() {
  // When the card battle has already set the hero, the floor stands and is not built twice.
  if (!initializedByGameManager) CreateHuanjinByCurLevel();
}

void HuanJinMap::InitializeForPlayer(int heroId) {
  initializedByGameManager = true;
  playerHeroId = heroId;
  CreateHuanjinByCurLevel();
}

int HuanJinMap::CurLevel() const { return ThisRun().migongFloor + 1; }

void HuanJinMap::CreateHuanjinByCurLevel() {
  RefreshOuterRewardShow();
  const int level = CurLevel();
  std::optional<CellContent> boss;
  // Leaves before anything is cleared: without a valid boss the former floor stays in place.
  if (IsBossFloor(level) && !(boss = TryPrepareBossGridData(level))) return;

  const SeededDraws draws = DrawsOfFloor(level);
  ClearGeneratedGrids();
  if (std::optional<Floor> floor = LayOut()) {
    Fill(*floor);
    if (boss) floor->cells[floor->EndCell() - 1].content = *boss;
    floor_ = std::move(*floor);
    // Needs floor_ in place, and the boss on it: a beaten one is among the used cells and must be
    // emptied again.
    GoOnAsLeft();
  }
  View().ShowFloor(level);  // what is only seen comes from the same seed: a run that goes on finds it as it looked
}

void HuanJinMap::RefreshOuterRewardShow() {
  const TempDataSave& run = ThisRun();
  View().ShowFinds(std::max(0, run.outCoin), std::max(0, run.outCrystal));
}

void HuanJinMap::ClearGeneratedGrids() {
  // The walk holds indexes into the old floor, so it stops before the cells go.
  Stop(walk_);
  pendingEnemyGrid = enemyRetreatGrid = {};
  floor_ = {};
}

void HuanJinMap::GoOnAsLeft() {
  const TempDataSave& run = ThisRun();
  for (const int cell : run.usedCells) {
    if (IsReached(floor_, cell)) floor_.cells[cell].content = {};
  }
  currentPlayerGrid = IsReached(floor_, run.tokenCell) ? run.tokenCell : Floor::kStartCell;
  tokenPlace_ = Vec3(PlaceOf(currentPlayerGrid), 0);
}

std::optional<Floor> HuanJinMap::LayOut() {
  SpawnEnd.x = RandomFloat(-kMostTilt, kMostTilt);
  // Growth starts with the second floor: 8 cells and 1 more a floor make 10 on floor 3. Two equal
  // points have no direction and cannot be normalized, hence the fixed forward.
  const FloorPlan plan{.mainPathCount = ArriveEndGridCount + LevelAdArriveEndGridCount * (CurLevel() - 1),
                       .totalCount = InitGridCount + LevelAdGridCount * (CurLevel() - 1),
                       .distance = Distance(),
                       .forward = SpawnEnd == SpawnFirst ? Vec2(1, 0) : glm::normalize(SpawnEnd - SpawnFirst)};
  if (plan.mainPathCount >= plan.totalCount) {
    LogError("幻境地图配置错误：第 {} 层总格子数 {} 必须大于主路径格子数 {}，否则无法生成分支。", CurLevel(),
             plan.totalCount, plan.mainPathCount);
    return {};
  }
  // The attempts go on in one sequence of draws, so a new one does not repeat the last, and yet
  // the same seed succeeds at the same attempt.
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    if (std::optional<Floor> floor = TryCreateHuanjinMap(plan)) return floor;
  }
  LogError("幻境地图生成失败：尝试 {} 次后仍无法同时满足主路径 {} 格、总格子 {} 格和至少一条分支。", kAttempts,
           plan.mainPathCount, plan.totalCount);
  return {};
}

void HuanJinMap::Fill(Floor& floor) {
  const std::vector<int> pools = UsableEventPools();
  // Holds pools by reference, so it must not be used after Fill returns.
  const auto makeEvent = [&] { return pools.empty() ? CellContent() : CellContent{GridType::Event, RandomOf(pools)}; };
  AssignRandomGridTypes(floor, {.events = RandomEventCount,
                                .enemies = EnemyEventCount,
                                .rewards = RewardEventCount,
                                .mostThings = HasThingMaxCount,
                                .hasShop = HasShop(CurLevel(), ShopRefreshLevelRange),
                                .treeChance = BoundarySpawnTreePer,
                                .obstacleChance = BoundarySpawnObstaclePer,
                                .makeEvent = makeEvent,
                                .makeEnemy = [this] { return MakeEnemy(CurLevel(), EliteEnemyProbability); }});
}

std::vector<int> HuanJinMap::UsableEventPools() const {
  std::vector<int> pools = EventMapping;
  // Cut before the filter, while positions still match the pictures: 5 pools with 3 pictures keep
  // the first 3, and if one of these has no events, 2 are left.
  pools.resize(std::min(pools.size(), EventSprites.size()));
  std::erase_if(pools, [](int pool) { return pool < 1 || Tables().GetRougeEventsByPoolId(pool).empty(); });
  if (EventSprites.size() != EventMapping.size()) {
    LogWarning("幻境事件映射数量不一致：EventSprites={}，EventMapping={}，仅使用成对配置。", EventSprites.size(),
               EventMapping.size());
  } else if (EventMapping.empty()) {
    LogWarning("幻境事件格生成失败：请配置成对的 EventSprites 和 EventMapping。");
  } else if (pools.empty()) {
    LogWarning("幻境事件格生成失败：EventMapping 中没有可用的 RougeEvent PoolId。");
  }
  return pools;
}

}  // namespace ember
