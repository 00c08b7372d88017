/*
 * Fills the widgets that present bonds, which are groups of skills, from the config tables.
 * ShowBondRow fills a row and returns its bound widgets with the member list hidden; ShowMembers,
 * called on that result, opens the list. ShowBondFilter instead lists all bonds and reports the
 * chosen one by its ID.
 */
#include "game/framework/widgets/bond_widgets.h"

#include <algorithm>

#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_show_help.h"
#include "game/framework/widgets/copies.h"

namespace ember {
namespace {

constexpr std::string_view kCountedColour = "e9e9e9", kLackingColour = "7e7e7e";

struct Member {
  Ref<Label> text;
  Ref<Object> tip;

  EMBER_FIELDS(text, tip)
};

struct Filter {
  Ref<Object> jiban_Content, zuheitem;

  EMBER_FIELDS(jiban_Content, zuheitem)
};

struct FilterRow {
  Ref<Button> chakanBtn;
  Ref<Image> skill_Image;
  Ref<Label> SkillName_Text;

  EMBER_FIELDS(chakanBtn, skill_Image, SkillName_Text)
};

// The colour comes without its "#", which is added here.
std::string Coloured(std::string_view colour, std::string_view text) {
  return fmt::format("<color=#{}>{}</color>", colour, text);
}

bool Holds(const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; }

}  // namespace

// Order and repeats are kept: of 9, 4, 5, 9 with the members 3, 5 and 9, the result is 9, 5, 9.
std::vector<int> MembersAmong(const SkillGroup& bond, std::vector<int> skillIds) {
  const std::vector<int> members = MembersOf(bond);
  std::erase_if(skillIds, [&](int id) { return !Holds(members, id); });
  return skillIds;
}

std::string BondNameOf(int skillId) {
  std::string name = "-";
  for (const auto& [bondId, members] : Tables().GetSkillGroupDictList()) {
    // The loop goes on after a hit, so for a skill in several bonds the last one visited gives the
    // name.
    if (Holds(members, skillId)) name = Tables().GetSkillGroupData(bondId)->Name;
  }
  return name;
}

std::string BondProgressText(const SkillGroup& bond, size_t count) {
  return fmt::format("{}  [{}/{}]", bond.Name, count, bond.SkillNum);
}

// The text is that of the bond's skill at level 1, which must exist in the tables. It is returned
// by reference, so copy it to keep it.
const std::string& BondEffectText(const SkillGroup& bond) { return Tables().GetSkillsLvid(bond.DoSkill, 1)->Detail; }

void BondRow::ShowMembers(const SkillGroup& bond, const std::vector<int>& counted,
                          const std::vector<int>& offered) const {
  grid->SetActive(true);
  ShowCopies(*textitem, grid, MembersOf(bond), [&](Object& copy, int id) {
    const auto member = BindKeys<Member>(copy);
    const bool counts = Holds(counted, id);
    member.text->SetText(Coloured(counts ? kCountedColour : kLackingColour, Tables().GetSkillsLvid(id, 1)->Name));
    // The tip marks members that are offered but not yet counted. With 1 counted and 1 and 2
    // offered, member 2 gets it, while 3 is only dimmed.
    member.tip->SetActive(!counts && Holds(offered, id));
  });
}

BondRow ShowBondRow(Object& object, const SkillGroup& bond, size_t count) {
  const auto row = BindKeys<BondRow>(object);
  row.bg_Image->SetSprite(Atlases().GetSprite(AtlasType::Univer, fmt::format("skillgrouppinzhi{}", bond.Quality)));
  row.skill_Image->SetSprite(Atlases().GetSprite(AtlasType::Univer, bond.Icon + "_J"));
  row.SkillName_Text->SetText(Coloured(UIShowHelp::getJibanColor(bond.Quality), BondProgressText(bond, count)));
  row.desText->SetText(BondEffectText(bond));
  // ShowMembers turns this on again, so it has to come after this call.
  row.grid->SetActive(false);
  return row;
}

void ShowBondFilter(Object& object, std::function<void(int)> chosen) {
  const auto filter = BindKeys<Filter>(object);
  ShowCopies(*filter.zuheitem, filter.jiban_Content, Tables().GetSkillGroupList(), [&](Object& copy, const auto& bond) {
    const auto row = BindKeys<FilterRow>(copy);
    row.skill_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, bond->Icon));
    row.SkillName_Text->SetText(Coloured(UIShowHelp::getJibanColor(bond->Quality), bond->Name));
    // The handler runs after this function has returned, so it holds its own copies of the
    // callback and the ID.
    UIToolsHelper::SetListener(row.chakanBtn, [panel = Ref(object), chosen, id = bond->ID] {
      // Hidden first, so that the callback can show the panel again.
      panel->SetActive(false);
      chosen(id);
    });
  });
}

}  // namespace ember
