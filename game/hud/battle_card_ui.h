// The hand. Its cards are the widgets of `cardItemList` whose own flag is on: a card that is played hides itself, and
// its widget serves a later one. They stand in a centred row and move closer together as they grow in number.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"

namespace ember {

class CardItem;
class Rect;
enum class CardType;

class BattleCardUI : public Component {
 public:
  // Replaces the hand by the cards of a hand text.
  void ShowBattleCard(std::string_view cards);
  void AddCard(int cardId, CardType type);
  void UpdateLayout();
  void EnableUseCard() { Mask->SetActive(false); }
  void DisableUseCard() { Mask->SetActive(true); }

  // From left to right.
  std::vector<Ref<CardItem>> Cards() const;
  int GetHandCard() const;
  std::string GetHandCardInfoString() const;

  EMBER_FIELDS(cardItem, cardParentTrans, spacing, parentRect, Mask)

  Ref<Object> cardItem;  // what is copied
  Ref<Object> cardParentTrans;
  float spacing = 10;    // between four cards
  Ref<Rect> parentRect;  // the hand's area
  Ref<Object> Mask;      // takes the presses while no card may be played
  std::vector<Ref<CardItem>> cardItemList;
};

}  // namespace ember
