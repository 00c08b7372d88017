// The one way to the parts of a running level, and to the run. Each throws where there is none; of `Instance` one only
// asks whether there is such a part.
#pragma once

#include "engine/base/rec.h"

namespace ember {

class GameManager;
class GridSystem;
class HuanJinMap;
class MapSpawner;
class MiGongManager;
class SpawnPlayerC;
class TempDataSave;
class UnitManager;
struct Migong;

GameManager& Game();      // the cards and years
GridSystem& Board();      // its cells
UnitManager& Armies();    // who stands on them, and fights
SpawnPlayerC& Factory();  // makes every unit
MiGongManager& Master();  // the level from its start to the way home
MapSpawner& Map();        // the events and enemies of a field in real time
HuanJinMap& TowerMap();   // the floor that is walked there
TempDataSave& ThisRun();  // what outlives the level
Rec<Migong> ThisLevel();  // the level's row in the table; none when it has none

int PlayMode();
bool IsTower();

}  // namespace ember
