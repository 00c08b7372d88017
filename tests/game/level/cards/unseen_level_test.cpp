// Levels in a scene that has no HUD: their rules ask the neutral view, and play on.
#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/store/template.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

using namespace testing;

bool HasEnded() { return Master().HasEnded(); }

// Takes the HUD part out of the scene's text and registers the result under the scene's own name
// before a level starts. The tests then drive the level through the card hand and the board
// directly, as there are no widgets to press.
class UnseenLevel : public AtTheBoard {
 protected:
  UnseenLevel() {
    constexpr std::string_view kHud = "<use part=\"LevelHud\"/>";
    std::string scene = ReadFile(ContentFolder() / "scenes/MiGong.xml").value();
    // If the scene spells this part differently, find gives npos and erase throws, so the tests
    // stop here and do not run with a HUD unnoticed.
    scene.erase(scene.find(kHud), kHud.size());
    AddTemplates(scene, "MiGong.xml");
  }
};

// Lays what a cell takes, and throws the rest away, which ends the phase.
void PlayHand() {
  CardHand& hand = Game().hand;
  // At most one card is played in a call. RunUntil calls again, and the search then starts at
  // place 0 of the hand as it has become. The discarding below is reached when no card fits any
  // active cell.
  for (int place = 0; place < hand.Count(); ++place) {
    const auto takes = [&](const Ref<MyGrid>& cell) { return hand.Play(place, *cell); };
    if (std::ranges::any_of(Board().GetActiveGrids(), takes)) return;
  }
  while (hand.Count() > 0) hand.Discard(0);
}

TEST_F(UnseenLevel, IsPlayedThroughAllKindsOfYearsToItsEnd) {
  TakeArmy("101@50 1001@9 2001@9");
  StartLevel({.id = 11, .years = "1|5|6|11|12|1"});
  std::set<std::string_view> phases;
  const auto play = [&] {
    // Noted before PlayHand, which may end the phase within this same call.
    phases.insert(PhaseName());
    if (Game().IsInPhase(GamePhase::CardUsage)) PlayHand();
    return HasEnded();
  };
  ASSERT_TRUE(RunUntil(play, 900));
  EXPECT_TRUE(Master().IsWon());
  EXPECT_THAT(phases, IsSupersetOf({"card", "battle", "reward", "expand", "shop", "event", "plan"}));
}

TEST_F(UnseenLevel, ClimbsTheTowerPastABossToItsLastGate) {
  TakeArmy("101@50 1001@9 2001@9");
  // The table row itself is changed, so this has to come before StartLevel.
  const Rec<Migong> tower = Tables().GetMigongDataById(201);
  tower->TroopLib = "20#1#0.01#0.001";
  tower->DiffcultId = 4;
  StartLevel({.id = 201});
  const auto climb = [] {
    // While the floor is still being walked, or in another phase, there is nothing to do but ask
    // for the end.
    if (WalkTheFloor() || !Game().IsInPhase(GamePhase::CardUsage)) return HasEnded();
    PlayHand();
    // Cards are left after one was played, so the fight waits for a later call.
    if (Game().hand.Count() > 0) return false;
    // The hand is empty: the fight is begun and its round completed in the same call, without
    // waiting for the units.
    Game().StartHuanJinEnemyBattle();
    Game().CompleteHuanJinEventRound();
    return false;
  };
  ASSERT_TRUE(RunUntil(climb, 900));
  EXPECT_TRUE(Master().IsWon());
}

// Guard war, a dungeon, the troop of the day, the endless field, which nobody clears with so few, and a boss trial.
class UnseenMode : public UnseenLevel, public WithParamInterface<int> {};

TEST_P(UnseenMode, IsPlayedToItsEnd) {
  TakeArmy("101@50 1001@9 2001@9");
  StartLevel({.id = GetParam()});
  const auto play = [] {
    if (Game().IsInPhase(GamePhase::CardUsage)) PlayHand();
    return HasEnded();
  };
  ASSERT_TRUE(RunUntil(play, 900));
  // 801 is the endless field: it has to end too, but with a defeat.
  EXPECT_EQ(Master().IsWon(), GetParam() != 801);
}

INSTANTIATE_TEST_SUITE_P(Each, UnseenMode, Values(301, 401, 901, 801, 931));

TEST_F(UnseenLevel, HasATroopsLevelBeforeAnyCardOfItWasShown) {
  TakeArmy("101@5 1001@7");
  StartLevel({.id = 11});
  // The army has 1001 at level 7 and no 1201. The level asked for 1201 is still 7, right after the
  // start and before any card is played.
  EXPECT_EQ(Armies().spawnPlayerC->TroopLevelOf(1201), 7);
}

}  // namespace
}  // namespace ember
