// The nine slots of the details tab. A press on one opens the upgrade of an innate skill, the books for a free slot,
// or, where nothing can be changed, a card that tells what the slot holds and needs.
#pragma once

#include "game/screens/army/hero/skill_learn_panel.h"
#include "game/screens/army/hero/skill_up_panel.h"

namespace ember {

struct SkillInfoPopup {
  // Without a skill it tells of the slot itself.
  void ShowSkillinfo(const Rec<Skills>& skill, SlotNeed need) const;

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, SkillICon_Image, zhuongd, beidong, cd_Text, SkillDesc_TipsText, Name_Text, needlevel_num_Text,
                herostraobj);
  }

  Ref<Object> root, zhuongd, beidong, herostraobj;
  Ref<Image> SkillICon_Image;
  Ref<Label> cd_Text, SkillDesc_TipsText, Name_Text, needlevel_num_Text;
};

struct SkillColumn {
  void HeroNowSkillShowPanel(const ShownHero& hero);

  Ref<Object> hero_skilllist;
  SkillInfoPopup skillinfo;
  SkillUpPanel SkillupPanel;
  SkillLearnPanel addskillPanel;

  EMBER_FIELDS(hero_skilllist, skillinfo, SkillupPanel, addskillPanel)

  std::vector<HeroSkillSlot> slots;  // as they are shown
  std::function<void()> infoShown;

 private:
  void Press(HeroSkillSlot slot);
};

}  // namespace ember
