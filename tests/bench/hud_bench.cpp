// What a level's HUD costs without drawing. Its budget is 30 ms to be made, a millisecond for a whole frame of the card
// phase, and 0.3 ms more for a frame in which 200 units hit and are hit while the meter is open.
#include <benchmark/benchmark.h>

#include "engine/store/template.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/damage_statistic_panel.h"
#include "tests/bench/bench.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/support/in_the_hall.h"

namespace {
size_t allocations = 0;
}

void* operator new(size_t size) {
  ++allocations;
  return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace ember {
namespace {

constexpr int kUnits = 200;
constexpr int kTroops[] = {1001, 2001, 3001, 4001, 5001, 6001};

// The first one, with the reading of its parts.
void MakeHud(benchmark::State& state) {
  AddTemplates(R"(<prefab name="WholeHud"><use part="LevelHud"/></prefab>)");
  Ref<Object> hud;
  for (auto _ : state) hud = Instantiate("WholeHud");
  Destroy(hud);

  SitDown({.id = 16});
  Battle().showsPictures = true;
  for (int i = 0; i < std::ssize(kTroops); ++i) Lay(fmt::format("1+{}", kTroops[i]), 1 + i % 3, 1 + i / 3 * 2);
  Hand().ShowBattleCard("1+1001|2+124|3+1|4+3|2+131");
  RunSeconds(3);
}

void FrameOfCardPhase(benchmark::State& state) {
  for (auto _ : state) RunFrames();
}

void FrameWithHitsInOpenMeter(benchmark::State& state) {
  DamageStatisticPanel& meter = *DamageMeter();
  meter.Show();
  meter.BeginBattleStatistics();
  size_t ofHits = 0;
  for (auto _ : state) {
    const size_t before = allocations;
    for (int i = 0; i < kUnits; ++i) {
      const Ref<StatusC> unit = UnitOn(1 + i % 3, 1 + i % 2 * 2);
      meter.RecordDamage(unit, 1 + i % 7, DamageType::PhysicalDamage);
      meter.RecordBearDamage(unit, 1);
    }
    ofHits += allocations - before;
    RunFrames();
  }
  state.counters["allocations_of_hits"] = static_cast<double>(ofHits);
}

// The later ones go on in the level that the first leaves.
BENCHMARK(MakeHud)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(FrameOfCardPhase)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameWithHitsInOpenMeter)->Unit(benchmark::kMillisecond);

}  // namespace

void RunBench(BenchArguments) {
  EnterHall();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
