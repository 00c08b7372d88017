// What the lobby costs: the way from the login button to the hub, a frame of hub and hall, and the pages they paint.
// Its budget is a second for the way, a millisecond for the frame, and 60 MB of pages that load in 150 ms.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <set>

#include "engine/draw/renderer.h"
#include "engine/time/clock.h"
#include "game/records/login/login_screen.h"
#include "tests/game/support/started_game.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// The time is the work alone; `played_s` is how long the player waits at 60 frames a second.
void LoginToHub(benchmark::State& state) {
  const double start = Clock::RealTime();
  for (auto _ : state) {
    LoginView::CreateRole("阿烬");
    RunUntil([] { return IsScreenShown("MainPanel") && !IsScreenShown("LoadingPanel"); });
  }
  state.counters["played_s"] = Clock::RealTime() - start;
  RunSeconds(5);
}

void FrameWithoutDrawing(benchmark::State& state) {
  for (auto _ : state) RunFrames();
}

void FrameWithListOfQuads(benchmark::State& state) {
  Paint paint;
  for (auto _ : state) {
    RunFrames();
    paint.Clear();
    PaintFrame(paint);
  }
  state.counters["quads"] = static_cast<double>(paint.Quads().size());
}

// All that ten seconds of the hall paint from, in a window so many pixels high.
void LoadPages(benchmark::State& state) {
  std::set<std::pair<const Page*, int>> levels;
  for (int frame = 0; frame < 600; ++frame) {
    RunFrames();
    Paint paint;
    paint.software = false;
    PaintFrame(paint);
    for (const Quad& quad : paint.Quads()) {
      if (quad.page) levels.emplace(quad.page, LevelOf(quad, static_cast<float>(state.range()) / CanvasSize().y));
    }
  }
  size_t bytes = 0;
  for (auto _ : state) {
    for (const auto& [page, level] : levels) bytes += page->LevelPixels(level).size() * sizeof(uint32_t);
  }
  state.counters["MB"] = static_cast<double>(bytes) / 1e6;
  state.counters["pages"] = static_cast<double>(levels.size());
}

// The later ones go on from the login.
BENCHMARK(LoginToHub)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(FrameWithoutDrawing)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameWithListOfQuads)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadPages)->ArgName("height")->Arg(1080)->Arg(1440)->Arg(2160)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace ember

int main(int count, char** arguments) {
  using namespace ember;
  benchmark::Initialize(&count, arguments);
  const std::filesystem::path data = MakeScratchFolder();
  setenv("EMBERVEIL_DATA", data.c_str(), true);
  Clock::DriveByHand(kTestCalendar);
  StartGame();
  benchmark::RunSpecifiedBenchmarks();
  std::filesystem::remove_all(data);
}
