/*
 * Brings a test into a level and gives it an army. SetOutFor looks up the level, prepares the
 * records its mode needs, hides the lobby and enters; StartLevel does the same and then waits
 * until the loading screen is gone. TakeArmy hands over heroes and troops and writes them into the
 * main formation, finishing its requests before it returns.
 */
#include "tests/game/support/in_a_level.h"

#include "engine/base/text.h"
#include "game/data/text_forms.h"
#include "game/framework/screen_controller.h"
#include "game/level/runs/level_entry.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/player/campaign_progress.h"
#include "game/screens/modes/events/daily_attempts.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kTroopOfTheDay = 1001;
constexpr int kFirstTroopId = 1000;
constexpr size_t kSlots = 3;

void MakeRecordsOf(const LevelChoice& choice) {
  if (choice.mode == WanFaType::Normal && choice.difficulty == 1) BeginHardCampaign();
  if (RulesOfMode(choice.mode).attempt) RenewDailyAttempts();
}

void CloseLobbyScreens() {
  for (const auto& module : Screens().Modules()) {
    // Hides screens of the UI canvas and leaves those of other canvas types as they are.
    if (module->Info().canvasType == UICanvasType::UI) module->View().Hide();
  }
}

void TakeHero(int id, int level) {
  const auto hero = Player().CreatePlayerHeroData(id, 0, 1, 0, Tables().GetBaseCreatureDataByID(id)->Skill);
  hero->heroLv = level;
  Player().AddPlayerHeroDatasServer({hero});
}

}  // namespace

void SetOutFor(const LevelWish& level) {
  const Rec<Migong> row = Tables().GetMigongDataById(level.id);
  if (!row) Fail("there is no level {}", level.id);
  // Writes to the table row itself, so later lookups of this level see the given years too.
  if (!level.years.empty()) row->LevelSequence = level.years;
  const LevelChoice choice{row->LevelType, level.id, level.difficulty, kTroopOfTheDay, level.continuesRun};
  MakeRecordsOf(choice);
  CloseLobbyScreens();
  EnterLevel(choice);
}

void StartLevel(const LevelWish& level) {
  SetOutFor(level);
  // Gives the loading screen time to appear; otherwise the wait below could end at once because it
  // is not up yet.
  RunFrames(2);
  if (!RunUntil([] { return !IsScreenShown("LoadingPanel"); })) Fail("the level does not come");
  RunFrames(2);
}

void TakeArmy(std::string_view army) {
  const auto main = Player().GetFormationDatasDict().at(kMainFormation);
  // Keeps the skill groups of the present formation, while heroes and troops start empty.
  FormationSlots slots{.skillGroups = ParseFormation(main->formation).skillGroups};
  for (const std::string& entry : Words(army)) {
    // An entry is an id with an optional level: "101@5 2001" gives hero 101 at level 5 and troop
    // 2001 at level 1, as ids below 1000 are heroes.
    const std::vector<int> numbers = ParseInts(entry, '@');
    const int id = numbers.at(0), level = numbers.size() > 1 ? numbers[1] : 1;
    (id < kFirstTroopId ? slots.heroes : slots.troops).push_back(id);
    id < kFirstTroopId ? TakeHero(id, level)
                       : Player().UpDataServerPlayerBuduiDataList({New(PlayerBuduiData{id, level})});
  }
  // Fills empty places with 0 and cuts the list at three; a fourth hero would be owned but not
  // placed.
  slots.heroes.resize(kSlots);
  slots.troops.resize(kSlots);
  main->formation = FormationText(slots);
  Player().AddPlayerFormationDataServer({main});
  FinishRequests();
}

}  // namespace ember
