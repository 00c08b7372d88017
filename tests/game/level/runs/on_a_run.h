// Tests of a run in the real game. A veteran stands in the hall; a warning that a test has not taken from the log fails
// it.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"
#include "tests/game/support/in_a_level.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {

inline StatusC& Hero() { return *Battle().playerStatus; }

// Those who live.
UnitList Enemies();
UnitList Allies();
// None of them is reborn.
void Slay(const UnitList& units);

// Answers whether one of them could be pressed.
bool TapFirstOf(std::initializer_list<const char*> buttons);

// These throw when it does not come. The first is for a real-time level, and ends when its fight has begun.
void StartField(const LevelWish& level);
void AwaitAnyScene();
void AwaitLevel();
void AwaitHall();

class OnARun : public WithoutWarnings {
 protected:
  OnARun();
};

}  // namespace ember
