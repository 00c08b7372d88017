// One card: what it is, what it costs, and its face. The same widget, the part "Card", serves the hand, the offers, the
// shop and the stratagem pools.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "game/level/cards/hand.h"

namespace ember {

class Button;
class Image;
class Label;
struct Creature;
struct Skills;
struct Stratagem;

class CardItem : public Component {
 public:
  // The face of that kind. An id without a row throws.
  void SetInfo(CardType type, int id);
  void SetHeroInfo(int heroId);
  // Shows the form that the troop has by the player's upgrades and this run's evolutions.
  void SetTroopInfo(int troopId);
  void SetSkillGInfo(int id);
  void SetBuildInfo(int staId);
  void SetMagicCardInfo(int staId);
  // As a stratagem pool shows it, outside a level.
  void SetStratagemCardInfo(int staId);
  // The art of a card of `CurCardType`.
  void ShowIconByType(std::string_view icon, int quality);
  static std::string_view GetNameBgSpriteName(int quality);

  // In the shop, and in an offer.
  void Buy();
  void Select();
  // A flying card stays in its offer.
  void Release();
  // What selling or discarding it brings.
  int Refund() const { return SellingPrice(price); }
  void ShowRefund(bool shown);

  void OnCreated() override;

  EMBER_FIELDS(IsShopCard, IsRewardCard, frameImage, iconImage, skillImage, shibingImage, buildingImage, qualityImage,
               shibingBg, buildingBg, CardTypeIcon, SkillGroupIcon, infoName, infoText, price_text, refundTag,
               BuyButton)

  CardType CurCardType{};
  int CardId = 0;
  int price = 0;
  Rec<Creature> creature;  // of a hero or troop
  Rec<Skills> skill;
  int index = 0;  // its slot in the shop or offer, or its number in the hand

  bool IsShopCard = false, IsRewardCard = false;
  Ref<Image> frameImage, iconImage, skillImage, shibingImage, buildingImage, qualityImage;
  Ref<Object> shibingBg, buildingBg;
  Ref<Image> CardTypeIcon;
  Ref<Image> SkillGroupIcon;  // its parent is the bond's badge
  Ref<Label> infoName, infoText;
  // Only in the shop, and where cards can be discarded.
  Ref<Label> price_text;
  Ref<Object> refundTag;
  Ref<Button> BuyButton;

 private:
  // Takes over what the card is in this run.
  void Become(Card card);
  void SetTexts(const std::string& name, std::string text);
  Rec<Stratagem> SetStratagem(int staId);
  void ShowQuality(int quality);
};

// As play_card.h takes it: a troop in the form that its face shows.
Card CardOf(const CardItem& item);

}  // namespace ember
