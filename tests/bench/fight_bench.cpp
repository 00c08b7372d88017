// What a fight of real units costs without pictures, and whether that is within what the game may spend.
// Armies grow in two ways. A wider one fights the same fight along a longer front. A deeper one presses on the same
// front: its rear ranks are still walking up during the clash, and wait from then on.
// The busiest second says most about growth: a whole fight has a long, cheap end, and the worst step is the first one.
#include <algorithm>
#include <map>

#include "engine/object/scene.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/combat/army.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr std::array kSizes = {50, 100, 200, 400};
constexpr std::array kSeeds = {7, 8, 9};
constexpr int kRuns = 4;
constexpr int kRowsOfAWideArmy = 5;
constexpr size_t kStepsOfClash = 180;  // from the moment when the fronts meet
constexpr size_t kStepsOfSecond = 60;
constexpr float kLimit = 180;  // seconds

enum class Growth { Wider, Deeper };

// Close fighters in front, then archers, casters and a hero.
FightScene& BeginWith(int units, Growth growth, int seed) {
  const int side = units / 2;
  const int far = side / 5;
  const std::string army = fmt::format("1001*{}@3,1002*{}@3,5004*{}@3,101@3", side - 2 * far - 1, far, far);
  return BeginFight(army, army, seed, false, growth == Growth::Wider ? side / kRowsOfAWideArmy : kRowLength);
}

bool IsInMelee(Ref<StatusC> unit) {
  return unit->totalHData.AtkRange <= kRangedAbove && unit->myAniType == AniStatus::atk;
}

struct Fight {
  StepTimes times;
  size_t clashAt = 0;
  double unitSteps = 0;

  double BusiestSecond() const {
    double most = 0;
    for (size_t first = 0; first + kStepsOfSecond <= times.Count(); ++first) {
      most = std::max(most, times.Sum(first, kStepsOfSecond));
    }
    return most / kStepsOfSecond;
  }

  void Run(FightScene& scene) {
    clashAt = unitSteps = 0;
    for (size_t step = 0; scene.Result() == FightScene::Winner::Open && step * kFrameSeconds < kLimit; ++step) {
      times.Note(step, MillisecondsOf([] { RunFrames(); }));
      unitSteps += scene.allLeftUnits.size() + scene.allRightUnits.size();
      if (clashAt == 0 && std::ranges::any_of(scene.allLeftUnits, IsInMelee)) clashAt = step;
    }
  }
};

// Milliseconds a step, over the fights of one size. Who falls costs no more, so `allAlive` is the mean scaled up to the
// full number: it does not depend on how long the last few fight on.
struct Cost {
  double mean = 0, allAlive = 0, clash = 0, busiest = 0, worst = 0;
};

Cost CostOf(const std::map<int, Fight>& fights, int units) {
  Cost cost;
  for (const auto& [seed, fight] : fights) {
    cost.mean += fight.times.Mean() / fights.size();
    cost.allAlive += fight.times.Sum(0, fight.times.Count()) / fight.unitSteps * units / fights.size();
    cost.clash += fight.times.Sum(fight.clashAt, kStepsOfClash) / kStepsOfClash / fights.size();
    cost.busiest += fight.BusiestSecond() / fights.size();
    cost.worst = std::max(cost.worst, fight.times.Worst());
  }
  return cost;
}

void PrintTable(std::string_view title, Growth growth) {
  std::map<int, std::map<int, Fight>> fights;  // by size and seed
  // The sizes take turns, so that a busy minute of the machine does not fall on one of them.
  for (int run = 0; run < kRuns; ++run) {
    for (const int seed : kSeeds) {
      for (const int units : kSizes) fights[units][seed].Run(BeginWith(units, growth, seed));
    }
  }
  fmt::print("{}\nunits{:>15}{:>15}{:>15}{:>15}{:>15}\n", title, "whole fight", "if all alive", "clash",
             "busiest second", "worst step");
  Cost half;
  for (const int units : kSizes) {
    const Cost cost = CostOf(fights[units], units);
    fmt::print("{:5}", units);
    for (const auto column : {&Cost::mean, &Cost::allAlive, &Cost::clash, &Cost::busiest, &Cost::worst}) {
      fmt::print("{:9.3f} {:5}", cost.*column,
                 half.*column > 0 ? fmt::format("x{:.2f}", cost.*column / half.*column) : "");
    }
    fmt::print("\n");
    half = cost;
  }
}

double TimesRealTime(int units) {
  FightScene& scene = BeginWith(units, Growth::Deeper, kSeeds[0]);
  float seconds = 0;
  const double time = MillisecondsOf([&] { seconds = FightToEnd(scene, kLimit); });
  return seconds * 1000 / time;
}

}  // namespace

void RunBench(BenchArguments) {
  fmt::print("Milliseconds a step: 200 units may take 3, and twice the units about twice the time\n");
  PrintTable("Five rows, ever longer", Growth::Wider);
  PrintTable("Rows of 15, ever more", Growth::Deeper);
  fmt::print("30 against 30 run {:.0f} times as fast as real time (at least 20)\n", TimesRealTime(60));
  DestroyAllObjects();
}

}  // namespace ember
