/*
 * Reaches the parts of a level through the instances of GameManager and MiGongManager, and the
 * lasting run data through TempDataSave. Nothing is kept here: each call follows the pointers
 * again, so a new level is seen at once. The play mode and the level's row come from the run that
 * Battle() holds.
 */
#include "game/level/level_parts.h"

#include "game/combat/battle_scene.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

GameManager& Game() { return *GameManager::Instance; }
GridSystem& Board() { return *Game().gridSystem; }
UnitManager& Armies() { return *Game().unitManager; }
MiGongManager& Master() { return *MiGongManager::Instance; }
SpawnPlayerC& Factory() { return *Master().spawnPlayerC; }
MapSpawner& Map() { return *Master().mapSpawner; }
HuanJinMap& TowerMap() { return *Game().huanJinMap; }
TempDataSave& ThisRun() { return *TempDataSave::Instance; }
Rec<Migong> ThisLevel() { return Tables().GetMigongDataById(Battle().Run().migongId); }

int PlayMode() { return Battle().Run().wanfa; }
bool IsTower() { return PlayMode() == WanFaType::HuanJin; }

}  // namespace ember
