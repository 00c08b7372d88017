// What a fight of real units costs without pictures, and whether that is within what the game may spend.
#include <algorithm>

#include "engine/object/scene.h"
#include "engine/time/clock.h"
#include "tests/bench/thread_time.h"
#include "tests/game/battle/combat/army.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kSeed = 7;
constexpr int kRuns = 3;

// Close fighters in front, then archers, casters and a hero.
FightScene& BeginWith(int units) {
  const int side = units / 2;
  const int far = side / 5;
  const std::string army = fmt::format("1001*{}@3,1002*{}@3,5004*{}@3,101@3", side - 2 * far - 1, far, far);
  return BeginFight(army, army, kSeed);
}

int Listed(const FightScene& scene) { return std::ssize(scene.allLeftUnits) + std::ssize(scene.allRightUnits); }

// From the first hit until a quarter has fallen. The fight is the same in every run, so the quickest run counts.
double MillisecondsAStep(int units) {
  double least = 1e9;
  for (int run = 0; run < kRuns; ++run) {
    FightScene& scene = BeginWith(units);
    RunUntil([&] { return std::ranges::any_of(scene.scores, [](auto& entry) { return entry.second.taken > 0; }); });
    int steps = 0;
    const double time = MillisecondsOf([&] {
      for (; Listed(scene) > units * 3 / 4; ++steps) RunFrames();
    });
    least = std::min(least, time / steps);
  }
  return least;
}

double TimesRealTime(int units) {
  FightScene& scene = BeginWith(units);
  float seconds = 0;
  const double time = MillisecondsOf([&] { seconds = FightToEnd(scene, 180); });
  return seconds * 1000 / time;
}

void PrintTable() {
  fmt::print("units  ms a step  against half as many   (200 units may take 3 ms)\n");
  double before = 0;
  for (const int units : {50, 100, 200, 400}) {
    const double step = MillisecondsAStep(units);
    fmt::print("{:5} {:10.3f} {}\n", units, step, before > 0 ? fmt::format("{:8.2f}", step / before) : "");
    before = step;
  }
  fmt::print("30 against 30 run {:.0f} times as fast as real time (at least 20)\n", TimesRealTime(60));
}

}  // namespace
}  // namespace ember

int main() {
  ember::Clock::DriveByHand(ember::kTestCalendar);
  ember::PrintTable();
  ember::DestroyAllObjects();
}
