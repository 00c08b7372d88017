/*
 * Gathers a unit's skills from the several places where its skill window keeps them, and turns
 * them and the unit's values into the panel's texts. CollectSkills builds a list of ids, finds a
 * level for each and looks up the row. The text functions only format that list and keep its
 * order.
 */
#include "game/hud/unit_sheet.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

constexpr float kNearlyNothing = 0.001f;

// The pointers lead into `window` and are good only while it lives. Their order decides which book
// is asked first.
std::array<const SkillBook*, 3> BooksOf(const SkillWindowC& window) {
  return {&window.zhudongSkillDict, &window.beidongSkillDict, &window.chixuSkillDict};
}

std::vector<int> SkillIdsOf(const SkillWindowC& window) {
  std::vector<int> ids;
  const auto add = [&ids](int id) {
    // The first find keeps its place, and ids of 0 or less are skipped: 5, 0, 7 followed by 7, 9
    // gives 5, 7, 9.
    if (id > 0 && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
  };
  for (const SkillEntry& entry : ParseSkillSlots(window.mySkills)) add(entry.id);
  for (const int id : window.NewStudySkills) add(id);
  for (const auto& [id, levels] : window.mySkillDict) add(id);
  for (const SkillBook* book : BooksOf(window)) {
    for (const auto& [id, row] : *book) add(id);
  }
  return ids;
}

// 0 for a skill that is not held.
int GetRuntimeSkillLevel(const SkillWindowC& window, int id) {
  // The window's own level wins. The books are asked only when it is 0 or less, and the first with
  // a row for the id decides.
  if (const int level = window.LevelOf(id); level > 0) return level;
  for (const SkillBook* book : BooksOf(window)) {
    // An id can be in the book with a null row, so both the find and the row are tested.
    if (const Rec<Skills>* row = book->Find(id); row && *row) return (*row)->Level;
  }
  return 0;
}

std::string Line(std::string_view label, float value) { return std::string(label) + NumberText(value, "0.##"); }

}  // namespace

SkillRowList CollectSkills(const StatusC& unit) {
  const Ref<SkillWindowC> window = unit.Owner().Get<SkillWindowC>();
  if (!window) return {};
  SkillRowList skills;
  for (const int id : SkillIdsOf(*window)) {
    const int level = GetRuntimeSkillLevel(*window, id);
    // A skill without a level, or without a row for that level, is left out, so the list holds no
    // null rows and the text functions needn't test for them.
    if (const Rec<Skills> row = level > 0 ? Tables().GetSkillsLvid(id, level) : nullptr) skills.push_back(row);
  }
  return skills;
}

std::string AttributeText(const BaseHData& values, const SkillRowList& skills) {
  std::vector<std::string> lines{fmt::format("生命值：{}", values.Hp), Line("攻击力：", values.Atk)};
  if (values.Ap > kNearlyNothing) lines.push_back(Line("法强：", values.Ap));
  lines.push_back(Line("防御：", values.Def));
  // AtkCd is the time between two attacks, so the rate is its inverse: 0.8 gives 1.25. A value
  // near 0 shows 0, which avoids dividing by it.
  lines.push_back(Line("每秒攻击次数：", values.AtkCd > kNearlyNothing ? 1 / values.AtkCd : 0));
  lines.push_back(Line("移速：", values.Move));
  lines.push_back(Line("射程：", values.AtkRange));
  lines.push_back("技能：");
  int number = 0;
  for (const Rec<Skills>& skill : skills)
    lines.push_back(fmt::format("{}.{} Lv.{}", ++number, skill->Name, skill->Level));
  // Without this the heading for the skills would stand over nothing.
  if (skills.empty()) lines.push_back("无");
  return Join(lines, "\n");
}

std::string SkillNamesText(const SkillRowList& skills) {
  std::vector<std::string> names;
  for (const Rec<Skills>& skill : skills) names.push_back(skill->Name);
  return Join(names, "  ");
}

std::string SkillDetailsText(const SkillRowList& skills) {
  std::vector<std::string> details;
  for (const Rec<Skills>& skill : skills) {
    details.push_back(fmt::format("【{}】Lv.{}\n{}", skill->Name, skill->Level, skill->Detail));
  }
  // A blank line parts the skills. An empty list gives a fixed phrase here, while SkillNamesText
  // gives an empty text.
  return skills.empty() ? "暂无技能" : Join(details, "\n\n");
}

}  // namespace ember
