#include "game/level/runs/floor/huanjin_map.h"

#include <algorithm>
#include <numeric>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/types.h"
#include "game/data/record_lists.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/floor_content.h"
#include "game/level/runs/floor/floor_layout.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<HuanJinMap> kRegistered("HuanJinMap");

constexpr int kAttempts = 50;
constexpr float kMostTilt = 800;  // of the end marker, to either side
constexpr float kLeastScale = 0.1f;
constexpr int kEliteFactor = 2;

// Also what is only seen is drawn from the floor's seed: a run that goes on finds it as it looked.
Sprite GetRandomSprite(const std::vector<Sprite>& sprites) { return sprites.empty() ? nullptr : RandomOf(sprites); }

SeededDraws DrawsOfFloor(int level) {
  return SeededDraws(static_cast<uint64_t>(TempDataSave::Instance->towerSeed) + level);
}

// Shops stand a few floors apart.
bool HasShop(int level, Vec2 interval) {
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
  const auto enemy = GameManager::Instance->unitManager->TryCreateHuanJinEnemyTroopData(level);
  if (!enemy) {
    LogWarning("幻境第 {} 层敌人格生成失败，已改为空地。请检查 Migong.TroopLib 配置。", level);
    return {};
  }
  const bool isElite = RandomFloat(0, 100) < elitePercent;
  return {.gridType = GridType::Enemy,
          .EnemyTroopData = enemy->troopData,
          .EnemyDifficulty = enemy->difficulty * (isElite ? kEliteFactor : 1),
          .IsEliteEnemy = isElite};
}

std::optional<CellContent> TryPrepareBossGridData(int level) {
  const int levelId = TempDataSave::Instance->migongId;
  const Rec<Migong> row = Tables().GetMigongDataById(levelId);
  const std::string bossLib = row ? row->BossLib : "";
  const std::vector<std::string> parts = Split(bossLib, '+');
  const std::optional<int> bossId = TryParseInt(parts[0]);
  if (parts.size() != 2 || !bossId || !Tables().GetBaseCreatureDataByID(*bossId)) {
    LogError("幻境Boss事件生成失败：BossLib配置无效，MigongId={}，BossLib={}", levelId, bossLib);
    return {};
  }
  const std::optional<float> difficulty = GameManager::Instance->unitManager->TryGetHuanJinEnemyDifficulty(level);
  if (!difficulty) {
    LogError("幻境Boss事件生成失败：无法计算第 {} 层Boss强度。", level);
    return {};
  }
  return CellContent{.gridType = GridType::Enemy,
                     .EnemyTroopData = fmt::format("{}+{}", *bossId, ShortestText(*difficulty)),
                     .EnemyDifficulty = *difficulty,
                     .IsBossEnemy = true};
}

}  // namespace

void HuanJinMap::OnStart() {
  if (!initializedByGameManager) CreateHuanjinByCurLevel(CurLevel);
}

void HuanJinMap::InitializeForPlayer(int level, int heroId) {
  initializedByGameManager = true;
  playerHeroId = heroId;
  CreateHuanjinByCurLevel(level);
}

void HuanJinMap::CreateHuanjinByCurLevel(int level) {
  RefreshOuterRewardShow();
  CurLevel = std::max(1, level);
  std::optional<CellContent> boss;
  if (IsBossFloor(CurLevel) && !(boss = TryPrepareBossGridData(CurLevel))) return;

  const SeededDraws draws = DrawsOfFloor(CurLevel);
  ClearGeneratedGrids();
  std::optional<Floor> floor = LayOut();
  if (!floor) return;
  Fill(*floor);
  if (boss) floor->cells[floor->EndCell() - 1].content = *boss;
  floor_ = std::move(*floor);
  for (const int cell : TempDataSave::Instance->usedCells) {
    if (IsReached(floor_, cell)) floor_.cells[cell].content = {};
  }

  MakeGrids();
  AlignGeneratedMapBottomToParent();
  SpawnPlayerHeroAtStart();
  View().ShowFloor(CurLevel);
}

void HuanJinMap::RefreshOuterRewardShow() {
  gold->SetText(std::to_string(std::max(0, TempDataSave::Instance->outCoin)));
  diamond->SetText(std::to_string(std::max(0, TempDataSave::Instance->outCrystal)));
}

void HuanJinMap::ClearGeneratedGrids() {
  Stop(walk_);
  pendingEnemyGrid = enemyRetreatGrid = nullptr;
  eventTanChuangUI->Hide();
  DestroyChildren(Owner());
  huanjinGrids.clear();
  floor_ = {};
}

std::optional<Floor> HuanJinMap::LayOut() {
  SpawnEnd.x = RandomFloat(-kMostTilt, kMostTilt);
  const FloorPlan plan{.mainPathCount = ArriveEndGridCount + LevelAdArriveEndGridCount * (CurLevel - 1),
                       .totalCount = InitGridCount + LevelAdGridCount * (CurLevel - 1),
                       .distance = {horizontalDistance, verticalDistance},
                       .forward = SpawnEnd == SpawnFirst ? Vec2(1, 0) : glm::normalize(SpawnEnd - SpawnFirst)};
  if (plan.mainPathCount >= plan.totalCount) {
    LogError("幻境地图配置错误：第 {} 层总格子数 {} 必须大于主路径格子数 {}，否则无法生成分支。", CurLevel,
             plan.totalCount, plan.mainPathCount);
    return {};
  }
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    if (std::optional<Floor> floor = TryCreateHuanjinMap(plan)) return floor;
  }
  LogError("幻境地图生成失败：尝试 {} 次后仍无法同时满足主路径 {} 格、总格子 {} 格和至少一条分支。", kAttempts,
           plan.mainPathCount, plan.totalCount);
  return {};
}

void HuanJinMap::Fill(Floor& floor) {
  const std::vector<int> pools = UsableEventPools();
  const auto makeEvent = [&] { return pools.empty() ? CellContent() : CellContent{GridType::Event, RandomOf(pools)}; };
  AssignRandomGridTypes(floor, {.events = RandomEventCount,
                                .enemies = EnemyEventCount,
                                .rewards = RewardEventCount,
                                .mostThings = HasThingMaxCount,
                                .hasShop = HasShop(CurLevel, ShopRefreshLevelRange),
                                .treeChance = BoundarySpawnTreePer,
                                .obstacleChance = BoundarySpawnObstaclePer,
                                .makeEvent = makeEvent,
                                .makeEnemy = [this] { return MakeEnemy(CurLevel, EliteEnemyProbability); }});
}

std::vector<int> HuanJinMap::UsableEventPools() const {
  std::vector<int> pools = EventMapping;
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

// Lower rows are made later, and so lie over the higher ones.
void HuanJinMap::MakeGrids() {
  std::vector<int> order(floor_.cells.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [this](int index) { return floor_.cells[index].Position.y; });
  huanjinGrids.resize(order.size());
  for (const int index : order) {
    const FloorCell& cell = floor_.cells[index];
    Object& object = AddCopy(GridPrefab->Owner(), Owner());
    object.SetName(fmt::format("HuanjinGrid_{}", index));
    object.Get<Rect>()->SetAnchoredPosition(cell.Position.Place({horizontalDistance, verticalDistance}));
    HuanjinGrid& grid = *(huanjinGrids[index] = object.Get<HuanjinGrid>());
    grid.ownerMap = this;
    grid.index = index;
    grid.Ground->SetSprite(GetRandomSprite(GroundSprites));
    grid.SetModel(index == floor_.EndCell() ? Born : GetModelSprite(cell.content));
    grid.gateLight->SetActive(index == floor_.EndCell());
  }
  const int tokenCell = TempDataSave::Instance->tokenCell;
  currentPlayerGrid = huanjinGrids[IsReached(floor_, tokenCell) ? tokenCell : Floor::kStartCell];
  currentEndGrid = huanjinGrids[floor_.EndCell()];
}

Sprite HuanJinMap::GetModelSprite(const CellContent& content) const {
  switch (content.gridType) {
    case GridType::OpenSpace: break;
    case GridType::Trees: return GetRandomSprite(TreeSprites);
    case GridType::Born: return Born;
    case GridType::Obstacle: return GetRandomSprite(ObstacleSprites);
    case GridType::Event:
      return EventSprites.at(std::ranges::find(EventMapping, content.EventId) - EventMapping.begin());
    case GridType::Enemy: return content.IsBossEnemy ? BossSprite : EnemySprites.at(content.IsEliteEnemy ? 0 : 1);
    case GridType::Reward: return GetRandomSprite(RewardSprites);
    case GridType::Shop: return ShopSprite;
  }
  return nullptr;
}

// The start lies in the lowest row.
void HuanJinMap::AlignGeneratedMapBottomToParent() {
  const float scale = std::max(kLeastScale, HuanJinCameraScale);
  Owner().SetLocalScale(Vec3(scale));
  bottomAlignedMapY = GridPrefab->Owner().Get<Rect>()->Height() / 2 * scale;
  Owner().Get<Rect>()->SetAnchoredPosition({0, bottomAlignedMapY});
}

void HuanJinMap::SpawnPlayerHeroAtStart() {
  if (playerHeroId <= 0) return;
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(playerHeroId);
  if (!hero || hero->Icon.empty())
    return LogWarning("幻境玩家英雄模型生成失败：未找到英雄配置，HeroId={}", playerHeroId);
  const Ref<Object> token = MakeFigureWidget(hero->Icon + "_Q");
  if (!token) {
    return LogWarning("幻境玩家英雄模型生成失败：未找到 Q 版英雄预制体，HeroId={}，Icon={}", playerHeroId, hero->Icon);
  }
  token->SetName(fmt::format("HuanJinPlayerHero_{}", playerHeroId));
  token->SetParent(Owner(), Keep::LocalPlacement);
  token->SetLocalScale(Vec3(PlayerHeroScale));
  token->SetLocalPosition(TokenPlaceOn(*currentPlayerGrid));
  token_ = token->Get<Figure>();
  PlayPlayerHeroAnimation("idle");
  UpdateHuanJinCamera(true);
}

void HuanJinMap::LateStep() {
  if (token_) UpdateHuanJinCamera(false);
}

// The map moves, and no camera. It is anchored at the middle of the viewport's lower edge.
void HuanJinMap::UpdateHuanJinCamera(bool immediate) {
  if (!LockCameraToPlayer) return;
  Rect& map = *Owner().Get<Rect>();
  const Vec2 focus = Vec2(0, huanjin->Height() / 2) + HuanJinCameraOffset;
  Vec2 target = focus - Vec2(token_->Owner().LocalPosition() * Owner().LocalScale());
  target.y = std::min(target.y, bottomAlignedMapY);
  const bool glides = !immediate && HuanJinCameraFollowSpeed > 0;
  const float share = glides ? 1 - std::exp(-HuanJinCameraFollowSpeed * Clock::RealDelta()) : 1;
  map.SetAnchoredPosition(glm::mix(map.AnchoredPosition(), target, share));
}

}  // namespace ember
