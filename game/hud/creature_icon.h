// The picture of a creature, by its id and the name of its icon. Heroes have ids below 200.
#pragma once

#include <string_view>

#include "engine/draw/sprite.h"

namespace ember {

// A hero's face, or a troop. None for the empty name.
Sprite CreatureIcon(int creatureId, std::string_view icon, bool isHero = false);
// The same, but a hero whole.
Sprite CreatureFigureIcon(int creatureId, std::string_view icon);

}  // namespace ember
