// The overlay in which an innate skill is raised for skill points, or reset for a refund. It shows the skill's level
// beside the next, or on request the last.
#pragma once

#include <optional>

#include "engine/time/task.h"
#include "game/screens/army/hero/skill_slot_item.h"

namespace ember {

struct SkillUpPanel {
  void HeroNowSkillUpShowPanel(const HeroSkillSlot& slot);

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, cd_Text, upcd_Text, lv_Text, uplv_Text, SkillTips_Text, upSkillTips_Text, jiban_Text,
                SkillLearnCost_Text, fanhuan_Text, SkillName_Text, SkillForgetOkButton_Text, previewText, Skill_Image,
                zhuongd, beidong, SkillUpOk_Button, SkillForgetOk_Button, bgskill_Up_Button);
  }

  Ref<Object> root, zhuongd, beidong;
  Ref<Label> cd_Text, upcd_Text, lv_Text, uplv_Text, SkillTips_Text, upSkillTips_Text, jiban_Text;
  Ref<Label> SkillLearnCost_Text, fanhuan_Text, SkillName_Text, SkillForgetOkButton_Text, previewText;
  Ref<Image> Skill_Image;
  Ref<Button> SkillUpOk_Button, SkillForgetOk_Button, bgskill_Up_Button;

 private:
  void Show(SkillEntry held, bool atLastLevel) const;
  bool IsWaiting() const { return request_ && !request_->IsDone(); }

  std::optional<Task<>> request_;  // no mask stops a second press
};

}  // namespace ember
