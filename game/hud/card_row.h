// What the hand, the offers and the shop share: a pool of card widgets that only grows. Those whose own flag is on are
// the row's cards; the others are spare.
#pragma once

#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "engine/time/tween.h"

namespace ember {

class CardItem;
class Rect;

using CardPool = std::vector<Ref<CardItem>>;

CardPool ShownCards(const CardPool& pool);
void HideCards(const CardPool& pool);
// A hidden copy of `original` at the end of the pool.
Ref<CardItem> AddSpareCard(CardPool& pool, const Object& original, Ref<Object> parent);
// Shows the cards of a hand text, and no others.
void ShowCards(CardPool& pool, const Object& original, Ref<Object> parent, std::string_view cards);

// Puts a card's lower left corner there, and makes that its resting place.
void PlaceCard(const CardItem& card, Vec2 position);
// Its flight to the place of another widget.
Ref<Tween> FlyTo(Ref<Object> card, const Object& place, float seconds);
// Side by side in the middle of `row`, which is as wide as its parent or as they need. They stay there when one is
// taken.
void LayOutOffer(const CardPool& pool, Rect& row, float gap);

}  // namespace ember
