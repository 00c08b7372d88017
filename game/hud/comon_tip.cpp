/*
 * Shows passing notices and keeps a tag for the cells that hold units. A tag belongs to a cell
 * through its `myGrid`, and GetTroopLevelTip searches the list by it, so Show and Rebind are what
 * move a tag to another cell. Whole sides are switched through SetSideVisible, which makes tags as
 * needed when showing. A separate flag remembers whether the enemy's tags may be seen, and
 * ShowTroopLevelTip obeys it for each enemy cell.
 */
#include "game/hud/comon_tip.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/draw/canvas_size.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "engine/ui/point_follower.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/event_tip.h"
#include "game/level/cards/board.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

const RegisterComponent<ComonTip> kTipsRegistered("ComonTip");
const RegisterComponent<TroopLevelTip> kTagRegistered("TroopLevelTip");

// Moves a tag to a cell, or makes it spare when the cell holds no units, so that later searches do
// not find it under its old cell.
void Rebind(Ref<TroopLevelTip> tip, Ref<MyGrid> cell) {
  if (!tip) return;
  if (cell->HoldsUnits()) return tip->Show(cell);
  tip->myGrid = {};
  tip->Owner().SetActive(false);
}

}  // namespace

void TroopLevelTip::Show(Ref<MyGrid> cell) {
  myGrid = cell;
  Owner().SetActive(true);
  Owner().Get<PointFollower>()->Follow(cell->Owner());
  HeroLevelTip->SetActive(cell->CardType == CardType::Hero);
  TroopIcon->SetActive(cell->CardType == CardType::Troop);
  BuildIcon->SetActive(cell->CardType == CardType::Building);
  UnitCount->Owner().SetActive(cell->CardType == CardType::Troop);
  UnitCount->SetText(std::to_string(cell->Units.size()));
  UIToolsHelper::SetChildActiveByNum(LevelStars, cell->Level());
}

void ComonTip::ShowTipStr(std::string_view tipStr, float newTimeLast) {
  Object& notice = AddCopy(*tipObj, Owner());
  notice.GetBelow<Label>(Hidden::Include)->SetText(std::string(tipStr));
  DestroyAfter(notice, newTimeLast);
}

void ComonTip::HideTips() {
  for (const Ref<Object>& notice : Owner().Children()) {
    // The template is a child here as well and must survive, because later notices are copied from
    // it.
    if (notice != tipObj) Destroy(notice);
  }
}

void ComonTip::ShowTroopLevelTip(Ref<MyGrid> cell) {
  Ref<TroopLevelTip> tip = GetTroopLevelTip(cell);
  if (!tip) tip = troopLevelTips_.emplace_back(AddCopy(troopLevelTip->Owner(), TroopInfoRoot).Get<TroopLevelTip>());
  tip->Show(cell);
  // Show has just switched the tag on; an enemy's tag goes off again unless that side is being
  // shown.
  if (Board().IsEnemyGrid(cell)) tip->Owner().SetActive(isDefendTroopLevelTipVisible_);
}

Ref<TroopLevelTip> ComonTip::GetTroopLevelTip(Ref<MyGrid> cell) const {
  const auto tip = std::ranges::find(troopLevelTips_, cell, [](const auto& any) { return any->myGrid; });
  // Spare tags have an empty `myGrid`, so a search for an empty cell would find one of them; the
  // test of `cell` prevents that.
  return cell && tip != troopLevelTips_.end() ? *tip : nullptr;
}

void ComonTip::MoveTroopLevelTip(Ref<MyGrid> sourceCell, Ref<MyGrid> targetCell) {
  if (!sourceCell || !targetCell) return;
  // Both tags are looked up before either is rebound. After the first Rebind two tags could name
  // the target cell, and the search might return the wrong one.
  const Ref<TroopLevelTip> ofSource = GetTroopLevelTip(sourceCell), ofTarget = GetTroopLevelTip(targetCell);
  Rebind(ofSource, targetCell);
  Rebind(ofTarget, sourceCell);
}

void ComonTip::ShowAttackerTroopLevelTip() {
  SetSideVisible(true, false);
  SetSideVisible(false, true);
}

void ComonTip::ShowDefendTroopLevelTip() {
  // Set before the cells are walked, since ShowTroopLevelTip reads it.
  isDefendTroopLevelTipVisible_ = true;
  SetSideVisible(true, true);
}

void ComonTip::HideDefendTroopLevelTip() {
  isDefendTroopLevelTipVisible_ = false;
  SetSideVisible(true, false);
}

void ComonTip::SetAllVisible(bool visible) {
  for (const Ref<TroopLevelTip>& tip : troopLevelTips_) tip->Owner().SetActive(visible && tip->myGrid);
}

void ComonTip::SetSideVisible(bool isDefender, bool visible) {
  for (const Ref<MyGrid>& cell : isDefender ? Board().GetActiveEnemyGrids() : Board().GetActiveGrids()) {
    if (visible && cell->HoldsUnits()) ShowTroopLevelTip(cell);
    UIToolsHelper::SetGoActive(GetTroopLevelTip(cell), visible);
  }
}

bool ComonTip::IsInViewport(Vec3 worldPos) {
  if (!Camera::Main()) return false;
  const Vec3 point = Camera::Main()->ToScreen(worldPos);
  const Vec2 screen = CanvasSize();
  // A point behind the camera can still project inside the screen's bounds, hence the test of z.
  return point.z > 0 && point.x >= 0 && point.x <= screen.x && point.y >= 0 && point.y <= screen.y;
}

}  // namespace ember
