// A careless player presses, drags and types at random, in the hall and in a level of every mode. Nothing may crash or
// log a fault, and there must always be a way back to the hall.
#include <gmock/gmock.h>
#include <malloc.h>

#include "engine/app/application.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/picture.h"
#include "engine/ui/sight.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/peer.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/level_player.h"
#include "tests/play/traveller/ways.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using traveller::CanPress;

constexpr int kInTheHall = 0;
constexpr int kLevelOfEachMode[] = {16, 34, 201, 301, 403, 503, 603, 703, 801, 901, 931, 941};
constexpr int kMostStepsToTheHall = 600;
constexpr Key kKeys[] = {Key::Escape, Key::Enter, Key::Space, Key::Tab, Key::Q, Key::W, Key::E, Key::A, Key::Digit1};
// The likeliest ways out first.
constexpr std::string_view kWaysOut[] = {"PassBtn",        "couniteBtn", "giveUpObj", "fangqi_Button",
                                         "ParuseGame_Btn", "QUXIAOBtn",  "CloseBtn"};

class CarelessPlayer {
 public:
  explicit CarelessPlayer(int seed) : dice_(seed) {}

  void Act() {
    const int roll = dice_.Int(0, 100);
    if (roll < 62) {
      TapPoint(PointOfSomething());
    } else if (roll < 68) {
      const Vec2 point = PointOfSomething();
      for (int presses = 0; presses < 3; ++presses) TapPoint(point);
    } else if (roll < 73) {
      TapPoint(AnyPoint());
    } else if (roll < 84) {
      const Vec2 from = dice_.Int(0, 2) ? PointOfSomething() : AnyPoint();
      DragPointer(from, AnyPoint(), dice_.Int(0, 30));
    } else if (roll < 88) {
      TapKey(kKeys[dice_.Int(0, std::size(kKeys))]);
    } else {
      Attend(dice_.Int(0, 200));
    }
  }

  bool FindsTheHall() {
    for (int steps = 0; steps < kMostStepsToTheHall && !Application::IsQuitting(); ++steps) {
      if (CanPress("MainPanel/migongBtn")) return true;
      const auto way = std::ranges::find_if(kWaysOut, CanPress);
      way != std::end(kWaysOut) && dice_.Int(0, 4) > 0 ? TapWidget(*way) : Act();
      PlayFrames(10);
    }
    return Application::IsQuitting();
  }

 private:
  Vec2 AnyPoint() { return Vec2{dice_.Float(0, 1), dice_.Float(0, 1)} * CanvasSize(); }

  // Of what a press would reach.
  Vec2 PointOfSomething() {
    std::vector<Vec2> points;
    for (const Shown& shown : ShownOnCanvases()) {
      const Object& object = shown.drawable->Owner();
      if (shown.hitable && object.Get<GestureListener>()) points.push_back(SeenBox(object).Center());
    }
    while (!points.empty()) {
      const auto point = points.begin() + dice_.Int(0, std::ssize(points));
      const Ref<Object> hit = TopHitAt(*point);
      if (hit && SeenBox(*hit).Size().x < CanvasSize().x) return *point;
      points.erase(point);
    }
    return AnyPoint();
  }

  // For a moment he plays as one should, so that levels get on.
  void Attend(int frames) {
    for (; frames > 0 && !Application::IsQuitting(); --frames) {
      attentive_.Step();
      PlayFrames();
    }
  }

  Dice dice_;
  LevelPlayer attentive_{PlayStyle::Plain};
};

void BeginAsVeteran() {
  OpenStartScene();
  LogInVeteran();
  SwitchOnPeer();
  JoinPeersArena();
  GivePlayerABoard();
}

// The stand-in peer ranks more players than it knows, and refuses a look at their armies.
std::vector<std::string> FaultsIn(const LogCatcher& log) {
  std::vector<std::string> faults = log.Problems();
  std::erase(faults, "call C2G_GetPlayerFightInfo 找不到这位玩家");
  return faults;
}

void LiveCarelessly(int seed, int levelId, int inputs) {
  const std::filesystem::path folder = MakeScratchFolder();
  const AtExit tidy([&] { std::filesystem::remove_all(folder); });
  setenv("EMBERVEIL_DATA", folder.c_str(), true);
  SeedRandom(seed);
  const LogCatcher log;
  BeginAsVeteran();
  if (levelId != kInTheHall) StartLevel({levelId});
  CarelessPlayer player(seed);
  for (; inputs > 0 && !Application::IsQuitting() && FaultsIn(log).empty(); --inputs) player.Act();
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
  constexpr size_t kSlack = 1 << 20;
  BeginAsVeteran();
  const auto playEachMode = [] {
    for (const int levelId : kLevelOfEachMode) {
      SeedRandom(1);
      StartLevel({levelId});
      LevelPlayer player(PlayStyle::Plain);
      for (int frame = 0; frame < 400; ++frame, PlayFrames()) player.Step();
      ASSERT_TRUE(CarelessPlayer(1).FindsTheHall());
    }
  };
  playEachMode();
  const size_t afterFirstRound = BytesInUse();
  for (int round = 0; round < (IsLongRun() ? 4 : 1); ++round) playEachMode();
  EXPECT_LT(BytesInUse(), afterFirstRound + kSlack);
}

}  // namespace
}  // namespace ember
