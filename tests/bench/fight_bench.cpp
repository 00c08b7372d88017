// What a fight of real units costs without pictures, and whether that is within what the game may spend.
// Armies grow in two ways. A wider one fights the same fight along a longer front, so its cost shows whether anything
// grows faster than the units. A deeper one presses on the same front: more of it is still pushing forward, through a
// denser crowd, and it is walking among neighbours that costs.
#include <algorithm>

#include "engine/object/scene.h"
#include "engine/time/clock.h"
#include "tests/bench/thread_time.h"
#include "tests/game/battle/combat/army.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kSeed = 7;
constexpr int kRuns = 5;
constexpr int kRowsOfAWideArmy = 5;
constexpr int kMeasuredSteps = 180;

enum class Growth { Wider, Deeper };

// Close fighters in front, then archers, casters and a hero.
FightScene& BeginWith(int units, Growth growth) {
  const int side = units / 2;
  const int far = side / 5;
  const std::string army = fmt::format("1001*{}@3,1002*{}@3,5004*{}@3,101@3", side - 2 * far - 1, far, far);
  return BeginFight(army, army, kSeed, false, growth == Growth::Wider ? side / kRowsOfAWideArmy : kRowLength);
}

bool Walks(Ref<StatusC> unit) { return unit->myAniType == AniStatus::move; }

bool IsInMelee(Ref<StatusC> unit) {
  return unit->totalHData.AtkRange <= kRangedAbove && unit->myAniType == AniStatus::atk;
}

struct Cost {
  double milliseconds = 1e9;  // a step
  double listed = 0, walking = 0;
};

// The three seconds after the fronts have met. The fight is the same in every run, so the quickest run counts.
Cost Measure(int units, Growth growth) {
  Cost least;
  for (int run = 0; run < kRuns; ++run) {
    FightScene& scene = BeginWith(units, growth);
    RunUntil([&] { return std::ranges::any_of(scene.allLeftUnits, IsInMelee); });
    Cost cost{0};
    for (int step = 0; step < kMeasuredSteps; ++step) {
      cost.milliseconds += MillisecondsOf([] { RunFrames(); }) / kMeasuredSteps;
      const UnitList listed = scene.ListedUnits();
      cost.listed += 1.0 * listed.size() / kMeasuredSteps;
      cost.walking += 1.0 * std::ranges::count_if(listed, Walks) / kMeasuredSteps;
    }
    if (cost.milliseconds < least.milliseconds) least = cost;
  }
  return least;
}

void PrintTable(std::string_view title, Growth growth) {
  fmt::print("{}\nunits  alive  walking  ms a step  against half as many\n", title);
  double before = 0;
  for (const int units : {50, 100, 200, 400}) {
    const Cost cost = Measure(units, growth);
    fmt::print("{:5} {:6.0f} {:8.0f} {:10.3f} {}\n", units, cost.listed, cost.walking, cost.milliseconds,
               before > 0 ? fmt::format("{:8.2f}", cost.milliseconds / before) : "");
    before = cost.milliseconds;
  }
}

double TimesRealTime(int units) {
  FightScene& scene = BeginWith(units, Growth::Deeper);
  float seconds = 0;
  const double time = MillisecondsOf([&] { seconds = FightToEnd(scene, 180); });
  return seconds * 1000 / time;
}

}  // namespace
}  // namespace ember

int main() {
  using namespace ember;
  Clock::DriveByHand(kTestCalendar);
  PrintTable("Five rows, ever longer (twice the units should cost about twice the time)", Growth::Wider);
  PrintTable("Rows of 15, ever more (200 units may take 3 ms)", Growth::Deeper);
  fmt::print("30 against 30 run {:.0f} times as fast as real time (at least 20)\n", TimesRealTime(60));
  DestroyAllObjects();
}
