// The part TroopStats of content/parts/army.xml: a troop's seven values, whether it flies, and its skills.
#pragma once

#include <string>
#include <string_view>

#include "engine/object/object.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

// Of the growth behind a value: six digits.
struct GrowthColours {
  std::string_view usual = "38DA59";
  std::string_view magic = "38DA59";
};

// `tier` at this level, whichever tier that level really has.
void ShowTroopStats(Object& stats, const Creature& tier, int level, GrowthColours colours = {});

// For values that are not those of the tables. An empty `magic` hides its row.
struct TroopStatTexts {
  std::string attack, health, defence, magic, range, speed, rate;
};
void ShowTroopStatTexts(Object& stats, const Creature& tier, const TroopStatTexts& texts);

}  // namespace ember
