// The fight runner: two armies from the command line fight in the scene "Fight", and the result is printed. The same
// line gives the same output in every build.
#include <fmt/core.h>

#include <span>
#include <string>
#include <vector>

#include "engine/app/application.h"
#include "engine/base/number.h"
#include "engine/draw/picture.h"
#include "engine/object/scene.h"
#include "engine/sound/source.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"
#include "tests/game/combat/army.h"
#include "tests/game/combat/fight_view.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr const char* kUsage =
    "usage: fight LEFT RIGHT [--seed N] [--limit SECONDS] [--watch | --pictures FOLDER] [--wide]\n"
    "An army reads creature*count@level, several joined by commas: \"1001*20@3,101*1@5\"";

constexpr float kPicturePeriod = 0.5f;

struct Options {
  std::vector<std::string> armies;
  int seed = 1;
  float limit = 180;
  bool watch = false;
  bool wide = false;
  std::string pictures;  // a folder, for two pictures a second
};

Options ReadOptions(std::span<char*> words) {
  Options options;
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string word = words[i];
    // An option without its value, such as a closing "--seed", matches none of the branches that
    // need one and ends in the usage message, as an unknown option does.
    const bool hasValue = i + 1 < words.size();
    if (word == "--seed" && hasValue) {
      options.seed = ParseInt(words[++i]);
    } else if (word == "--limit" && hasValue) {
      options.limit = ParseFloat(words[++i]);
    } else if (word == "--pictures" && hasValue) {
      options.pictures = words[++i];
    } else if (word == "--watch") {
      options.watch = true;
    } else if (word == "--wide") {
      options.wide = true;
    } else if (word.starts_with("-")) {
      Fail("{}", kUsage);
    } else {
      options.armies.push_back(word);
    }
  }
  if (options.armies.size() != 2) Fail("{}", kUsage);
  return options;
}

// The field is dressed only for a fight that is watched or pictured; a plain run goes without.
FightScene& Begin(const Options& options, bool isSeen) {
  if (options.wide) Application::SetWindowSize({2340, 1080});
  FightScene& scene = BeginFight(options.armies[0], options.armies[1], options.seed, isSeen);
  if (isSeen) DressField();
  return scene;
}

Routine ReportAndQuit(Ref<FightScene> scene, float limit) {
  const double start = Clock::Time();
  // Half a frame of slack absorbs rounding: when the summed frame times come to a hair under the
  // limit, the fight does not get one frame more.
  while (scene->Result() == FightScene::Winner::Open && Clock::Time() - start < limit - kFrameSeconds / 2) {
    co_await NextFrame();
    // Waiting for the end of the frame as well means that the result is read after the frame's
    // work, not in the middle of it.
    co_await EndOfFrame();
  }
  fmt::print("{}", FightReport(*scene, static_cast<float>(Clock::Time() - start)));
  // Leaves the end of the fight on the screen for two seconds before the window closes.
  co_await Seconds(2);
  Application::Quit();
}

// With a data folder of its own, since the player's game may be running.
int Watch(const Options& options) {
  const std::filesystem::path scratch = MakeScratchFolder();
  // Runs when Watch returns, after the application has ended, so the folder outlives its use.
  const AtExit tidy([&] { std::filesystem::remove_all(scratch); });
  setenv("EMBERVEIL_DATA", scratch.c_str(), true);
  return Application::Run({.title = "Fight", .fixedStep = kFrameSeconds}, [&] {
    FightScene& scene = Begin(options, true);
    SoundSource& music = *Object::Make("Music")->Add<SoundSource>();
    music.loop = true;
    music.Play("inbattle");
    scene.StartRoutine(ReportAndQuit(scene, options.limit));
  });
}

// A picture is saved before each stretch, so 000.png shows the start and the last one the end.
// With a limit of 1 and no winner, two stretches of 0.5 are fought and a third gives 0: three
// pictures, and 1 second returned.
float FightInPictures(FightScene& scene, const Options& options) {
  float seconds = 0;
  for (int number = 0;; ++number) {
    SavePicture(std::filesystem::path(options.pictures) / fmt::format("{:03}.png", number));
    const float fought = FightToEnd(scene, std::min(kPicturePeriod, options.limit - seconds));
    // The only way out of the loop: no time passes once the fight is decided or the limit is used
    // up.
    if (fought == 0) return seconds;
    seconds += fought;
  }
}

int Run(const Options& options) {
  // Must come before the scene is made: from here on time moves by frames and starts at a fixed
  // date, so the result does not hang on the real clock.
  Clock::DriveByHand(kTestCalendar);
  // Watch makes its scene inside the application's start, so it has to branch off before Begin is
  // called here.
  if (options.watch) return Watch(options);
  const bool isSeen = !options.pictures.empty();
  FightScene& scene = Begin(options, isSeen);
  const float seconds = isSeen ? FightInPictures(scene, options) : FightToEnd(scene, options.limit);
  fmt::print("{}", FightReport(scene, seconds));
  DestroyAllObjects();
  return 0;
}

}  // namespace
}  // namespace ember

// The first argument is the program's own name and is skipped. Failures, the usage message among
// them, go to the error stream with exit code 2; a fight without a window gives 0 whoever wins.
int main(int count, char** arguments) {
  try {
    return ember::Run(ember::ReadOptions({arguments + 1, arguments + count}));
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 2;
  }
}
