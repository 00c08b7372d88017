// The two effects that put another figure on a unit: the sheep and the transformation. Each keeps in its record what
// the unit was.
#pragma once

#include "game/combat/effects/effect_record.h"

namespace ember {

void BecomeSheep(StatusC& unit, EffectRecord& record);

// It is logged when the creature has no row.
bool LacksCreature(const StatusC& unit, const EffectOrder& order);
EffectAmounts CreatureAmounts(const StatusC& unit, const EffectOrder& order);
// Figure, skills, range and flight.
void BecomeCreature(StatusC& unit, EffectRecord& record);
// All but the figure.
void StopBeingCreature(StatusC& unit, EffectRecord& record);

void TakeOwnFlight(StatusC& unit, EffectRecord& record);
void WearOwnFigure(StatusC& unit, EffectRecord& record);

}  // namespace ember
