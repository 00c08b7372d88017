// The boss's panel at the top of the screen: his face, name and health, and the list of his skills, which stops the
// fight while it is read.
#pragma once

#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/object/object.h"

namespace ember {

class Image;
class Label;
class Slider;
struct Skills;

class BossSkillItem : public Component {
 public:
  void SetData(const Skills& skill);

  EMBER_FIELDS(Name_Text, SkillDesc_TipsText, SkillICon_Image, beidong, zhudong)

  Ref<Label> Name_Text, SkillDesc_TipsText;
  Ref<Image> SkillICon_Image;
  Ref<Object> beidong, zhudong;  // the marks of a passive and of an active skill
};

class BossHp : public Component {
 public:
  void Show(int bossId, std::string_view icon, std::string_view name, std::string_view skills);
  void ShowHealth(std::string_view text, float fill);
  void ShowSkill();
  void CloseShow();

  void OnCreated() override;

  EMBER_FIELDS(skillContent, skillitem, showskill, BossIcon, BOSSname_text, BOSShp_text, Hp_Bar)

  Ref<Object> skillContent;
  Ref<BossSkillItem> skillitem;
  Ref<Object> showskill;
  Ref<Image> BossIcon;
  Ref<Label> BOSSname_text, BOSShp_text;
  Ref<Slider> Hp_Bar;

 private:
  OrderedMap<int, int> skilllist_;  // the highest level of each
};

}  // namespace ember
