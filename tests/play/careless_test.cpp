// A careless player presses, drags and types at random, in the hall and in a level of every mode. Nothing may crash or
// log a fault, and there must always be a way back to the hall.
#include <gmock/gmock.h>
#include <malloc.h>

#include "engine/app/application.h"
#include "engine/draw/picture.h"
#include "tests/game/support/in_a_level.h"
#include "tests/play/careless_player.h"
#include "tests/play/traveller/ways.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kInTheHall = 0;
constexpr int kLevelOfEachMode[] = {16, 34, 201, 301, 403, 503, 603, 703, 801, 901, 931, 941};

// The stand-in peer ranks more players than it knows, and refuses a look at their armies.
std::vector<std::string> FaultsIn(const LogCatcher& log) {
  std::vector<std::string> faults = log.Problems();
  std::erase(faults, "call C2G_GetPlayerFightInfo 找不到这位玩家");
  return faults;
}

void SendBack(CarelessPlayer& player, int levelId) {
  if (player.FindsTheHall() && !Application::IsQuitting()) StartLevel({levelId});
}

void LiveCarelessly(int seed, int levelId, int inputs) {
  SeedRandom(seed);
  const LogCatcher log;
  BeginWithEverythingOpen();
  if (levelId != kInTheHall) StartLevel({levelId});
  CarelessPlayer player(seed);
  for (; inputs > 0 && !Application::IsQuitting() && FaultsIn(log).empty(); --inputs) {
    player.Act();
    if (levelId != kInTheHall && !traveller::IsInLevel()) SendBack(player, levelId);
  }
  EXPECT_TRUE(!FaultsIn(log).empty() || player.FindsTheHall());
  EXPECT_THAT(FaultsIn(log), testing::IsEmpty());
  if (testing::Test::HasFailure())
    SavePicture(std::filesystem::temp_directory_path() / fmt::format("careless-{}.png", seed));
}

class Careless : public testing::TestWithParam<int> {};

// The long form makes 100,000 inputs in all.
TEST_P(Careless, DoesNoHarm) {
  const int levelId = GetParam();
  const int lives = (IsLongRun() ? 10 : 1) * (levelId == kInTheHall ? 8 : 1), inputs = IsLongRun() ? 500 : 120;
  for (int seed = levelId * 100; seed < levelId * 100 + lives; ++seed) {
    if (!RunInOwnProcess([&] { LiveCarelessly(seed, levelId, inputs); })) FAIL() << "with seed " << seed;
  }
}

INSTANTIATE_TEST_SUITE_P(Hall, Careless, testing::Values(kInTheHall));
INSTANTIATE_TEST_SUITE_P(Level, Careless, testing::ValuesIn(kLevelOfEachMode), testing::PrintToStringParamName());

size_t BytesInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

// The first round of the modes loads what each of them needs.
TEST(ComingAndGoing, LeavesNothingBehind) {
  constexpr size_t kSlack = 64 << 10;
  BeginWithEverythingOpen();
  const auto playEachMode = [] {
    for (const int levelId : kLevelOfEachMode) {
      SeedRandom(1);
      StartLevel({levelId});
      CarelessPlayer player(1);
      player.Attend(400);
      ASSERT_TRUE(player.FindsTheHall());
    }
  };
  playEachMode();
  const size_t afterFirstRound = BytesInUse();
  for (int round = 0; round < (IsLongRun() ? 4 : 1); ++round) playEachMode();
  EXPECT_LT(BytesInUse(), afterFirstRound + kSlack);
}

}  // namespace
}  // namespace ember
