// Whole armies: the same fight in every build, no side favoured, and an end to every fight.
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/combat/unit/ani_to_event.h"
#include "tests/game/combat/army.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using Winner = FightScene::Winner;

// Its units have values of their own and no figures, so that only a change of the rules changes the result.
std::string StoredFight() {
  FightScene& scene = FightScene::Open();
  // The seed is set after the scene is opened and before the first unit is made, so both fights
  // draw the same numbers.
  SeedRandom(7);
  for (const BattleTeam side : {kBlue, kRed}) {
    for (int i = 0; i < 12; ++i) {
      // One hero, seven swordsmen and four archers a side, as the counts in the report show.
      const int id = i == 0 ? kHeroId : i < 8 ? kSwordsmanId : kArcherId;
      // Both sides stand back from the middle, archers 8 and the others 6 away. The rows are 0.8
      // apart and start again at the ninth unit, so the archers stand behind the first four.
      const Vec3 place = At(-MarchDirection(side) * (id == kArcherId ? 8 : 6), i % 8 * 0.8f);
      StatusC& unit = scene.Make({id, side, place, 1, "", id == kArcherId ? kFarValues : kNearValues});
      Destroy(Ref(unit.model->Owner()));
      unit.attackPrefab = FindTemplate("Prefabs/Attack/arrow");
      // Replaces the whole set that Make has left, so the bonuses are exactly those named here.
      unit.baseSkillAttr = side == kBlue ? BaseSkillAttribute{.aoeAtkPercent = 10, .critAtkPercent = 20, .dodge = 10}
                                         : BaseSkillAttribute{.xixue = 15, .qibingchangqiang = 10, .gedang = 20};
      unit.tanshegongji = id == kArcherId;
    }
  }
  scene.Begin();
  const float seconds = FightToEnd(scene, 180);
  return FightReport(scene, seconds);
}

TEST(Armies, ASeededFightEndsTheSameInEveryBuild) {
  const std::string report = StoredFight();
  // The sums check each other: left dealt 300 + 4190 + 7880 = 12370, which is what right took, and
  // right dealt the 12000 that left took. A wanted change of the rules needs a new report here.
  EXPECT_EQ(report, R"(winner right
time 15.27
losses left 12, right 9
side   creature  count  lost     dealt     taken
left        101      1     1       300      1000
left       1001      7     7      4190      7000
left       1002      4     4      7880      4000
right       101      1     1       500      1075
right      1001      7     7      3300      7480
right      1002      4     1      8200      3815
)");
  EXPECT_EQ(StoredFight(), report) << "nothing of one fight stays for the next";
}

TEST(Armies, PicturesChangeNothing) {
  const auto fight = [](bool showsPictures) {
    // Same armies and same seed, so the pictures are the one difference. The reports are compared
    // after 15 seconds at the latest, whether or not somebody has won.
    FightScene& scene = BeginFight("1001*4,1002*3,101", "5004*4,6001*3,102", 3, showsPictures);
    const float seconds = FightToEnd(scene, 15);
    return FightReport(scene, seconds);
  };
  const std::string unseen = fight(false);
  EXPECT_EQ(fight(true), unseen);
}

TEST(Armies, OfTwoEqualOnesNeitherIsFavoured) {
  const int fights = IsLongRun() ? 100 : 10;
  const char* army = IsLongRun() ? "1001*15,1002*10,101" : "1001,1002";
  int leftWins = 0;
  for (int seed = 1; seed <= fights; ++seed) {
    FightScene& scene = BeginFight(army, army, seed);
    FightToEnd(scene, 180);
    leftWins += scene.Result() == Winner::Left;
  }
  // In a long run 35 to 65 wins of 100 pass, in a short one 1 to 9 of 10. A fight without a winner
  // counts as not won by the left. The seeds are fixed, so the number does not waver from run to
  // run.
  EXPECT_NEAR(leftWins, fights / 2, IsLongRun() ? 15 : 4);
}

// The first kinds of a race.
std::string ArmyOf(int race) {
  // For race 2 a short run gives "2001*1@3,2002*1@3,2003*1@3"; a long one has six kinds with four
  // of each.
  std::vector<std::string> groups;
  for (int kind = 1; kind <= (IsLongRun() ? 6 : 3); ++kind)
    groups.push_back(fmt::format("{}*{}@3", race * 1000 + kind, IsLongRun() ? 4 : 1));
  return Join(groups, ",");
}

TEST(Armies, FightsBetweenTheRacesEndInTime) {
  const LogCatcher log;
  const std::array races = {1, 2, 3, 4, 5, 6, 7};
  for (size_t left = 0; left < races.size(); ++left) {
    for (size_t right = 0; right < races.size(); ++right) {
      // A short run pairs each race with the next and the seventh with the first, 7 fights instead
      // of 49.
      if (!IsLongRun() && right != (left + 1) % races.size()) continue;
      FightScene& scene = BeginFight(ArmyOf(races[left]), ArmyOf(races[right]), 1);
      FightToEnd(scene, 180);
      // Open after the time limit means that both sides still have units.
      EXPECT_NE(scene.Result(), Winner::Open) << races[left] << " against " << races[right];
    }
  }
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

TEST(Armies, ATextThatIsNoArmyIsRefused) {
  FightScene& scene = FightScene::Open();
  // Among them are an empty text, a count that is missing or zero, an id that is no number, and
  // the level before the count.
  for (const char* text : {"", "1001*", "1001*0", "x*2", "1001@2*3", "1001*99999", "77"}) {
    EXPECT_THROW(LineUp(scene, kBlue, text), Failure) << text;
  }
}

}  // namespace
}  // namespace ember
