// The cart beside the board, which buys the cards that are dropped on it. It fades on real time, and refuses cards from
// the moment that it begins to fade out.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace ember {

class Camera;
class Collider;
class Drawable;

class SellPlace : public Component {
 public:
  void Show(float duration);
  void Hide(float duration);
  bool CanSellCard() const { return canSellCard; }
  bool ContainsScreenPoint(Vec2 screenPoint, Ref<Camera> camera) const;
  // The middle of what catches the cards.
  Vec3 Middle() const;

  void OnCreated() override;

 private:
  struct Piece {
    Ref<Drawable> picture;
    float shownAlpha;
  };

  void Fade(bool visible, float duration);
  void SetShare(float share);

  Ref<Collider> sellCollider;
  std::vector<Piece> pieces_;
  float share_ = 0;  // of the shown alphas
  bool canSellCard = false;
};

}  // namespace ember
