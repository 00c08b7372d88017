// A level that nobody looks at: its rules ask the neutral view, and play on.
#include "game/level/cards/play_card.h"
#include "game/level/level_view.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

using namespace testing;

using UnseenLevel = AtTheBoard;

// The first card that a cell takes; without any the first is sold.
void PlayACard() {
  CardHand& hand = Game().hand;
  for (int place = 0; place < hand.Count(); ++place) {
    for (const Ref<MyGrid>& cell : Board().GetActiveGrids()) {
      if (CanPlayCard(hand.Cards()[place].Played(), *cell)) return void(hand.Play(place, *cell));
    }
  }
  if (hand.Count() > 0) hand.Sell(0);
}

TEST_F(UnseenLevel, GoesThroughAllKindsOfYearsToItsEnd) {
  SitDown({.years = "1|5|6|11|12|1"});
  Object::Make("Nobody")->Add<LevelView>();
  std::vector<std::string_view> phases;
  for (int moves = 0; !HasLevelEnded(); ++moves) {
    ASSERT_LT(moves, 10000) << PhaseName() << " of year " << Game().RealRound;
    if (phases.empty() || phases.back() != PhaseName()) phases.push_back(PhaseName());
    if (Game().IsInPhase(GamePhase::CardUsage)) PlayACard();
    const bool isFight = Game().IsInPhase(GamePhase::Battle) && Game().PhaseOf<BattlePhase>().isFinishSpawn;
    isFight ? EndFight() : RunFrames(1);
  }
  EXPECT_EQ(Game().RealRound, 6);
  EXPECT_THAT(phases, IsSupersetOf({"card", "battle", "reward", "expand", "shop", "event", "plan"}));
}

TEST_F(UnseenLevel, ATroopHasItsLevelBeforeAnyCardOfItWasShown) {
  TakeArmy("101@5 1001@7");
  SitDown();
  EXPECT_EQ(Armies().spawnPlayerC->TroopLevelOf(1201), 7);
}

}  // namespace
}  // namespace ember
