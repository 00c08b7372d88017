// What the board costs. Its budget is two seconds from setting out to the first card, 16 ms for the frame in which the
// first card of a kind is dropped, and a millisecond for a frame of the card phase with 25 full cells.
#include <benchmark/benchmark.h>

#include "engine/time/clock.h"
#include "game/hud/battle_card_ui.h"
#include "game/level/cards/play_card.h"
#include "tests/bench/bench.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/game/support/in_the_hall.h"

namespace ember {
namespace {

// The time is the work alone; `played_s` is how long the player waits at 60 frames a second.
void HallToFirstCard(benchmark::State& state) {
  const double start = Clock::RealTime();
  for (auto _ : state) StartLevel({});
  state.counters["played_s"] = Clock::RealTime() - start;
}

void FirstDrop(benchmark::State& state, const char* card, int x) {
  Hand().ShowBattleCard(fmt::format("{}|1+2001|1+6001|3+2", card));
  RunFrames(2);
  for (auto _ : state) {
    if (!PlayFromHand(*Hand().Cards().front(), Cell(x, 2))) state.SkipWithError("the card was refused");
    RunFrames();
  }
  RunFrames(2);
}

void FrameOfAFullBoard(benchmark::State& state) {
  for (const Ref<MyGrid>& cell : Board().AllGrids) {
    cell->Owner().SetActive(true);
    PlayCard({CardType::Troop, 1001}, *cell);
  }
  RunSeconds(3);
  for (auto _ : state) RunFrames();
}

// Each goes on from the one before.
BENCHMARK(HallToFirstCard)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(FirstDrop, hero, "0+101", 2)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(FirstDrop, troop, "1+1001", 1)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(FirstDrop, skill, "2+131", 1)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(FirstDrop, building, "3+1", 3)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(FrameOfAFullBoard)->Unit(benchmark::kMillisecond);

}  // namespace

void RunBench(BenchArguments) {
  EnterHall();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
