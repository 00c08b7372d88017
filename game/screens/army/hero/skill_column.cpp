/*
 * Shows a hero's skill slots and decides what a press on one opens. HeroNowSkillShowPanel rebuilds
 * slots together with the row of items, and Press works from the entry at the pressed index.
 */
#include "game/screens/army/hero/skill_column.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/skill_widgets.h"

namespace ember {

using namespace UIToolsHelper;

void SkillInfoPopup::ShowSkillinfo(const Rec<Skills>& skill, SlotNeed need) const {
  root->SetActive(true);
  needlevel_num_Text->SetText(std::to_string(need.needlevel));
  // A requirement of 0 hides its whole line, and the same goes for the stars below.
  needlevel_num_Text->Owner().Parent()->SetActive(need.needlevel > 0);
  SetChildActiveByNum(herostraobj, need.needjinjie);
  herostraobj->Parent()->SetActive(need.needjinjie > 0);

  Name_Text->SetText(skill ? skill->Name : "技能槽");
  SkillDesc_TipsText->SetText(skill ? skill->Detail : "技能槽可以自由学习技能");
  cd_Text->SetText(std::to_string(skill ? skill->Cooldown : 0));
  SkillICon_Image->SetSprite(skill ? Atlases().GetSprite(AtlasType::Skill, skill->Icon)
                                   : Atlases().GetSprite(AtlasType::Common, "img_touming"));
  // Both marks go off first, as a slot without a skill has neither kind.
  zhuongd->SetActive(false);
  beidong->SetActive(false);
  if (skill) ShowSkillKind(zhuongd, beidong, *skill);
}

void SkillColumn::HeroNowSkillShowPanel(const ShownHero& hero) {
  slots.clear();
  for (const SkillEntry& holds : SettleSkillSlots(*hero.row, hero.record)) {
    // Taken before the push, so the item, its needs and its entry in slots share one index.
    const int index = static_cast<int>(slots.size());
    const auto item = BindKeys<SkillSlotItem>(*hero_skilllist->Child(index));
    item.Show(holds, kSlotNeeds[index], hero.record->heroLv);
    SetListener(item.HaveSkill_Button, [this, index] { Press(slots.at(index)); });
    slots.push_back({hero, index, holds, item});
  }
  SetChildActiveByNum(hero_skilllist, static_cast<int>(slots.size()));
}

// Takes the slot by value, since a redraw clears slots.
void SkillColumn::Press(HeroSkillSlot slot) {
  const Rec<Skills> skill = slot.holds.id > 0 ? Tables().GetSkillsLvid(slot.holds.id, 1) : nullptr;
  // A skill counts as open from level 1; a slot without one is open unless it is locked.
  const bool open = skill ? slot.holds.level > 0 : slot.holds.id != kLockedSlot;
  if (!open || !slot.hero.IsOwned()) {
    skillinfo.ShowSkillinfo(skill, kSlotNeeds[slot.index]);
    // The owner of the column must have set this callback before a slot is pressed.
    return infoShown();
  }
  if (skill && IsInnateSlot(slot.index)) return SkillupPanel.HeroNowSkillUpShowPanel(slot);
  addskillPanel.SkillAddPanel(slot, static_cast<bool>(skill));
}

}  // namespace ember
