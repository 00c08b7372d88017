/*
 * Fills the tables, and on request the model's player, without a login. Loading takes frames, so
 * LoadTables runs them until the tables report that they are there, and fails otherwise. The
 * player is written straight into the model, with no request for the record service to answer.
 */
#include "tests/game/support/tables.h"

#include "game/data/text_forms.h"
#include "tests/support/support.h"

namespace ember {

void LoadTables() {
  Tables().Init();
  if (!RunUntil([] { return Tables().HasLoaded(); })) Fail("the tables have not arrived");
}

void LoadTablesAndPlayer() {
  // Has to come first, because the heroes below take their skills from the table rows.
  LoadTables();
  Player().PlayerBaseData = New(PlayerBaseData{.userid = 7,
                                               .nickName = "掌灯人",
                                               .PlayerLevel = 5,
                                               .portrait = 1,
                                               .money = 1000,
                                               .crystal = 200,
                                               .energy = 6,
                                               .skillPoint = 300,
                                               .SuiChong = 1,
                                               .pveMaxLevel = 11,
                                               .BattleMoneyMaxLevel = 401,
                                               .BattleSkillMaxLevel = 501,
                                               .BattleExpMaxLevel = 601,
                                               .BattleEquipMaxLevel = 701,
                                               .WujinShouhuMaxLevel = 301,
                                               .WujinPataMaxLevel = 201});
  // The clock starts from a fixed moment, not from the time of the run.
  Player().StartClock(static_cast<int64_t>(kTestCalendar));
  for (const int id : {101, 102}) {
    Player().CreatePlayerHeroData(id, 0, 1, 0, Tables().GetBaseCreatureDataByID(id)->Skill);
  }
  for (const int id : {1001, 2001, 6001}) Player().SetPlayerBuduiDataServerDict({New(PlayerBuduiData{id, 1, 1})});
  for (const int id : {kMainFormation, kArenaFormation}) {
    // Hero 101 stands alone, as a 0 is an empty place, with the three troops behind him. Hero 102
    // is owned but placed in neither formation.
    Player().CreateFormationData(id, "101+0+0|1001+2001+6001|601+604+614");
  }
}

}  // namespace ember
