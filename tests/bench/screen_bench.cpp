// What one frame of a screen costs at 1920 by 1080: bench_screen [NAME], the sample screen unless one is named.
// Needs no display: OpenGL runs on the driver "offscreen".
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/base/failure.h"
#include "engine/draw/renderer.h"
#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect.h"
#include "tests/bench/bench.h"
#include "tests/support/support.h"

namespace ember {
namespace {

enum class Work { Nothing, NextFrame, Whole };

void StepAndLayout(benchmark::State& state) {
  for (auto _ : state) RunFrames();
}

// A screen at rest lays nothing out. Here every widget is measured and placed anew in every frame.
void StepAndWholeLayout(benchmark::State& state) {
  const std::vector<Ref<Rect>> rects = Canvases().front()->Owner().GetAllBelow<Rect>();
  for (auto _ : state) {
    for (const Ref<Rect>& rect : rects) rect->ContentChanged();
    RunFrames();
  }
}

// The time ends where the calls are handed over: a graphics card works on by itself.
void Picture(benchmark::State& state, Uint32 kind, Work work) {
  const std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window(SDL_CreateWindow("", 0, 0, 1920, 1080, 0),
                                                                  &SDL_DestroyWindow);
  SDL_Renderer* made =
      kind == SDL_RENDERER_SOFTWARE ? SDL_CreateRenderer(window.get(), -1, kind) : MakeCardRenderer(window.get());
  if (!made) return state.SkipWithError(SDL_GetError());
  Renderer renderer(made);
  renderer.DrawFrame();
  for (auto _ : state) {
    state.PauseTiming();
    if (work != Work::Nothing) RunFrames();
    if (work == Work::Whole) {
      renderer.ReadPixels();  // waits for the last picture
      renderer.ForgetPicture();
    }
    state.ResumeTiming();
    renderer.DrawFrame();
    SDL_RenderFlush(made);
  }
}

BENCHMARK(StepAndLayout)->Unit(benchmark::kMillisecond);
BENCHMARK(StepAndWholeLayout)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Picture, Unchanged, SDL_RENDERER_SOFTWARE, Work::Nothing)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Picture, UnchangedOpenGl, SDL_RENDERER_ACCELERATED, Work::Nothing)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Picture, WhatMoved, SDL_RENDERER_SOFTWARE, Work::NextFrame)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Picture, Software, SDL_RENDERER_SOFTWARE, Work::Whole)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK_CAPTURE(Picture, OpenGl, SDL_RENDERER_ACCELERATED, Work::Whole)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);

}  // namespace

void RunBench(BenchArguments arguments) {
  setenv("SDL_VIDEODRIVER", "offscreen", true);
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("{}", SDL_GetError());
  if (!Instantiate(arguments.empty() ? "Sample" : arguments[0], {.parent = MakeCanvas("Canvas", 1)}))
    Fail("there is no such screen");
  RunSeconds(1);
  benchmark::RunSpecifiedBenchmarks();
  SDL_Quit();
}

}  // namespace ember
