// Sending a group of followers to a place, and calling it back.
#include "engine/draw/canvas_size.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/rect.h"
#include "engine/ui/touch_button.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/battle_scene.h"
#include "game/combat/hero/example_actor.h"

namespace ember {
namespace {

constexpr float kPlacingRange = 10;
constexpr float kPlacingHeight = 1.3f;
constexpr int kFollowersInRow = 8;
constexpr float kRowDepth = 1.3f;

// Gives an empty reference when the group's index lies outside the list, which callers take as no
// such group.
Ref<Object> GroupAnchor(int group) {
  const auto& anchors = Battle().TeamTranList;
  const int index = Battle().TroopIndexOf(group);
  return index >= 0 && index < std::ssize(anchors) ? anchors[index] : Ref<Object>();
}

// Each group stands behind the rows of those before it; after an empty one the count begins anew.
float DepthBehindHero(int group) {
  float depth = 0;
  for (int earlier = 0; earlier < group; ++earlier) {
    const int places = GroupAnchor(earlier) ? GroupAnchor(earlier)->ChildCount() : 0;
    // Groups of 5 and 12 count as 1 and 2 rows, so the third group stands 1.3 + 2.6 = 3.9 behind.
    depth = places > 0 ? depth + (places / kFollowersInRow + 1) * kRowDepth : 0;
  }
  return depth;
}

}  // namespace

void ExampleActor::ShowTroopGroups(std::span<const Sprite> icons) {
  if (!troopsButtons) return;
  const auto buttons = troopsButtons->GetAllBelow<TouchButton>(Hidden::Include);
  for (size_t i = 0; i < buttons.size(); ++i) {
    Show(HolderOf(*buttons[i]), i < icons.size());
    if (i < icons.size() && buttons[i]->image) buttons[i]->image->SetSprite(icons[i]);
  }
}

void ExampleActor::InitTroopsButton() {
  if (!troopsButtons) return;
  int group = 0;
  for (const Ref<TouchButton>& button : troopsButtons->GetAllBelow<TouchButton>(Hidden::Include)) {
    // The number is the button's place in the same listing that ShowTroopGroups uses, so icon and
    // group agree.
    button->index = group++;
    Bind(button->pressed, [button](ExampleActor& self, int index) {
      self.OnTroopButtonPressed(index);
      // Has to follow the press, which clears placedWay_ and would wipe a direction stored before
      // it.
      self.OnTroopButtonDragged(*button);
    });
    Bind(button->dragged, [button](ExampleActor& self, int) { self.OnTroopButtonDragged(*button); });
    Bind(button->released, &ExampleActor::OnActivateTroops);
    Bind(button->cancelled, &ExampleActor::OnCancelTroop);
  }
}

void ExampleActor::OnTroopButtonDragged(const TouchButton& button) {
  // While nothing is being placed, placed_ is empty and equals no index, so drags are ignored.
  if (placed_ == button.index) placedWay_ = button.Direction();
}

Vec3 ExampleActor::GetTroopsMarkerPosition() const {
  if (!placedWay_) return GetTroopsMarkerMousePosition();
  return myStatus_->Position() + *placedWay_ * kPlacingRange + kUp * kPlacingHeight;
}

void ExampleActor::OnTroopButtonPressed(int group) {
  if (!TakesOrders() || IsOutOfHand() || !GroupAnchor(group)) return;
  LetGo();
  Battle().PauseGame();  // before the group is taken up, for a pause makes the hand let go
  placed_ = group;
  placedWay_.reset();
  Show(troopCanceller, true);
}

Vec3 ExampleActor::GetTroopsMarkerMousePosition() const {
  const Vec2 middle = CanvasSize() / 2.f;
  // Each axis runs from -1 to 1 between the screen's edges. On a canvas of 1000 by 500 a pointer
  // at (750, 250) gives 0.5 and 0, so the place is 5 along x from the hero.
  const Vec2 way = (Input::PointerPosition() - middle) / middle * kPlacingRange;
  return myStatus_->Position() + Vec3(way.x, kPlacingHeight, way.y);
}

bool ExampleActor::IsOverTroopCanceller() const {
  const Ref<Rect> zone = troopCanceller ? troopCanceller->Get<Rect>() : Ref<Rect>();
  return zone && zone->Contains(Input::PointerPosition());
}

void ExampleActor::MoveTroopMarker() {
  if (!placed_ || !troopMarker) return;
  troopMarker->SetActive(true);
  // The height is taken off again so that the marker lies level with the hero's own position.
  troopMarker->SetPosition(GetTroopsMarkerPosition() - kUp * kPlacingHeight);
  Tint(*troopMarker, IsOverTroopCanceller());
}

void ExampleActor::EndPlacing() {
  // Callers may end a placing that isn't running; ContinueGame then isn't called without a press
  // that paused.
  if (!placed_) return;
  // placedWay_ is kept, since OnActivateTroops still asks for the marker's position after this.
  placed_.reset();
  Battle().ContinueGame();
  Show(troopMarker, false);
  Show(troopCanceller, false);
}

void ExampleActor::OnActivateTroops(int group) {
  if (placed_ != group) return;
  // On lost focus the placing just ends and the group stays as it was.
  if (Input::LosesFocus()) return EndPlacing();
  if (IsOverTroopCanceller()) return OnCancelTroop(group);
  EndPlacing();
  const Ref<Object> anchor = GroupAnchor(group);
  if (!anchor || !myStatus_) return;
  // Detached first, so that the group no longer moves with a parent and the place holds.
  anchor->SetParent({});
  anchor->SetPosition(GetTroopsMarkerPosition());
  anchor->SetLocalRotation(myStatus_->Owner().LocalRotation());
  Battle().MoveToTarget(group);
}

void ExampleActor::OnCancelTroop(int group) {
  EndPlacing();
  const Ref<Object> anchor = GroupAnchor(group);
  if (!anchor || !myStatus_) return;
  // The parent comes first, because the scale, rotation and position below are relative to it.
  anchor->SetParent(myStatus_->Owner().Get<AttackTriggerC>()->armyParentTrans);
  anchor->SetLocalScale(Vec3(1));
  anchor->SetLocalRotation(kUnturned);
  anchor->SetLocalPosition({0, 0, -DepthBehindHero(group)});
  Battle().CancelToControl(group);
}

}  // namespace ember
