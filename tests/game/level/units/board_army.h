// An army on the board of a running level, put there and sent to battle without cards: for tests and the benchmark.
#pragma once

#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"

namespace ember {

// Of the player; it is unlocked.
MyGrid& OpenCell(int x, int y);
// The run's main hero.
StatusC& PutHero(int x, int y);
// Gives all who stand there. A count of 0 is that of the card.
UnitList PutTroop(int x, int y, int creatureId, int count = 0);

// As in the card phase of this year, counted from 1.
void SetYear(int year);
// From any phase. The second then waits until the march is let go.
void EnterBattle();
void BeginBattle();

}  // namespace ember
