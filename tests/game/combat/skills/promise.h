// A phrase of a skill's text, and the trial that shows whether it is true.
#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "tests/game/combat/skills/trial.h"

namespace ember {

// The numbers of the phrase.
using N = const std::vector<float>&;

struct Promise {
  std::string_view phrase;  // # stands for a number
  bool (*isKept)(Trial& t, N n);
  // For a phrase that means one thing in one kind of skill and another in the next.
  bool (*concerns)(const Skills& row) = nullptr;
};

struct PhraseInText {
  size_t start, size;
  std::vector<float> numbers;
};

// Where it stands first.
std::optional<PhraseInText> Match(std::string_view text, std::string_view phrase);
bool Says(const Trial& t, std::string_view words);
// What the skill leaves on the ground is gone after that time, and not before.
bool AreaLasts(Trial& t, std::string_view name, float seconds);

std::span<const Promise> PromisesOfChanceTimeAndReach();

}  // namespace ember
