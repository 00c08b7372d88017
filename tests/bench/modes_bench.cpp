// What the screens of the modes cost without drawing. The budget: a first opening 40 ms and later ones 3 ms, a ranking
// of 100 rows 15 ms, a full board in the viewer 10 ms.
#include <benchmark/benchmark.h>

#include "engine/ui/button.h"
#include "game/core/events.h"
#include "game/data/text_forms.h"
#include "tests/bench/bench.h"
#include "tests/game/support/peer.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UINotifEnum;

// With the frames in which the template arrives and is laid out.
void Opening(benchmark::State& state, EventName open, EventName close) {
  for (auto _ : state) {
    SendEvent(open);
    RunFrames(2);
    SendEvent(close);
  }
}

void RankingOf100(benchmark::State& state) {
  Records<HighPlayerData> entries;
  for (int place = 1; place <= 100; ++place)
    entries.push_back(New(HighPlayerData{"守灯人", 1, 900, place, place, "1"}));
  Player().SetPvpHighPlayerDataListDict(entries);
  SendEvent(OPEN_PVP_PANEL);
  for (auto _ : state) {
    SendEvent(PVP_PAIHANGBANG_SHOW, 7);
    RunFrames();
  }
}

void FullBoard(benchmark::State& state) {
  std::string board = "PVPV3";
  for (int cell = 0; cell < 25; ++cell) {
    board += fmt::format("|2+{}+{},{}+5#90+9+9+0+0+1+0+1#", 1001 + cell % 5 * 1000 + cell / 5, cell % 5, cell / 5);
  }
  Player().CreateFormationData(kArenaSnapshot, board);
  const Ref<Button> open = WidgetNamed("SeeInfo_Btn")->Get<Button>();
  for (auto _ : state) {
    open->Click();
    RunFrames();
  }
}

// The later ones go on from the earlier.
BENCHMARK_CAPTURE(Opening, FirstPlayModes, OPEN_WANFA_PANEL, CLOSE_WANFA_PANEL)->Iterations(1);
BENCHMARK_CAPTURE(Opening, PlayModes, OPEN_WANFA_PANEL, CLOSE_WANFA_PANEL);
BENCHMARK_CAPTURE(Opening, FirstEvents, OPEN_HUODONG_PANEL, CLOSE_HUODONG_PANEL)->Iterations(1);
BENCHMARK_CAPTURE(Opening, Events, OPEN_HUODONG_PANEL, CLOSE_HUODONG_PANEL);
BENCHMARK_CAPTURE(Opening, FirstArena, OPEN_PVP_PANEL, CLOSE_PVP_PANEL)->Iterations(1);
BENCHMARK_CAPTURE(Opening, Arena, OPEN_PVP_PANEL, CLOSE_PVP_PANEL);
BENCHMARK(RankingOf100)->Iterations(1);
BENCHMARK(FullBoard)->Iterations(1);

}  // namespace

void RunBench(BenchArguments) {
  benchmark::SetDefaultTimeUnit(benchmark::kMillisecond);
  StartGame();
  LogInVeteran();
  SwitchOnPeer();
  JoinPeersArena();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
