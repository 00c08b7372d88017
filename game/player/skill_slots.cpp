/*
 * Brings a hero's skill slots in line with the creature table, his level and stars, and the
 * player's skill books. SettleSkillSlots walks the slots once: it swaps outdated innate skills,
 * lets Settled open, wake and level each one, and stores the slots that differ. Points for lost
 * levels are summed on the way and asked for in one request at the end.
 */
#include "game/player/skill_slots.h"

#include "game/core/events.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

// A hero above the level cap earns nothing, not even the slots that need level 0.
bool HasEarned(const PlayerHeroData& hero, SlotNeed need) {
  return hero.heroId != 0 && hero.heroLv >= need.needlevel && hero.heroLv <= Player().GetHeroMaxlevel() &&
         hero.heroRank >= need.needjinjie;
}

// The book comes last, so its level wins over the 1 of a waking skill. Without being earned a slot
// can still take a book's level, but an open one is not locked again.
SkillEntry Settled(SkillEntry slot, bool earned) {
  if (earned && slot.id == kLockedSlot) slot.id = kFreeSlot;
  if (earned && slot.id > 0) slot.level = std::max(slot.level, 1);
  if (const Rec<PlayerSkillData> book = BookOf(slot.id)) slot.level = book->level;
  return slot;
}

// What the levels from this one on have cost.
int PaidFrom(int level, SkillEntry raised) {
  int paid = 0;
  for (const Rec<Skills>& row : Tables().GetSkillIDList(raised.id)) {
    if (row->Level >= level && row->Level < raised.level) paid += row->LearnCost;
  }
  return paid;
}

Task<> GiveBack(int skillPoints) {
  if (!co_await PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(-skillPoints, 0)) co_return;
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
  ShowTips(fmt::format("天生技能已更换，返还{}技能点", skillPoints));
}

}  // namespace

Rec<PlayerSkillData> BookOf(int skillId) { return ValueOrEmpty(Player().GetPlayerSkillBookDataList(), skillId); }

std::vector<SkillEntry> SettleSkillSlots(const Creature& row, const Rec<PlayerHeroData>& hero) {
  const bool owned = hero->heroId != 0;
  const std::vector<SkillEntry> born = ParseSkillSlots(row.Skill);
  std::vector<SkillEntry> slots = owned ? ParseSkillSlots(hero->skills) : born;
  // Keeps the index within kSlotNeeds.
  slots.resize(std::min(slots.size(), std::size(kSlotNeeds)));
  int refund = 0;
  for (int i = 0; i < std::ssize(slots); ++i) {
    SkillEntry holds = slots[i];
    if (IsInnateSlot(i) && i < std::ssize(born) && holds.id != born[i].id) {
      // With 3 rows for the new skill and the old one at level 5, rows 3 and 4 of the old one are
      // refunded and the new one starts at 3.
      const int levels = static_cast<int>(Tables().GetSkillIDList(born[i].id).size());
      refund += PaidFrom(levels, holds);
      holds = {born[i].id, std::min(holds.level, levels)};
    }
    const SkillEntry settled = Settled(holds, HasEarned(*hero, kSlotNeeds[i]));
    // Compared with the stored slot and not with holds, so that a swapped skill is written too.
    if (owned && settled != slots[i]) Player().ChangerPlayerSkillStr(hero, i, settled.id, settled.level);
    slots[i] = settled;
  }
  // Asked for together with the slots, so both are on disk or neither.
  if (refund > 0) GiveBack(refund);
  return slots;
}

}  // namespace ember
