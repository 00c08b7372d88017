/*
 * Shows the bonds of the stored formation and lets the player put another in a slot.
 * SkillGroupSetUi makes an entry for each stored bond, whose buttons open the detail panel or the
 * chooser. The chooser offers bonds that are not in the formation and keeps the current choice in
 * CurSelectSkilGroup. Its replace button sends that choice to the player's data, then runs a
 * callback that builds the slot entries again. ShowEmblem and SkillGroupContent are shared, so a
 * change to either shows in several places.
 */
#include "game/screens/army/formation/bond_tab.h"

#include "engine/ui/scroll_view.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/player_data_controller.h"
#include "game/player/skill_slots.h"
#include "game/screens/army/formation/formation_bonds.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr Color kGoldName = Color::Hex(0xffe566), kBlueName = Color::Hex(0x5ea1ff);
constexpr Color kOwnedSkill = Color::Hex(0xffffff), kLackingSkill = Color::Hex(0xa3b8cc);

struct Emblem {
  Ref<Image> SkillGroupIcon;
  Ref<Label> SkillGroupName, LockTip;
  Ref<Object> LockObj;

  EMBER_FIELDS(SkillGroupIcon, SkillGroupName, LockTip, LockObj)
};

// Bound to the same copy that ShowEmblem binds as an Emblem: two views of one object.
struct SlotEntry {
  Ref<Label> effect;
  Ref<Button> ReplaceBtn, DetailButton;

  EMBER_FIELDS(effect, ReplaceBtn, DetailButton)
};

struct ChooserEntry {
  Ref<Button> ShowDetailBtn;
  Ref<Object> Hightline;

  EMBER_FIELDS(ShowDetailBtn, Hightline)
};

struct MemberCard {
  Ref<Image> icon;
  Ref<Label> SingleSkillName, SingleSkillDetail;
  Ref<Object> Stars;

  EMBER_FIELDS(icon, SingleSkillName, SingleSkillDetail, Stars)
};

// Quality 5 gives gold, 4 still gives blue.
Color NameColourOf(const SkillGroup& bond) { return bond.Quality > 4 ? kGoldName : kBlueName; }

void ScrollToTop(const Object& content) { content.GetAbove<ScrollView>()->SetRelativeY(1); }

// A locked bond is grey, and names its chapter in place of itself.
void ShowEmblem(Object& object, const SkillGroup& bond) {
  const auto emblem = BindKeys<Emblem>(object);
  const bool locked = !IsUnlocked(bond);
  // Counts the members for which the player has a book, whatever its level: books for 3 of 4
  // members make 3.
  const auto owned = std::ranges::count_if(MembersOf(bond), [](int id) { return static_cast<bool>(BookOf(id)); });
  emblem.SkillGroupIcon->SetSprite(Atlases().GetSprite(AtlasType::Univer, bond.Icon + "_B"));
  // Set for open bonds too, as are the tip and the lock below: the detail panel uses one object
  // for every bond, and one shown after a locked bond must lose its grey.
  emblem.SkillGroupIcon->grey = locked;
  emblem.SkillGroupName->SetText(BondProgressText(bond, owned));
  emblem.SkillGroupName->color = NameColourOf(bond);
  emblem.LockTip->SetText(locked ? GetSkillGroupUnlockTip(bond) : "");
  SetGoActive(emblem.SkillGroupName, !locked);
  SetGoActive(emblem.LockTip, locked);
  emblem.LockObj->SetActive(locked);
}

void ShowMember(Object& object, const Rec<Skills>& skill) {
  const auto card = BindKeys<MemberCard>(object);
  const Rec<PlayerSkillData> book = BookOf(skill->ID);
  card.icon->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill->Icon));
  // Level 0 stands for a skill without a book.
  ShowSkillStars(card.Stars, skill->MaxLv, book ? book->level : 0);
  card.SingleSkillName->SetText(skill->Name);
  // An owned skill is described by the row of its present level. One that is lacking keeps the row
  // passed in, which UpdateUI looked up at level 1.
  card.SingleSkillDetail->SetText((book ? Tables().GetSkillsLvid(skill->ID, book->level) : skill)->Detail);
  card.SingleSkillName->color = card.SingleSkillDetail->color = book ? kOwnedSkill : kLackingSkill;
}

}  // namespace

void SkillGroupContent::UpdateUI(const SkillGroup& bond) const {
  SkillName->SetText(bond.Name);
  SkillName->color = NameColourOf(bond);
  SkillDetail->SetText(BondEffectText(bond));
  Rows<Skills> members;
  for (const int id : MembersOf(bond)) {
    // A member without a row for level 1 is left out, so the list can be shorter than MembersOf.
    if (const Rec<Skills> skill = Tables().GetSkillsLvid(id, 1)) members.push_back(skill);
  }
  ShowCopies(*skillDetail, Root, members, ShowMember);
  ScrollToTop(*Root);
}

void SkillGroupDetail::UpdateUi(const SkillGroup& bond) const {
  root->SetActive(true);
  ShowEmblem(*groupUI, bond);
  groupContent.UpdateUI(bond);
}

void ShowSkillGroupsUI::UpdateUI(int SkillGroupIndex, std::function<void()> replaced) {
  const std::vector<int> current = LoadServerFormation();
  // The formation holds DoSkill values, not bond ids. If it is 7 and 9, a bond with DoSkill 9 is
  // left out and one with 12 is offered, provided IsUse is not 0. The bond being replaced is
  // therefore not offered, while locked ones are.
  skillGroups = RecordsWhere(Tables().GetSkillGroupList(), [&](const SkillGroup& bond) {
    return bond.IsUse != 0 && std::ranges::count(current, bond.DoSkill) == 0;
  });
  root->SetActive(true);
  ShowCopies(*groupUI, SkillGroupRoot, skillGroups, [this](Object& copy, const Rec<SkillGroup>& bond) {
    ShowEmblem(copy, *bond);
    // The record is captured by value, for the parameter is a reference that need not last until
    // the click.
    SetListener(BindKeys<ChooserEntry>(copy).ShowDetailBtn, [this, bond] { SelectSkillGroup(bond); });
  });
  ScrollToTop(*SkillGroupRoot);
  // Comes after ShowCopies, because the selection walks the copies under SkillGroupRoot.
  SelectSkillGroup(FirstOf(skillGroups));

  // Set anew at each opening, so that it holds the slot and callback of this call. The choice is
  // not copied: it is read through this at the click, and the last one selected counts.
  SetListener(Replace_Btn, [=, this] {
    if (!CurSelectSkilGroup || !IsUnlocked(*CurSelectSkilGroup)) return;
    Player().AddFormationDataSkillGroupServer(SkillGroupIndex, kMainFormation, CurSelectSkilGroup->DoSkill);
    // Follows the change, since the callback reads the formation again to redraw the slots.
    replaced();
    root->SetActive(false);
  });
}

// Accepts null, which means no choice: the replace button and the bond's panel are hidden, and no
// entry is marked.
void ShowSkillGroupsUI::SelectSkillGroup(Rec<SkillGroup> bond) {
  CurSelectSkilGroup = bond;
  SetGoActive(Replace_Btn, bond && IsUnlocked(*bond));
  for (int i = 0; i < std::ssize(skillGroups); ++i) {
    // Relies on child i showing skillGroups[i], so the list and the copies must be changed
    // together.
    BindKeys<ChooserEntry>(*SkillGroupRoot->Child(i)).Hightline->SetActive(skillGroups[i] == bond);
  }
  chosenBond->SetActive(static_cast<bool>(bond));
  if (bond) groupContent.UpdateUI(*bond);
}

void SkillGroupSetUi::UpdateSkillGroup() {
  ShowCopies(*SkillGroupUI, skillGroupRoot, LoadServerFormation(), [this](Object& copy, int id) {
    const Rec<SkillGroup> bond = Tables().GetSkillGroupDataByDoSkill(id);
    const auto entry = BindKeys<SlotEntry>(copy);
    ShowEmblem(copy, *bond);
    entry.effect->SetText(BondEffectText(*bond));
    SetListener(entry.DetailButton, [this, bond] { groupDetail.UpdateUi(*bond); });
    // The position is taken while the entry is built and comes back as the slot to be replaced.
    // The inner callback runs this whole method again, which renews the entries and their
    // listeners.
    SetListener(entry.ReplaceBtn, [this, position = copy.SiblingIndex()] {
      showSkillGroupsUI.UpdateUI(position, [this] { UpdateSkillGroup(); });
    });
  });
}

}  // namespace ember
