// What screens of every kind say about a hero: his values, and his place in a list.
#pragma once

#include <vector>

#include "game/data/player_records.h"
#include "game/data/tables/equip_add_type.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

inline constexpr int kHighestRank = 5;

// With level, points, rank and what he wears. The empty record of a hero who is not owned gives the table's values.
float HeroValue(const Creature& row, const PlayerHeroData& hero, EquipAddType stat);
float LeadershipOf(const Creature& row, const PlayerHeroData& hero);
// The attack speed as screens show it, of any creature.
int AttackRateOf(const Creature& row);

// All heroes in use: the owned ones first, by falling level, and else in the order of the table.
std::vector<Rec<Creature>> HeroesOwnedFirst();

}  // namespace ember
