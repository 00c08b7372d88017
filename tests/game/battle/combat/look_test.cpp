// What tells a fight in a still picture.
#include "engine/draw/picture.h"
#include "engine/draw/world_line.h"
#include "engine/object/scene.h"
#include "game/battle/combat/unit/ani_to_event.h"
#include "tests/game/battle/combat/fight_fixture.h"

namespace ember {
namespace {

class Look : public FightTest {
 protected:
  static Ref<Drawable> PennantOf(const StatusC& unit) {
    for (const Ref<Object>& child : unit.Owner().Children()) {
      if (child->Name().starts_with("Pennant")) return child->Get<Drawable>();
    }
    return {};
  }

  static std::vector<Quad> Painted(const Drawable& drawable) {
    Paint paint;
    drawable.Draw(paint, {{500, 500}, {90, 0}, {0, 90}}, 1);
    return paint.Quads();
  }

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
  RunSeconds(0.2f);
  EXPECT_FALSE(lines[0]);
}

TEST_F(Look, APennantTellsForWhomALivingUnitFights) {
  RunFrames(2);
  ASSERT_TRUE(PennantOf(blue) && PennantOf(red));
  const auto cloth = [](const StatusC& unit) { return Painted(*PennantOf(unit)).at(0).source; };
  EXPECT_NE(cloth(red), cloth(blue));
  red.isHeartControl = true;
  EXPECT_EQ(cloth(red), cloth(blue));
  blue.Death();
  EXPECT_TRUE(Painted(*PennantOf(blue)).empty());
}

TEST_F(Look, NothingThatAUnitWearsHidesItsPennant) {
  const auto pixelsThatTellTheSide = [](StatusC& unit) {
    RunFrames(2);
    const Snapshot own = TakePicture();
    unit.isHeartControl = true;
    const Snapshot turned = TakePicture();
    unit.Owner().SetActive(false);
    int count = 0;
    for (size_t i = 0; i < own.pixels.size(); ++i) count += own.pixels[i] != turned.pixels[i];
    return count;
  };
  red.Owner().SetActive(false);
  const int plain = pixelsThatTellTheSide(blue);
  ASSERT_GT(plain, 100);
  // Wings, a red banner of his own, a crest of cogs.
  for (const int creature : {kFlyerId, 1003, 7208}) {
    EXPECT_GT(pixelsThatTellTheSide(Still(scene.Make({creature, kBlue, At(0), 1, ""}))), plain * 0.8) << creature;
  }
}

TEST_F(Look, AHeroWhoMovesAsABatCarriesHisPennantLowerAndFallsAsHimself) {
  StatusC& hero = Still(Hero(kBlue, At(3)));
  hero.isDracula = true;
  hero.heroModel = hero.model->Owner();
  hero.moveChangeModel = Instantiate("Prefabs/Role_Troops/Bat", {hero.Owner()});
  hero.DoAtkAni(true);
  RunFrames(2);
  const auto height = [&] { return std::abs(Painted(*PennantOf(hero)).at(0).corners[0].y - 500); };
  const float standing = height();
  hero.DoMoveAni();
  EXPECT_LT(height(), standing * 0.7f);
  hero.Death();
  EXPECT_TRUE(hero.heroModel->IsActive() && !hero.moveChangeModel->IsActive()) << "he falls as himself";
}

TEST_F(Look, NeitherIsMadeWhereNobodyWatches) {
  scene.showsPictures = false;
  red.AtkBaseNear(blue, {});
  RunSeconds(0.2f);
  EXPECT_FALSE(PennantOf(red));
  EXPECT_TRUE(FindComponents<WorldLine>().empty());
}

}  // namespace
}  // namespace ember
