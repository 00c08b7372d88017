// Presses and drags all over a running level. Whatever they hit, the board stays in order.
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/ui/sight.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/level/cards/sell_place.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

using namespace testing;

// Draws points from its own dice and turns them into taps and drags, while the test checks the
// board at the start of a phase and a LevelPlayer finishes what the fumbling leaves undone.
class RandomPlay : public AtTheBoard, public WithParamInterface<int> {
 protected:
  // Below the top bar, whose buttons lead out of the level. Cards and cells are liked best.
  Vec2 AnyPoint() {
    const std::vector<Ref<CardItem>> hand = Hand().Cards();
    // Upper bounds are exclusive, as the hand index shows, so kind is 0 to 7: two in eight a card,
    // three a cell, one the selling place, two anywhere. With an empty hand the card's share falls
    // to the cells.
    const int kind = dice.Int(0, 8);
    if (kind < 2 && !hand.empty()) return SeenBox(hand[dice.Int(0, hand.size())]->Owner()).Center();
    if (kind < 5) return Camera::Main()->ToScreen(Cell(dice.Int(1, 5), dice.Int(1, 4)).Owner().Position());
    if (kind < 6) return Camera::Main()->ToScreen(Game().sellPlace->Middle());
    return CanvasSize() * Vec2(dice.Float(0, 1), dice.Float(0, 0.85f));
  }

  void Fumble() {
    const Vec2 from = AnyPoint();
    // One gesture in four is a tap; the others are drags whose last argument is 0 or 15.
    dice.Int(0, 4) == 0 ? TapPoint(from) : DragPointer(from, AnyPoint(), dice.Int(0, 2) * 15);
  }

  Dice dice{static_cast<uint64_t>(GetParam())};
};

TEST_P(RandomPlay, CellsListsAndSceneAgreeAfterEveryPhase) {
  // The same parameter seeds this and the dice, so the seed in a failing test's name leads back to
  // both.
  SeedRandom(GetParam());
  TakeArmy("101@30 1001@4 2001@1 6001@1");
  SitDown({.id = 16, .years = IsLongRun() ? "" : "1|5|11|12"});
  Battle().showsPictures = true;
  Game().SetGameSpeed(2);
  LevelPlayer player(PlayStyle::Keen);
  while (!HasLevelEnded()) {
    const std::string_view phase = PhaseName();
    if (phase != "battle") ASSERT_THAT(BoardFaults(), IsEmpty()) << phase << " of year " << Game().RealRound();
    // Two to eleven gestures, fewer if one of them ends the phase.
    for (int moves = dice.Int(2, 12); moves > 0 && PhaseName() == phase; --moves) Fumble();
    if (PhaseName() == "battle" && !IsLongRun()) EndFight();
    // Random gestures may never finish a phase, so the player has to carry it on, or the outer
    // loop would not move.
    player.PlayUntil([&] { return PhaseName() != phase; }, 600);
  }
}

// Range leaves out its end: seed 1 in a short run, seeds 1 to 20 in a long one.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomPlay, Range(1, IsLongRun() ? 21 : 2));

}  // namespace
}  // namespace ember
