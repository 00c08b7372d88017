// The words of scenarios. A new word is a function and a row in the table of words.cpp; it fails by throwing.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "tests/play/playthrough.h"

namespace ember {

using WordArguments = std::span<const std::string>;

struct ScenarioWord {
  enum class Kind {
    Setting,  // needs no game
    Start,    // begins a life of the game, in a new process
    Action,
    Check,  // lets no time pass, so `until` can wait for it
  };

  std::string_view name;
  Kind kind;
  size_t leastArguments, mostArguments;
  void (*play)(Playthrough&, WordArguments);
};

// Null for an unknown word.
const ScenarioWord* FindScenarioWord(std::string_view name);
// A word with its arguments.
void PlayWord(Playthrough& play, WordArguments line);

}  // namespace ember
