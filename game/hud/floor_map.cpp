/*
 * Draws the current floor as hexagonal slabs under one moving rectangle, turns clicks into moves
 * and keeps the hero's token in view. Build replaces the slabs, places their rectangle and sets
 * the token on it. From then on LateStep copies the token's place from TowerMap and shifts the
 * rectangle beneath the viewport. Whether a move is allowed, where the token stands and what a
 * cell holds come from TowerMap; here are only looks.
 */
#include "game/hud/floor_map.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/random.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/types.h"
#include "engine/ui/canvas.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/troop_figure_display.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/units/enemy_formation.h"

namespace ember {
namespace {

const RegisterComponent<HuanjinGrid> kGrid("HuanjinGrid");
const RegisterComponent<EventTanChuangUI> kEncounter("EventTanChuangUI");
const RegisterComponent<FloorMap> kMap("FloorMap");

constexpr float kBossScale = 0.26f;
constexpr float kLeastScale = 0.1f;
constexpr float kLeastTurningStep = 0.01f;
constexpr float kRoomOverHint = 8;

// An empty list gives no picture, and nothing is drawn from it.
Sprite GetRandomSprite(const std::vector<Sprite>& sprites) { return sprites.empty() ? nullptr : RandomOf(sprites); }

Sprite PictureOfEvent(int pool) {
  const std::vector<int>& pools = TowerMap().EventMapping;
  // The two lists run in parallel: the third pool in EventMapping has the third picture. A pool
  // that is not listed yields the index just past the mapping's end.
  return TowerMap().EventSprites.at(std::ranges::find(pools, pool) - pools.begin());
}

// The hexagon that stands on its tip and fills the cell's rectangle.
bool IsOnSlab(const HuanjinGrid& grid, Vec2 screenPoint) {
  const Rect& area = *grid.Owner().Get<Rect>();
  const std::optional<Vec2> point = area.ScreenToLocal(screenPoint);
  if (!point) return false;
  // Counts from the centre in halves of the rectangle, so a tip is (0, 1) and a corner (1, 1). The
  // slanted edge runs from (0, 1) to (1, 0.5): the point (0.8, 0.7) gives 0.7 + 0.4 = 1.1 and lies
  // off the slab.
  const Vec2 share = glm::abs(*point) / (area.Size() / 2.f);
  return share.x <= 1 && share.y + share.x / 2 <= 1;
}

}  // namespace

// Looked up anew at each call, so a slab speaks for its cell only while its own floor is the
// current one.
const CellContent& HuanjinGrid::Content() const { return TowerMap().CurrentFloor().cells.at(index).content; }

// An event's picture is too large to stand on a slab: it hangs in a signboard.
void HuanjinGrid::SetModel(Sprite model) {
  const bool isEvent = Content().gridType == GridType::Event;
  (isEvent ? signPicture : Model)->SetSprite(model);
  // Signboard and boss follow the cell's present content, not the picture passed in. After
  // ClearCell they vanish only if that content has changed before.
  signboard->SetActive(isEvent);
  Model->Owner().SetActive(model && !isEvent);
  boss->Owner().SetActive(Content().IsBossEnemy);
  // Only a boss cell has an entry that can be parsed here; value() throws if there is none.
  if (!Content().IsBossEnemy) return;
  const int bossId = ParseBossEntry(Content().EnemyTroopData).value().id;
  TroopFigureDisplayHelper::BindTroopFigureGraphic(boss, Tables().GetBaseCreatureDataByID(bossId), kBossScale);
}

bool HuanjinGrid::Takes(const Gesture& gesture) const {
  return gesture.kind == GestureKind::Click && gesture.IsPrimary();
}

// The corners of its rectangle belong to other cells.
void HuanjinGrid::OnGesture(const Gesture& gesture) {
  const auto& grids = ownerMap->huanjinGrids;
  // The slab that got the click need not be the one pressed, so all are tested. On a shared edge
  // the lowest index wins, and a click beside every slab does nothing.
  const auto hit =
      std::ranges::find_if(grids, [&](Ref<HuanjinGrid> grid) { return IsOnSlab(*grid, gesture.position); });
  if (hit != grids.end()) TowerMap().TryMovePlayerToGrid((*hit)->index);
}

void EventTanChuangUI::Show(std::function<void()> enterAction, std::function<void()> exitAction) {
  UIToolsHelper::SetListener(Enter, std::move(enterAction));
  UIToolsHelper::SetListener(Exit, std::move(exitAction));
  Owner().SetActive(true);
}

// May run again for another floor. The token hangs under the slabs' object too, so it goes with
// the old slabs and is made anew.
void FloorMap::Build() {
  eventTanChuangUI->Hide();
  DestroyChildren(slabs->Owner());
  huanjinGrids.clear();
  MakeGrids();
  // Must come before the token: SpawnPlayerHero places the view at once, and that needs the scale
  // and bottomAlignedMapY.
  AlignGeneratedMapBottomToParent();
  if (TowerMap().HasToken()) SpawnPlayerHero();
}

void FloorMap::ShowEncounter(bool shown) {
  if (!shown) return eventTanChuangUI->Hide();
  eventTanChuangUI->Show([] { TowerMap().ConfirmEnterEnemyBattle(); }, [] { TowerMap().RetreatFromEnemyGrid(); });
}

void FloorMap::ShowFinds(int coins, int crystals) {
  gold->SetText(std::to_string(coins));
  diamond->SetText(std::to_string(crystals));
}

// Lower rows are made later, and so lie over the higher ones.
void FloorMap::MakeGrids() {
  const Floor& floor = TowerMap().CurrentFloor();
  std::vector<int> order(floor.cells.size());
  std::iota(order.begin(), order.end(), 0);
  // Heights of 0, 50 and 50 give the order 1, 2, 0: higher rows first, and by index within a row.
  std::ranges::stable_sort(order, std::greater(), [&](int index) { return floor.cells[index].Position.y; });
  // Sized beforehand, because the slabs are made by height but stored by index.
  huanjinGrids.resize(order.size());
  for (const int index : order) {
    Object& object = AddCopy(GridPrefab->Owner(), slabs->Owner());
    object.SetName(fmt::format("HuanjinGrid_{}", index));
    object.Get<Rect>()->SetAnchoredPosition(TowerMap().PlaceOf(index));
    HuanjinGrid& grid = *(huanjinGrids[index] = object.Get<HuanjinGrid>());
    grid.ownerMap = this;
    grid.index = index;
    const SeededDraws looks(RandomInt(0, 1 << 30));  // of its own: a cell that is cleared by now changes no other
    grid.Ground->SetSprite(GetRandomSprite(GroundSprites));
    // The end cell shows Born and the light, whatever picture its content would give.
    grid.SetModel(index == floor.EndCell() ? Born : GetModelSprite(grid.Content()));
    grid.gateLight->SetActive(index == floor.EndCell());
  }
}

Sprite FloorMap::GetModelSprite(const CellContent& content) const {
  switch (content.gridType) {
    case GridType::OpenSpace: break;
    case GridType::Trees: return GetRandomSprite(TreeSprites);
    case GridType::Born: return Born;
    case GridType::Obstacle: return GetRandomSprite(ObstacleSprites);
    case GridType::Event: return PictureOfEvent(content.EventId);
    case GridType::Enemy: return content.IsBossEnemy ? BossSprite : EnemySprites.at(content.IsEliteEnemy ? 0 : 1);
    case GridType::Reward: return GetRandomSprite(RewardSprites);
    case GridType::Shop: return ShopSprite;
  }
  // Open space ends here, and without a picture SetModel switches the model off.
  return nullptr;
}

// The start lies in the lowest row.
void FloorMap::AlignGeneratedMapBottomToParent() {
  const float scale = std::max(kLeastScale, HuanJinCameraScale);
  slabs->Owner().SetLocalScale(Vec3(scale));
  // Half a scaled slab: at a height of 200 and a scale of 0.8 this is 80, so a slab centred at
  // height 0 rests with its tip on the viewport's lower edge.
  bottomAlignedMapY = GridPrefab->Owner().Get<Rect>()->Height() / 2 * scale;
  slabs->SetAnchoredPosition({0, bottomAlignedMapY});
}

void FloorMap::SpawnPlayerHero() {
  const int heroId = TowerMap().playerHeroId;
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(heroId);
  // Without a hero the floor still works; there is just no token, and LateStep does nothing.
  if (!hero || hero->Icon.empty()) return LogWarning("幻境玩家英雄模型生成失败：未找到英雄配置，HeroId={}", heroId);
  const Ref<Object> token = MakeFigureWidget(hero->Icon + "_Q");
  if (!token) {
    return LogWarning("幻境玩家英雄模型生成失败：未找到 Q 版英雄预制体，HeroId={}，Icon={}", heroId, hero->Icon);
  }
  token->SetName(fmt::format("HuanJinPlayerHero_{}", heroId));
  token->SetParent(slabs->Owner(), Keep::LocalPlacement);
  token->SetLocalScale(Vec3(PlayerHeroScale));
  token->SetLocalPosition(TowerMap().TokenPlace() + Vec3(PlayerHeroOffset, 0));
  token_ = token->Get<Figure>();
  token_->Play("idle", {.loop = true});
  // Jumps there, so that the floor does not open with a glide.
  UpdateHuanJinCamera(true);
}

void FloorMap::LateStep() {
  if (!token_) return;
  // The token first, since the view is computed from its place and would otherwise lag a frame
  // behind.
  FollowToken();
  UpdateHuanJinCamera(false);
}

void FloorMap::FollowToken() {
  Object& token = token_->Owner();
  const Vec3 place = TowerMap().TokenPlace() + Vec3(PlayerHeroOffset, 0);
  const float step = place.x - token.LocalPosition().x;
  // copysign keeps the size of scaleX and takes the direction of the step: 1 with a step of -3
  // becomes -1. Tiny steps are left out, or standing still, a step of 0, would turn him to the
  // positive side.
  if (std::abs(step) > kLeastTurningStep) token_->scaleX = std::copysign(token_->scaleX, step);
  token.SetLocalPosition(place);
  const std::string_view animation = TowerMap().IsWalking() ? "move" : "idle";
  // Only on a change, so that the loop is not started afresh in each frame.
  if (token_->CurrentAnimation() != animation) token_->Play(animation, {.loop = true});
}

// The slabs move, and no camera. They are anchored at the middle of the viewport's lower edge.
void FloorMap::UpdateHuanJinCamera(bool immediate) {
  if (!LockCameraToPlayer) return;
  const Vec2 focus = Vec2(0, huanjin->Height() / 2) + HuanJinCameraOffset;
  // Puts the token on the focus. In a viewport 1000 high, without offset and at scale 0.8, a token
  // at (100, 1000) gives (0, 500) - (80, 800) = (-80, -300).
  Vec2 target = focus - Vec2(token_->Owner().LocalPosition() * slabs->Owner().LocalScale());
  // Near the start the target would lift the slabs and bare the space below the lowest row, so it
  // stops at the resting height.
  target.y = std::min(target.y, bottomAlignedMapY);
  const bool glides = !immediate && HuanJinCameraFollowSpeed > 0;
  // The share depends on time, not on the number of frames: at speed 12 a frame of 1/60 s covers 1
  // - exp(-0.2), about 18% of the way, and two of them as much as one of 1/30 s.
  const float share = glides ? 1 - std::exp(-HuanJinCameraFollowSpeed * Clock::RealDelta()) : 1;
  slabs->SetAnchoredPosition(glm::mix(slabs->AnchoredPosition(), target, share));
  FadeHint();
}

// It is gone before a slab has come down to it.
void FloorMap::FadeHint() {
  // Lowered by 4 the hint is half visible, by 8 or more it is gone.
  const float lowered = bottomAlignedMapY - slabs->AnchoredPosition().y;
  hint->alpha = std::clamp(1 - lowered / kRoomOverHint, 0.f, 1.f);
}

}  // namespace ember
