// What a tap on the board means to the info panel.
#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/space/queries.h"
#include "engine/ui/sight.h"
#include "game/combat/unit/status.h"
#include "game/hud/card_move.h"
#include "game/hud/role_skill_panel_ui.h"
#include "game/hud/unit_drag.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"

namespace ember {
namespace {

constexpr float kRayLength = 120;

// Lies on the hub, because the panel does not step while it is hidden.
class RoleSkillPanelClickDriver : public Component {
 public:
  void Step() override {
    if (RoleSkillPanelUi::Instance) RoleSkillPanelUi::Instance->TryHandleWorldClick();
  }
};
const RegisterComponent<RoleSkillPanelClickDriver> kRegistered("RoleSkillPanelClickDriver");

// Whoever carries the units of a cell also answers a tap on them.
bool IsLeftToUnitDrag(Ref<MyGrid> cell) {
  // A cell without units never counts as left, so a tap on it still reaches the panel while a drag
  // is being released or locked.
  return cell && cell->HoldsUnits() &&
         (DragGridUnitManager::IsHandlingPointerRelease() || DragGridUnitManager::IsRoleSkillPanelClickLocked());
}

}  // namespace

// The list of units may hold null references; a cell with nothing but those and no building counts
// as empty.
bool RoleSkillPanelUi::HasShowableContent(Ref<MyGrid> cell) {
  return cell && (cell->building || std::ranges::any_of(cell->Units, &Ref<StatusC>::Get));
}

Ref<MyGrid> RoleSkillPanelUi::FindGridForUnit(Ref<StatusC> unit) { return CellOf(unit); }

// The first hit that lies under a building or a unit wins at once. A cell is only remembered and
// the loop goes on, so a board tile hit in front of a unit does not hide that unit.
std::optional<RoleSkillPanelUi::Target> RoleSkillPanelUi::TryPickShowableTarget() {
  if (!Camera::Main()) return {};
  std::optional<Target> nearestCell;
  for (const RayHit& hit : AllHits(Camera::Main()->RayAt(Input::PointerPosition()), kRayLength)) {
    const Object& object = hit.collider->Owner();
    if (const auto building = object.GetAbove<Building>())
      return Target{.cell = building->BelongGrid, .building = building};
    if (const auto unit = object.GetAbove<StatusC>()) return Target{.cell = FindGridForUnit(unit), .unit = unit};
    const Ref<MyGrid> cell = object.GetAbove<MyGrid>();
    if (!nearestCell && HasShowableContent(cell)) nearestCell = Target{.cell = cell};
  }
  return nearestCell;
}

// Stamps the current frame. TryHandleWorldClick compares it on release, so the stamp works for
// this one frame and needs no clearing.
void RoleSkillPanelUi::SuppressWorldClickThisFrame() { suppressWorldClickFrame_ = Clock::Frame(); }

void RoleSkillPanelUi::TryHandleWorldClick() {
  if (Input::PointerWentDown()) pressedWidget_ = TopHitAt(Input::PointerPosition());
  if (!Input::PointerWentUp() || Clock::Frame() == suppressWorldClickFrame_) return;
  // The widget on which the press began may have hidden itself by now.
  const Ref<Object> widget = pressedWidget_ ? pressedWidget_ : TopHitAt(Input::PointerPosition());
  // A press on the panel itself leaves it as it is. Another widget gives no target below, so it
  // closes the panel.
  if (widget && widget->IsWithin(Owner())) return;
  const std::optional<Target> target = !widget && CanOpenUnitPanel() ? TryPickShowableTarget() : std::nullopt;
  target ? Open(*target) : Hide();
}

// The order decides: a building opens even while units are being dragged, and a cell left to the
// drag neither opens nor closes the panel.
void RoleSkillPanelUi::Open(const Target& target) {
  if (target.building) return ShowForBuilding(target.building, target.cell);
  if (IsLeftToUnitDrag(target.cell)) return;
  if (target.unit) return ShowForUnit(target.unit, target.cell);
  // With a card selected, a tap that hit only the cell opens for its building, not for its units.
  if (target.cell->building || !CardMove::currentSelectedCard) ShowForGrid(target.cell);
}

}  // namespace ember
