// What units take from the rest of a level, and tell it. Master and card battle may each be missing, as in the fight
// runner: then these do nothing, or give nothing.
#pragma once

#include "engine/object/ref.h"

namespace ember {

class MyGrid;
class StatusC;

// The percents that were bought at the war statue.
int HeroPowerOfRun();
int TroopPowerOfRun();
// Counted from 0; -1 before the first.
int YearIndex();
bool IsEnemyCell(Ref<MyGrid> cell);
// On a map: he could visit it.
bool IsHeroAtAnEvent();

// What the random events of the run give to its side.
void ApplyEventBuffs(StatusC& unit);
// What the passives on the board give to a soldier of the player in this fight. The caller recalculates.
void ApplyTeamBonuses(StatusC& soldier);
void RefreshBonds();

// The level knows him as its boss, and the player sees him.
void PresentBoss(StatusC& boss);

}  // namespace ember
