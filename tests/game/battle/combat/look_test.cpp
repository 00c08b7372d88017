// What tells a fight in a still picture.
#include "engine/draw/picture.h"
#include "engine/draw/world_line.h"
#include "engine/object/scene.h"
#include "game/battle/combat/unit/ani_to_event.h"
#include "tests/game/battle/combat/fight_fixture.h"

namespace ember {
namespace {

// Paints marks without a screen. Painted hands a drawable an empty Paint and a fixed plane and
// returns the quads, which the tests count and compare by colour.
class Look : public FightTest {
 protected:
  static std::vector<Quad> Painted(const Drawable& drawable) {
    Paint paint;
    drawable.Draw(paint, {{500, 500}, {90, 0}, {0, 90}}, 1);
    return paint.Quads();
  }

  // Both are made anew for each test, before its body runs.
  StatusC& blue = Dummy(kBlue, At(0));
  StatusC& red = Dummy(kRed, At(1, 0.5f));
};

TEST_F(Look, AStrokeRunsFromTheStrikerToHisTargetForHalfASecond) {
  red.AtkBaseNear(blue, {});
  RunSeconds(0.4f);
  const auto lines = FindComponents<WorldLine>();
  ASSERT_EQ(lines.size(), 1);
  EXPECT_EQ(lines[0]->sprite, FindSprite("Fight[thrust_red]"));
  EXPECT_LT(PlanarDistance(lines[0]->Owner().Position(), red.Position()), 0.01f);
  EXPECT_LT(PlanarDistance(lines[0]->End(), blue.Position()), 0.01f);
  // Now 0.6 seconds after the blow. The reference found earlier turns empty once the line is
  // destroyed.
  RunSeconds(0.2f);
  EXPECT_FALSE(lines[0]);
}

TEST_F(Look, InAFightARingTellsForWhomALivingUnitStrikesAndOnlyTheHurtHaveABar) {
  // The order below the object counts: rings first, bars second.
  const std::vector<Ref<Drawable>> marks = FindObject("SideMarks")->GetAllBelow<Drawable>();
  const Drawable &rings = *marks.at(0), &bars = *marks.at(1);
  EXPECT_THAT(Painted(rings), testing::IsEmpty()) << "as on the board";
  scene.Begin();
  const std::vector<Quad> own = Painted(rings);
  EXPECT_NE(own.front().color, own.back().color);
  // Red now strikes for blue, so his ring has to take the colour of the first.
  red.isHeartControl = true;
  EXPECT_EQ(Painted(rings).back().color, own.front().color);

  // A plain area has no page, a sprite such as the gem has one.
  const auto isBar = testing::Field(&Quad::page, nullptr);
  EXPECT_THAT(Painted(bars), testing::ElementsAre(testing::Not(isBar), testing::Not(isBar))) << "a gem each";
  blue.ReduceHp(1);
  EXPECT_THAT(Painted(bars), testing::Contains(isBar));
  blue.Death();
  // One of the two units is dead, which leaves half of the quads.
  EXPECT_EQ(Painted(rings).size(), own.size() / 2);
  EXPECT_THAT(Painted(bars), testing::SizeIs(1));
}

TEST_F(Look, AHeroWhoMovesAsABatFallsAsHimself) {
  StatusC& hero = Still(Hero(kBlue, At(3)));
  hero.isDracula = true;
  // The two models are wired by hand, so that DoMoveAni has a bat to change to before he dies.
  hero.heroModel = hero.model->Owner();
  hero.moveChangeModel = Instantiate("Prefabs/Role_Troops/Bat", {hero.Owner()});
  hero.DoAtkAni(true);
  RunFrames(2);
  hero.DoMoveAni();
  hero.Death();
  EXPECT_TRUE(hero.heroModel->IsActive() && !hero.moveChangeModel->IsActive()) << "he falls as himself";
}

TEST_F(Look, NoneIsMadeWhereNobodyWatches) {
  scene.showsPictures = false;
  red.AtkBaseNear(blue, {});
  // Short enough that a stroke would still be there, as the first test finds one after 0.4
  // seconds.
  RunSeconds(0.2f);
  EXPECT_TRUE(FindComponents<WorldLine>().empty());
}

}  // namespace
}  // namespace ember
