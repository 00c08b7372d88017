/*
 * Loads the GameHall scene and checks which buildings and which army figures stand there for given
 * marks and a given formation. Tables, marks and formation are set before OpenHall, because the
 * hall reads them as it starts; later changes to the formation are picked up through ShowXunLian,
 * or by the hall itself while it still waits for one.
 */
#include <gmock/gmock.h>

#include "engine/draw/camera.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/particles/particles.h"
#include "engine/store/scenes.h"
#include "game/combat/look/depth_sorter.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Needs a living hall, so call it after OpenHall and not once the hall is destroyed.
GameHallManager& Hall() { return *GameHallManager::Instance; }

void SetFormation(std::string text) { Player().GetFormationDatasDict().at(1)->formation = std::move(text); }

void OpenHall(std::string marks = "1") {
  Player().SetSingOneEventDataDict(New(PlayerOneEventData{OneEventEnums::newPlayerGuide, std::move(marks)}));
  ASSERT_TRUE(OpenScene("GameHall"));
  RunSeconds(0.6f);
}

// "position figure scale" of each unit.
std::vector<std::string> Army() {
  std::vector<std::string> army;
  for (size_t position = 0; position < Hall().armyTranList.size(); ++position) {
    for (const Ref<Object>& unit : Hall().armyTranList[position]->Children())
      army.push_back(fmt::format("{} {} {:.2f}", position, unit->Get<Figure>()->Data()->name, unit->LocalScale().x));
  }
  return army;
}

struct HallTest : testing::Test {
  HallTest() { LoadTablesAndPlayer(); }
};

TEST_F(HallTest, ABuildingStandsForItsWholeMarkAndItsScaffoldUntilThen) {
  // 82 is a whole mark and raises tiejiangpu. 810 merely contains 81, and a plain text search
  // would raise guyongbingying by mistake.
  OpenHall("1|810|82|8");
  EXPECT_FALSE(Hall().guyongbingying->IsActive());
  EXPECT_TRUE(Hall().guyongbingying->Parent()->Child("scaffold")->IsActive());
  EXPECT_TRUE(Hall().tiejiangpu->IsActive());
  EXPECT_FALSE(Hall().tiejiangpu->Parent()->Child("scaffold")->IsActive());
  EXPECT_FALSE(Hall().Xunlianchang->IsActive());
  EXPECT_TRUE(Hall().yuanzheng->IsActive());
}

TEST_F(HallTest, SmallTroopsStandInPairsAndLargeOnesAlone) {
  Tables().TakeTable("Creature", R"([
      {"ID":101,"Camp":1,"Icon":"yunlan"},
      {"ID":1001,"Camp":11,"Icon":"h_spear_Lv0","Quality":1}, {"ID":1101,"Camp":11,"Icon":"h_spear_Lv1","Quality":5},
      {"ID":2001,"Camp":11,"Icon":"h_bow_Lv0","Quality":6}, {"ID":6001,"Camp":11,"Icon":"h_bow_Lv2","Quality":7}])");
  Player().GeBuduiDataById(1001)->buduiLevel = 4;
  // Position 0 is the hero's, and troop places are the pairs 1-2, 3-4 and 5-6. Zero and empty
  // entries take no place, so 2001 gets the first pair, 1001 the second and 6001 the third, and
  // the last 2001 finds no room. Qualities 6 and 7 stand alone on the second position of their
  // pair; 1001 at level 4 wears the figure of row 1101.
  SetFormation("101+102+0|0+2001++1001+6001+2001|601");
  OpenHall();
  EXPECT_THAT(Army(), ElementsAre("0 yunlan_Q 0.08", "2 h_bow_Lv0 0.08", "3 h_spear_Lv1 0.05", "4 h_spear_Lv1 0.05",
                                  "6 h_bow_Lv2 0.10"));
}

TEST_F(HallTest, WhoHasNoRowOrNoFigureIsLeftOut) {
  Tables().TakeTable("Creature",
                     R"([{"ID":1001,"Camp":11,"Icon":"nobody"}, {"ID":6001,"Camp":11,"Icon":"h_bow_Lv0"}])");
  // Unlike a zero, a troop that cannot be shown keeps its place: 6001 stays on 5 and 6.
  SetFormation("101+0+0|1001+2001+6001|601");
  OpenHall();
  EXPECT_THAT(Army(), ElementsAre("5 h_bow_Lv0 0.05", "6 h_bow_Lv0 0.05"));
}

TEST_F(HallTest, OnlyAChangedFormationIsMadeAnew) {
  SetFormation("101+0+0|0+0+0|601+604+614");
  OpenHall();
  ASSERT_THAT(Army(), ElementsAre("0 yunlan_Q 0.08"));
  // This reference turns false when its object is destroyed, which tells a kept hero from a new
  // one that looks the same.
  const Ref<Object> hero = Hall().xunlianObjList.front();
  GameHallManager::ShowXunLian();
  EXPECT_TRUE(hero);

  // The last number alone differs, and that is enough for a rebuild.
  SetFormation("101+0+0|0+0+0|601+604+605");
  GameHallManager::ShowXunLian();
  EXPECT_FALSE(hero);
  EXPECT_THAT(Army(), ElementsAre("0 yunlan_Q 0.08"));
}

TEST_F(HallTest, TheArmyWaitsForAFormationThatComesLate) {
  const auto formations = std::exchange(Player().GetFormationDatasDict(), {});
  const LogCatcher log;
  OpenHall();
  RunSeconds(2);
  EXPECT_THAT(Army(), IsEmpty());

  Player().GetFormationDatasDict() = formations;
  RunSeconds(0.6f);
  // One hero and three pairs.
  EXPECT_EQ(Army().size(), 7u);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(HallTest, WithoutTheHallNothingHappens) {
  const LogCatcher log;
  // Keeps the hall waiting for its formation, so that it is destroyed in the middle of the wait.
  Player().GetFormationDatasDict() = {};
  OpenHall();
  Destroy(Ref(Hall().Owner()));
  GameHallManager::UpdateJianzhu();
  GameHallManager::ShowXunLian();
  RunSeconds(1);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(HallTest, TheArmyPractisesAndWhoStandsLowerIsInFront) {
  OpenHall();
  std::vector<Ref<Object>> ring = Hall().xunlianObjList;
  EXPECT_TRUE(RunUntil([] { return AnyParticlesAlive(*Hall().targetTranList.front()); }, 20)) << "no shot arrives";

  ring.insert(ring.end(), Hall().targetTranList.begin(), Hall().targetTranList.end());
  // Sorted from the top of the screen downwards, so the drawing order has to rise along the list;
  // equal orders pass.
  std::ranges::sort(ring, std::greater(), [](Ref<Object> one) { return Camera::Main()->ToScreen(one->Position()).y; });
  const auto orderOf = [](Ref<Object> one) { return one->GetBelow<RendenrSort>()->meshRenderer->order; };
  EXPECT_TRUE(std::ranges::is_sorted(ring, {}, orderOf));
}

}  // namespace
}  // namespace ember
