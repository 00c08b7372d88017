// What the end of a level, the run event screen and the tower's floor cost, in milliseconds of the thread's own time
// and each with the frame that follows.
#include <fmt/format.h>

#include "engine/ui/button.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/result/game_over_screen.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/level_player.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UINotifEnum;

// The budget is only printed beside the time: a figure over it stops nothing.
void Report(std::string_view what, double budget, double time) {
  fmt::print("{:<34} {:7.3f} ms (budget {})\n", what, time, budget);
}

// One run without repetition, since a first opening happens only once. The frame lies within the
// measured time because work that an event or a click puts off would otherwise go uncounted.
void Measure(std::string_view what, double budget, const std::function<void()>& work) {
  Report(what, budget, MillisecondsOf([&] {
           work();
           RunFrames();
         }));
}

// The mean of many frames, as a single one is too short to time well.
double QuietFrame() {
  constexpr int kFrames = 2000;
  return MillisecondsOf([] { RunFrames(kFrames); }) / kFrames;
}

void MeasureRunScreen() {
  StartLevel({11});
  RunSeconds(3);
  // Taken before the screen opens. The frame of the screen is the difference of two means: with
  // 0.50 ms before and 0.54 ms after, the report says 0.04.
  const double without = QuietFrame();
  Measure("the run screen opens first", 80, [] { SendEvent(OPEN_GAME_FIGHT_PANEL); });
  Report("a frame of it", 0.05, QuietFrame() - without);
  SendEvent(CLOSE_GAME_FIGHT_PANEL);
  Measure("it opens again", 5, [] { SendEvent(OPEN_GAME_FIGHT_PANEL); });

  // Tops the bag up to 50 pieces, however many the veteran already holds; with 50 or more nothing
  // is added.
  while (Player().ReturePlayerItemList().size() < 50) {
    Player().UpDatePlayerItemDataLoacl(Tables().CreateOneEquipByBox(16, 1, 30));
  }
  const Ref<Button> bag = WidgetNamed("equip_Button")->Get<Button>();
  for (const auto what : {"the full bag, first", "the full bag, again"}) {
    Measure(what, 5, [&] { bag->Click(); });
    // The second press is not measured. It puts the bag away, so that the next round times an
    // opening too.
    bag->Click();
  }
}

void MeasureResult() {
  StartLevel({11});
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return PhaseName() == "reward"; }, 600);
  Measure("EndShow", 10, [] { UIGameOverScreen::Instance->EndShow(true); });
  // The result screen gets two seconds to play out before its button is pressed, and they count
  // for neither figure.
  RunSeconds(2);
  Measure("the continue button", 10, [] { UIGameOverScreen::Instance->WinBtnClicked(); });
}

void MeasureTower() {
  StartLevel({203});
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return Game().IsHuanJinMapVisible(); }, 600);
  // The floors count from 0 here, so 29 is the one reported as floor 30.
  ThisRun().migongFloor = 29;
  Measure("floor 30", 20, [] { TowerMap().CreateHuanjinByCurLevel(); });
  // Reported without Measure, because a frame would drown the cost of the save itself.
  Report("a run save", 1, MillisecondsOf([] { ThisRun().WuJinBattleEndSaveData(); }));
}

}  // namespace

// The run screen comes first: its first opening is a first one only while nothing before it has
// opened that screen.
void RunBench(BenchArguments) {
  StartGame();
  LogInVeteran();
  MeasureRunScreen();
  MeasureResult();
  MeasureTower();
}

}  // namespace ember
