/*
 * Follows one pointer, a finger or the mouse, from its press on a cell to a tap, a drag or
 * nothing. Step hands its position to Begin, Move or Release, and press_ holds the state between
 * frames. Time alone makes a press a drag. While it lasts the units are only drawn elsewhere; the
 * board changes when Release passes source and target to the unit manager. Each end of a press
 * goes through CancelCurrentDrag, which puts dragged units back first.
 */
#include "game/hud/unit_drag.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/ui/sight.h"
#include "game/combat/unit/status.h"
#include "game/hud/card_move.h"
#include "game/hud/comon_tip.h"
#include "game/hud/hud_parts.h"
#include "game/hud/role_skill_panel_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_look.h"
#include "game/level/cards/card_sounds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<DragGridUnitManager> kRegistered("DragGridUnitManager");

constexpr float DragStartDistance = 12;  // a tap stays within it
constexpr float LongPressDragDuration = 0.2f;
constexpr float kLockAfterDragSeconds = 0.5f;

// Counted in real time: a press at 10.0 seconds is long from 10.2 on, even if the game stands
// still.
bool IsLongAgo(double pressTime) { return Clock::HasReached(pressTime + LongPressDragDuration, TimeKind::Real); }

// The cell under the pointer, else the ground.
std::optional<Vec3> PlaceUnder(Vec2 pointer, Vec3 ground) {
  // Over a cell the units snap to its position. Elsewhere they follow the pointer on the plane
  // through `ground`, and the result can be empty.
  if (const Ref<MyGrid> cell = CellAt(pointer)) return cell->Owner().Position();
  return Camera::Main()->RayAt(pointer).OnPlane(ground);
}

void SetDown(Ref<MyGrid> source, Ref<MyGrid> target) {
  // `target` is null when the pointer was let go off the cells, so it is used only once the move
  // has succeeded.
  if (!Armies().TryMoveGridUnits(source, target)) return;
  PlayCardPlaceSound();
  ShowLanding(target->Owner());
}

void ToggleInfoPanel(Ref<MyGrid> cell) {
  RoleSkillPanelUi& panel = *RoleSkillPanelUi::Instance;
  panel.IsShowingGrid(cell) ? panel.Hide() : panel.ShowForGrid(cell);
}

}  // namespace

bool DragGridUnitManager::IsHandlingPointerRelease() {
  // The frame number keeps this true for the rest of the frame of release, when press_ is already
  // empty. Code that runs later in that frame can still tell that the release was taken.
  return Instance && (Instance->press_ || Instance->handledPointerReleaseFrame == Clock::Frame());
}

void DragGridUnitManager::Step() {
  if (!Game().IsInPhase(GamePhase::CardUsage)) return CancelCurrentDrag();
  Input::Touches().empty() ? FollowMouse() : FollowTouches();
}

void DragGridUnitManager::FollowTouches() {
  const std::span<const Touch> touches = Input::Touches();
  if (!press_) {
    const auto begun = std::ranges::find(touches, TouchPhase::Began, &Touch::phase);
    if (begun != touches.end()) Begin(begun->finger, begun->position);
    return;
  }
  const auto touch = std::ranges::find(touches, press_->pointer, &Touch::finger);
  // The finger can be missing from the list without an ending phase having been seen; then nothing
  // is set down.
  if (touch == touches.end()) return CancelCurrentDrag();
  const bool isLifted = touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Cancelled;
  isLifted ? Release(touch->position) : Move(touch->position);
}

void DragGridUnitManager::FollowMouse() {
  if (!press_ && Input::PointerWentDown()) Begin(kPrimaryButton, Input::PointerPosition());
  if (!press_) return;
  if (Input::PointerHeld()) return Move(Input::PointerPosition());
  // Neither held nor just let go means that the release was missed, so the press is dropped
  // without a move.
  Input::PointerWentUp() ? Release(Input::PointerPosition()) : CancelCurrentDrag();
}

void DragGridUnitManager::Begin(int pointer, Vec2 position) {
  const Ref<MyGrid> cell = CellAt(position);
  // A press counts only on a cell with units, and only if nothing else is hit on top of it.
  if (!cell || !cell->HoldsUnits() || TopHitAt(position)) return;
  CardMove::DeselectCurrent();
  press_ = {pointer, position, Clock::RealTime(), cell};
  for (const Ref<StatusC>& unit : cell->Units) press_->units.push_back({unit, unit->Position()});
}

void DragGridUnitManager::Move(Vec2 position) {
  if (!IsLongAgo(press_->time)) return;
  // The pick-up comes in the first Move after 0.2 seconds, even if the pointer has stayed still.
  if (!press_->isDragging) PickUp();
  const Vec3 home = press_->sourceGrid->Owner().Position();
  const std::optional<Vec3> place = PlaceUnder(position, home);
  if (!place) return;
  // Counted from where each unit stood at the press, so the units keep their formation and no
  // error adds up. One that stood at 2.5 in a cell at 2 goes to 7.5 when the place is 7.
  for (const auto& [unit, stood] : press_->units) unit->Owner().SetPosition(stood + *place - home);
}

void DragGridUnitManager::PickUp() {
  press_->isDragging = isDrag = true;
  // An unlock still waiting from the last drag would clear isDrag in the middle of this one.
  Stop(unlocking_);
  PlayCardSelectionSound();
  HideInfoPanel();
  if (const Ref<TroopLevelTip> tip = Tips().GetTroopLevelTip(press_->sourceGrid)) {
    press_->hiddenTip = tip->Owner();
    tip->Owner().SetActive(false);
  }
}

void DragGridUnitManager::Release(Vec2 position) {
  handledPointerReleaseFrame = Clock::Frame();
  // A copy, because the next call empties press_. That call also brings the units home, so the
  // move starts from their true places.
  const Press press = *press_;
  CancelCurrentDrag();
  if (Input::LosesFocus()) return;
  // A tap must be shorter than 0.2 seconds, end less than 12 from its start and fall outside the
  // lock after a drag. A longer press that Move hasn't yet turned into a drag does nothing.
  if (press.isDragging) {
    SetDown(press.sourceGrid, CellAt(position));
  } else if (!IsLongAgo(press.time) && glm::distance(position, press.position) < DragStartDistance && !isDrag) {
    ToggleInfoPanel(press.sourceGrid);
  }
}

void DragGridUnitManager::CancelCurrentDrag() {
  // Step calls this each frame outside the card phase, so it must do nothing when there is no
  // press.
  const std::optional<Press> press = std::exchange(press_, {});
  if (!press || !press->isDragging) return;
  for (const auto& [unit, stood] : press->units) unit->Owner().SetPosition(stood);
  if (press->hiddenTip) press->hiddenTip->SetActive(true);
  // isDrag outlives the press by half a second, which keeps the info panel locked for that time.
  unlocking_ = StartRoutine(UnlockLater());
}

Routine DragGridUnitManager::UnlockLater() {
  co_await RealSeconds(kLockAfterDragSeconds);
  isDrag = false;
}

}  // namespace ember
