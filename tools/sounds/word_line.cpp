/*
 * Splits text into words and hands them out in order, checking them as the caller takes them. A
 * WordLine keeps a position that Skip and the Next methods move forward, never back, while Peek
 * and AtEnd only look. Faults carry the line number.
 */
#include "tools/sounds/word_line.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {

// Without "//" find gives npos, and substr keeps the whole line.
WordLine::WordLine(std::string_view text, int line) : words_(Words(text.substr(0, text.find("//")))), line_(line) {}

std::string WordLine::Text() const { return Join(words_, " "); }

bool WordLine::Skip(std::string_view word) {
  if (Peek() != word) return false;
  ++next_;
  return true;
}

std::string_view WordLine::Next() {
  // back() needs at least one word, which ReadWordLines ensures by dropping blank lines.
  if (AtEnd()) Fail(fmt::format("the line ends after '{}'", words_.back()));
  return words_[next_++];
}

std::string WordLine::NextName() {
  const std::string_view name = Next();
  if (!IsName(name)) Fail(fmt::format("the name '{}' has more than letters, digits and '_'", name));
  return std::string(name);
}

Sweep WordLine::NextSweep(double low, double high) {
  const std::string_view word = Next();
  const size_t arrow = word.find('>');
  const double from = Number(word.substr(0, arrow), low, high);
  return {from, arrow == word.npos ? from : Number(word.substr(arrow + 1), low, high)};
}

double WordLine::Number(std::string_view word, double low, double high) const {
  const std::optional<double> value = TryParseDouble(word);
  // Both bounds are allowed; a NaN would fail the comparisons and be refused.
  if (value && *value >= low && *value <= high) return *value;
  Fail(fmt::format("'{}' is no number from {} to {}", word, low, high));
}

void WordLine::ExpectEnd() const {
  if (!AtEnd()) Fail(fmt::format("'{}' is unknown here", Peek()));
}

std::vector<WordLine> ReadWordLines(std::string_view text) {
  std::vector<WordLine> lines;
  int number = 0;
  // Numbered before blank lines are dropped, so a fault names the line as it stands in the text.
  for (const std::string& line : Split(text, '\n')) lines.emplace_back(line, ++number);
  std::erase_if(lines, [](const WordLine& line) { return line.AtEnd(); });
  return lines;
}

bool IsName(std::string_view word) {
  // isalnum is undefined for most negative values, hence the unsigned char.
  return !word.empty() && std::ranges::all_of(word, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

}  // namespace ember
