// What the arena's screens read from a stored board (board_entries.h). They are less strict than the battle: whatever
// can be read is shown.
#pragma once

#include <array>
#include <map>
#include <string_view>
#include <vector>

#include "game/data/model_records.h"
#include "game/data/text_forms.h"
#include "game/level/cards/card_type.h"

namespace ember {

inline constexpr int kArenaBoardSide = 5;

struct FormationUnitInfo {
  ember::CardType CardType = ember::CardType::NUll;
  int Id = 0;
  int x = 0, y = 0;
  int Count = 0;
  float Hp = 0, Atk = 0, Def = 0, Ap = 0, AtkCd = 0;  // 0 when the board does not say
  int Level = 0;
  std::map<int, int> SkillLevels;
  bool UsesFullSkillSnapshot = false;
};

// Those that stand on the board.
std::vector<FormationUnitInfo> ParseFormation3(std::string_view board);
// An older board names only the skills that were learned on it; the others come from the table and from `heroes`.
std::vector<SkillEntry> GetDisplaySkillIds(const FormationUnitInfo& unit,
                                           const std::vector<Rec<PlayerHeroData>>& heroes);

// Each once.
std::vector<int> ParseFormation3TroopIds(std::string_view board);
// His own, those of his equipment, and those that he has learned on the board: each once, at level 1.
std::vector<SkillEntry> SkillsOfMainHero(const PlayerHeroData& hero, std::string_view board);

}  // namespace ember
