// How experience becomes levels, of the player as of a hero.
#pragma once

#include <concepts>
#include <cstddef>
#include <vector>

#include "engine/base/rec.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

// Spends experience on levels, up to `highest`. `table` has a row for each level from 1: where there is none, the rise
// ends.
void RaiseLevel(int& level, std::integral auto& experience, const std::vector<Rec<EXP>>& table, ptrdiff_t highest) {
  for (; level >= 1 && level < highest && level <= std::ssize(table); ++level) {
    if (experience < table[level - 1]->Exp) return;
    experience -= table[level - 1]->Exp;
  }
}

}  // namespace ember
