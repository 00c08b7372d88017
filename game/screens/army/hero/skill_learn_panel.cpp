/*
 * Keeps a copy of the slot it was opened for, lists the books that may go into it and writes the
 * chosen one back through that copy. SkillAddPanel has to come first, since the lists and the
 * writes work on the slot it stores. Each list is built by BooksFor and drawn by
 * ShowSkillBookPanel, and a pressed card goes through Select, whose result Learn reads. The bond
 * rows are drawn once per opening and do not follow the filter.
 */
#include "game/screens/army/hero/skill_learn_panel.h"

#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/skill_widgets.h"
#include "game/player/guide_marks.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kAllSkills = 0;

bool IsInTables(const PlayerSkillData& book) { return !Tables().GetSkillIDList(book.skillId).empty(); }

// The slot's own book first, then the free ones; or of those the members of one bond, in its order.
Records<PlayerSkillData> BooksFor(const HeroSkillSlot& slot, const Rec<SkillGroup>& bond) {
  Records<PlayerSkillData> books = Player().GetPlayerSkillBookDataOutHave();
  if (const auto own = BookOf(slot.holds.id)) books.insert(books.begin(), own);
  books = RecordsWhere(books, IsInTables);
  if (!bond) return books;
  const std::vector<int> members = MembersOf(*bond);
  // The position among the members serves both as test and as sort key: with members 7, 3, 9 the
  // books 9 and 7 come out as 7, 9, while a book of skill 5 lands at end() and is dropped.
  const auto place = [&](const PlayerSkillData& book) { return std::ranges::find(members, book.skillId); };
  return SortedBy(RecordsWhere(books, [&](const PlayerSkillData& book) { return place(book) != members.end(); }),
                  place);
}

// Those of his slots, then those of what he wears.
std::vector<int> SkillIdsOf(const PlayerHeroData& hero) {
  std::vector<int> ids;
  const auto add = [&](const std::string& skills) {
    for (const SkillEntry& skill : ParseSkillSlots(skills)) {
      // Entries without a positive id hold no skill. Duplicates stay in, which does no harm, since
      // BondsTouchedBy gathers the bonds by id.
      if (skill.id > 0) ids.push_back(skill.id);
    }
  };
  add(hero.skills);
  for (const Rec<PlayerItemData>& piece : hero.equipList) add(piece->skill);
  return ids;
}

// In the order in which these skills first name them.
Rows<SkillGroup> BondsTouchedBy(const std::vector<int>& skillIds) {
  const auto membersByBond = Tables().GetSkillGroupDictList();
  RowsById<SkillGroup> bonds;
  for (const int id : skillIds) {
    for (const auto& [bondId, members] : membersByBond) {
      if (std::ranges::count(members, id) > 0) bonds[bondId] = Tables().GetSkillGroupData(bondId);
    }
  }
  return RecordsOf(bonds);
}

}  // namespace

void SkillLearnPanel::SkillAddPanel(const HeroSkillSlot& slot, bool needxiexia) {
  slot_ = slot;
  needxiexia_ = needxiexia;
  root->SetActive(true);
  jibanpart->SetActive(false);
  ShowBondFilter(*jibanpart, [this](int bondId) { ShowSkillBookPanel(bondId); });
  showJinengZhuhe();
  ShowSkillBookPanel(kAllSkills);

  SetListener(chakanBtn, [this] {
    jibanpart->SetActive(true);
    ShowSkillBookPanel(kAllSkills);
  });
  SetListener(SkillXueXiOkBtn, [this] { Learn(); });
  SetGoActive(xiexiaButton, needxiexia);
  SetListener(xiexiaButton, [this] {
    // Kept over the next opening, so that Learn can still tell what the slot has lost.
    takenOff_ = slot_.holds.id;
    slot_.Write({kFreeSlot, 0}, kSkillTakenOff);
    root->SetActive(false);
  });
}

void SkillLearnPanel::PickCard(int index) const {
  // A closed panel ignores the press, and the list may have fewer cards than asked for. The index
  // must not be negative.
  if (!root->IsActive() || index >= NowAlllPlayerSKillVIew->ChildCount()) return;
  BindKeys<SkillCard>(*NowAlllPlayerSKillVIew->Child(index)).btn_Button->Click();
}

void SkillLearnPanel::ShowSkillBookPanel(int jibanid) {
  const Rec<SkillGroup> bond = jibanid == kAllSkills ? nullptr : Tables().GetSkillGroupData(jibanid);
  const Records<PlayerSkillData> books = BooksFor(slot_, bond);
  nowjibanname->SetText(bond ? bond->Name : "全部技能");
  noBooks->SetActive(books.empty());
  // Cleared before the cards are drawn: the loop below takes an empty choice as its sign to select
  // a card, and the old mark belongs to the former list.
  Select(nullptr, nullptr);
  ShowCopies(*skillitem, NowAlllPlayerSKillVIew, books, [this](Object& copy, const Rec<PlayerSkillData>& book) {
    const Rec<Skills> skill = Tables().GetSkillsLvid(book->skillId, book->level);
    const SkillCard card = ShowSkillCard(copy, *skill, skill->Level);
    SetListener(card.btn_Button, [this, skill, mark = card.select] { Select(skill, mark); });
    // Holds for the first card alone, as Select then fills _clickSkill. In the unfiltered list
    // that is the slot's own book, which BooksFor puts in front.
    if (needxiexia_ && !_clickSkill) Select(skill, card.select);
  });
}

void SkillLearnPanel::Select(Rec<Skills> skill, Ref<Object> mark) {
  _clickSkill = skill;
  // The old mark goes off before the new one comes on, so that pressing the chosen card again
  // leaves it marked.
  SetGoActive(std::exchange(selectedMark_, mark), false);
  SetGoActive(mark, true);
  ShowPromise(SkillXueXiOkBtn, static_cast<bool>(skill));
  Skill_Text->SetText(skill ? SkillDescription(*skill) : "");
}

void SkillLearnPanel::showJinengZhuhe() const {
  const std::vector<int> carried = SkillIdsOf(*slot_.hero.record);
  std::vector<int> books;
  for (const auto& [id, book] : Player().GetPlayerSkillBookDataList()) books.push_back(id);
  std::vector<int> both = carried;
  both.insert(both.end(), books.begin(), books.end());
  ShowCopies(*zuheitem, SkillzuheList, BondsTouchedBy(both), [&](Object& copy, const Rec<SkillGroup>& bond) {
    // Books bring a bond into the list but do not count towards it: with members 3, 7, 9, skill 3
    // on the hero and a book of 7, the row counts one.
    const std::vector<int> counted = MembersAmong(*bond, carried);
    ShowBondRow(copy, *bond, counted.size()).ShowMembers(*bond, counted, books);
  });
}

void SkillLearnPanel::Learn() const {
  if (!root->IsActive()) return;
  root->SetActive(false);
  if (!_clickSkill) return;
  NoteFirstTime(kSkillLearnedMark);
  // After a take-off the slot holds nothing, so the remembered book stands in: 12 taken off and 15
  // learned is a change, 12 learned again is not.
  const int before = slot_.holds.id > 0 ? slot_.holds.id : takenOff_;
  if (before > 0 && before != _clickSkill->ID) NoteFirstTime(kSkillChangedMark);
  slot_.Write({_clickSkill->ID, _clickSkill->Level}, kSkillLearned);
}

}  // namespace ember
