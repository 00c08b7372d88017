/*
 * Brings a hero's slots into line with the tables, his progress and the player's books, and
 * returns them. Innate ids come from the tables, Settled then opens and levels each entry, and a
 * difference from the stored one is written back at once. A hero who is not owned gets the slots
 * of his table row, and nothing is stored.
 */
#include "game/screens/army/hero/skill_slots.h"

#include "game/framework/widgets/skill_widgets.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

bool HasEarned(const PlayerHeroData& hero, SlotNeed need) {
  return hero.heroId != 0 && hero.heroLv >= need.needlevel && hero.heroLv <= Player().GetHeroMaxlevel() &&
         hero.heroRank >= need.needjinjie;
}

SkillEntry Settled(SkillEntry slot, bool earned) {
  if (earned && slot.id == kLockedSlot) slot.id = kFreeSlot;
  if (earned && slot.id > 0) slot.level = std::max(slot.level, 1);
  // Last, so that a book's level wins: an earned skill at 0 becomes 1, or 3 if its book is at 3.
  if (const Rec<PlayerSkillData> book = BookOf(slot.id)) slot.level = book->level;
  return slot;
}

}  // namespace

std::vector<SkillEntry> SettleSkillSlots(const Creature& row, const Rec<PlayerHeroData>& hero) {
  const bool owned = hero->heroId != 0;
  const std::vector<SkillEntry> born = ParseSkillSlots(row.Skill);
  std::vector<SkillEntry> slots = owned ? ParseSkillSlots(hero->skills) : born;
  // Keeps kSlotNeeds[i] in range below; a shorter list is not lengthened.
  slots.resize(std::min(slots.size(), std::size(kSlotNeeds)));
  for (int i = 0; i < std::ssize(slots); ++i) {
    const bool isInnate = IsInnateSlot(i) && i < std::ssize(born);
    const SkillEntry holds{isInnate ? born[i].id : slots[i].id, slots[i].level};
    const SkillEntry settled = Settled(holds, HasEarned(*hero, kSlotNeeds[i]));
    // Has to compare before the next line overwrites the stored entry.
    if (owned && settled != slots[i]) Player().ChangerPlayerSkillStr(hero, i, settled.id, settled.level);
    slots[i] = settled;
  }
  return slots;
}

}  // namespace ember
