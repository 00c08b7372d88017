// The three bonds of the main formation, from whose members a run deals its skill cards. Bonds are named by their
// DoSkill.
#pragma once

#include <string>
#include <vector>

#include "game/data/tables/unit_rows.h"

namespace ember {

// A list that is missing, or names a bond that has no row or is locked, is replaced by the first bonds, and the
// formation is sent. Without a main formation these are only given.
std::vector<int> LoadServerFormation();

bool IsUnlocked(const SkillGroup& bond);
// Which chapter opens it; empty for the first bonds and those that are not in use.
std::string GetSkillGroupUnlockTip(const SkillGroup& bond);

}  // namespace ember
