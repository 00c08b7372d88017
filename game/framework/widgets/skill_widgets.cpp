/*
 * Puts a skill's table row on the screen. ShowSkillCard binds the parts, writes name, pictures and
 * cooldown, and leaves stars and kind to the smaller functions, which also serve alone.
 */
#include "game/framework/widgets/skill_widgets.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

}  // namespace

bool IsActiveSkill(const Skills& skill) { return skill.UseKind == Skills::kActive; }

void ShowSkillStars(Ref<Object> stars, int levels, int level) {
  SetChildActiveByNum(stars, levels);
  // The first child of each star is its lit part. With 5 levels and level 3, children 0 to 2 are
  // lit and 3 and 4 are not.
  for (int i = 0; i < stars->ChildCount(); ++i) stars->Child(i)->Child(0)->SetActive(i < level);
}

void ShowSkillStars(Ref<Object> stars, const Skills& skill, int level) {
  // The table's list for a skill ID has one entry per level, so its size is the number of stars.
  ShowSkillStars(stars, static_cast<int>(Tables().GetSkillIDList(skill.ID).size()), level);
}

void ShowSkillKind(Ref<Object> active, Ref<Object> passive, const Skills& skill) {
  SetOpenOneAndCloseOneObj(active, IsActiveSkill(skill), {passive});
}

void SkillCard::ShowHeroName(const std::string& name) const {
  heroname_text->SetText(name);
  // Switches the label's parent, so whatever surrounds the name goes with it.
  heroname_text->Owner().Parent()->SetActive(!name.empty());
}

SkillCard ShowSkillCard(Object& object, const Skills& skill, int level) {
  const auto card = BindKeys<SkillCard>(object);
  card.Name_Text->SetText(skill.Name);
  card.icon_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill.Icon));
  card.pinzhi_Image->SetSprite(Atlases().GetSkilPinzhiSprite(skill.Quality));
  ShowSkillKind(card.zhuongd, card.beidong, skill);
  // For a passive skill the text keeps its old value.
  if (IsActiveSkill(skill)) card.cd_Text->SetText(std::to_string(skill.Cooldown));
  ShowSkillStars(card.herostraobj, skill, level);
  card.select->SetActive(false);
  card.lock->SetActive(false);
  card.ShowHeroName("");
  return card;
}

std::string SkillDescription(const Skills& skill) {
  // Dividing by 100.f keeps the fraction: 150 goes in as 1.5.
  return skill.Detail + Tables().GetBianShenDetail(skill.ID, skill.BuffBase, skill.BuffBase2 / 100.f);
}

}  // namespace ember
