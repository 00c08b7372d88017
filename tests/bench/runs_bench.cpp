// What a run costs. Its budget is 20 ms for floor 30 with its objects, a millisecond for a run's save, 3 ms for a step
// of the endless field with 60 enemies, and no more memory after fifty visits to a level than after the third.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "game/level/cards/game_manager.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "tests/bench/bench.h"
#include "tests/game/level/runs/on_a_run.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"

namespace ember {
namespace {

void FloorWithItsObjects(benchmark::State& state) {
  StartLevel({203});
  ThisRun().migongFloor = 29;
  for (auto _ : state) TowerMap().CreateHuanjinByCurLevel();
}

void RunSave(benchmark::State& state) {
  for (auto _ : state) {
    ++ThisRun().migongStone;
    ThisRun().WuJinBattleEndSaveData();
  }
}

// Nobody falls.
void StepOfTheEndlessField(benchmark::State& state) {
  StartField({801});
  Map().SpawnBossMonster(Master().GetAllSpawnTrans(), 9, "7001|7002+5+1", true);
  const auto step = [] {
    for (const UnitList& side : {Allies(), Enemies()}) {
      for (const Ref<StatusC>& unit : side) unit->curHp = unit->totalHData.Hp = 1'000'000;
    }
    RunFrames();
  };
  for (int frame = 0; frame < 300; ++frame) step();
  for (auto _ : state) step();
  if (!Battle().IsFighting()) state.SkipWithError("the fight is over");
  state.counters["enemies"] = static_cast<double>(Enemies().size());
}

void HallLevelHall(benchmark::State& state) {
  int visits = 0;
  for (auto _ : state) {
    StartLevel({16});
    RunSeconds(1);
    Master().GiveUpLevel();
    AwaitHall();
    const struct mallinfo2 heap = mallinfo2();
    state.counters[++visits <= 3 ? "third_kb" : "last_kb"] = static_cast<double>(heap.uordblks + heap.hblkhd) / 1000;
  }
}

// Each goes on from the one before.
BENCHMARK(FloorWithItsObjects)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK(RunSave)->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(StepOfTheEndlessField)->Unit(benchmark::kMillisecond)->Iterations(600);
BENCHMARK(HallLevelHall)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace

void RunBench(BenchArguments) {
  OpenStartScene();
  LogInVeteran();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
