/*
 * Steers a started game for the tests of a run: it waits for scenes, finds the living and presses
 * buttons. The three waits for a scene share one helper and differ only in the manager they ask
 * for, and a wait that fails throws.
 */
#include "tests/game/level/runs/on_a_run.h"

#include "game/screens/lobby/hall/game_hall_manager.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/hand.h"

namespace ember {
namespace {

UnitList Living(UnitList units) {
  std::erase_if(units, [](const Ref<StatusC>& unit) { return unit->isDead; });
  return units;
}

void AwaitScene(const std::function<bool()>& stands) {
  // A change of scene just asked for may not show its loading panel yet, and the old scene would
  // pass the check.
  RunFrames(2);
  if (!RunUntil([&] { return stands() && !IsScreenShown("LoadingPanel"); })) Fail("the scene does not come");
  RunFrames(2);
}

}  // namespace

UnitList Enemies() { return Living(Master().GetNewestEnemys(true)); }
UnitList Allies() { return Living(Master().GetNewestAllys(true)); }

void Slay(const UnitList& units) {
  for (const Ref<StatusC>& unit : units) {
    // Must be set before Death, which would otherwise allow a rebirth.
    unit->toBeMinMie = true;
    unit->Death();
  }
}

bool TapFirstOf(std::initializer_list<const char*> buttons) {
  for (const char* button : buttons) {
    try {
      TapWidget(button);
      return true;
    } catch (const Failure&) {
    }
  }
  return false;
}

void StartField(const LevelWish& level) {
  StartLevel(level);
  if (!RunUntil([] { return Battle().isGameStart; })) Fail("the fight does not begin");
}

void AwaitAnyScene() {
  AwaitScene([] { return true; });
}

void AwaitLevel() {
  AwaitScene([] { return bool(MiGongManager::Instance); });
}

void AwaitHall() {
  AwaitScene([] { return bool(GameHallManager::Instance); });
  FinishRequests();
}

OnARun::OnARun() {
  OpenStartScene();
  LogInVeteran();
}

}  // namespace ember
