/*
 * Keeps a unit's skills as levels held per id and turns them into what the fight uses: books of
 * rows, passive effects on the unit, hit marks and slots. Text lists are parsed into mySkillDict,
 * the highest level of an id picks its row, and the row's kind picks the book. Adding or removing
 * an entry first switches the passives on, then books or unbooks the row, then derives marks and
 * slots anew in FinishBookChange. What passives_ says must match what has been applied to the
 * unit, so effects come off before their book is replaced.
 */
#include "game/combat/skills/skill_window.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/hero/example_actor.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/data/wan_fa_type.h"
#include "game/framework/atlas_controller.h"

namespace ember {
namespace {

const RegisterComponent<SkillWindowC> kRegistered("SkillWindowC");

using enum Skills::Kind;

constexpr std::string_view kTimeBackIcon = "HuiDaoGuoQu";

// `levels` must not be empty, since the maximum of an empty range is undefined. Callers add a
// level first, or unbook the skill when its last level goes.
Rec<Skills> HighestRow(int id, const std::vector<int>& levels) {
  return Tables().GetSkillsLvid(id, std::ranges::max(levels));
}

// Takes the earliest learnt row when several share the icon. The empty result tests as false.
Rec<Skills> FirstWithIcon(const SkillBook& book, std::string_view icon) {
  for (const auto& [id, row] : book) {
    if (row->Icon == icon) return row;
  }
  return {};
}

// Time cannot be turned back in a boss fight, outside campaign and tower, or once too often.
bool IsBarred(const Skills& row) {
  BattleScene& level = Battle();
  return row.Icon == kTimeBackIcon &&
         (level.Run().timeBackNum >= row.SkillBase || level.nowbossid != 0 || level.Run().wanfa > WanFaType::HuanJin);
}

OnHitMarks MarksOf(const SkillBook& passives) {
  OnHitMarks marks;
  // This assigns the whole struct and so sets the other two marks back to 0; it has to come before
  // the lines that fill them.
  if (const Rec<Skills> row = FirstWithIcon(passives, "Nueduoshu")) marks = {row->SkillBase, row->SkillFactor};
  if (const Rec<Skills> row = FirstWithIcon(passives, "Gesongzhe")) marks.geSongZhe = row->SkillBase * 0.1f;
  for (const auto& [id, row] : passives) {
    // Unlike the marks above, this one adds up over all matching rows: bases of 15 and 5 give 1.5
    // + 0.5 = 2.
    if (row->Icon == "Mofajin" || row->Icon == "wuxianlan") marks.moFaJin += row->SkillBase * 0.1f;
  }
  return marks;
}

}  // namespace

void SkillWindowC::InitCreatureSkill(StatusC& unit, std::string_view skills) {
  unit.geSongZheAtkAdd = unit.killApAdd = 0;
  InitSkill(unit, std::string(skills));
  ClearBonds();
}

void SkillWindowC::InitPlayerSkill(StatusC& unit, std::string_view skills) {
  std::vector<std::string> entries = Split(skills, '|');
  const std::string companions = std::to_string(kCompanionSkill);
  // Moves companion entries to the end and keeps the order otherwise, so they are booked last:
  // "565+1|503+2|508+1" becomes "503+2|508+1|565+1".
  std::ranges::stable_partition(entries, [&](const std::string& entry) { return !Contains(entry, companions); });
  InitSkill(unit, Join(entries, "|"));
  InitPlayerSkillFetter();
}

void SkillWindowC::InitSkill(StatusC& unit, std::string skills) {
  myStatuss = unit;
  // Must run while the old books are still filled, because the effects to take off are found by
  // walking them.
  LayDownBook();
  mySkills = std::move(skills);
  mySkillDict.clear();
  zhudongSkillDict = beidongSkillDict = chixuSkillDict = {};
  skillCdList = {};

  for (const SkillEntry& entry : ParseSkillList(mySkills)) mySkillDict[entry.id].push_back(entry.level);
  for (const auto& [id, levels] : mySkillDict) {
    const Rec<Skills> row = HighestRow(id, levels);
    // A skill that is barred, has no row or is of another kind enters no book, but its levels stay
    // in mySkillDict, so LevelOf still reports them.
    if (SkillBook* book = row && !IsBarred(*row) ? BookFor(*row) : nullptr) (*book)[id] = row;
  }
  SwitchPassives(Passives::On);
  FinishBookChange();
  Battle().RegisterKnowledgeSkillUnit(unit);
}

// Takes off what the book has done to the unit, before another one takes its place.
void SkillWindowC::LayDownBook() {
  SwitchPassives(Passives::Off);
  for (const auto& [id, aura] : chixuSkillDict) EndAura(*aura);
  keptRebirth_.clear();
}

void SkillWindowC::AddOrUpdatePlayerSkill(std::string_view entry, bool isUpSkill) {
  // Book applies a passive row at once. Were the passives off here, the next switch to On would
  // apply that row a second time.
  ReapplyPassiveEffects();
  for (const auto [id, level] : ParseSkillList(entry)) {
    LogMessage("{}：{}", Owner().Name(), entry);
    const bool isNew = !mySkillDict.contains(id);
    std::vector<int>& levels = mySkillDict[id];
    if (isNew || !isUpSkill) {
      levels.push_back(level);
    } else if (const auto held = std::ranges::find(levels, level); held != levels.end()) {
      // The entry names the level to raise, not the new one: with levels 2 and 5 held, "503+2"
      // leaves 3 and 5, and the row of level 5 stays booked.
      ++*held;
    }
    Book(HighestRow(id, levels));
    FinishBookChange();
    if (isNew) {
      NewStudySkills.push_back(id);
      AddSkillFetter(id);
    }
    if (id == kKnowledgeSkill) Battle().RegisterKnowledgeSkillUnit(*myStatuss);
  }
}

void SkillWindowC::RemoveSkill(std::string_view entry) {
  ReapplyPassiveEffects();
  for (const auto [id, level] : ParseSkillList(entry)) {
    std::vector<int>* levels = mySkillDict.Find(id);
    if (!levels) continue;
    const auto last = std::find(levels->rbegin(), levels->rend(), level);
    if (last == levels->rend()) continue;

    // Drops the copy that was added last; `next` is needed because the base of a reverse iterator
    // lies one place behind its element. Removing 2 from {2, 3, 2} leaves {2, 3}.
    levels->erase(std::next(last).base());
    if (levels->empty()) {
      // Unbook erases the map entry that `levels` points to, so `levels` must not be read after
      // this.
      Unbook(id);
      CheckFetterRemove(id);
    } else if (std::ranges::max(*levels) < level) {
      Book(HighestRow(id, *levels));
    }
    FinishBookChange();
    if (id == kKnowledgeSkill) Battle().RegisterKnowledgeSkillUnit(*myStatuss);
  }
}

int SkillWindowC::LevelOf(int skillId) const {
  const std::vector<int>* levels = mySkillDict.Find(skillId);
  return levels && !levels->empty() ? std::ranges::max(*levels) : 0;
}

bool SkillWindowC::CanLearn(const Skills& skill) const {
  // An active skill that is already booked can be learnt again even with all slots full, as it
  // takes no further one.
  return skill.UseKind != kActive || zhudongSkillDict.contains(skill.ID) || zhudongSkillDict.size() < kSlots;
}

// The unit's own effects come off before its books are overwritten; switching on afterwards
// applies the copied passives to this unit.
void SkillWindowC::CopySkillsFrom(const SkillWindowC& other) {
  LayDownBook();
  mySkills = other.mySkills;
  mySkillDict = other.mySkillDict;
  zhudongSkillDict = other.zhudongSkillDict;
  beidongSkillDict = other.beidongSkillDict;
  chixuSkillDict = other.chixuSkillDict;
  fetterShowDict = other.fetterShowDict;
  oldUseFetterList = other.oldUseFetterList;
  skillCdList = other.skillCdList;
  exActor = other.exActor;
  SwitchPassives(Passives::On);
  FinishBookChange();
  Battle().RegisterKnowledgeSkillUnit(*myStatuss);
}

void SkillWindowC::GiveBackSkill(std::string_view entry) {
  const int id = ParseSkillList(entry).at(0).id;
  if (myStatuss->isDead && id == kRebirthSkill) {
    keptRebirth_ = entry;
    return;
  }
  RemoveSkill(entry);
}

void SkillWindowC::GiveBackKeptRebirth() {
  // The exchange empties keptRebirth_ before the removal starts, and its temporary string lives
  // until RemoveSkill returns.
  if (!keptRebirth_.empty()) RemoveSkill(std::exchange(keptRebirth_, {}));
}

void SkillWindowC::UseUpRebirth() {
  beidongSkillDict.erase(kRebirthSkill);
  mySkillDict.erase(kRebirthSkill);
  std::erase(NewStudySkills, kRebirthSkill);
  keptRebirth_.clear();
}

void SkillWindowC::ResetSkillStates() {
  skillCdList = {};
  timeIndex_ = aiTimeIndex_ = 0;
  magicIndex = 0;
  for (const auto& [icon, glow] : guangVfxDict_) Destroy(glow);
  guangVfxDict_.clear();
  Destroy(bondGlow_);
}

void SkillWindowC::ResetTianshiZhiLiUses() {
  if (const Rec<Skills>* row = beidongSkillDict.Find(kAngelSkill)) {
    myStatuss->baseSkillAttr.tianshizhili = (*row)->SkillFactor;
  }
}

void SkillWindowC::InitPlayerMobile(Ref<ExampleActor> controls) {
  if (!controls || !myStatuss->isHero || myStatuss->isPvpDefend) return;
  exActor = controls;
  controls->InitStart(Owner());
  ShowSlotsOnButtons(true);
}

void SkillWindowC::RemovePassiveEffects(bool preservePersistentLeaderEffects) {
  // When the passives are off they stay off. Going from Off to PersistentOnly would apply the
  // lasting ones instead of removing anything.
  const bool keepsSome = preservePersistentLeaderEffects && passives_ != Passives::Off;
  SwitchPassives(keepsSome ? Passives::PersistentOnly : Passives::Off);
}

void SkillWindowC::ReapplyPassiveEffects() { SwitchPassives(Passives::On); }

void SkillWindowC::TriggerBattlePassiveSummons() {
  if (myStatuss->isDead) return;
  for (const auto& [id, row] : beidongSkillDict) {
    if (row->Icon != "FuYouZhiXin") continue;
    Battle().SummonFuYouZhiXin(myStatuss->Position(), *myStatuss, std::max(row->SkillFactor, 1), row->SkillBase);
  }
}

// Relies on the order Off < PersistentOnly < On: a row is in effect when the state reaches what it
// needs. Only rows whose answer changes are touched. From On to PersistentOnly an ordinary passive
// is taken off and a persistent one is left alone, so nothing is applied twice.
void SkillWindowC::SwitchPassives(Passives wanted) {
  const Passives before = std::exchange(passives_, wanted);
  if (before == wanted) return;
  for (const auto& [id, row] : beidongSkillDict) {
    const Passives needed = IsPersistentPassiveSkill(*row) ? Passives::PersistentOnly : Passives::On;
    const bool isOut = wanted < needed;
    if (isOut != (before < needed)) BeiDongSkillAdd(*myStatuss, row, isOut, keptAmounts_);
  }
  myStatuss->CalculateStatus();
}

SkillBook* SkillWindowC::BookFor(const Skills& row) {
  if (row.UseKind == kActive) return &zhudongSkillDict;
  if (row.UseKind == kPassive) return &beidongSkillDict;
  return row.UseKind == kAura ? &chixuSkillDict : nullptr;
}

// Enters the row, in place of another level of its skill. The passives are on.
void SkillWindowC::Book(const Rec<Skills>& row) {
  SkillBook* book = row ? BookFor(*row) : nullptr;
  if (!book) return;
  const Rec<Skills> before = std::exchange((*book)[row->ID], row);
  // The index fits only while the active, passive and aura kinds have consecutive numbers in this
  // order.
  if (!before) LogMessage("学习{}技能{}", std::array{"主动", "被动", "光环"}[row->UseKind - kActive], Owner().Name());
  if (row->UseKind != kPassive) return;
  // The former level comes off before the new one goes on, so level 3 replaces level 2 and does
  // not add to it.
  if (before) BeiDongSkillAdd(*myStatuss, before, true, keptAmounts_);
  BeiDongSkillAdd(*myStatuss, row, false, keptAmounts_);
  myStatuss->CalculateStatus();
}

// Effects end before the rows are erased, since both pointers lead into the books. Passives must
// be on, or this would take off what was never applied.
void SkillWindowC::Unbook(int id) {
  if (const Rec<Skills>* aura = chixuSkillDict.Find(id)) EndAura(**aura);
  if (const Rec<Skills>* passive = beidongSkillDict.Find(id)) {
    BeiDongSkillAdd(*myStatuss, *passive, true, keptAmounts_);
    myStatuss->CalculateStatus();
  }
  for (SkillBook* book : {&zhudongSkillDict, &beidongSkillDict, &chixuSkillDict}) book->erase(id);
  mySkillDict.erase(id);
  std::erase(NewStudySkills, id);
}

void SkillWindowC::FinishBookChange() {
  onHitMarks = MarksOf(beidongSkillDict);
  FillSlots();
  ShowSlotsOnButtons(false);
}

void SkillWindowC::FillSlots() {
  skill = {};
  int index = 0;
  for (const auto& [id, row] : zhudongSkillDict) {
    // Slots follow the order of learning. Active skills beyond the eighth remain in the book
    // without a slot.
    if (index == kSlots) break;
    SkillSetting& slot = skill[index] = SlotOf(row);
    slot.skillIndex = index++;
    slot.castEffect = castEffect_;
    slot.soundEffect = soundEffect_;
    slot.manaCost = manaCost_;
    // Shows what is left of the uses: a base of 3 with 1 already spent gives 2.
    if (row->Icon == kTimeBackIcon) slot.skillNum = row->SkillBase - Battle().Run().timeBackNum;
    // A god of war shares his invulnerability.
    if (row->Icon == "Wudi" && myStatuss->isHero && FirstWithIcon(beidongSkillDict, "zhanshen")) {
      slot.skillSpawn = BSpawnType::AtMouse;
      // Five is a lower bound: a range of 3 becomes 5, one of 7 stays.
      slot.AOERange = std::max(slot.AOERange, 5.f);
    }
  }
}

void SkillWindowC::ShowSlotsOnButtons(bool withNumbers) {
  if (!exActor || !myStatuss->isHero || myStatuss->isPvpDefend) return;
  for (SkillSetting& slot : skill) {
    if (slot.row) slot.iconSprite = Atlases().TryGetSprite(AtlasType::Skill, slot.skillIcon);
  }
  exActor->ShowSkillSlots(skill, withNumbers);
}

}  // namespace ember
