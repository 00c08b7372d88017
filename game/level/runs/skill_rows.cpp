/*
 * Turns skill lists into table rows kept by skill id, turns them back into text, and merges two
 * such sets.
 */
#include "game/level/runs/skill_rows.h"

#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {

SkillRows ParseSkillRows(std::string_view skillList) {
  SkillRows skills;
  for (const auto [id, level] : ParseSkillList(skillList)) {
    // An id listed twice ends with the last row that was found; an unknown level leaves the
    // earlier one.
    if (const Rec<Skills> row = Tables().GetSkillsLvid(id, level)) skills[id] = row;
  }
  return skills;
}

std::string SkillRowsText(const SkillRows& skills) {
  std::vector<SkillEntry> entries;
  for (const auto& [id, row] : skills) entries.push_back({row->ID, row->Level});
  return SkillListText(entries);
}

SkillRows Joined(SkillRows skills, const SkillRows& more) {
  for (const auto& [id, row] : more) skills[id] = row;
  return skills;
}

}  // namespace ember
