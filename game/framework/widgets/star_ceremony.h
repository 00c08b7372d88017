// The part StarCeremony of content/parts/army.xml: the screen darkens around a figure, and the new star strikes in. It
// stays until it is pressed.
#pragma once

#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

// A hero with his new rank, or a troop's tier with its new level. A number outside 1 to 12 shows no star.
void ShowStarCeremony(Object& ceremony, const Rec<Creature>& creature, int number);

}  // namespace ember
