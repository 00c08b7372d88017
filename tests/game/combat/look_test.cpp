// What tells a fight in a still picture.
#include "engine/draw/figure/dye.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/scene.h"
#include "game/combat/unit/ani_to_event.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

// Blue stands at the origin and red to the right of him and a little further back. The tests look
// at what would be drawn, as quads or as particles, and need no screen.
class Look : public FightTest {
 protected:
  // Draws into a Paint of its own at a fixed place and scale, so quads from two calls can be
  // compared with each other.
  static std::vector<Quad> Painted(const Drawable& drawable) {
    Paint paint;
    drawable.Draw(paint, {{500, 500}, {90, 0}, {0, 90}}, 1);
    return paint.Quads();
  }

  static std::vector<Ref<Particles>> Slashes() {
    std::vector<Ref<Particles>> slashes = FindComponents<Particles>();
    // An effect may have no sprite, so that is asked before its name is read.
    std::erase_if(slashes, [](auto effect) { return !effect->sprite || !effect->sprite->name.starts_with("slash"); });
    return slashes;
  }

  StatusC& blue = Dummy(kBlue, At(0));
  StatusC& red = Dummy(kRed, At(1, 0.5f));
};

TEST_F(Look, ABlowIsASlashTowardsWhoeverIsStruck) {
  red.AtkBaseNear(blue, {});
  RunFrames(2);
  const auto slashes = Slashes();
  ASSERT_EQ(slashes.size(), 1);
  EXPECT_EQ(slashes[0]->sprite, FindSprite("Fight[slash_red]"));
  // Left lies around 180 degrees, where the sign flips, hence the absolute value. From red at (1,
  // 0.5) to blue at (0, 0) it is about 153 one way or the other.
  EXPECT_GT(std::abs(slashes[0]->direction), 90) << "to the left";
  // The two stand about 1.1 apart, so within 0.5 of blue cannot be the place of the striker.
  EXPECT_LT(PlanarDistance(slashes[0]->Owner().Position(), blue.Position()), 0.5f);
  RunSeconds(0.5f);
  EXPECT_FALSE(slashes[0]);
}

TEST_F(Look, SoldiersWearTheColourOfTheirSideAndHeroesTheirOwn) {
  const auto dyeOf = [](const StatusC& unit) { return unit.model->Owner().Get<Dye>(); };
  EXPECT_NE(dyeOf(blue)->color, dyeOf(red)->color);
  // A copy, so it still holds the old colour when red has changed sides.
  const Color own = dyeOf(blue)->color;
  red.JoinSide(BattleTeam::BlueTeam);
  EXPECT_EQ(dyeOf(red)->color, own);
  EXPECT_FALSE(dyeOf(Hero(kBlue, At(3))));
}

TEST_F(Look, InAFightARingTellsForWhomALivingUnitStrikesAndOnlyTheHurtHaveABar) {
  const std::vector<Ref<Drawable>> marks = FindObject("SideMarks")->GetAllBelow<Drawable>();
  const Drawable &rings = *marks.at(0), &bars = *marks.at(1);
  EXPECT_THAT(Painted(rings), testing::IsEmpty()) << "as on the board";
  scene.Begin();
  const std::vector<Quad> own = Painted(rings);
  // The first quad belongs to blue's ring and the last to red's. A controlled red still stands on
  // his own side but strikes for the other, so his ring takes blue's colour.
  EXPECT_NE(own.front().color, own.back().color);
  red.isHeartControl = true;
  EXPECT_EQ(Painted(rings).back().color, own.front().color);

  // A bar is a plain quad without a texture page, while a gem has one. That tells them apart in
  // the same list.
  const auto isBar = testing::Field(&Quad::page, nullptr);
  EXPECT_THAT(Painted(bars), testing::ElementsAre(testing::Not(isBar), testing::Not(isBar))) << "a gem each";
  blue.ReduceHp(1);
  EXPECT_THAT(Painted(bars), testing::Contains(isBar));
  blue.Death();
  EXPECT_EQ(Painted(rings).size(), own.size() / 2);
  EXPECT_THAT(Painted(bars), testing::SizeIs(1));
}

TEST_F(Look, WhoStandsCloseBehindABossIsSeenThroughHim) {
  const Drawable& seen = *FindObject("SideMarks")->GetAllBelow<Drawable>().at(2);
  // Puts red at a depth and gives how strongly he is drawn through the boss, from the alpha of the
  // first quad. Nothing drawn counts as 0.
  const auto shareOfOneAt = [&](float depth) {
    red.Owner().SetPosition(At(0, depth));
    const std::vector<Quad> quads = Painted(seen);
    return quads.empty() ? 0 : quads.front().color.a;
  };
  // Three times the size, so that he really covers somebody behind him.
  blue.model->Owner().SetLocalScale(Vec3(3));
  scene.Begin();
  EXPECT_EQ(shareOfOneAt(0.3f), 0) << "a soldier as any other hides nobody";
  blue.isBoss = true;
  EXPECT_EQ(shareOfOneAt(-0.3f), 0) << "he stands before him";
  EXPECT_GT(shareOfOneAt(0.3f), shareOfOneAt(0.9f));
  EXPECT_GT(shareOfOneAt(0.9f), 0);
  EXPECT_EQ(shareOfOneAt(2.2f), 0) << "the boss keeps his face";
  scene.playerStatus = &red;
  EXPECT_GT(shareOfOneAt(2.2f), 0) << "but a player never loses his hero";

  for (const float depth : {0, 3}) {
    blue.Owner().SetPosition(At(0, depth));
    // Called only to move red to just before the boss; its result is not needed. The frame after
    // it renews the orders, and the two depths show that the order of the picture goes with the
    // boss.
    shareOfOneAt(depth - 0.3f);
    RunFrames(1);
    EXPECT_GT(seen.order, blue.GetSkeletonAnimator()->order);
    EXPECT_LT(seen.order, red.GetSkeletonAnimator()->order) << "who stands before the boss covers them too";
  }
}

TEST_F(Look, AHeroWhoMovesAsABatFallsAsHimself) {
  StatusC& hero = Still(Hero(kBlue, At(3)));
  hero.isDracula = true;
  hero.heroModel = hero.model->Owner();
  hero.moveChangeModel = Instantiate("Prefabs/Role_Troops/Bat", {hero.Owner()});
  hero.DoAtkAni(true);
  RunFrames(2);
  // From here the bat stands in for the hero's own model, and Death has to swap them back before
  // he falls.
  hero.DoMoveAni();
  hero.Death();
  EXPECT_TRUE(hero.heroModel->IsActive() && !hero.moveChangeModel->IsActive()) << "he falls as himself";
}

TEST_F(Look, NoneIsMadeWhereNobodyWatches) {
  scene.showsPictures = false;
  red.AtkBaseNear(blue, {});
  RunSeconds(0.2f);
  // Looks for particles of every sort, not just for slashes.
  EXPECT_TRUE(FindComponents<Particles>().empty());
}

}  // namespace
}  // namespace ember
