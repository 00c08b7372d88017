/*
 * Fills copies of a picker's card and switches their lock and mark at run time.
 */
#include "game/screens/lobby/profile/bust_card.h"

#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"

namespace ember {

BustCard BustCard::Add(Ref<Object> grid, Ref<Object> original, const std::string& name, const std::string& icon) {
  const auto card = BindKeys<BustCard>(AddCopy(*original, grid));
  card.heroName_Text->SetText(name);
  // Both pictures get the same sprite, so locked and unlocked cards show the same figure.
  for (const Ref<Image>& bust : {card.img_hero_Image, card.gray_hero_Image})
    bust->SetSprite(Atlases().GetSprite(AtlasType::Hero, icon));
  return card;
}

void BustCard::ShowLock(const std::string& text) const {
  lock->SetActive(!text.empty());
  lock_Text->SetText(text);
}

void BustCard::MarkAsChosen() const {
  // Walking every sibling keeps the mark exclusive; each child of the grid needs a SelectImage.
  for (const Ref<Object>& card : self->Parent()->Children()) ObjectOfKey(*card, "SelectImage")->SetActive(card == self);
}

}  // namespace ember
