/*
 * Fills a pool of card widgets from a hand text and places the visible ones in a row. ShowCards
 * hides the whole pool, then reuses widgets from its front and copies the original only when they
 * run out. LayOutOffer reads back the active flags that ShowCards set, so it has to run after it.
 */
#include "game/hud/card_row.h"

#include <algorithm>

#include "engine/object/copy.h"
#include "engine/ui/layout.h"
#include "game/hud/card_item.h"
#include "game/hud/card_move.h"
#include "game/level/cards/card_type.h"

namespace ember {

CardPool ShownCards(const CardPool& pool) {
  CardPool shown = pool;
  std::erase_if(shown, [](const Ref<CardItem>& card) { return !card->Owner().IsActive(); });
  return shown;
}

void HideCards(const CardPool& pool) {
  for (const Ref<CardItem>& card : pool) card->Owner().SetActive(false);
}

Ref<CardItem> AddSpareCard(CardPool& pool, const Object& original, Ref<Object> parent) {
  return pool.emplace_back(Copy(original, {.parent = parent})->Get<CardItem>());
}

void ShowCards(CardPool& pool, const Object& original, Ref<Object> parent, std::string_view cards) {
  HideCards(pool);
  int index = 0;
  for (const Card& card : ParseHand(cards)) {
    CardItem& item = index < std::ssize(pool) ? *pool[index] : *AddSpareCard(pool, original, parent);
    item.index = index++;
    item.SetInfo(card.type, card.id);
    // Reused widgets may stand in another order among their siblings; moving each to the end in
    // turn restores the order of the text.
    item.Owner().MakeLastSibling();
    item.Owner().SetActive(true);
  }
}

void PlaceCard(const CardItem& card, Vec2 position) {
  if (const Ref<CardMove> move = card.Owner().Get<CardMove>()) return move->SetInitPosition(position);
  card.Owner().Get<Rect>()->SetAnchoredPosition(position);
}

// Both move when the canvas does, and so does the way between them.
Ref<Tween> FlyTo(Ref<Object> card, const Object& place, float seconds) {
  return MoveLocallyTo(card, card->Parent()->ToLocal(place.Position()), seconds);
}

void LayOutOffer(const CardPool& pool, Rect& row, float gap) {
  const CardPool cards = ShownCards(pool);
  if (cards.empty()) return;
  Rect& view = *ParentRect(row.Owner());
  // The parent's width is read below, so its layout must be up to date first.
  LayOutNow(view);
  const float step = cards[0]->Owner().Get<Rect>()->Width() + gap;
  const float width = step * cards.size() - gap;
  row.SetWidth(std::max(width, view.Width()));
  // Three cards 100 wide with a gap of 20 need 340. In a view 500 wide they start at x 80, 200 and
  // 320; if they need more than the view, the row grows and x starts at 0.
  float x = (row.Width() - width) / 2;
  for (const Ref<CardItem>& card : cards) {
    PlaceCard(*card, {x, 0});
    x += step;
  }
}

}  // namespace ember
