// A hero has nine skill slots. The even ones hold the skills that he is born with, the odd ones take skill books. A
// slot opens, and an innate skill wakes, when he has the level and the stars that it needs.
#pragma once

#include <vector>

#include "game/data/player_records.h"
#include "game/data/tables/unit_rows.h"
#include "game/data/text_forms.h"

namespace ember {

// The ids of slots without a skill.
inline constexpr int kLockedSlot = -1, kFreeSlot = 0;

struct SlotNeed {
  int needlevel, needjinjie;
};
inline constexpr SlotNeed kSlotNeeds[] = {{0, 0}, {0, 0}, {5, 0}, {10, 0}, {20, 1}, {30, 2}, {40, 3}, {50, 4}, {60, 5}};

constexpr bool IsInnateSlot(int index) { return index % 2 == 0; }

// The player's book of this skill; none when he lacks it.
Rec<PlayerSkillData> BookOf(int skillId);

// His slots, with those open that he has earned, the innate skills that the table gives him now, and each skill at the
// level of the player's book of it. What changes is stored and sent, and levels that a new innate skill lacks are paid
// back. A hero who is not owned has those of the table.
std::vector<SkillEntry> SettleSkillSlots(const Creature& row, const Rec<PlayerHeroData>& hero);

}  // namespace ember
