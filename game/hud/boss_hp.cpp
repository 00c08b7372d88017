#include "game/hud/boss_hp.h"

#include "engine/object/types.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/creature_icon.h"
#include "game/hud/named_buttons.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

const RegisterComponent<BossHp> kPanelRegistered("BossHp");
const RegisterComponent<BossSkillItem> kRowRegistered("BossSkillItem");

}  // namespace

void BossSkillItem::SetData(int skillId) {
  const Rec<Skills> skill = Tables().GetSkillsLvid(skillId, 1);
  zhudong->SetActive(skill->UseKind == Skills::kActive);
  beidong->SetActive(skill->UseKind != Skills::kActive);
  SkillICon_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill->Icon));
  Name_Text->SetText(skill->Name);
  SkillDesc_TipsText->SetText(skill->Detail);
}

void BossHp::OnCreated() {
  OnPress("ShowSkill", *this, &BossHp::ShowSkill);
  OnPress(ButtonBelow(*showskill, "CloseShow"), *this, &BossHp::CloseShow);
}

void BossHp::Show(int bossId, std::string_view icon, std::string_view name, std::string_view skills) {
  BossIcon->SetSprite(CreatureIcon(bossId, icon));
  BOSSname_text->SetText(std::string(name));
  skilllist_.clear();
  for (const SkillEntry& skill : ParseSkillList(skills)) skilllist_.push_back(skill.id);
  showskill->SetActive(false);
}

void BossHp::ShowHealth(std::string_view text, float fill) {
  BOSShp_text->SetText(std::string(text));
  Hp_Bar->Set(fill);
}

void BossHp::ShowSkill() {
  ShowCopies(skillitem->Owner(), skillContent, skilllist_,
             [](Object& row, int skillId) { row.Get<BossSkillItem>()->SetData(skillId); });
  showskill->FindBelow("NoSkills")->SetActive(skilllist_.empty());
  showskill->SetActive(true);
  Master().CloseDamageShow();
}

void BossHp::CloseShow() {
  Master().OpenDamageShow();
  showskill->SetActive(false);
}

}  // namespace ember
