// From the player's records to the army of a run: its heroes, what they wear, and the skills with which they start.
#include <algorithm>

#include "engine/base/number.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"
#include "game/player/skill_slots.h"

namespace ember {
namespace {

constexpr size_t kSlots = 3;  // for heroes, and for troops
constexpr size_t kSlotsOfSubHeroes[] = {0, 8};
constexpr int kHeroWithGift = 121;
constexpr SkillEntry kGift{575, 1};
constexpr float kBossSkillShare = 0.33f;  // of a skill's levels, for each step of the level's last digit

// The leader, in place 0, counts in full, and whoever stands behind him by the smaller share.
float ShareOf(size_t place) { return place == 0 ? 1 : SpawnPlayerC::kSubHeroShare; }

Rec<Creature> RowOf(int creatureId) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(creatureId);
  if (!creature) Fail("there is no creature {}", creatureId);
  return creature;
}

// Fills the hero list first, because the equipment totals and skills below are computed from it.
// The formation must bring a leader, since `front()` is read at the end.
void TakeHeroes(TempDataSave& run, const RunFormation& formation) {
  run.tempHeroDataList.clear();
  for (const int id : formation.heroes) {
    // A 0 is an empty slot and is passed over, but not in the leader's place: there it goes on to
    // the lookup.
    if (id == 0 && !run.tempHeroDataList.empty()) continue;
    const Rec<PlayerHeroData>* hero = Player().GetIPlayerHeroDict().Find(id);
    if (!hero) Fail("the player has no hero {}", id);
    SettleSkillSlots(*RowOf(id), *hero);
    run.tempHeroDataList.push_back(*hero);
  }
  // A formation without a share of health, such as CalInitFormation makes, starts at 1.
  run.Hpf = formation.hpShare.value_or(1);
  run.playerEquipDictDict = TempDataSave::CalHeroEquipAdd(run.tempHeroDataList);
  run.playerEquipSkillDict = TempDataSave::GetHeroEquipSkill(*run.tempHeroDataList.front());
}

// An innate skill is the one that his row names. Without id or level for a slot that is locked.
SkillEntry TryGetUnlockedHeroSkill(const PlayerHeroData& hero, size_t slot) {
  const std::vector<SkillEntry> slots = ParseSkillSlots(hero.skills);
  if (slot >= slots.size()) return {};
  if (!IsInnateSlot(slot)) return slots[slot];
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(hero.heroId);
  const std::vector<SkillEntry> own = ParseSkillSlots(row ? row->Skill : "");
  // The id comes from the creature's row and the level from the player's slot: with id 301 in the
  // row and level 5 in the slot, the result is 301 at 5.
  return slot < own.size() ? SkillEntry{own[slot].id, slots[slot].level} : SkillEntry{};
}

void AddInitialHeroSkill(SkillLevels& skills, SkillEntry skill) {
  // The highest level wins and levels don't add up: 2 and then 4 give 4. Entries without id or
  // level are dropped here, so callers needn't test for locked slots.
  if (skill.id > 0 && skill.level > 0) skills[skill.id] = std::max(skills[skill.id], skill.level);
}

}  // namespace

std::string TempDataSave::CalInitFormation(std::string_view formation) {
  LogMessage("CalInitFormation:{}", formation);
  FormationSlots slots = ParseFormation(formation);
  // Pads with 0 or cuts to three, so that the reads by index below stay in range.
  slots.heroes.resize(kSlots);
  slots.troops.resize(kSlots);
  RunFormation army{.heroes = {slots.heroes[0], slots.heroes[1], slots.heroes[2]}};
  for (const int id : slots.troops) {
    // Each troop is measured against the whole leadership, which isn't divided among them. An
    // empty slot keeps its place with 0 soldiers, and no creature is looked up for it.
    const int soldiers = id == 0 ? 0 : SoldiersFor(zongLeader, RowOf(id)->Leader);
    army.troops.push_back({id, soldiers, soldiers});
  }
  TakeHeroes(*this, army);
  return RunFormationText(army);
}

void TempDataSave::CalLoadFormation(std::string_view runFormation) {
  LogMessage("curFormation {}", runFormation);
  // Just the heroes and their health are taken up here. The heroes come from the player's present
  // records, not from the text, and one that he no longer has is a failure.
  TakeHeroes(*this, ParseRunFormation(runFormation));
}

void TempDataSave::CalPvpEnemyFormation(const HeroList& heroes) {
  pvpEquipDictDict = CalHeroEquipAdd(heroes);
  // Must be set before the next line, which mixes these skills into the hero's.
  pvpEquipSkillDict = heroes.empty() ? SkillLevels() : GetHeroEquipSkill(*heroes.front());
  pvpHero1SkillStr = GetLvLimitUseSkill(heroes, pvpEquipSkillDict);
  int leadership = 0;
  for (size_t i = 0; i < heroes.size(); ++i) {
    const Creature& row = *RowOf(heroes[i]->heroId);
    // With UpLeader 2, Leader 100 and level 11, a leader brings 2 * 10 + 100 = 120. The others'
    // sums are cut by their share, and each is truncated before it is added.
    leadership = ClampedSum(leadership, Truncate(ShareOf(i) * (row.UpLeader * (heroes[i]->heroLv - 1.f) + row.Leader)));
  }
  pvpTroopDict.clear();
  // `pvpEnemyTroopList` has to be filled before this call.
  for (const Rec<PlayerBuduiData>& troop : pvpEnemyTroopList) {
    pvpTroopDict[troop->buduiId] = SoldiersFor(leadership, RowOf(troop->buduiId)->Leader);
  }
}

std::string TempDataSave::GetLvLimitUseSkill(const HeroList& heroes, const SkillLevels& equipSkills) {
  if (heroes.empty() || !heroes.front()) return "";
  const PlayerHeroData& leader = *heroes.front();
  SkillLevels skills;
  if (leader.heroId == kHeroWithGift) AddInitialHeroSkill(skills, kGift);
  // The leader gives the skills of all his slots; the heroes behind him give those of two slots,
  // and heroes past the third give nothing.
  for (size_t slot = 0, slots = ParseSkillSlots(leader.skills).size(); slot < slots; ++slot) {
    AddInitialHeroSkill(skills, TryGetUnlockedHeroSkill(leader, slot));
  }
  for (size_t i = 1; i < std::min(heroes.size(), kSlots); ++i) {
    for (const size_t slot : kSlotsOfSubHeroes) AddInitialHeroSkill(skills, TryGetUnlockedHeroSkill(*heroes[i], slot));
  }
  for (const auto& [id, level] : equipSkills) AddInitialHeroSkill(skills, {id, level});

  std::vector<SkillEntry> list;
  for (const auto& [id, level] : skills) list.push_back({id, level});
  return SkillListText(list);
}

SkillLevels TempDataSave::GetHeroEquipSkill(const PlayerHeroData& hero) {
  SkillLevels skills;
  for (const Rec<PlayerItemData>& piece : hero.equipList) {
    for (const SkillEntry& skill : ParseSkillList(piece->skill)) {
      // The first piece that names a skill sets its level, even if a later piece has a higher one:
      // 2 and then 4 stay 2.
      if (!skills.contains(skill.id)) skills[skill.id] = skill.level;
    }
  }
  return skills;
}

std::map<EquipAddType, float> TempDataSave::CalHeroEquipAdd(const HeroList& heroes) {
  std::map<EquipAddType, float> totals;
  for (int number = 1; number <= kEquipAddTypes; ++number) {
    const auto type = static_cast<EquipAddType>(number);
    // Indexing creates the entry, so the result has each type from 1 to `kEquipAddTypes`, with 0
    // where no hero adds to it.
    float& total = totals[type];
    for (size_t i = 0; i < heroes.size(); ++i) {
      total += PlayerDataController::SetPlayerHeroEquipDataNumType(heroes[i]->equipList, type) * ShareOf(i);
    }
  }
  return totals;
}

int TempDataSave::CalWuJinSkillLv(int skillId) const {
  // On a level whose id ends in 2, a skill with 10 levels gets 2 * 0.33 * 10 = 6.6, rounded to 7.
  // An id that ends in 0 gives 0. The skill needs a row for level 1.
  return Round(migongId % 10 * kBossSkillShare * Tables().GetSkillsLvid(skillId, 1)->MaxLv);
}

}  // namespace ember
