// A scenario as it is written: one action a line, a word and its arguments.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ember {

struct ScenarioLine {
  int number = 0;
  std::string written;
  // The word comes first. A text keeps its quotes, by which it differs from a name.
  std::vector<std::string> pieces;
};

// Without empty lines and remarks. A backslash takes the next character as it is; \n is a line feed.
std::vector<ScenarioLine> ParseScenario(std::string_view text);

bool IsQuoted(std::string_view piece);
std::string Unquoted(std::string_view piece);
// The whole text against a pattern, in which * stands for any part.
bool MatchesPattern(std::string_view text, std::string_view pattern);

}  // namespace ember
