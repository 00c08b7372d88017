/*
 * Keeps the card widgets in step with the hand, which owns the cards. Each change of the hand runs
 * ShowHand, which hides the widgets of cards that left, fills spare ones for new cards and lays
 * out the row. The functions at the end go the other way, from a widget's number to the card's
 * place in the hand.
 */
#include "game/hud/battle_card_ui.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "game/hud/card_item.h"
#include "game/hud/card_move.h"
#include "game/hud/card_row.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

const RegisterComponent<BattleCardUI> kRegistered("BattleCardUI");

constexpr float kRestingY = -192;  // only a card's picture and name are seen
constexpr int kCardsAtSpacing = 4;
constexpr float kCloserPerCard = 30;
constexpr float kLeastSeenWidth = 64;

// The place is looked up at each act, because the widget knows only the number. When the card is
// gone, `act` does not run.
bool InHand(const CardItem& item, auto act) {
  CardHand& hand = Game().hand;
  const int place = hand.PlaceOf(item.index);
  return place >= 0 && act(hand, place);
}

}  // namespace

void BattleCardUI::OnCreated() {
  CardMove::PreloadCardSounds();
  Held().changed.Add([this] { ShowHand(); });
}

// A card that joins others glides to its place.
void BattleCardUI::ShowHand() {
  for (const Ref<CardItem>& card : Cards()) {
    if (Held().PlaceOf(card->index) < 0) card->Owner().SetActive(false);
  }
  // Taken after the hiding and before the adding, so it holds just the widgets that stay. It
  // serves twice: to skip cards already shown, and later to tell the new ones.
  const CardPool kept = Cards();
  for (const HandCard& held : Held().Cards()) {
    if (std::ranges::count(kept, held.number, [](const auto& card) { return card->index; }) > 0) continue;
    CardItem& card = SpareCard();
    card.SetInfo(held.card.type, held.card.id);
    card.index = held.number;
    card.Owner().MakeLastSibling();
    card.Owner().SetActive(true);
  }
  UpdateLayout();
  // Comes after UpdateLayout, which gives the cards their places. When nothing was kept, the whole
  // hand simply stands there.
  for (const Ref<CardItem>& card : Cards()) {
    if (!kept.empty() && std::ranges::count(kept, card) == 0) card->Owner().Get<CardMove>()->ResetCard();
  }
}

// It becomes the last of the list.
CardItem& BattleCardUI::SpareCard() {
  const auto spare = std::ranges::find_if(cardItemList, [](const auto& card) { return !card->Owner().IsActive(); });
  if (spare == cardItemList.end()) return *AddSpareCard(cardItemList, *cardItem, cardParentTrans);
  // Moves the spare to the end and keeps the order of the others: A, B, C with B hidden becomes A,
  // C, B.
  std::rotate(spare, spare + 1, cardItemList.end());
  return *cardItemList.back();
}

void BattleCardUI::UpdateLayout() {
  const CardPool cards = Cards();
  const float count = cards.size();
  const float cardWidth = cardItem->Get<Rect>()->Width();
  // For a card 200 wide and a spacing of 10, four cards stand 210 apart and six 150. Ten would
  // come to 30 and get the least, 64. Fewer than four stand wider, two of them 270 apart.
  const float step = std::max(cardWidth + spacing - kCloserPerCard * (count - kCardsAtSpacing), kLeastSeenWidth);
  // Six such cards in an area of 1000 begin at (1000 - 200 - 750) / 2 = 25. A row wider than the
  // area begins at 0 and runs over on the right.
  float x = std::max(0.f, (parentRect->Width() - cardWidth - step * (count - 1)) / 2);
  for (const Ref<CardItem>& card : cards) {
    PlaceCard(*card, {x, kRestingY});
    x += step;
  }
}

CardPool BattleCardUI::Cards() const { return ShownCards(cardItemList); }

bool PlayFromHand(const CardItem& item, MyGrid& cell) {
  return InHand(item, [&](CardHand& hand, int place) { return hand.Play(place, cell); });
}

bool SellFromHand(const CardItem& item) {
  return InHand(item, [](CardHand& hand, int place) { return hand.Sell(place); });
}

bool DiscardFromHand(const CardItem& item) {
  return InHand(item, [](CardHand& hand, int place) {
    hand.Discard(place);
    return true;
  });
}

}  // namespace ember
