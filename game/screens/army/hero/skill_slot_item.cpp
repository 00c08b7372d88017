/*
 * Draws one slot from its entry, and carries out a change to it. Show alters no data; Write stores
 * first, then redraws, then plays the effect on top. Write leaves `holds` as it was, so the
 * caller's copy still names the former skill.
 */
#include "game/screens/army/hero/skill_slot_item.h"

#include "engine/draw/particles/particles.h"
#include "game/core/time_helper.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/player_data_controller.h"

namespace ember {

void SkillSlotItem::Show(SkillEntry slot, SlotNeed need, int heroLevel) const {
  const Rec<Skills> skill = slot.id > 0 ? Tables().GetSkillsLvid(slot.id, slot.level) : nullptr;
  UIToolsHelper::SetOpenOneAndCloseOneObj(haveSkill, static_cast<bool>(skill), {addskill});
  // With a skill, a level of 0 or below marks it as not yet open; without one, the lock shows for
  // a locked slot and not for a free one.
  DidLockNotHaveSkill->SetActive(skill ? slot.level <= 0 : slot.id == kLockedSlot);
  // The level is named as long as it is short, then the stars: with needs of 10 and 3, a hero of
  // level 8 reads 10级 and one of level 12 reads 3星.
  DidLockNotHaveSkill_jieSuoTiaoJian_Text->SetText(heroLevel < need.needlevel ? fmt::format("{}级", need.needlevel)
                                                                              : fmt::format("{}星", need.needjinjie));
  if (!skill) return;
  SkillICon_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill->Icon));
  SkillNameLv->SetText(skill->Name);
  ShowSkillKind(zhudong, beidong, *skill);
  ShowSkillStars(herostraobj, *skill, slot.level);
}

void HeroSkillSlot::Write(SkillEntry skill, const SlotEffect& effect) const {
  Player().ChangerPlayerSkillStr(hero.record, index, skill.id, skill.level);
  hero.redraw();
  const Ref<Object> particles = item.*effect.particles;
  particles->SetActive(true);
  PlayParticles(*particles);
  // The timer holds its own reference to the effect, since this slot may be gone by then.
  TimeHelper::Invoke([particles] { UIToolsHelper::SetGoActive(particles, false); }, effect.seconds);
  Audio().Play(effect.sound, SoundLayer::UI);
}

}  // namespace ember
