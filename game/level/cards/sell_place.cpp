/*
 * Fades the cart by scaling the alpha of its pictures, and tells whether a point on the screen
 * hits it. One share from 0 to 1 drives all the pictures, while the selling flag turns at once
 * when a fade is asked for.
 */
#include "game/level/cards/sell_place.h"

#include "engine/draw/camera.h"
#include "engine/draw/drawable.h"
#include "engine/object/types.h"
#include "engine/space/queries.h"
#include "engine/time/tween.h"

namespace ember {
namespace {

const RegisterComponent<SellPlace> kRegistered("SellPlace");

constexpr float kRayLength = 1000;

}  // namespace

void SellPlace::OnCreated() {
  sellCollider = Owner().Get<Collider>();
  for (const Ref<Drawable>& picture : Owner().GetAllBelow<Drawable>(Hidden::Include)) {
    // A picture that starts out transparent is shown at full alpha, as a shown alpha of 0 could
    // never appear.
    pieces_.push_back({picture, picture->color.a > 0 ? picture->color.a : 1});
  }
  SetShare(0);
}

void SellPlace::Show(float duration) { Fade(true, duration); }
void SellPlace::Hide(float duration) { Fade(false, duration); }

bool SellPlace::ContainsScreenPoint(Vec2 screenPoint, Ref<Camera> camera) const {
  return canSellCard && camera && HitOn(*sellCollider, camera->RayAt(screenPoint), kRayLength);
}

Vec3 SellPlace::Middle() const { return Owner().Position(); }

void SellPlace::Fade(bool visible, float duration) {
  // An earlier fade must end here, or its finish could hide a cart that was just asked to show.
  KillTweensOf(Owner());
  canSellCard = visible;
  if (visible) Owner().SetActive(true);
  const auto finish = [this, visible] {
    SetShare(visible);
    Owner().SetActive(visible);
  };
  if (duration <= 0 || !Owner().IsActive()) return finish();
  TweenValue<float>(
      Owner(), visible, duration, [this] { return share_; }, [this](float share) { SetShare(share); })
      ->SetEase(visible ? Ease::OutQuad : Ease::InQuad)
      ->OnRealTime()
      ->OnComplete(finish);
}

void SellPlace::SetShare(float share) {
  share_ = share;
  for (const Piece& piece : pieces_) piece.picture->color.a = piece.shownAlpha * share;
}

}  // namespace ember
