// Fingers on the board, and drags that the end of the card phase overtakes.
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/ui/sight.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/unit_drag.h"
#include "tests/game/level/cards/at_the_board.h"

namespace ember {
namespace {

using namespace testing;
using enum EventKind;

// Sits down to a level in the constructor, so board, hand and units are there before the first
// touch. Fingers then go in as numbered pointer events, with game time running after each so the
// drag code can react before the next one.
class Fingers : public AtTheBoard {
 protected:
  Fingers() { SitDown(); }
};

Vec2 On(int x, int y) { return Camera::Main()->ToScreen(Cell(x, y).Owner().Position()); }

// Presses that are to lift units from the board pass 0.25 seconds here; the short default is
// enough for moves.
void Finger(int finger, EventKind kind, Vec2 point, float secondsAfter = 0.05f) {
  Feed({.kind = kind, .position = point, .pointer = finger});
  RunSeconds(secondsAfter);
}

TEST_F(Fingers, ASecondOneDoesNotDisturbADrag) {
  Lay("1+1001", 1, 1);
  Finger(0, PointerDown, On(2, 2), 0.25f);
  Finger(0, PointerMove, On(3, 3));
  // This press lasts as long as one that lifts units, and it lands on the troop at (1, 1), so a
  // second drag would begin here if the first did not keep its finger.
  Finger(1, PointerDown, On(1, 1), 0.25f);
  Finger(1, PointerUp, On(1, 2));
  // Until the release the carried unit still belongs to cell (2, 2) and is found there, although
  // its position is already by cell (3, 3).
  EXPECT_LT(glm::distance(UnitOn(2, 2).Position(), Cell(3, 3).Owner().Position()), 1);
  Finger(0, PointerUp, On(3, 3));
  EXPECT_THAT(std::tuple(UnitOn(3, 3).characterId, UnitOn(1, 1).characterId), FieldsAre(101, 1001));
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

TEST_F(Fingers, CarriedUnitsGoBackWhenThePhaseEnds) {
  Finger(0, PointerDown, On(2, 2), 0.25f);
  Finger(0, PointerMove, On(3, 3));
  // The phase changes while finger 0 is still down, so the board has to be in order before any
  // release arrives.
  Game().SwitchPhase(GamePhase::Expansion);
  EXPECT_THAT(BoardFaults(), IsEmpty());
  // The lock outlives the cancelled drag and goes off after the late release below.
  EXPECT_TRUE(DragGridUnitManager::IsRoleSkillPanelClickLocked());
  Finger(0, PointerUp, On(3, 3), 0.6f);
  EXPECT_TRUE(Cell(2, 2).HoldsUnits());
  EXPECT_FALSE(DragGridUnitManager::IsRoleSkillPanelClickLocked());
}

TEST_F(Fingers, ACarriedCardGoesBackWhenThePhaseEnds) {
  Hand().ShowBattleCard("1+1001|1+2001|1+6001");
  RunFrames(2);
  const Object& card = Hand().Cards().at(0)->Owner();
  Finger(0, PointerDown, SeenBox(card).Center() + Vec2(0, 100));
  Finger(0, PointerMove, On(1, 1));
  // A shrunken card proves that the drag has begun. Without this the checks below would also hold
  // if nothing had been picked up.
  ASSERT_LT(card.Scale().x, 0.5f);
  Game().SwitchPhase(GamePhase::Battle);
  Finger(0, PointerUp, On(1, 1), 0.4f);
  EXPECT_FALSE(Cell(1, 1).HoldsUnits());
  EXPECT_THAT(std::tuple(HandNow(), card.Scale().x), FieldsAre("1+1001|1+2001|1+6001", 1));
}

TEST_F(Fingers, WhatIsCarriedGoesBackWhenTheWindowLosesTheFocus) {
  Hand().ShowBattleCard("1+1001|1+2001|1+6001");
  RunFrames(2);
  // First a card from the hand is carried, then the units on (2, 2).
  for (const Vec2 carried : {SeenBox(Hand().Cards().at(0)->Owner()).Center() + Vec2(0, 100), On(2, 2)}) {
    Finger(0, PointerDown, carried, 0.25f);
    Finger(0, PointerMove, On(1, 1));
    // No PointerUp is fed, so this call alone has to end the drag.
    ReleaseAllInput();
    RunSeconds(0.4f);
    EXPECT_FALSE(Cell(1, 1).HoldsUnits());
  }
  EXPECT_EQ(HandNow(), "1+1001|1+2001|1+6001");
  EXPECT_THAT(BoardFaults(), IsEmpty());
}

}  // namespace
}  // namespace ember
