// What a year's battle costs in a real level, without pictures: the longest frame of its start, with 200 soldiers on
// the board and five groups of 20 enemies, and the busiest second of the fight.
#include "engine/base/files.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/level/units/board_army.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kStepsOfSecond = 60;
constexpr int kSecondsFought = 10;

double Frame() {
  return MillisecondsOf([] { RunFrames(); });
}

// The start covers entering the battle, the frames until the armies are ready and three more. Each
// step figure is the mean of one second's 60 frames, and the highest of these is printed. The
// fight is ended so that the next year can begin in the same process.
void MeasureYear(std::string_view title) {
  double longest = MillisecondsOf(EnterBattle);
  while (!Armies().BattleReadyComplete) longest = std::max(longest, Frame());
  const size_t units = Battle().ListedUnits().size();
  for (int i = 0; i < 3; ++i) longest = std::max(longest, Frame());

  double busiest = 0;
  // Stops early once no unit is left on the right, as an empty board would tell nothing.
  for (int second = 0; second < kSecondsFought && !Battle().allRightUnits.empty(); ++second) {
    busiest = std::max(busiest, MillisecondsOf([] { RunFrames(kStepsOfSecond); }) / kStepsOfSecond);
  }
  fmt::print("{:<42}{:>6}{:>10.1f}{:>10.2f}\n", title, units, longest, busiest);
  EndFight();
}

void Measure(int soldiersOnCell, std::string_view firstYear, std::string_view secondYear) {
  EnterHall();
  StartLevel({.id = 13, .years = "1|1|1"});
  Battle().showsPictures = false;
  SetYear(1);
  Armies().TroopLib.troops.assign(3, "3001+20|4001+20|5004+20|6001+20|7001+20");
  PutHero(1, 2);
  // Ten cells are filled, so 20 soldiers on each make 200 and 10 make 100.
  for (int y = 0; y < 5; ++y) {
    PutTroop(3, y, 1001, soldiersOnCell);
    PutTroop(2, y, 2001, soldiersOnCell);
  }
  MeasureYear(firstYear);
  // Runs in the process of the first year, so it finds the pools already filled.
  MeasureYear(secondYear);
  std::fflush(stdout);
}

}  // namespace

void RunBench(BenchArguments) {
  fmt::print("{:<42}{:>6}{:>10}{:>10}\n", "Milliseconds", "units", "start", "a step");
  std::fflush(stdout);
  // A process of its own gives each run empty pools, and removing the data folder keeps one run's
  // files from the next.
  const auto life = [](int soldiersOnCell, std::string_view firstYear, std::string_view secondYear) {
    RunInOwnProcess([&] { Measure(soldiersOnCell, firstYear, secondYear); });
    std::filesystem::remove_all(DataFolder());
  };
  life(20, "empty pools (the start may take 33)", "a year later (16)");
  life(10, "half the soldiers (a step may take 1.5)", "a year later");
}

}  // namespace ember
