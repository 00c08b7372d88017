// What a draw gives once it is paid. Each function rolls five cards, changes the player model, has the change stored
// and counts the missions, all inside the call: what is shown afterwards changes no record.
#pragma once

#include <vector>

#include "game/data/tables/all_config_controller.h"

namespace ember {

// A drawn skill is new, raises an owned one, or turns into skill points because that can rise no further.
struct SkillChouKa {
  Rec<Skills> skill;  // at its level after this card
  bool SkillZhuanHuan = false;
  bool SkillZUp = false;
  bool IsNew = false;
};

// The first levels of the skills that pool 1 to 4 holds, or with 0 all pools, in the table's order.
Rows<Skills> DrawableSkills(int pool);
// With `forGems` the first card is of use to the player, as long as the pool has such a one.
std::vector<SkillChouKa> DrawSkills(int pool, bool forGems);
std::vector<SkillChouKa> TakeSkills(const Rows<Skills>& rolled);

bool HasTroopsToDraw(int tier);
// With `forGems` the first card is of the best quality. A troop that is owned gains a spare card.
Rows<Creature> DrawTroops(int tier, bool forGems);
Rows<Creature> DrawTutorialTroops();

}  // namespace ember
