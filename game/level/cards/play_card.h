// What a card does on a cell. The hand, the level runner and the tests all play through it.
#pragma once

#include "game/level/cards/card_type.h"

namespace ember {

class MyGrid;

// Whether PlayCard would use the card up. Changes, draws and shows nothing.
bool CanPlayCard(Card card, const MyGrid& cell);
// The card's effect, in any phase and with no hand. False when the cell refuses it, with a tip that says why.
bool PlayCard(Card card, MyGrid& cell);
// That of the player's skill book, at least 1.
int GetSkillCardLevel(int skillId);

// The cart buys cards: in the card phase, from the second year on.
bool IsCartOpen();

}  // namespace ember
