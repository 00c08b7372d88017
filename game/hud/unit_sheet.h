// What the info panel says about a unit, as texts.
#pragma once

#include <string>
#include <vector>

#include "engine/base/rec.h"

namespace ember {

class StatusC;
struct BaseHData;
struct Skills;

using SkillRowList = std::vector<Rec<Skills>>;

// Each at its highest level: those it was born with, then those it has learnt, then what else it holds.
SkillRowList CollectSkills(const StatusC& unit);

// A line for each value, and one for each skill.
std::string AttributeText(const BaseHData& values, const SkillRowList& skills);
std::string SkillNamesText(const SkillRowList& skills);
std::string SkillDetailsText(const SkillRowList& skills);

}  // namespace ember
