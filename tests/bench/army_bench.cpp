// What the formation, the hero screen and the skill book cost without drawing, with a full bag. Their budget is 100 ms
// for a first opening, 10 ms for another, for a tab and for a step to the next hero, and a millisecond for a frame.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "game/core/events.h"
#include "game/framework/ui_tools.h"
#include "tests/bench/bench.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr const char* kTabs[] = {"shengji_Toggle", "Dotter_Toggle", "Details_Toggle", "Equip_Toggle"};

Ref<Object> OfHeroScreen(std::string_view name) { return ScreenNamed("HeroPanel")->FindBelow(name); }

void OpenFormation() { SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, 1); }
void OpenSkillBook() { SendEvent(UINotifEnum::OPEN_SKILL_PANEL); }
void OpenHero() { SendEvent(UINotifEnum::OPEN_HERO_PANEL, 101); }
void OpenBag() {
  for (const char* tab : {"Details_Toggle", "Equip_Toggle"}) OfHeroScreen(tab)->Get<Toggle>()->Set(true);
}
void NextHero() { OfHeroScreen("Right_Button")->Get<Button>()->Click(); }
void Nothing() {}

// With the frames in which a template arrives and is laid out.
void First(benchmark::State& state, void (*action)()) {
  for (auto _ : state) {
    action();
    RunFrames(3);
  }
}

void Again(benchmark::State& state, void (*action)()) {
  for (auto _ : state) {
    action();
    RunFrames();
  }
}

void RoundOfAllHeroesAndTabs(benchmark::State& state) {
  for (auto _ : state) {
    for (size_t i = 0; i < Tables().GetHeroDataList().size(); ++i) {
      for (const char* tab : kTabs) OfHeroScreen(tab)->Get<Toggle>()->Set(true);
      NextHero();
      RunFrames();
    }
  }
  state.counters["heap_MB"] = static_cast<double>(mallinfo2().uordblks) / 1e6;
}

// Each goes on from the one before.
BENCHMARK_CAPTURE(First, Formation, OpenFormation)->Iterations(1);
BENCHMARK_CAPTURE(Again, Formation, OpenFormation);
BENCHMARK_CAPTURE(First, SkillBook, OpenSkillBook)->Iterations(1);
BENCHMARK_CAPTURE(Again, SkillBook, OpenSkillBook);
BENCHMARK_CAPTURE(First, Hero, OpenHero)->Iterations(1);
BENCHMARK_CAPTURE(Again, Hero, OpenHero);
BENCHMARK_CAPTURE(First, Bag, OpenBag)->Iterations(1);
BENCHMARK_CAPTURE(Again, Bag, OpenBag);
BENCHMARK_CAPTURE(Again, Frame, Nothing);
BENCHMARK_CAPTURE(Again, NextHero, NextHero);
BENCHMARK(RoundOfAllHeroesAndTabs)->Iterations(1)->Repetitions(3);

}  // namespace

void RunBench(BenchArguments) {
  benchmark::SetDefaultTimeUnit(benchmark::kMillisecond);
  StartGame();
  LogInVeteran();
  Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(30, Tables().CreateOneEquipByBox(1, 1, 10)));
  FinishRequests();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
