// The creature that a troop is in this run: the tier of the player's upgrades, moved on by the run's evolutions.
#pragma once

#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/troops.h"

namespace ember {

// `ahead` evolutions later. None where the table has no such form.
inline Rec<Creature> FormInRun(int baseTroopId, int ahead = 0) {
  const int evolutions = ThisRun().GetJinHuaNum(baseTroopId);
  return Tables().GetBaseCreatureDataByID(TierOf(baseTroopId)->ID + evolutions + ahead);
}

}  // namespace ember
