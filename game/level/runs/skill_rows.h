// Skills by id, each as the row of its level. Texts name them in a skill list (text_forms.h).
#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/base/rec.h"

namespace ember {

struct Skills;

using SkillRows = OrderedMap<int, Rec<Skills>>;

// Without those that the tables do not have.
SkillRows ParseSkillRows(std::string_view skillList);
std::string SkillRowsText(const SkillRows& skills);
// A skill that both have keeps its place, and takes the row of the second.
SkillRows Joined(SkillRows skills, const SkillRows& more);

}  // namespace ember
