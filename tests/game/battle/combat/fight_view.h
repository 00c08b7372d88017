// What makes the scene "Fight" worth watching. Tests and the plain runner go without it.
#pragma once

#include "tests/game/battle/combat/fight_scene.h"

namespace ember {

// Lays the meadow, shows floating texts, gives every unit a ring and a bar in the colour of its side, lets the
// camera follow the fight, and lets it be heard. Nothing of it changes how the fight goes.
void DressField(FightScene& scene);

}  // namespace ember
