/*
 * Puts the face of a card on one widget and passes its presses on to the shop or the offer above
 * it. SetInfo picks the setter of the kind from kFaces. The setter first settles the card's kind,
 * id and price, then writes the texts, then the picture. That order matters, as SetTexts prints
 * `price` and ShowIconByType goes by `CurCardType`.
 */
#include "game/hud/card_item.h"

#include <algorithm>
#include <array>

#include "engine/object/types.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/named_buttons.h"
#include "game/hud/shop_ui.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

const RegisterComponent<CardItem> kRegistered("CardItem");

constexpr int kHeroQuality = 4;
constexpr int kRimmedTier = 2;  // its art has a golden rim, which grows out of the card's window
constexpr float kBeyondRim = 1.13f;

// What differs between the kinds: the setter, the image that carries the art, the atlas of the
// art, and the sprites of mark and frame. Pointers to members let one table serve every widget.
struct CardFace {
  CardType type;
  void (CardItem::*set)(int id);
  Ref<Image> CardItem::* art;
  AtlasType atlas;
  std::string_view mark, frame;
};

// Skill and magic cards share `skillImage`, though their art comes from different atlases.
constexpr CardFace kFaces[] = {
    {CardType::Hero, &CardItem::SetHeroInfo, &CardItem::iconImage, AtlasType::Hero, "icon_shibing", "card_hero"},
    {CardType::Troop, &CardItem::SetTroopInfo, &CardItem::shibingImage, AtlasType::Budui, "icon_shibing", "card_troop"},
    {CardType::Skill, &CardItem::SetSkillGInfo, &CardItem::skillImage, AtlasType::Skill, "icon_mofa", "card_skill"},
    {CardType::Building, &CardItem::SetBuildInfo, &CardItem::buildingImage, AtlasType::Jianzhu, "icon_jianzhu",
     "card_building"},
    {CardType::Magic, &CardItem::SetMagicCardInfo, &CardItem::skillImage, AtlasType::Jianzhu, "icon_mofa",
     "card_magic"},
};

// Null for a type that is no card.
const CardFace* FaceOf(CardType type) {
  const auto face = std::ranges::find(kFaces, type, &CardFace::type);
  return face == std::end(kFaces) ? nullptr : face;
}

// The mark is passed apart from the face, because SetStratagemCardInfo puts another one on magic
// cards. The frame's sprite is parsed from its name, while the mark comes from the common atlas.
void ShowKind(CardItem& card, const CardFace& face, std::string_view mark) {
  Sprite frame = nullptr;
  ParseValue(face.frame, frame);
  card.frameImage->SetSprite(frame);
  card.CardTypeIcon->SetSprite(Atlases().GetSprite(AtlasType::Common, mark));
}

}  // namespace

void CardItem::OnCreated() {
  if (IsShopCard) OnPress(BuyButton, *this, &CardItem::Buy);
}

void CardItem::SetInfo(CardType type, int id) {
  const CardFace* face = FaceOf(type);
  // Fails before anything on the widget has changed.
  if (!face) Fail("no card is of the kind {}", static_cast<int>(type));
  (this->*face->set)(id);
}

void CardItem::SetHeroInfo(int heroId) {
  Become({CardType::Hero, heroId});
  SetTexts(creature->Name, "放置一个英雄");
  // Heroes take a fixed plate, whatever quality their row has.
  ShowIconByType(creature->Icon + "_head", kHeroQuality);
}

void CardItem::SetTroopInfo(int troopId) {
  Become({CardType::Troop, troopId});
  SetTexts(creature->Name, "放置一个部队");
  ShowIconByType(creature->Icon, creature->Quality);
  // The tier is the hundreds digit of the id: 1203 gives 2 and is drawn at 1.13, 1103 gives 1 and
  // stays at 1. The scale is set in both cases, because a widget serves one card after another.
  shibingImage->Owner().SetLocalScale(Vec3(creature->ID / 100 % 10 == kRimmedTier ? kBeyondRim : 1));
}

void CardItem::SetSkillGInfo(int id) {
  Become({CardType::Skill, id});
  // Name, text, icon and quality all come from the row of this level, so the level has to be found
  // first.
  skill = Tables().GetSkillsLvid(id, GetSkillCardLevel(id));
  SetTexts(skill->Name, skill->Detail);
  ShowIconByType(skill->Icon, skill->Quality);
  // Has to follow ShowIconByType, which hides the bond's sign by way of ShowQuality.
  if (const Rec<SkillGroup> bond = SkillGroupManager::GetSkillGroup(id)) {
    SkillGroupIcon->SetSprite(Atlases().GetSprite(AtlasType::Univer, bond->Icon + "_J"));
    SkillGroupIcon->Owner().Parent()->SetActive(true);
  }
}

void CardItem::SetBuildInfo(int staId) {
  Become({CardType::Building, staId});
  // Sets the price again, this time from the stratagem's own row, and that is the one printed.
  const Rec<Stratagem> card = SetStratagem(staId);
  ShowIconByType(card->CardIcon, card->Qa);
}

void CardItem::SetMagicCardInfo(int staId) {
  Become({CardType::Magic, staId});
  const Rec<Stratagem> card = SetStratagem(staId);
  ShowIconByType(card->CardIcon, card->Qa);
}

// Takes any stratagem, also one that is no building or magic card, and draws it in `iconImage`
// whatever its kind.
void CardItem::SetStratagemCardInfo(int staId) {
  const Rec<Stratagem> card = SetStratagem(staId);
  iconImage->SetSprite(Atlases().GetSprite(AtlasType::Jianzhu, card->CardIcon));
  ShowQuality(card->Qa);
  const CardType type = CardTypeOfKind(card->Kind);
  // The other kinds have no face of their own here, so the kind, frame and mark stay as they were.
  if (type != CardType::Building && type != CardType::Magic) return;
  CurCardType = type;
  ShowKind(*this, *FaceOf(type), type == CardType::Magic ? "icon_wannengka" : "icon_jianzhu");
}

Rec<Stratagem> CardItem::SetStratagem(int staId) {
  const Rec<Stratagem> card = Tables().GetStratagem(staId);
  CardId = staId;
  // Set before SetTexts, which prints it.
  price = card->Price;
  SetTexts(card->CardName, ThisRun().GetStratagemDetail(card));
  return card;
}

// Takes the form and the price from the run and not straight from the tables. The setters of
// heroes and troops read `creature` right after this.
void CardItem::Become(Card card) {
  const HandCard known = CardInRun(card);
  CurCardType = card.type;
  CardId = card.id;
  creature = known.form;
  price = known.price;
}

void CardItem::SetTexts(const std::string& name, std::string text) {
  infoName->SetText(name);
  infoText->SetText(std::move(text));
  // Not every widget has a price label.
  if (price_text) price_text->SetText(std::to_string(price));
}

void CardItem::ShowIconByType(std::string_view icon, int quality) {
  ShowQuality(quality);
  const CardFace* face = FaceOf(CurCardType);
  // Compares the images and not the kinds. For a skill card the magic row names the same
  // `skillImage`, and a comparison of kinds would switch it off again. Without a face all of them
  // are hidden.
  for (const CardFace& any : kFaces) (this->*any.art)->Owner().SetActive(face && any.art == face->art);
  shibingBg->SetActive(CurCardType == CardType::Troop);
  buildingBg->SetActive(CurCardType == CardType::Building);
  if (!face) return;
  (this->*face->art)->SetSprite(Atlases().GetSprite(face->atlas, icon));
  ShowKind(*this, *face, face->mark);
}

// Every new face comes through here, and begins without a bond.
void CardItem::ShowQuality(int quality) {
  qualityImage->SetSprite(Atlases().GetSprite(AtlasType::Common, GetNameBgSpriteName(quality)));
  SkillGroupIcon->Owner().Parent()->SetActive(false);
}

std::string_view CardItem::GetNameBgSpriteName(int quality) {
  constexpr std::array kPlates{"pinzhi_hui", "pinzhi_lan", "pinzhi_jin", "pinzhi_hong"};
  // Qualities 2 to 5 give the plates 0 to 3, so 4 is "pinzhi_jin". Anything lower takes the first
  // plate, anything higher the last.
  return kPlates[std::clamp(quality, 2, 5) - 2];
}

// The widget must lie below a ShopUi, which holds for shop cards, the only ones whose button is
// bound.
void CardItem::Buy() { Owner().GetAbove<ShopUi>()->Buy(index, price); }

void CardItem::Select() {
  const Ref<TurnCardUI> offer = Owner().GetAbove<TurnCardUI>();
  // Outside an offer there is nothing to choose, so the press does nothing.
  if (offer && !IsShopCard) offer->SwitchSelectCard(this);
}

void CardItem::Release() {
  if (const Ref<TurnCardUI> offer = Owner().GetAbove<TurnCardUI>()) offer->TakeBackPick();
}

void CardItem::ShowRefund(bool shown) {
  refundTag->SetActive(shown);
  price_text->SetText(fmt::format("+{}", Refund()));
}

// Prefers the id of the creature on show to the one the widget was set with. Cards without a
// creature give their CardId.
Card CardOf(const CardItem& item) { return {item.CurCardType, item.creature ? item.creature->ID : item.CardId}; }

}  // namespace ember
