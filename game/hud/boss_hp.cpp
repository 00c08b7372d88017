/*
 * Fills the boss's panel and holds his skills until the player opens the list. Show reads the
 * skill text into `skilllist_`, and ShowSkill makes the rows from it, so Show has to come first.
 * ShowSkill and CloseShow are a pair: one calls CloseDamageShow, the other OpenDamageShow.
 */
#include "game/hud/boss_hp.h"

#include <algorithm>

#include "engine/object/types.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/hud/creature_icon.h"
#include "game/hud/named_buttons.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

const RegisterComponent<BossHp> kPanelRegistered("BossHp");
const RegisterComponent<BossSkillItem> kRowRegistered("BossSkillItem");

}  // namespace

void BossSkillItem::SetData(const Skills& skill) {
  ShowSkillKind(zhudong, beidong, skill);
  SkillICon_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill.Icon));
  Name_Text->SetText(skill.Name);
  SkillDesc_TipsText->SetText(skill.Detail);
}

void BossHp::OnCreated() {
  OnPress("ShowSkill", *this, &BossHp::ShowSkill);
  OnPress(ButtonBelow(*showskill, "CloseShow"), *this, &BossHp::CloseShow);
}

void BossHp::Show(int bossId, std::string_view icon, std::string_view name, std::string_view skills) {
  BossIcon->SetSprite(CreatureIcon(bossId, icon));
  BOSSname_text->SetText(std::string(name));
  skilllist_.clear();
  // A skill named twice gets one row: the levels 1 and 3 for the same id leave 3. The list is
  // cleared first, so nothing stays from an earlier boss.
  for (const auto [id, level] : ParseSkillList(skills)) skilllist_[id] = std::max(skilllist_[id], level);
  showskill->SetActive(false);
}

void BossHp::ShowHealth(std::string_view text, float fill) {
  BOSShp_text->SetText(std::string(text));
  Hp_Bar->Set(fill);
}

void BossHp::ShowSkill() {
  ShowCopies(skillitem->Owner(), skillContent, skilllist_, [](Object& row, const auto& skill) {
    // Each id and level must have a row in the skill table, since the result is dereferenced at
    // once.
    row.Get<BossSkillItem>()->SetData(*Tables().GetSkillsLvid(skill.first, skill.second));
  });
  // Set on every opening, because the same panel may have shown a boss with skills before.
  showskill->FindBelow("NoSkills")->SetActive(skilllist_.empty());
  showskill->SetActive(true);
  Master().CloseDamageShow();
}

void BossHp::CloseShow() {
  Master().OpenDamageShow();
  showskill->SetActive(false);
}

}  // namespace ember
