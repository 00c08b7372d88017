// The formation's second tab: the three bonds of the main formation, whichever formation the screen shows. Each can be
// looked at on a card of its own, and replaced in a chooser that lists all others, the locked ones with their chapter.
#pragma once

#include "game/data/tables/unit_rows.h"
#include "game/framework/ui_tools.h"

namespace ember {

// A bond's name, its effect and its members.
struct SkillGroupContent {
  void UpdateUI(const SkillGroup& bond) const;

  Ref<Label> SkillName, SkillDetail;
  Ref<Object> Root, skillDetail;

  EMBER_FIELDS(SkillName, SkillDetail, Root, skillDetail)
};

struct SkillGroupDetail {
  void UpdateUi(const SkillGroup& bond) const;

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, groupUI, groupContent);
  }

  Ref<Object> root, groupUI;
  SkillGroupContent groupContent;
};

struct ShowSkillGroupsUI {
  // For the bond at this position. `replaced` runs when the formation has another there.
  void UpdateUI(int SkillGroupIndex, std::function<void()> replaced);

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, groupUI, SkillGroupRoot, chosenBond, groupContent, Replace_Btn);
  }

  Ref<Object> root, groupUI, SkillGroupRoot, chosenBond;
  SkillGroupContent groupContent;
  Ref<Button> Replace_Btn;

 private:
  void SelectSkillGroup(Rec<SkillGroup> bond);

  std::vector<Rec<SkillGroup>> skillGroups;  // as they are listed
  Rec<SkillGroup> CurSelectSkilGroup;
};

struct SkillGroupSetUi {
  void UpdateSkillGroup();

  Ref<Object> skillGroupRoot, SkillGroupUI;
  ShowSkillGroupsUI showSkillGroupsUI;
  SkillGroupDetail groupDetail;

  EMBER_FIELDS(skillGroupRoot, SkillGroupUI, showSkillGroupsUI, groupDetail)
};

}  // namespace ember
