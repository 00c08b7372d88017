// How bonds are shown: the parts BondRow and BondFilter of content/parts/army.xml, and which bond a skill belongs to.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/data/tables/unit_rows.h"
#include "game/data/text_forms.h"
#include "game/framework/ui_tools.h"

namespace ember {

// Those of these skills that are members, in their order. One that is given twice counts twice.
std::vector<int> MembersAmong(const SkillGroup& bond, std::vector<int> skillIds);
// The name of the last bond in the table that has this member, or "-".
std::string BondNameOf(int skillId);
// "name  [2/3]"
std::string BondProgressText(const SkillGroup& bond, size_t count);
// What it gives when it is complete.
const std::string& BondEffectText(const SkillGroup& bond);

struct BondRow {
  Ref<Image> bg_Image, skill_Image;
  Ref<Label> SkillName_Text, desText;
  Ref<Object> grid, textitem;

  EMBER_FIELDS(bg_Image, skill_Image, SkillName_Text, desText, grid, textitem)

  // Lists all members: those that count in light letters, and a dot on those that lack and are `offered`.
  void ShowMembers(const SkillGroup& bond, const std::vector<int>& counted, const std::vector<int>& offered = {}) const;
};

// Without its members. `count` is how many of them the caller counts.
BondRow ShowBondRow(Object& row, const SkillGroup& bond, size_t count);

// Lists all bonds, and leaves the filter shown or hidden as it is. A press on one hides it and tells the bond's ID.
void ShowBondFilter(Object& filter, std::function<void(int bondId)> chosen);

}  // namespace ember
