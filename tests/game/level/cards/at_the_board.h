// Tests that sit at the board of a real level. They lay cards through the game's rules and decide the fights
// themselves; a warning that a test has not taken from the log fails it.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <string_view>
#include <vector>

#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/hud/hud_parts.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "tests/game/support/in_a_level.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {

MyGrid& Cell(int x, int y);
StatusC& UnitOn(int x, int y);
int& Gold();
std::string HandNow();

// From the hall to the first deal, with the hero on cell 2,2.
void SitDown(const LevelWish& level = {});
// A card of the hand text, which was in no hand. Throws when the cell refuses it.
void Lay(std::string_view card, int x, int y);
// These three throw when it does not come.
void AwaitPhase(GamePhase phase);
// Throws the hand away, and waits until both sides have set out.
void BeginFight();
void EndFight(BattleTeam loser = BattleTeam::RedTeam);
// Wins this year, and goes on to the next card phase with a hand that keeps it open.
void PassYear();

// What does not agree between cells, lists and scene, outside a fight.
std::vector<std::string> BoardFaults();

class AtTheBoard : public WithoutWarnings {
 protected:
  AtTheBoard();
};

}  // namespace ember
