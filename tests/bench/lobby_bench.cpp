// What the lobby costs: the way from the login button to the hub, a frame of hub and hall, and the pages they paint.
// Its budget is a second for the way, a millisecond for the frame, and 60 MB of pages that load in 150 ms; ten
// milliseconds for a panel or a tab, one for the dots, and thirty for a picture of the opening story in software.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <set>

#include "engine/draw/renderer.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "game/core/events.h"
#include "game/screens/login/login_screen.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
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
  SendEvent(UINotifEnum::OPEN_PLAYERGUIDE_PANEL);  // idle, as it lies over the hub in the game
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

void Dots(benchmark::State& state) {
  for (auto _ : state) SendEvent(UINotifEnum::UPDATE_MAIN_TIPS);
}

// The press and its frame, which lays the panel out.
void Panel(benchmark::State& state, const char* button, const char* panel) {
  const Ref<Button> control = WidgetNamed(button)->Get<Button>();
  const Ref<Object> root = WidgetNamed(panel);
  for (auto _ : state) {
    control->Click();
    RunFrames();
    root->SetActive(false);
  }
}

// From the daily missions to the achievements, the longest list, and back.
void TwoMissionTabs(benchmark::State& state) {
  SendEvent(UINotifEnum::OPEN_TASK_PANEL);
  RunFrames(3);
  const Ref<Object> tabs[] = {WidgetNamed("chengjiu_Toggle"), WidgetNamed("daily_Toggle")};
  for (auto _ : state) {
    for (const Ref<Object>& tab : tabs) {
      tab->Get<Toggle>()->Set(true);
      RunFrames();
    }
  }
  SendEvent(UINotifEnum::CLOSE_TASK_PANEL);
}

// Two pictures of each of its seconds.
void OpeningStoryInSoftware(benchmark::State& state) {
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, 1920, 1080, 32, SDL_PIXELFORMAT_RGB888), &SDL_FreeSurface);
  SDL_Renderer* const made = SDL_CreateSoftwareRenderer(surface.get());
  Renderer renderer(made);
  StepTimes times;
  for (auto _ : state) {
    SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, 1);
    for (size_t picture = 0; picture < 41; ++picture) {
      RunSeconds(0.5f);
      times.Note(picture, MillisecondsOf([&] { renderer.DrawFrame(), SDL_RenderFlush(made); }));
    }
    RunSeconds(1);
  }
  state.counters["mean_ms"] = times.Mean();
  state.counters["worst_ms"] = times.Worst();
}

// The later ones go on from the login.
BENCHMARK(LoginToHub)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(FrameWithoutDrawing)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameWithListOfQuads)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadPages)->ArgName("height")->Arg(1080)->Arg(1440)->Arg(2160)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(Dots)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Panel, SignIn, "SignBtn", "signPart")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Panel, Track, "RMBBtn", "RMBPart")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Panel, Portraits, "changeHead", "changeheadicon")->Unit(benchmark::kMillisecond);
BENCHMARK(TwoMissionTabs)->Unit(benchmark::kMillisecond);
BENCHMARK(OpeningStoryInSoftware)->Unit(benchmark::kMillisecond)->Iterations(2);

}  // namespace

void RunBench(BenchArguments) {
  StartGame();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
