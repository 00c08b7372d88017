// A card under the pointer. A click lifts it to be read and a second one puts it back; a drag carries it to a cell or
// to the cart, where the hand decides. A card of an offer is only clicked.
#pragma once

#include <optional>

#include "engine/object/object.h"
#include "engine/ui/gesture.h"
#include "game/level/cards/card_sounds.h"

namespace ember {

class CardItem;
class Rect;

class CardMove : public Component, public GestureListener {
 public:
  // At most one card is lifted.
  static inline Ref<CardMove> currentSelectedCard;
  static void DeselectCurrent();
  static void PreloadCardSounds() { ember::PreloadCardSounds(); }

  // Its resting place in the hand. A card that is lifted or carried stays where it is, and takes the place only with
  // `forceUpdate`.
  void SetInitPosition(Vec2 position, bool forceUpdate = true);
  // Puts it there at once, whatever it was doing.
  void InitializePosition(Vec2 position);
  // Glides back to its resting place.
  void ResetCard();
  Vec2 GetSelectedAnchoredPosition() const;
  bool IsDragging() const { return isDragging; }
  bool IsChoose() const { return isChoose; }

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Select();
  void BeginDrag();
  void Follow(Vec2 pointer);
  void Drop(Vec2 pointer);
  void BringToFront();
  void Deselect();
  void StopMoving();
  void SnapToRest();

  Ref<Rect> rect_;
  Ref<CardItem> CurCardItem;
  std::optional<Vec2> _basePosition;       // none while a layout alone places it
  std::optional<int> _layoutSiblingIndex;  // while it is drawn over the others
  bool isChoose = false;
  bool isDragging = false;
};

}  // namespace ember
