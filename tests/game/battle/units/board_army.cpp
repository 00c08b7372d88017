/*
 * Puts a hero and troops on the board and drives a battle from its start to its end. The cells are
 * switched on before anything is spawned on them, and PutHero needs a run with at least one hero
 * in its list. BeginBattle and WinBattle let the game run until it has reached the wanted state
 * and fail if it does not get there.
 */
#include "tests/game/battle/units/board_army.h"

#include "game/battle/cards/game_manager.h"
#include "game/data/tables/all_config_controller.h"
#include "game/records/message_records.h"
#include "game/runs/temp_data_save.h"
#include "tests/support/support.h"

namespace ember {

MyGrid& OpenCell(int x, int y) {
  MyGrid& cell = *Board().FindGridByIndex(Vec2(x, y));
  cell.Owner().SetActive(true);
  return cell;
}

StatusC& PutHero(int x, int y) {
  const int id = TempDataSave::Instance->tempHeroDataList.at(0)->heroId;
  Armies().SpawnHero(Tables().GetBaseCreatureDataByID(id), OpenCell(x, y));
  return *Battle().playerStatus;
}

UnitList PutTroop(int x, int y, int creatureId, int count) {
  Armies().SpawnTroop(Tables().GetBaseCreatureDataByID(creatureId), OpenCell(x, y), count);
  return OpenCell(x, y).Units;
}

void SetYear(int year) {
  // The two counters are kept one apart: year 3 gives 3 and 4.
  GameManager::Instance->RealRound = year;
  GameManager::Instance->Round = year + 1;
}

void EnterBattle() {
  // Cleared first, or BeginBattle could take the flag of an earlier battle for this one.
  Armies().BattleReadyComplete = false;
  GameManager::Instance->SwitchPhase(GamePhase::Battle);
}

void BeginBattle() {
  EnterBattle();
  if (!RunUntil([] { return Armies().BattleReadyComplete; })) Fail("the battle does not begin");
}

void WinBattle() {
  const auto hasEnded = [] {
    // Goes through a copy, as a death may change the list. The check is repeated until the phase
    // is over, so enemies who join late fall too.
    for (const Ref<StatusC>& enemy : UnitList(Battle().allRightUnits)) enemy->Death();
    return !GameManager::Instance->IsInPhase(GamePhase::Battle);
  };
  if (!RunUntil(hasEnded)) Fail("the battle does not end");
}

}  // namespace ember
