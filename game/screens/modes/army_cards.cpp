/*
 * Fills the small cards for heroes, troops and skills that the army screens share. Each Show looks
 * its ids up in the tables, then sets the widgets directly or makes one copy of a template for
 * each row found. Ids without a row get no chip.
 */
#include "game/screens/modes/army_cards.h"

#include <algorithm>

#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct TroopChip {
  Ref<Image> HaveTroops_card, camp_Image;
  Ref<Label> troopNameText;

  EMBER_FIELDS(HaveTroops_card, camp_Image, troopNameText)
};

struct SkillChip {
  Ref<Image> SkillIcon;
  Ref<Label> SkillName;
  Ref<Button> SelectSkillButton;

  EMBER_FIELDS(SkillIcon, SkillName, SelectSkillButton)
};

}  // namespace

// An id without a row, such as that of an empty place, gives a placeholder picture, no name and no
// frame, which also clears a hero shown before.
void HeroHead::Show(int heroId) const {
  const Rec<Creature> hero = Tables().GetBaseCreatureDataByID(heroId);
  head->SetSprite(hero ? Atlases().TryGetSprite(AtlasType::Hero, hero->Icon + "_head")
                       : Atlases().GetSprite(AtlasType::Common, "img_touming"));
  name->SetText(hero ? hero->Name : "");
  SetGoActive(frame, static_cast<bool>(hero));
  if (hero) frame->SetSprite(Atlases().GetBuduiPinzhiBgSprite(hero->Quality));
}

void TroopChips::Show(const std::vector<int>& troopIds) const {
  Rows<Creature> troops;
  for (const int id : troopIds) {
    if (const Rec<Creature> troop = Tables().GetBaseCreatureDataByID(id)) troops.push_back(troop);
  }
  ShowCopies(*HeroDivideItem, TroopsGrid, troops, [](Object& copy, const Rec<Creature>& troop) {
    const auto chip = BindKeys<TroopChip>(copy);
    chip.HaveTroops_card->SetSprite(Atlases().TryGetSprite(AtlasType::Budui, troop->Icon));
    chip.camp_Image->SetSprite(Atlases().GetCampIcon(troop->Camp));
    chip.troopNameText->SetText(troop->Name);
  });
}

void SkillChips::Show(const std::vector<SkillEntry>& skills, std::function<void(const Skills&)> press) const {
  Rows<Skills> rows;
  for (const auto [id, level] : skills) {
    // The row is found by id and level together, so a skill that has no row at that level is left
    // out.
    if (const Rec<Skills> row = Tables().GetSkillsLvid(id, level)) rows.push_back(row);
  }
  ShowCopies(*SkillObj, skillView_Content, rows, [&](Object& copy, const Rec<Skills>& row) {
    const auto chip = BindKeys<SkillChip>(copy);
    chip.SkillIcon->SetSprite(Atlases().GetSprite(AtlasType::Skill, row->Icon));
    chip.SkillName->SetText(row->Name);
    // The callback and the row are copied into the listener, which outlives this call. Without a
    // callback the chip is for display only.
    if (press) SetListener(chip.SelectSkillButton, [press, row] { press(*row); });
  });
}

// Only the id is compared, so the first level stays: adding id 5 at level 1 to a list that has it
// at level 3 changes nothing. Ids of 0 or less are ignored.
void AddOnce(std::vector<SkillEntry>& skills, SkillEntry skill) {
  if (skill.id > 0 && std::ranges::count(skills, skill.id, &SkillEntry::id) == 0) skills.push_back(skill);
}

}  // namespace ember
