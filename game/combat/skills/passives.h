// What passive skills do: each changes values of its unit when it is applied, and changes them back when it is
// removed. One table says which, by icon (passives.cpp); the rules of the fight only read the values.
#pragma once

#include <map>
#include <string_view>
#include <utility>

#include "engine/base/rec.h"

namespace ember {

class StatusC;
struct Skills;

// Amounts that came from values which may change, so that exactly they are taken off. By icon and skill.
using KeptAmounts = std::map<std::pair<std::string_view, int>, int>;

// Applies the row, or with `isOut` removes it. The caller recalculates the unit.
void BeiDongSkillAdd(StatusC& unit, const Rec<Skills>& skill, bool isOut, KeptAmounts& kept);
// Whether the table has anything for it.
bool HasPassiveEffect(const Skills& skill);
// Whether it stays applied when the unit is reset between two fights.
bool IsPersistentPassiveSkill(const Skills& skill);

}  // namespace ember
