// The skill book: all skills that can be had as books, or the members of one bond, the owned ones first; and beside
// them the text of the chosen one, at its first level or at its last. It changes nothing.
#include "engine/ui/scroll_view.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen.h"
#include "game/framework/widgets/adaptive_reuse_grid.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/skill_slots.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// 0 stands for no bond, so it must not be the id of a real one. The qualities bound the list of
// all skills, both ends included.
constexpr int kAllSkills = 0, kLowestBookQuality = 2, kHighestBookQuality = 4;
constexpr Color kDimmed = Color::Hex(0x8a8080);

struct SkillPanelView {
  Ref<Button> CloseBtn, chakanBtn, maxskill_Button;
  Ref<Label> nowjibanname, SkillName_Text, SkillUpName_Text, SkillTips_Text, SkillLv_Text, cd_Text, jiban_Text;
  Ref<Image> Skill_Image;
  Ref<Object> right, chooseHint, jibanpart, skillBookObj;
  Ref<Object> SkillBookList;  // a recycling grid, or a plain one

  EMBER_FIELDS(CloseBtn, chakanBtn, maxskill_Button, nowjibanname, SkillName_Text, SkillUpName_Text, SkillTips_Text,
               SkillLv_Text, cd_Text, jiban_Text, Skill_Image, right, chooseHint, jibanpart, skillBookObj,
               SkillBookList)
};

// Their first levels.
Rows<Skills> SkillsOf(int bondId) {
  Rows<Skills> skills;
  if (bondId != kAllSkills) {
    // The range of qualities is not applied here: a member of quality 5 appears under its bond but
    // not among all skills.
    for (const int id : MembersOf(*Tables().GetSkillGroupData(bondId))) skills.push_back(Tables().GetSkillsLvid(id, 1));
    return skills;
  }
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    // Relies on each skill having at least one row, with the first level in front.
    const int quality = levels.front()->Quality;
    if (quality >= kLowestBookQuality && quality <= kHighestBookQuality) skills.push_back(levels.front());
  }
  return skills;
}

std::string TitleOf(int bondId) {
  if (bondId == kAllSkills) return "全部技能";
  const Rec<SkillGroup> bond = Tables().GetSkillGroupData(bondId);
  // A bond with a SkillNum of 4 reads as its name followed by [4].
  return fmt::format("{}[{}]", bond->Name, bond->SkillNum);
}

// Of the last hero who is born with it; empty when none is.
std::string HeroNameOf(const Skills& skill) {
  std::string name;
  // Goes through the whole hero table and parses each row's skills, once for each unowned card
  // that is bound.
  for (const Rec<Creature>& hero : Tables().GetHeroDataList()) {
    if (std::ranges::count(ParseSkillSlots(hero->Skill), skill.ID, &SkillEntry::id) > 0) name = hero->Name;
  }
  return name;
}

// Holds one list of first levels and one chosen skill. ShowSkillBookPanel builds the list and
// hands it to ShowGrid; BindSkillBookItem draws a card and gives it a press that sets the choice
// and draws the grid again. The text beside the grid is drawn by showskil alone, and so outlives a
// change of filter.
class SkillView : public BaseUIView<SkillPanelView> {
 public:
  void OnInit() override {
    recyclingGrid_ = view.SkillBookList->Get<AdaptiveReuseGrid>();
    // Without a recycling grid on the list, ShowGrid makes a copy for each skill instead.
    if (recyclingGrid_) {
      recyclingGrid_->Init();
      recyclingGrid_->OnItemShow = [this](GridItem& item) {
        // The index points into the current list, so that has to be filled before the grid is
        // given its count.
        BindSkillBookItem(item.itemData->Owner(), _SkillBookDataList.at(item.index));
      };
    }
    ShowBondFilter(*view.jibanpart, [this](int bondId) { ShowSkillBookPanel(bondId); });
    SetListener(view.CloseBtn, [this] { Hide(); });
    // shown_ is the first level whichever one is displayed, so the press can go back and forth.
    SetListener(view.maxskill_Button, [this] { showskil(shown_, !ismax); });
    SetListener(view.chakanBtn, [this] {
      view.jibanpart->SetActive(true);
      ShowSkillBookPanel(kAllSkills);
    });
    ToShow();
  }

  void OnShow() override {
    // Each opening starts with the hint in place of the text, and with the filter shut.
    SetOpenOneAndCloseOneObj(view.chooseHint, true, {view.right, view.jibanpart});
    ShowSkillBookPanel(kAllSkills);
  }

 private:
  void ShowSkillBookPanel(int jibanid) {
    view.nowjibanname->SetText(TitleOf(jibanid));
    // False sorts before true, and negated qualities put the highest first: an owned skill of
    // quality 2, (false, -2), comes before a missing one of 4, (true, -4), and that before a
    // missing one of 3.
    _SkillBookDataList =
        SortedBy(SkillsOf(jibanid), [](const Skills& skill) { return std::pair(!BookOf(skill.ID), -skill.Quality); });
    // Cleared before the cards are bound, as they compare themselves with it.
    highlighted_ = nullptr;
    if (const Ref<ScrollView> scroll = view.SkillBookList->GetAbove<ScrollView>()) scroll->SetRelativeY(1);
    ShowGrid();
  }

  void ShowGrid() {
    if (recyclingGrid_) return recyclingGrid_->SetItemCount(static_cast<int>(_SkillBookDataList.size()));
    ShowCopies(*view.skillBookObj, view.SkillBookList, _SkillBookDataList,
               [this](Object& item, const Rec<Skills>& skill) { BindSkillBookItem(item, skill); });
  }

  // A recycling grid hands back objects that showed another skill, so name, lock, colour and mark
  // are set in either case, not just when they apply.
  void BindSkillBookItem(Object& item, Rec<Skills> skill) {
    const Rec<PlayerSkillData> book = BookOf(skill->ID);
    const std::string hero = book ? "" : HeroNameOf(*skill);
    const SkillCard card = ShowSkillCard(item, *skill, book ? book->level : 0);
    card.ShowHeroName(hero);
    // A missing skill shows either the hero born with it or the lock; an owned one shows neither.
    card.lock->SetActive(!book && hero.empty());
    card.icon_Image->color = card.pinzhi_Image->color = book ? Color() : kDimmed;
    card.select->SetActive(skill == highlighted_);
    SetListener(card.btn_Button, [this, skill] {
      highlighted_ = skill;
      showskil(skill, false);
      // Binds the cards again, so that the former choice loses its mark. highlighted_ must be set
      // by then.
      ShowGrid();
    });
  }

  void showskil(Rec<Skills> firstLevel, bool atLastLevel) {
    shown_ = firstLevel;
    ismax = atLastLevel;
    // The last level is taken from the back, so a skill's rows must be in ascending order.
    const Rec<Skills> skill = ismax ? Tables().GetSkillIDList(shown_->ID).back() : shown_;
    SetOpenOneAndCloseOneObj(view.right, true, {view.chooseHint});
    view.Skill_Image->SetSprite(Atlases().GetSprite(AtlasType::Skill, skill->Icon));
    view.SkillName_Text->SetText(skill->Name);
    view.SkillLv_Text->SetText(std::to_string(skill->Level));
    view.cd_Text->SetText(std::to_string(skill->Cooldown));
    view.SkillTips_Text->SetText(SkillDescription(*skill));
    view.jiban_Text->SetText(BondNameOf(skill->ID));
    // The button names the view that a press leads to, not the present one.
    view.SkillUpName_Text->SetText(Tables().GetLanguageByKey(ismax ? "NowSkillProperty" : "MaxProperty"));
  }

  Ref<AdaptiveReuseGrid> recyclingGrid_;
  Rows<Skills> _SkillBookDataList;
  Rec<Skills> highlighted_, shown_;  // in the grid, until that is filled anew; beside it
  bool ismax = false;
};

const RegisterScreen<BaseUIModule<SkillView>> kRegistered("SkillPanel");

}  // namespace
}  // namespace ember
