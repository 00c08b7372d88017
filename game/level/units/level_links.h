// What units take from the rest of a level, and tell it. Master, card battle and HUD may each be missing, as in the
// fight runner: then these do nothing, or give nothing.
#pragma once

#include "engine/object/ref.h"

namespace ember {

class HeroExp;
class MyGrid;
class StatusC;

// The percents that were bought at the war statue.
int HeroPowerOfRun();
int TroopPowerOfRun();
// Counted from 0; -1 before the first.
int YearIndex();
bool IsEnemyCell(Ref<MyGrid> cell);

// What the random events of the run give to its side.
void ApplyEventBuffs(StatusC& unit);
// What the passives on the board give to a soldier of the player in this fight. The caller recalculates.
void ApplyTeamBonuses(StatusC& soldier);
void RefreshBonds();

void ShowLevelTip(MyGrid& cell);
void ShowHeroPanel(StatusC& hero, Ref<HeroExp> experience);
void ShowBossPanel(const StatusC& boss);
// Over a hero of the player, or a boss. It is hidden until the camera is on the field.
void GiveHealthBar(StatusC& unit);

}  // namespace ember
