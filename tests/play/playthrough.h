// One pass through a scenario. The game keeps process-wide state, so each of its lives is a process of its own, and
// hands on to the next only the data folder and the fields below.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "tests/support/support.h"

namespace ember {

struct Playthrough {
  enum class Game { NotStarted, Running, Quit, QuitAsExpected };
  struct Kept {
    std::string name;
    double value = 0;

    EMBER_FIELDS(name, value)
  };
  struct Announced {
    std::string text;
    bool came = false;

    EMBER_FIELDS(text, came)
  };

  EMBER_FIELDS(game, width, seed, calendar, isGuided, kept, keptBoard, announced, failures)

  // When a life begins, this still tells how the last one was left.
  Game game = Game::NotStarted;
  // These three are for the next start.
  int width = 1920;
  int64_t seed = 1;
  double calendar = kTestCalendar;
  bool isGuided = false;  // the tutorial is on, until the next `new`
  std::vector<Kept> kept;
  std::string keptBoard;
  std::vector<Announced> announced;
  int failures = 0;

  size_t pass = 0, passes = 1;
  std::filesystem::path pictures;
  bool isCalendarSet = false;  // in this life; else the next goes on where this one ends
};

}  // namespace ember
