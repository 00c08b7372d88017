/*
 * Puts a hero and troops straight into cells of the player's board and starts the fight. A level
 * must already be running, since the helpers work on its armies, run and calendar. Cells are
 * switched on before use, and BeginBattle enters the phase and then waits for the march.
 */
#include "tests/game/level/units/board_army.h"

#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/support/support.h"

namespace ember {

MyGrid& OpenCell(int x, int y) {
  MyGrid& cell = Cell(x, y);
  cell.Owner().SetActive(true);
  return cell;
}

StatusC& PutHero(int x, int y) {
  const int id = ThisRun().tempHeroDataList.at(0)->heroId;
  Armies().SpawnHero(Tables().GetBaseCreatureDataByID(id), OpenCell(x, y));
  return *Battle().playerStatus;
}

UnitList PutTroop(int x, int y, int creatureId, int count) {
  Armies().SpawnTroop(Tables().GetBaseCreatureDataByID(creatureId), OpenCell(x, y), count);
  return OpenCell(x, y).Units;
}

void SetYear(int year) { Game().calendar.Restore(year + 1, year); }

void EnterBattle() {
  // Cleared first, or a true left by the fight before would end the wait in BeginBattle at once.
  Armies().BattleReadyComplete = false;
  Game().SwitchPhase(GamePhase::Battle);
}

void BeginBattle() {
  EnterBattle();
  if (!RunUntil([] { return Armies().BattleReadyComplete; })) Fail("the battle does not begin");
}

}  // namespace ember
