/*
 * Turns the cells of an arena board into one text and back. Writing puts the version first and
 * then an entry for each cell: head, values and skills, parted by "#". Reading takes entries
 * already split, and checks the head before the values, because the check of the values asks for
 * the type that the head has set. A bad entry, or one for a place already taken, is dropped alone,
 * and the rest of the board still loads.
 */
#include "game/level/cards/arena_text.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/data/number_fields.h"

namespace ember {
namespace {

std::string EntryText(const PvpGridSnapshot& cell) {
  std::vector<std::string> skills;
  for (const auto [id, level] : cell.SkillLevels) skills.push_back(fmt::format("{}+{}", id, level));
  const BaseHData& values = cell.Attributes;
  // The order of the fields must match ReadHead and ReadStats. Five units of creature 101 on cell
  // 1,2 give a head that ends in "+101+1,2+5", and skills 7 at level 2 and 9 at level 1 end the
  // entry as "#7+2;9+1".
  return fmt::format("{}+{}+{}+{}#{}+{}+{}+{}+{}+{}+{}+{}#{}", static_cast<int>(cell.CardType), cell.CharacterId,
                     FormatIndex(cell.GridIndex), cell.UnitCount, values.Hp, ShortestText(values.Atk), values.Def,
                     ShortestText(values.Ap), values.ApDef, ShortestText(values.AtkCd), cell.StratagemXiXuePer,
                     cell.Level, Join(skills, ";"));
}

bool ReadHead(std::span<const std::string> head, PvpGridSnapshot& cell) {
  int type = 0;
  std::string place;
  if (!ReadExactly(head, type, cell.CharacterId, place, cell.UnitCount)) return false;
  const std::optional<Vec2> index = ParseIndex(place);
  cell.CardType = static_cast<CardType>(type);
  cell.GridIndex = index.value_or(Vec2(0));
  // A count of 0 or less is raised to 1, while one too high fails the entry below: 1000 passes,
  // 1001 does not.
  cell.UnitCount = std::max(cell.UnitCount, 1);
  // The cast above accepts any number, so the type is compared here with the three that may stand
  // on a board.
  return index && cell.UnitCount <= kMostUnitsOnCell &&
         (cell.CardType == CardType::Hero || cell.CardType == CardType::Troop || cell.CardType == CardType::Building);
}

bool ReadStats(std::span<const std::string> stats, PvpGridSnapshot& cell) {
  BaseHData& values = cell.Attributes;
  float hp = 0;
  const bool isRead = ReadExactly(stats, hp, values.Atk, values.Def, values.Ap, values.ApDef, values.AtkCd,
                                  cell.StratagemXiXuePer, cell.Level);
  // Read as a fraction and rounded before the test: 99.6 becomes 100, but 0.4 becomes 0 and fails
  // a unit.
  values.Hp = Round(hp);
  cell.Level = std::max(cell.Level, 1);
  // A building may have no Hp, since GetPvpInfo stores none for it.
  return isRead && (values.Hp > 0 || cell.CardType == CardType::Building);
}

std::optional<PvpGridSnapshot> CellOf(const PvpEntry& entry) {
  PvpGridSnapshot cell;
  if (!ReadHead(entry.head, cell) || !ReadStats(entry.stats, cell)) return {};
  for (const auto [id, level] : entry.skills) AddPvpSnapshotSkill(cell.SkillLevels, id, level);
  return cell;
}

}  // namespace

std::string PvpFormationText(const std::vector<PvpGridSnapshot>& cells) {
  std::vector<std::string> entries;
  for (const PvpGridSnapshot& cell : cells) entries.push_back(EntryText(cell));
  return fmt::format("{}|{}", PvpSnapshotVersion, Join(entries, "|"));
}

std::vector<PvpGridSnapshot> TryParsePvpFormation(std::string_view text) {
  std::vector<PvpGridSnapshot> cells;
  for (const PvpEntry& entry : SplitPvpFormation(text)) {
    const std::optional<PvpGridSnapshot> cell = CellOf(entry);
    // Of two entries for the same place the first wins, and the second is logged like a broken
    // one. A blank entry is dropped without a word.
    if (cell && std::ranges::find(cells, cell->GridIndex, &PvpGridSnapshot::GridIndex) == cells.end()) {
      cells.push_back(*cell);
    } else if (!Trim(entry.text).empty()) {
      LogWarning("PVP 阵容快照中存在无效网格数据：{}", entry.text);
    }
  }
  return cells;
}

std::optional<PvpGridSnapshot> TryParsePvpGridSnapshot(std::string_view entry, bool isVersion3) {
  return CellOf(SplitPvpEntry(entry, isVersion3));
}

void AddPvpSnapshotSkill(std::map<int, int>& skills, int skillId, int level) {
  // A skill not yet in the map starts at 0, so its first level, which is above 0, is the one
  // taken.
  if (skillId > 0 && level > 0) skills[skillId] = std::max(skills[skillId], level);
}

std::string FormatIndex(Vec2 index) { return ShortestText(index.x) + "," + ShortestText(index.y); }

std::optional<Vec2> ParseIndex(std::string_view text) {
  Vec2 index{0};
  if (!ReadExactly(Split(text, ','), index.x, index.y)) return {};
  return index;
}

}  // namespace ember
