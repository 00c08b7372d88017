// Plays whole levels with the real rules, without window and waiting: one line a seed, then the sum.
#include <fmt/core.h>

#include <cstdio>
#include <span>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/value_text.h"
#include "engine/draw/picture.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/play/level_player.h"
#include "tests/play/scales.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr const char* kUsage =
    "usage: level ID [--seeds 1-100] [--player plain|keen|devoted|lone] [--army \"101@5 1001@1 2001@1 6001@1\"] "
    "[--hard]\n"
    "                [--save FOLDER] [--pool 1] [--enemies 1.5] [--even] [--watch | --pictures FOLDER]";

// Four hours are 14400 seconds; PlaySeed gives up on an unwatched level that has not ended by
// then.
constexpr float kLongestLevel = 4 * 3600;
constexpr int kFramesBetweenPictures = 120;

struct Options {
  LevelWish level{0};
  int firstSeed = 1, lastSeed = 1;
  PlayStyle style = PlayStyle::Plain;
  std::string army;    // empty: that of a new player
  std::string save;    // a data folder, whose player plays in his place
  int pool = 0;        // of stratagems; 0: his own
  double enemies = 1;  // factor on their strength
  bool seeksEven = false;
  bool watch = false;
  std::string pictures;
};

Options ReadOptions(std::span<char*> words) {
  Options options;
  for (size_t i = 0; i < words.size(); ++i) {
    // The next word is read ahead and is empty behind the last one. Options without a value must
    // continue before the index moves on, or they would swallow their neighbour.
    const std::string word = words[i], value = i + 1 < words.size() ? words[i + 1] : "";
    if (word == "--watch" || word == "--even") {
      (word == "--watch" ? options.watch : options.seeksEven) = true;
      continue;
    }
    if (word == "--hard") {
      options.level.difficulty = 1;
      continue;
    }
    if (const std::optional<int> id = TryParseInt(word)) {
      options.level.id = *id;
      continue;
    }
    // What gets this far takes a value, so that word is skipped as well. An unknown option, or
    // --seeds without its range, ends in the usage text.
    ++i;
    if (word == "--seeds" && !value.empty()) {
      // "5-20" splits into 5 and 20, while a plain "7" has one part that is both front and back,
      // so just that seed is played.
      options.firstSeed = ParseInt(Split(value, '-').front());
      options.lastSeed = ParseInt(Split(value, '-').back());
    } else if (word == "--player") {
      options.style = Parsed<PlayStyle>(value);
    } else if (word == "--pool") {
      options.pool = ParseInt(value);
    } else if (word == "--enemies") {
      options.enemies = ParseDouble(value);
    } else if (word == "--army" || word == "--save" || word == "--pictures") {
      (word == "--army" ? options.army : word == "--save" ? options.save : options.pictures) = value;
    } else {
      Fail("{}", kUsage);
    }
  }
  // 0 marks that no ID was given, so it cannot serve as the ID of a level.
  if (options.level.id == 0) Fail("{}", kUsage);
  return options;
}

bool IsWon() { return HasLevelEnded() && Master().IsWon(); }

std::string Report(int seed, double seconds) {
  const GameManager& game = Game();
  size_t soldiers = 0;
  for (const Ref<MyGrid>& cell : game.gridSystem->GetActiveGrids())
    soldiers += cell->HoldsTroop() ? cell->Units.size() : 0;
  const int stars = game.firstStarConditionProgress.isMet + game.twoStarConditionProgress.isMet +
                    game.threeStarConditionProgress.isMet;
  // The conditions may be met in a lost level too, so the stars are shown as 0 unless it is won.
  return fmt::format("seed {}: {} in year {}, {} stars, {} soldiers, {} gold, {:.1f} s", seed, IsWon() ? "won" : "lost",
                     game.RealRound(), IsWon() ? stars : 0, soldiers, ThisRun().migongStone, seconds);
}

// The options come by value because the routine runs on after Begin has returned: a coroutine
// keeps a copy of such a parameter, but of a reference only the reference.
Routine PlayToTheEnd(Options options, int seed) {
  const double start = Clock::Time();
  LevelPlayer player(options.style);
  FightClock fights;
  for (int frame = 0; !HasLevelEnded(); ++frame) {
    player.Step();
    fights.Step();
    co_await NextFrame();
    // With 120 frames between pictures, frames 0, 120 and 240 of seed 7 become 7-000.png,
    // 7-001.png and 7-002.png.
    if (options.pictures.empty() || frame % kFramesBetweenPictures != 0) continue;
    SavePicture(std::filesystem::path(options.pictures) /
                fmt::format("{}-{:03}.png", seed, frame / kFramesBetweenPictures));
  }
  fmt::print("{}; fights of {}\n", Report(seed, Clock::Time() - start), fights.Text());
  // This empty file carries the result out of the process: WinsSeed looks for it in the scratch
  // folder. It has to be written before the application quits.
  if (IsWon()) WriteFile(DataFolder() / "won", "");
  Application::Quit();
}

void Begin(const Options& options, int seed) {
  options.save.empty() ? EnterHall() : ReturnToHall();
  if (!options.army.empty()) TakeArmy(options.army);
  if (options.pool != 0) TempDataSave::SavePlayerStratagemPoolId(options.pool);
  if (options.enemies != 1) ScaleEnemies(options.level.id, options.enemies);
  // Seeded after the hall and the army are set up and right before the level starts, so that
  // random numbers drawn by the setup do not shift those of the level.
  SeedRandom(seed);
  StartLevel(options.level);
  Battle().showsPictures = options.watch || !options.pictures.empty();
  ThisRun().StartRoutine(PlayToTheEnd(options, seed));
}

void PlaySeed(const Options& options, int seed) {
  Clock::DriveByHand(kTestCalendar);
  // Watched, the application runs its own loop and calls Begin from it, without a time limit.
  // Otherwise Begin comes first and RunUntil drives the frames until PlayToTheEnd quits.
  if (options.watch) {
    Application::Run({.title = "Level", .fixedStep = kFrameSeconds}, [&] { Begin(options, seed); });
    return;
  }
  Begin(options, seed);
  if (!RunUntil(&Application::IsQuitting, kLongestLevel)) Fail("it stays in the phase \"{}\"", PhaseName());
}

// In a process and a data folder of its own. None when it has failed.
std::optional<bool> WinsSeed(const Options& options, int seed) {
  const std::filesystem::path scratch = MakeScratchFolder();
  // The folder goes when this function is left, which is after the return value has been worked
  // out, so the search for the marker still finds it.
  const AtExit tidy([&] { std::filesystem::remove_all(scratch); });
  const bool endedWell = RunInOwnProcess([&] {
    if (!options.save.empty()) std::filesystem::copy(options.save, scratch);
    setenv("EMBERVEIL_DATA", scratch.c_str(), true);
    const LogCatcher log;
    PlaySeed(options, seed);
    // A logged problem fails the seed even when the level was won.
    if (!log.Problems().empty()) Fail("it has logged: {}", log.Problems().front());
  });
  return endedWell ? std::optional(std::filesystem::exists(scratch / "won")) : std::nullopt;
}

int Run(Options options) {
  int won = 0, failed = 0;
  EvenSearch search(options.enemies);
  for (int seed = options.firstSeed; seed <= options.lastSeed; ++seed) {
    if (options.seeksEven) {
      // The search names a factor, the seed is played with it, and Take hears the outcome. A
      // failed seed is not passed on, for it says nothing about strength.
      options.enemies = search.Factor();
      fmt::print("enemies {:.3f}, ", options.enemies);
      // This is the start of a line that the seed's own process completes with its report, so it
      // must be out before that process prints.
      std::fflush(stdout);
    }
    const std::optional<bool> wins = WinsSeed(options, seed);
    if (wins) search.Take(*wins);
    if (!wins) fmt::print("seed {}: failed\n", seed);
    won += wins.value_or(false);
    failed += !wins;
    std::fflush(stdout);
  }
  // Failed seeds count in the total: seeds 1-10 with 6 won and 1 failed give "won 6 of 10".
  fmt::print("level {}: won {} of {}\n", options.level.id, won, options.lastSeed - options.firstSeed + 1);
  if (options.seeksEven) fmt::print("it is even with enemies {:.2f}\n", search.Even());
  // A lost level is no failure. The exit code is 1 when a seed has failed, and main returns 2 when
  // an exception reaches it, as with wrong arguments.
  return failed > 0;
}

}  // namespace
}  // namespace ember

int main(int count, char** arguments) {
  try {
    return ember::Run(ember::ReadOptions({arguments + 1, arguments + count}));
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 2;
  }
}
