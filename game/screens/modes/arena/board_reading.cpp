/*
 * Turns the text of a stored board into units, troop ids and skill lists for display.
 * SplitPvpFormation cuts the board into entries, ReadHead takes the type, id, place and count of
 * each, and an entry that can't be read is left out without stopping the rest. Skills are gathered
 * from up to three sources, the board, the table and the player's hero records, and AddOnce keeps
 * the first of each id, so the order of the sources decides which level is shown.
 */
#include "game/screens/modes/arena/board_reading.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/data/number_fields.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/arena_text.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/skill_slots.h"
#include "game/screens/modes/army_cards.h"

namespace ember {
namespace {

// The highest index that ReadStats uses is 7, so a shorter list is ignored as a whole and the unit
// keeps its zeros.
constexpr size_t kStatFields = 8;

bool IsOnBoard(int coordinate) { return coordinate >= 0 && coordinate < kArenaBoardSide; }

// Unreadable text gives 0, which is also the mark for a value that the board does not say.
float RealOf(std::string_view text) {
  float value = 0;
  return ReadField(text, value) ? value : 0;
}

// Its place stays a text.
bool ReadHead(const PvpEntry& entry, FormationUnitInfo& unit, std::string& place) {
  int type = 0;
  const bool isRead = ReadExactly(entry.head, type, unit.Id, place, unit.Count);
  // The cast happens even when the reading failed, so callers must test the result before they use
  // the type.
  unit.CardType = static_cast<CardType>(type);
  return isRead;
}

void ReadStats(const std::vector<std::string>& stats, FormationUnitInfo& unit) {
  if (stats.size() < kStatFields) return;
  unit.Hp = RealOf(stats[0]);
  unit.Atk = RealOf(stats[1]);
  unit.Def = RealOf(stats[2]);
  unit.Ap = RealOf(stats[3]);
  unit.AtkCd = RealOf(stats[5]);
  ReadField(stats[7], unit.Level);
}

// The id of an innate skill is the one that the table has now.
std::vector<int> OwnedHeroSkills(const PlayerHeroData& hero, const Rec<Creature>& row) {
  const std::vector<SkillEntry> slots = ParseSkillSlots(hero.skills), innate = ParseSkillSlots(row ? row->Skill : "");
  std::vector<int> ids;
  for (size_t i = 0; i < slots.size(); ++i) {
    // A slot at level 0 is not learned and gives nothing. For an innate slot saved with id 11
    // where the table now has 12, the list gets 12; without a table row, or with no id there, 11
    // stays.
    const bool isInnate = IsInnateSlot(i) && i < innate.size() && innate[i].id > 0;
    if (slots[i].level > 0) ids.push_back(isInnate ? innate[i].id : slots[i].id);
  }
  return ids;
}

void AddEquipmentSkills(std::vector<SkillEntry>& skills, const PlayerHeroData& hero) {
  for (const auto& [id, level] : TempDataSave::GetHeroEquipSkill(hero)) AddOnce(skills, {id, 1});
}

}  // namespace

std::vector<FormationUnitInfo> ParseFormation3(std::string_view board) {
  std::vector<FormationUnitInfo> units;
  for (const PvpEntry& entry : SplitPvpFormation(board)) {
    FormationUnitInfo unit{.UsesFullSkillSnapshot = entry.isVersion3};
    std::string place;
    // The place is split in a second step: "2,3" becomes x 2 and y 3.
    if (!ReadHead(entry, unit, place) || !ReadExactly(Split(place, ','), unit.x, unit.y)) continue;
    ReadStats(entry.stats, unit);
    for (const auto [id, level] : entry.skills) AddPvpSnapshotSkill(unit.SkillLevels, id, level);
    if (IsOnBoard(unit.x) && IsOnBoard(unit.y)) units.push_back(unit);
  }
  return units;
}

std::vector<SkillEntry> GetDisplaySkillIds(const FormationUnitInfo& unit,
                                           const std::vector<Rec<PlayerHeroData>>& heroes) {
  std::vector<SkillEntry> skills;
  // The board's own skills go in first, so their levels win over the level 1 at which the later
  // sources are added.
  for (const auto [id, level] : unit.SkillLevels) skills.push_back({id, level});
  if (unit.UsesFullSkillSnapshot) return skills;
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(unit.Id);
  if (unit.CardType == CardType::Troop && row) {
    for (const SkillEntry& skill : ParseSkillSlots(row->Skill)) AddOnce(skills, {skill.id, 1});
  }
  const auto hero = std::ranges::find_if(heroes, [&](const auto& each) { return each && each->heroId == unit.Id; });
  if (unit.CardType == CardType::Hero && hero != heroes.end()) {
    for (const int id : OwnedHeroSkills(**hero, row)) AddOnce(skills, {id, 1});
    AddEquipmentSkills(skills, **hero);
  }
  return skills;
}

std::vector<int> ParseFormation3TroopIds(std::string_view board) {
  std::vector<int> ids;
  for (const PvpEntry& entry : SplitPvpFormation(board)) {
    FormationUnitInfo unit;
    std::string place;
    // The place is not parsed here, so a troop counts even if its coordinates are off the board,
    // unlike in ParseFormation3.
    if (!ReadHead(entry, unit, place) || unit.CardType != CardType::Troop) continue;
    if (unit.Id > 0 && unit.Count > 0 && std::ranges::count(ids, unit.Id) == 0) ids.push_back(unit.Id);
  }
  return ids;
}

std::vector<SkillEntry> SkillsOfMainHero(const PlayerHeroData& hero, std::string_view board) {
  std::vector<SkillEntry> skills;
  for (const auto [id, level] : ParseSkillSlots(hero.skills)) {
    if (level > 0) AddOnce(skills, {id, 1});
  }
  AddEquipmentSkills(skills, hero);
  for (const PvpEntry& entry : SplitPvpFormation(board)) {
    FormationUnitInfo unit;
    std::string place;
    // The board may hold several heroes; the entry with this hero's id is the one whose skills
    // count.
    if (!ReadHead(entry, unit, place) || unit.CardType != CardType::Hero || unit.Id != hero.heroId) continue;
    for (const SkillEntry& skill : entry.skills) AddOnce(skills, {skill.id, 1});
  }
  return skills;
}

}  // namespace ember
