// What makes the scene "Fight" worth watching. Tests and the plain runner go without it.
#pragma once

#include "game/battle/combat/battle_scene.h"

namespace ember {

// Lays the meadow, shows floating texts, gives every unit a ring and a bar in the colour of its side, and lets the
// camera follow the fight. Nothing of it changes how the fight goes.
void DressField(BattleScene& scene);

}  // namespace ember
