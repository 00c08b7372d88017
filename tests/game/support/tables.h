// Game data for tests that need no login.
#pragma once

#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"

namespace ember {

// The game's own tables. For rows of a test's own, call Tables().TakeTable(name, json) after it, or in its place.
void LoadTables();
// Those, and in the model alone a player as he is on his first day: level 5, next level 11, heroes 101 and 102,
// troops 1001, 2001 and 6001, formations 1 and 2. The record service knows nothing of him.
void LoadTablesAndPlayer();

}  // namespace ember
