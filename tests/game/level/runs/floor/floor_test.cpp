// Floors in numbers.
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "game/level/runs/floor/floor_content.h"
#include "game/level/runs/floor/floor_layout.h"
#include "game/level/runs/floor/floor_rewards.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// With the numbers of content/parts/level_floor.xml.
std::optional<Floor> LayOut(int level) {
  // Level 1 asks for 8 and 18 cells, level 60 for 67 and 195; the random direction stays within 45
  // degrees of the y axis.
  const FloorPlan plan{7 + level, 15 + 3 * level, {150, 129}, glm::normalize(Vec2(RandomFloat(-800, 800), 800))};
  std::optional<Floor> floor;
  // A single try may yield nothing, so up to 50 are made; if all fail the result is empty and the
  // caller must check it.
  for (int attempt = 0; attempt < 50 && !floor; ++attempt) floor = TryCreateHuanjinMap(plan);
  return floor;
}

// The lower ends of the three ranges add up to 6 and the upper ends to 11, so a `most` of 9 really
// caps the count.
ContentPlan Things(int most, bool hasShop) {
  const auto makerOf = [](GridType type) { return [type] { return CellContent{type}; }; };
  return {{2, 4}, {2, 4}, {2, 3}, most, hasShop, 64, 16, makerOf(GridType::Event), makerOf(GridType::Enemy)};
}

int CountThings(const Floor& floor) {
  return std::ranges::count_if(floor.cells, [](const FloorCell& cell) { return cell.content.IsContent(); });
}

TEST(Floor, EveryFloorStandsWithAllContentInReachAndOneWayIntoItsEnd) {
  for (int count = 0; count < (IsLongRun() ? 12'000 : 600); ++count) {
    // Since 60 is even, `count % 2` makes a shop due on even levels only.
    const int level = count % 60 + 1;
    SCOPED_TRACE(level);
    std::optional<Floor> floor = LayOut(level);
    ASSERT_TRUE(floor);
    AssignRandomGridTypes(*floor, Things(9, count % 2));
    const int end = floor->EndCell();
    ASSERT_EQ(floor->cells.size(), 15 + 3 * level);
    ASSERT_EQ(floor->FindPlayerPath(Floor::kStartCell, end).size(), end);
    ASSERT_THAT(floor->cells[end].neighborGrids, testing::ElementsAre(end - 1));
    ASSERT_THAT(CountThings(*floor), testing::AllOf(testing::Ge(6), testing::Le(9)));
    const std::vector<int> ways = floor->WaysFrom(Floor::kStartCell);
    for (int i = 1; i < std::ssize(ways); ++i) {
      const FloorCell& cell = floor->cells[i];
      // Cells up to the end stay open and content lies on higher indices, so nothing bars the main
      // path.
      ASSERT_TRUE(i > end || cell.content.gridType == GridType::OpenSpace);
      ASSERT_TRUE(!cell.content.IsContent() || ways[i] != Floor::kUnreached);
      ASSERT_TRUE(!cell.content.IsBlocked() || cell.neighborGrids.size() < 6);
    }
  }
}

TEST(Floor, AShortMainPathGetsNoBranch) { EXPECT_FALSE(TryCreateHuanjinMap({4, 10, {150, 129}})); }

TEST(Floor, AShopThatIsDueAlwaysFindsAPlace) {
  Floor floor = *LayOut(1);
  // With `most` at 0 the shop is the only content, so the cap does not hold it back.
  AssignRandomGridTypes(floor, Things(0, true));
  EXPECT_EQ(CountThings(floor), 1);
  EXPECT_TRUE(std::ranges::any_of(floor.cells, [](auto& cell) { return cell.content.gridType == GridType::Shop; }));
}

TEST(Floor, ARewardIsDrawnByWeightAmongTheValidEntries) {
  LogCatcher log;
  EXPECT_FALSE(TryRollHuanJinReward("0") || TryRollHuanJinReward(" "));
  // The first entry has weight 0 and the second is malformed, which leaves one possible draw.
  EXPECT_EQ(TryRollHuanJinReward("0:12:1|x|5:11:2")->type, PickupType::Crystals);
  EXPECT_EQ(log.Problems().size(), 2);
  int coins = 0;
  for (int i = 0; i < 1000; ++i) coins += TryRollHuanJinReward("3:12:30|1:11:2")->type == PickupType::Coins;
  // Weights 3 and 1 give coins in 3/4 of 1000 draws; 60 is over four standard deviations, so
  // chance hardly fails this.
  EXPECT_NEAR(coins, 750, 60);
}

}  // namespace
}  // namespace ember
