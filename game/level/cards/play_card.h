// What a card does on a cell and in the cart, without pointer or tween. The hand's cards, the level runner and the
// tests all play through it.
#pragma once

#include "game/level/cards/card_type.h"

namespace ember {

class CardItem;
class MyGrid;

// Whether PlayCard would use the card up. Changes, draws and shows nothing.
bool CanPlayCard(Card card, const MyGrid& cell);
// The card's effect, in any phase and with no hand. False when the cell refuses it, with a tip that says why.
bool PlayCard(Card card, MyGrid& cell);
// That of the player's skill book, at least 1.
int GetSkillCardLevel(int skillId);

// A card of the hand. These act in the card phase only; a card for which they answer true has left the hand.
Card CardOf(const CardItem& item);  // a troop in the form that its face shows
bool PlayFromHand(CardItem& item, MyGrid& cell);
// For half its price. Whether the cart is there is the caller's question.
bool SellFromHand(CardItem& item);
// In the card phase, from the second year on.
bool IsCartOpen();

}  // namespace ember
