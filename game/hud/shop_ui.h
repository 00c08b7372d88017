// The shop of a shop year: six cards for the run's gold, and new ones for a price.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace ember {

class Button;
class CardItem;
class Label;
class Rect;

class ShopUi : public Component {
 public:
  // With a fresh deal.
  void Show();
  // `index` is the card's place in `cardItemList`.
  void Buy(int index, int price);
  void ReRandomShop();
  // From the stall to the board, and back.
  void SwitchShowHide();
  void ExitShop();

  // Those that are still for sale, from left to right.
  std::vector<Ref<CardItem>> Cards() const;

  void OnCreated() override;

  EMBER_FIELDS(cardParentTrans, HideUi, cardItem, ReRandom_Btn, ShowHide_Btn, GoldText, ReRandomPriceText,
               ReRandomPrice)

  Ref<Rect> cardParentTrans;
  std::vector<Ref<Object>> HideUi;  // what is put away for a look at the board; the purse is in it
  Ref<CardItem> cardItem;           // what is copied
  std::vector<Ref<CardItem>> cardItemList;
  Ref<Button> ReRandom_Btn, ShowHide_Btn;
  Ref<Label> GoldText, ReRandomPriceText;
  bool IsShow = false;  // the stall, not the board
  int ReRandomPrice = 10;

 private:
  void ShowStall(bool shown);
  bool Pay(int price);
};

}  // namespace ember
