// Whole armies from a line of text, and their fight to its end: for the runner, the benchmark and the long tests.
#pragma once

#include <string>
#include <string_view>

#include "tests/game/combat/fight_scene.h"

namespace ember {

inline constexpr int kRowLength = 15;

// "1001*20@3,101*1@5": creature, count and level; the last two are 1 when left out. The rows stand one behind the
// other, from x -10 or 10 outwards. Throws for a text that does not fit.
void LineUp(FightScene& scene, BattleTeam side, std::string_view army, int rowLength = kRowLength);

// Steps of 1/60 s until a side is gone or the time is up. Gives the seconds that it took.
float FightToEnd(FightScene& scene, float limit);
// Winner, time, losses, and a line for each creature.
std::string FightReport(const FightScene& scene, float seconds);

// A new scene, both armies in it, and the fight begun.
FightScene& BeginFight(std::string_view left, std::string_view right, int seed, bool showsPictures = false,
                       int rowLength = kRowLength);

}  // namespace ember
