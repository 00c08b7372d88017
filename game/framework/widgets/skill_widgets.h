// How skills are shown: the parts SkillStars and SkillCard of content/parts/army.xml, and their texts.
#pragma once

#include <string>

#include "game/data/tables/unit_rows.h"
#include "game/framework/ui_tools.h"

namespace ember {

// One that is cast; the others are shown as passive.
bool IsActiveSkill(const Skills& skill);

// One star for each level that the skill has, of which `level` are lit.
void ShowSkillStars(Ref<Object> stars, int levels, int level);
void ShowSkillStars(Ref<Object> stars, const Skills& skill, int level);
// Shows the one of the marks 主动 and 被动 that fits.
void ShowSkillKind(Ref<Object> active, Ref<Object> passive, const Skills& skill);

struct SkillCard {
  Ref<Button> btn_Button;
  Ref<Image> icon_Image, pinzhi_Image;
  Ref<Label> Name_Text, cd_Text, heroname_text;
  Ref<Object> zhuongd, beidong, herostraobj, select, lock;

  EMBER_FIELDS(btn_Button, icon_Image, pinzhi_Image, Name_Text, cd_Text, heroname_text, zhuongd, beidong, herostraobj,
               select, lock)

  // Over the picture; the empty name hides it.
  void ShowHeroName(const std::string& name) const;
};

// With `level` lit stars, and without selection, lock and hero's name: those and the button are the caller's.
SkillCard ShowSkillCard(Object& card, const Skills& skill, int level);

// Its description, with the values of what it turns into.
std::string SkillDescription(const Skills& skill);

}  // namespace ember
