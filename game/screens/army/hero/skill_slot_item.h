// The widget of one skill slot, and what an overlay needs to change that slot.
#pragma once

#include "game/player/skill_slots.h"
#include "game/screens/army/hero/shown_hero.h"

namespace ember {

struct SkillSlotItem {
  void Show(SkillEntry slot, SlotNeed need, int heroLevel) const;

  Ref<Button> HaveSkill_Button;
  Ref<Image> SkillICon_Image;
  Ref<Label> SkillNameLv, DidLockNotHaveSkill_jieSuoTiaoJian_Text;
  Ref<Object> haveSkill, DidLockNotHaveSkill, addskill, zhudong, beidong, herostraobj;
  Ref<Object> SkillUpVfx, SkillStudyVfx, SkillForgetVfx;

  EMBER_FIELDS(HaveSkill_Button, SkillICon_Image, SkillNameLv, DidLockNotHaveSkill_jieSuoTiaoJian_Text, haveSkill,
               DidLockNotHaveSkill, addskill, zhudong, beidong, herostraobj, SkillUpVfx, SkillStudyVfx, SkillForgetVfx)
};

// How a change of a slot is seen and heard.
struct SlotEffect {
  Ref<Object> SkillSlotItem::* particles;
  float seconds;
  const char* sound;
};
inline constexpr SlotEffect kSkillRaised{&SkillSlotItem::SkillUpVfx, 0.5f, "troopUpSfx"};
inline constexpr SlotEffect kSkillReset{&SkillSlotItem::SkillForgetVfx, 2.5f, "CardPlace"};
inline constexpr SlotEffect kSkillLearned{&SkillSlotItem::SkillStudyVfx, 0.5f, "jibanVfx"};
inline constexpr SlotEffect kSkillTakenOff{&SkillSlotItem::SkillForgetVfx, 0.5f, "CardPlace"};

struct HeroSkillSlot {
  // Stores and sends the hero, and draws the screen anew.
  void Write(SkillEntry skill, const SlotEffect& effect) const;

  ShownHero hero;
  int index = 0;
  SkillEntry holds;
  SkillSlotItem item;
};

}  // namespace ember
