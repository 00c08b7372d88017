/*
 * Turns clicks and drags on a card into lifting, carrying, selling and playing it. OnGesture
 * receives the input: a click toggles between Select and ResetCard, while a drag runs BeginDrag,
 * Follow and then Drop, which tries the cart, then a cell, then sends the card back. The methods
 * share the resting place, the saved sibling index and the two state flags, and Deselect is where
 * all but the resting place are cleared. A new movement has to begin with StopMoving, since a
 * running glide would go on pulling at the card.
 */
#include "game/hud/card_move.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "engine/ui/sight.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/hud/role_skill_panel_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/play_card.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

const RegisterComponent<CardMove> kRegistered("CardMove");

constexpr float SelectedCardScale = 1.12f;
constexpr float SelectedLiftReduce = 80;
constexpr float kGlideSeconds = 0.3f;
constexpr float kLiftSway = 10, kRestSway = 1;  // degrees
constexpr float kCarriedScale = 0.4f;
constexpr Vec2 kHeldAt{50, 110};  // from its middle, so that the cell under the pointer is seen

void Glide(Ref<Rect> card, Vec2 position, float scale, float sway) {
  // The three tweens run on real time, so a paused or slowed game does not hold up the card.
  MoveAnchoredTo(card, position, kGlideSeconds)->OnRealTime();
  ScaleTo(card->Owner(), Vec3(scale), kGlideSeconds)->OnRealTime();
  ShakeRotation(card->Owner(), 1, {.strength = {0, 0, sway}, .randomness = 0})->OnRealTime();
}

bool IsOverCart(Vec2 pointer) {
  const Ref<Rect> frame = Hud().SellAera;
  return (frame->Owner().IsActiveInScene() && frame->Contains(pointer)) ||
         Game().sellPlace->ContainsScreenPoint(pointer, Camera::Main());
}

// None where another widget lies over the board.
Ref<MyGrid> CellUnder(const Object& card, Vec2 pointer) {
  // The carried card lies under the pointer itself, so hits within it are ignored. With no hits at
  // all the test also passes.
  const bool isFree = std::ranges::all_of(HitsAt(pointer), [&](const Ref<Object>& hit) { return hit->IsWithin(card); });
  return isFree ? CellAt(pointer) : Ref<MyGrid>();
}

}  // namespace

void CardMove::OnCreated() {
  rect_ = Owner().Get<Rect>();
  CurCardItem = Owner().Get<CardItem>();
}

void CardMove::OnEnabled() { SnapToRest(); }

// The widget of a played card serves the next one, and must not take it to its own old place.
void CardMove::OnDisabled() {
  StopMoving();
  Deselect();
}

void CardMove::SetInitPosition(Vec2 position, bool forceUpdate) {
  if (!isChoose && !isDragging) return InitializePosition(position);
  if (forceUpdate) _basePosition = position;
}

void CardMove::InitializePosition(Vec2 position) {
  _basePosition = position;
  SnapToRest();
}

bool CardMove::Takes(const Gesture& gesture) const {
  // A card of an offer refuses the start of a drag, so BeginDrag is not reached for it.
  const bool isDrag = gesture.kind == GestureKind::DragStart && !CurCardItem->IsRewardCard;
  return IsEnabled() && gesture.IsPrimary() && (gesture.kind == GestureKind::Click || isDrag);
}

void CardMove::OnGesture(const Gesture& gesture) {
  // A card placed only by a layout has no resting place yet; where it stands at its first gesture
  // becomes that place.
  if (!_basePosition) _basePosition = rect_->AnchoredPosition();
  if (gesture.kind == GestureKind::Click && !isDragging) return isChoose ? ResetCard() : Select();
  if (gesture.kind == GestureKind::DragStart) BeginDrag();
  // The start of a drag passes through here too, so Follow puts the card at the pointer in the
  // same call.
  if (isDragging) gesture.kind == GestureKind::DragEnd ? Drop(gesture.position) : Follow(gesture.position);
}

void CardMove::DeselectCurrent() {
  if (const Ref<CardMove> card = std::exchange(currentSelectedCard, {}); card && card->isChoose) card->ResetCard();
}

void CardMove::Select() {
  DeselectCurrent();
  isChoose = true;
  currentSelectedCard = this;
  PlayCardSelectionSound();
  // A card of an offer is marked as chosen but not lifted. The mark still matters, as it makes the
  // next click reach ResetCard, which releases it.
  if (CurCardItem->IsRewardCard) return CurCardItem->Select();
  StopMoving();
  BringToFront();
  Glide(rect_, GetSelectedAnchoredPosition(), SelectedCardScale, kLiftSway);
}

Vec2 CardMove::GetSelectedAnchoredPosition() const {
  const Vec2 rest = _basePosition.value_or(rect_->AnchoredPosition());
  // Lifts the card by its depth below zero plus its growth above the pivot, less 80, and never
  // downwards. With height 300, pivot 0 and rest at y -100, growth is 36 and the lift 100 + 36 -
  // 80 = 56, giving y -44. At rest y -20 the sum is negative and the card stays at its height.
  const float growth = rect_->Height() * (SelectedCardScale - 1) * (1 - rect_->Pivot().y);
  return rest + Vec2(0, std::max(0.f, std::max(0.f, -rest.y) + growth - SelectedLiftReduce));
}

void CardMove::ResetCard() {
  if (CurCardItem->IsRewardCard) CurCardItem->Release();
  StopMoving();
  Deselect();
  Glide(rect_, _basePosition.value_or(rect_->AnchoredPosition()), 1, kRestSway);
}

void CardMove::BeginDrag() {
  HideInfoPanel();
  // This must come before DeselectCurrent. It clears this card as the selected one, so that only
  // another card is sent gliding back, and it restores the sibling index before BringToFront saves
  // it again. It also resets the flag and the scale that are set below.
  SnapToRest();
  DeselectCurrent();
  isDragging = true;
  Hud().SellAera->Owner().SetActive(IsCartOpen() && Hud().enemyPreview->IsBoardSeen());
  BringToFront();
  Owner().SetLocalScale(Vec3(kCarriedScale));
}

void CardMove::Follow(Vec2 pointer) {
  const Vec2 middle = Vec2(Owner().Parent()->ToLocal(Vec3(pointer, 0))) - kHeldAt;
  // The local position is that of the pivot, not of the middle. With pivot 0, size 200 x 300 and
  // scale 0.4, a middle at (450, 290) gives the position (410, 230).
  Owner().SetLocalPosition(Vec3(middle + (rect_->Pivot() - 0.5f) * rect_->Size() * kCarriedScale, 0));
}

void CardMove::Drop(Vec2 pointer) {
  RoleSkillPanelUi::Instance->SuppressWorldClickThisFrame();
  // Tested before the cart and the cells, so a drag that ends with the loss of focus neither sells
  // nor plays the card.
  if (Input::LosesFocus()) return ResetCard();
  if (IsOverCart(pointer) && SellFromHand(*CurCardItem)) return;
  const Ref<MyGrid> cell = CellUnder(Owner(), pointer);
  if (cell && PlayFromHand(*CurCardItem, *cell)) return HideInfoPanel();
  ResetCard();
}

void CardMove::BringToFront() {
  _layoutSiblingIndex = Owner().SiblingIndex();
  Owner().MakeLastSibling();
}

void CardMove::Deselect() {
  if (isDragging) Hud().SellAera->Owner().SetActive(false);
  isChoose = isDragging = false;
  if (currentSelectedCard == Ref(this)) currentSelectedCard = {};
  if (const std::optional<int> index = std::exchange(_layoutSiblingIndex, {})) Owner().SetSiblingIndex(*index);
}

void CardMove::StopMoving() {
  KillTweensOf(Owner());
  // A shake that is cut short would otherwise leave the card tilted.
  Owner().SetLocalAngles(Vec3(0));
}

void CardMove::SnapToRest() {
  StopMoving();
  Deselect();
  Owner().SetLocalScale(Vec3(1));
  if (_basePosition) rect_->SetAnchoredPosition(*_basePosition);
}

}  // namespace ember
