// Shows the hand (level/cards/hand.h). Its cards are the widgets of `cardItemList` whose own flag is on, and each knows
// its card by the number; the widget of a card that is gone serves a later one. They stand in a centred row and move
// closer together as they grow in number.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"

namespace ember {

class CardItem;
class MyGrid;
class Rect;

class BattleCardUI : public Component {
 public:
  // Replaces the hand by the cards of a hand text.
  void ShowBattleCard(std::string_view cards) { Held().Deal(cards); }
  void AddCard(int cardId, CardType type) { Held().Add({type, cardId}); }
  void UpdateLayout();
  void EnableUseCard() { Mask->SetActive(false); }
  void DisableUseCard() { Mask->SetActive(true); }

  // From left to right.
  std::vector<Ref<CardItem>> Cards() const;
  int GetHandCard() const { return Held().Count(); }
  std::string GetHandCardInfoString() const { return Held().Text(); }

  void OnCreated() override;

  EMBER_FIELDS(cardItem, cardParentTrans, spacing, parentRect, Mask)

  Ref<Object> cardItem;  // what is copied
  Ref<Object> cardParentTrans;
  float spacing = 10;    // between four cards
  Ref<Rect> parentRect;  // the hand's area
  Ref<Object> Mask;      // takes the presses while no card may be played
  std::vector<Ref<CardItem>> cardItemList;

 private:
  static CardHand& Held() { return Game().hand; }
  void ShowHand();
  CardItem& SpareCard();
};

// What the hand does with the card of this widget. False for one that has left it.
bool PlayFromHand(const CardItem& item, MyGrid& cell);
bool SellFromHand(const CardItem& item);
bool DiscardFromHand(const CardItem& item);

}  // namespace ember
