// Reads and writes the cells of an arena board (game/data/board_entries.h has the text). It may come from another
// player, so the reader checks it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "game/combat/unit/stat_records.h"
#include "game/data/board_entries.h"
#include "game/level/cards/card_type.h"

namespace ember {

inline constexpr int kMostUnitsOnCell = 1000;

struct PvpGridSnapshot {
  ember::CardType CardType = ember::CardType::NUll;  // hero, troop or building
  int CharacterId = 0;                               // of the creature or the building
  Vec2 GridIndex{0};
  int UnitCount = 1;
  int Level = 1;
  int StratagemXiXuePer = 0;
  BaseHData Attributes;  // Hp, Atk, Def, Ap, ApDef and AtkCd
  std::map<int, int> SkillLevels;

  bool operator==(const PvpGridSnapshot&) const = default;
};

std::string PvpFormationText(const std::vector<PvpGridSnapshot>& cells);
// The valid entries; each other one is logged. None for a text of no known version.
std::vector<PvpGridSnapshot> TryParsePvpFormation(std::string_view text);
std::optional<PvpGridSnapshot> TryParsePvpGridSnapshot(std::string_view entry, bool isVersion3);
// Keeps the highest level of each skill.
void AddPvpSnapshotSkill(std::map<int, int>& skills, int skillId, int level);

// A cell's index as both saved texts have it, "1,2".
std::string FormatIndex(Vec2 index);
std::optional<Vec2> ParseIndex(std::string_view text);

}  // namespace ember
