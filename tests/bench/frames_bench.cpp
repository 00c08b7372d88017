// The whole game drawn in software at 1920 by 1080, without a display: what its frames cost, and its peak of memory.
//   bench_frames [hall] [fight] [crowd] [result] [screens] [level] [memory]     without a name, all of them
#include <SDL.h>
#include <sys/resource.h>

#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/object/scene.h"
#include "engine/ui/button.h"
#include "game/hud/result/game_over_screen.h"
#include "tests/bench/bench.h"
#include "tests/bench/thread_time.h"
#include "tests/game/level/units/board_army.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/level_player.h"
#include "tests/play/traveller/errands.h"
#include "tests/play/traveller/outings.h"
#include "tests/play/traveller/ways.h"
#include "tests/play/words.h"

namespace ember {
namespace {

constexpr int kFramesOfAFight = 8 * 60;
constexpr std::string_view kHubButtons[] = {"migongBtn", "troopsBtn",       "baokuBtn", "changeHead", "mailBtn",
                                            "TaskBtn",   "settingBtn",      "wanfaBtn", "huodongBtn", "skillBtn",
                                            "HeroBtn",   "TroopsUniverBtn", "ArmsBtn"};

Renderer& TheRenderer() {
  // Made on the first call and kept until the process ends, so SDL must be initialized by then.
  // The hint can also come from the environment as SDL_RENDER_DRIVER; if it is set,
  // MakeCardRenderer takes the place of SDL's software renderer.
  static SDL_Window* const window = SDL_CreateWindow("", 0, 0, 1920, 1080, 0);
  static Renderer renderer(SDL_GetHint(SDL_HINT_RENDER_DRIVER) ? MakeCardRenderer(window)
                                                               : SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE));
  return renderer;
}

void ShowFrame() {
  RunFrames();
  if (TheRenderer().DrawFrame()) TheRenderer().Present();
}

// Asks goesOn before each frame, with the number of frames done so far. What goesOn itself does,
// such as a click or a player's move, is not in the times. It must allow at least two frames,
// since the first is dropped and the figures need one.
void MeasureFrames(std::string_view title, const std::function<bool(size_t frame)>& goesOn) {
  std::vector<double> times;
  while (goesOn(times.size())) times.push_back(MillisecondsOf(ShowFrame));
  times.erase(times.begin());  // it has drawn what was not drawn before
  std::ranges::sort(times);
  // Of 600 frames 599 remain, and index 599 * 99 / 100 = 593 is the sixth longest. With 100 or
  // fewer the index is the last, so the 99 % column equals the longest.
  fmt::print("{:<34}{:>8.1f}{:>8.1f}{:>8.1f}\n", title, std::reduce(times.begin(), times.end()) / std::ssize(times),
             times[times.size() * 99 / 100], times.back());
}

void IdleHall() {
  EnterHall();
  MeasureFrames("the idle hall", [](size_t frame) { return frame < 600; });
}

void BeginFight(int unitsOnCell) {
  EnterHall();
  StartLevel({.id = 13, .years = "1|1|1"});
  SetYear(1);
  Armies().TroopLib.troops.assign(3, fmt::format("3001+{0}|4001+{0}|5004+{0}|6001+{0}|7001+{0}", unitsOnCell));
  PutHero(1, 2);
  for (int y = 0; y < 5; ++y) PutTroop(3, y, y % 2 ? 2001 : 1001, unitsOnCell);
  BeginBattle();
}

void Fight(int unitsOnCell) {
  BeginFight(unitsOnCell);
  // The title is made before the first frame, so it tells the number of units at the start.
  MeasureFrames(fmt::format("a fight of {} units", Battle().ListedUnits().size()),
                [](size_t frame) { return frame < kFramesOfAFight; });
}

void IdleResult() {
  BeginFight(6);
  UIGameOverScreen::Instance->EndShow(true);
  // The way in passes unmeasured, so that the figures are of the settled screen.
  RunSeconds(5);
  MeasureFrames("the idle result", [](size_t frame) { return frame < 600; });
}

void ShowHallOfVeteran() {
  OpenStartScene();
  LogInVeteran();
  // Draws the hall beforehand, so that its first drawing is not charged to what is measured next.
  for (int frame = 0; frame < 60; ++frame) ShowFrame();
}

// Each for the first time, and the way back.
void ScreensOfTheHall() {
  ShowHallOfVeteran();
  const auto press = [](std::string_view button) { WidgetNamed(button)->Get<Button>()->Click(); };
  for (const std::string_view button : kHubButtons) {
    MeasureFrames(fmt::format("the screen of {}", button), [&](size_t frame) {
      // Frame 0 is the one that MeasureFrames drops, so the press waits for frame 1 and the first
      // drawing of the screen counts. It stays open for 59 frames, and the last 30 show the way
      // back.
      if (frame == 1) press(fmt::format("MainPanel/{}", button));
      if (frame == 60) press("CloseBtn");
      return frame < 90;
    });
  }
}

void WholeLevel(int levelId) {
  ShowHallOfVeteran();  // its memory serves the level again
  StartLevel({levelId});
  LevelPlayer player(PlayStyle::Keen);
  MeasureFrames(fmt::format("level {} from start to result", levelId), [&](size_t) {
    player.Step();
    return !HasLevelEnded();
  });
}

// Draws every tenth frame, which reads the same pages as drawing all.
struct Onlooker : Component {
  void LateStep() override {
    if (++frames % 10 == 0) TheRenderer().DrawFrame();
  }
  int frames = 0;
};

void FirstChapter() {
  Playthrough play{.game = Playthrough::Game::QuitAsExpected, .isGuided = true};
  PlayWord(play, std::array<std::string, 1>{"start"});
  KeepAcrossScenes(Object::Make("Onlooker")->Add<Onlooker>()->Owner());
  traveller::EnterTheGame();
  for (int levelId = 11; levelId <= 16; ++levelId) {
    do {
      // In a do-while, continue goes to the condition: when a level is already open, it is played
      // without the errands. The same level is repeated until PlayCampaignLevel gives true.
      if (traveller::IsInLevel()) continue;
      traveller::ClaimWhatIsDue();
      traveller::StrengthenTheArmy();
    } while (!traveller::PlayCampaignLevel(levelId));
  }
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives ru_maxrss in KiB, so 500000 is printed as 512 MB.
  fmt::print("peak memory over the first chapter: {} MB\n", usage.ru_maxrss * 1024 / 1'000'000);
}

struct Case {
  std::string_view name;
  void (*life)();
};
constexpr Case kCases[] = {{"hall", IdleHall},      {"fight", [] { Fight(6); }},   {"crowd", [] { Fight(20); }},
                           {"result", IdleResult},  {"screens", ScreensOfTheHall}, {"level", [] { WholeLevel(16); }},
                           {"memory", FirstChapter}};

void RunInNewGame(const Case& chosen) {
  const std::filesystem::path data = MakeScratchFolder();
  const bool wentWell = RunInOwnProcess([&] {
    // SDL chooses its video driver in SDL_Init, so the settings come before it. They are made in
    // the case's own process and do not reach the next one.
    setenv("EMBERVEIL_DATA", data.c_str(), true);
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("{}", SDL_GetError());
    SeedRandom(1);
    chosen.life();
  });
  // Removed before the verdict, so that a failed case leaves no folder behind.
  std::filesystem::remove_all(data);
  if (!wentWell) Fail("the case {} did not come to its end", chosen.name);
}

}  // namespace

void RunBench(BenchArguments arguments) {
  for (const std::string_view name : arguments) {
    // Names are checked before the first case runs, so a wrong one at the end does not first cost
    // the time of the others.
    if (std::ranges::count(kCases, name, &Case::name) == 0) Fail("there is no case {}", name);
  }
  fmt::print("{:<34}{:>8}{:>8}{:>8}\n", "Milliseconds a frame", "mean", "99 %", "longest");
  // Goes through the table, not the arguments: cases keep their order, and a name given twice runs
  // once.
  for (const Case& each : kCases) {
    if (arguments.empty() || std::ranges::count(arguments, each.name) > 0) RunInNewGame(each);
  }
}

}  // namespace ember
