/*
 * Splits a scenario at the words that start a game and plays each such life in a copy of the
 * process, the whole once for each width. A life inherits the state from its parent's memory and
 * hands it back as JSON in the scratch folder. Another file there holds the number of the line
 * being played, so that the parent can tell where a life crashed. Exceptions and unannounced log
 * entries gather as faults while a line is played and are printed with it.
 */
#include "tests/play/scenario.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/store/json.h"
#include "engine/time/clock.h"
#include "tests/play/script.h"
#include "tests/play/words.h"

namespace ember {
namespace {

using Game = Playthrough::Game;
using Lines = std::span<const ScenarioLine>;

constexpr double kSecondsBetweenLives = 5;

bool BeginsLife(const ScenarioLine& line) {
  const ScenarioWord* const word = FindScenarioWord(line.pieces.front());
  return word && word->kind == ScenarioWord::Kind::Start;
}

// "size 1920 2340" has three pieces and so asks for two passes; the longest such line decides.
size_t CountPasses(Lines lines) {
  size_t passes = 1;
  for (const ScenarioLine& line : lines) {
    if (line.pieces.front() == "size") passes = std::max(passes, line.pieces.size() - 1);
  }
  return passes;
}

class ScenarioPass {
 public:
  ScenarioPass(std::string_view name, Playthrough play) : name_(name), play_(std::move(play)) {}
  ~ScenarioPass() { std::filesystem::remove_all(folder_); }

  bool Play(Lines lines) {
    for (auto first = lines.begin(); first != lines.end();) {
      // Searching from first + 1 keeps each part non-empty; lines ahead of the first start word
      // make a part without a game.
      const auto next = std::find_if(first + 1, lines.end(), BeginsLife);
      if (!PlayInOwnProcess({first, next})) return false;
      first = next;
    }
    for (const Playthrough::Announced& announced : play_.announced) {
      if (!announced.came) Report(lines.back(), fmt::format("by now \"{}\" was to be logged", announced.text));
    }
    return play_.failures == 0;
  }

 private:
  bool PlayInOwnProcess(Lines lines) {
    const bool survived = RunInOwnProcess([&] {
      PlayLife(lines);
      std::ofstream(folder_ / "playthrough") << WriteJson(play_);
    });
    if (survived) {
      ReadStrictJson(ReadFile(folder_ / "playthrough").value(), play_);
      return true;
    }
    const int number = ParseInt(ReadFile(folder_ / "line").value());
    Report(*std::ranges::find(lines, number, &ScenarioLine::number), "the game has crashed");
    return false;
  }

  void PlayLife(Lines lines) {
    setenv("EMBERVEIL_DATA", (folder_ / "data").c_str(), true);
    // The sign is POSIX's: CST-8 is eight hours ahead of UTC, whatever zone the machine is in.
    setenv("TZ", "CST-8", true);
    tzset();
    const LogSubscription log([this](const LogEntry& entry) { HearLog(entry); });
    for (const ScenarioLine& line : lines) During(line, [&] { PlayWord(play_, line.pieces); });
    // Ending belongs to the last line, which is blamed for what is logged or thrown meanwhile.
    if (play_.game != Game::NotStarted) During(lines.back(), [&] { EndLife(); });
  }

  void EndLife() {
    if (!play_.isCalendarSet) play_.calendar = Clock::Calendar() + kSecondsBetweenLives;
    if (play_.game != Game::Running) return;
    const bool byItself = Application::IsQuitting();
    Application::End();
    if (!byItself) return;
    play_.game = Game::Quit;
    Fail("the game has quit by itself, and no line says ended");
  }

  void During(const ScenarioLine& line, const std::function<void()>& work) {
    // The temporary stream closes before the work begins, so the number is written even if the
    // work kills the process.
    std::ofstream(folder_ / "line") << line.number;
    try {
      work();
    } catch (const std::exception& failure) {
      faults_.push_back(failure.what());
    }
    if (!faults_.empty()) Report(line, Join(std::exchange(faults_, {}), "\n"));
  }

  void HearLog(const LogEntry& entry) {
    if (entry.level == LogLevel::Message) return;
    bool isAnnounced = false;
    for (Playthrough::Announced& announced : play_.announced) {
      // No break, since one entry may fulfil several announcements.
      if (Contains(entry.text, announced.text)) isAnnounced = announced.came = true;
    }
    const std::string fault = "logged: " + entry.text;
    if (!isAnnounced && std::ranges::count(faults_, fault) == 0) faults_.push_back(fault);
  }

  void Report(const ScenarioLine& line, std::string_view reason) {
    ++play_.failures;
    const std::string width = play_.passes > 1 ? fmt::format(" [{}]", play_.width) : "";
    fmt::print("{}:{}:{} {}\n    {}\n", name_, line.number, width, line.written, Replace(reason, "\n", "\n    "));
    // Text left in the buffer would be inherited by the next copy of the process and could be
    // printed twice.
    std::fflush(stdout);
  }

  std::string_view name_;
  Playthrough play_;
  std::filesystem::path folder_ = MakeScratchFolder();
  std::vector<std::string> faults_;  // of the line that is being played
};

}  // namespace

bool PlayScenario(std::string_view name, std::string_view text, const std::filesystem::path& pictureFolder) {
  const std::vector<ScenarioLine> lines = ParseScenario(text);
  if (std::ranges::none_of(lines, BeginsLife)) {
    fmt::print("{}: the scenario never starts: begin with new or screen\n", name);
    return false;
  }
  Playthrough play{.passes = CountPasses(lines), .pictures = pictureFolder};
  bool well = true;
  // Each pass gets a copy of play and its own folder, so nothing carries over between widths; &=
  // lets later passes run after a failed one.
  for (; play.pass < play.passes; ++play.pass) well &= ScenarioPass(name, play).Play(lines);
  return well;
}

}  // namespace ember
