/*
 * Parses a drawing's XML while keeping its text, so that any node can be traced back to its line
 * for an error message. The constructor also indexes the ids, which Find falls back on when the
 * nearer search yields nothing. The free functions read attribute values: words are split first,
 * then numbers are built on words and transform lists on both. They answer bad input with an empty
 * optional, or PathFault with a reason, and leave it to the caller to fail.
 */
#include "tools/pages/svg_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

#include "engine/base/files.h"

namespace ember {
namespace {

std::string WholeFile(const std::filesystem::path& file) {
  std::optional<std::string> text = ReadFile(file);
  if (!text) throw DrawingError(file.string() + ":1: cannot be read");
  return *std::move(text);
}

// Takes one number off the front of a path.
bool SkipNumber(std::string_view& path) {
  // from_chars takes no leading plus, though a path may have one.
  if (path.starts_with('+')) path.remove_prefix(1);
  float value = 0;
  const auto [end, error] = std::from_chars(path.data(), path.data() + path.size(), value);
  path.remove_prefix(end - path.data());
  return error == std::errc();
}

// Counts numbers until something else comes and leaves the path there. Numbers need no separator
// between them: '10-5.5.5' counts as 10, -5.5 and .5, so 3.
int CountNumbers(std::string_view& path) {
  for (int count = 0;; ++count) {
    path.remove_prefix(std::min(path.find_first_not_of(" ,\t\r\n"), path.size()));
    if (!SkipNumber(path)) return count;
  }
}

}  // namespace

SvgText::SvgText(const std::filesystem::path& file) : SvgText(file.string(), WholeFile(file)) {}

SvgText::SvgText(std::string name, std::string text) : name_(std::move(name)), text_(std::move(text)) {
  // load_buffer parses a copy, so text_ stays as it was read and LineAt can count its line breaks.
  const pugi::xml_parse_result result = document_.load_buffer(text_.data(), text_.size());
  if (!result) throw DrawingError(fmt::format("{}: {}", LineAt(result.offset), result.description()));
  // The predicate is false for each node, which makes find_node visit the whole tree. With
  // duplicate ids the first in the document stays in the index.
  document_.find_node([this](pugi::xml_node node) {
    if (const pugi::xml_attribute id = node.attribute("id")) ids_.emplace(id.value(), node);
    return false;
  });
}

std::string SvgText::LineAt(ptrdiff_t offset) const {
  const auto end = text_.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text_));
  return fmt::format("{}:{}", name_, std::count(text_.begin(), end, '\n') + 1);
}

std::string SvgText::Where(pugi::xml_node node) const { return LineAt(node.offset_debug()); }

void SvgText::Fail(pugi::xml_node node, const std::string& reason) const {
  throw DrawingError(fmt::format("{}: {}", Where(node), reason));
}

pugi::xml_node SvgText::Find(std::string_view id, pugi::xml_node from) const {
  const auto first = ids_.find(id);
  if (first == ids_.end()) return {};
  while (from.parent() && from.parent() != Root()) from = from.parent();
  // By now from is the root's child that holds the starting node, and the search covers what lies
  // below it. Its own id, like those of other blocks, is found through the index.
  const pugi::xml_node near = from.find_node([id](pugi::xml_node node) { return node.attribute("id").value() == id; });
  return near ? near : first->second;
}

// The pieces are views into the given text, which has to outlive them.
std::vector<std::string_view> SvgWords(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> words;
  for (size_t from = text.find_first_not_of(separators); from != std::string_view::npos;) {
    const size_t to = text.find_first_of(separators, from);
    words.push_back(text.substr(from, to - from));
    from = text.find_first_not_of(separators, to);
  }
  return words;
}

std::optional<float> SvgNumber(std::string_view word) {
  float value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  // The whole word must be used up, so '12px' is refused. from_chars also reads 'inf' and 'nan',
  // which the last check turns away.
  if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value)) return std::nullopt;
  return value;
}

// Empty text gives an empty list, not none; callers that need a number have to check for that.
std::optional<std::vector<float>> SvgNumbers(std::string_view text) {
  std::vector<float> numbers;
  for (const std::string_view word : SvgWords(text)) {
    const std::optional<float> number = SvgNumber(word);
    if (!number) return std::nullopt;
    numbers.push_back(*number);
  }
  return numbers;
}

std::optional<uint32_t> SvgColour(std::string_view word) {
  const bool marked = word.starts_with('#');
  if (marked) word.remove_prefix(1);
  uint32_t value = 0;
  if (std::from_chars(word.data(), word.data() + word.size(), value, 16).ptr != word.data() + word.size()) {
    return std::nullopt;
  }
  if (word.size() == 6) return value;
  if (word.size() != 3 || !marked) return std::nullopt;
  // Spreads the three digits to every other place, then doubles each: 0xabc becomes 0xa0b0c, and
  // times 0x11 that is 0xaabbcc.
  return ((value & 0xf00) << 8 | (value & 0xf0) << 4 | (value & 0xf)) * 0x11;
}

// Multiplies the areas of the steps and takes the root at the end: 'scale(2 8)' enlarges the area
// 16 times and so gives 4. A matrix counts by its determinant, while moving, turning and skewing
// keep the area.
std::optional<float> TransformScale(std::string_view transform) {
  float area = 1;
  for (const std::string_view step : SvgWords(transform, ")")) {
    const size_t open = step.find('(');
    const std::vector<std::string_view> name = SvgWords(step.substr(0, open));
    // Only blank text after the last bracket may lack an opening one.
    if (name.empty() && open == std::string_view::npos) continue;
    const auto numbers = SvgNumbers(step.substr(open + 1));
    if (name.size() != 1 || !numbers || numbers->empty()) return std::nullopt;
    const std::vector<float>& n = *numbers;
    if (name[0] == "scale") {
      area *= n.front() * n.back();
    } else if (name[0] == "matrix" && n.size() == 6) {
      area *= n[0] * n[3] - n[1] * n[2];
    } else if (name[0] != "translate" && name[0] != "rotate" && name[0] != "skewX" && name[0] != "skewY") {
      return std::nullopt;
    }
  }
  return std::sqrt(std::abs(area));
}

std::string PathFault(std::string_view path) {
  constexpr std::string_view kCommands = "ZHVMLTSQCA";
  // Numbers per command, in the order of kCommands; the two must change together.
  constexpr int kNumbers[] = {0, 1, 1, 2, 2, 2, 4, 4, 6, 7};
  if (CountNumbers(path) > 0) return "a path begins with M";
  while (!path.empty()) {
    const char command = path.front();
    const size_t kind = kCommands.find(static_cast<char>(std::toupper(static_cast<unsigned char>(command))));
    if (kind == std::string_view::npos) return fmt::format("'{}' is no path command", command);
    path.remove_prefix(1);
    const int count = CountNumbers(path), wanted = kNumbers[kind];
    // A command may repeat its numbers, so 'L1 2 3 4' with 4 fits and 'L1 2 3' does not. Z is
    // checked apart, because a remainder by 0 is undefined. Arc flags written together, as in '0
    // 01', count as one number and make the total miss a multiple of 7.
    const bool fits = wanted == 0 ? count == 0 : count > 0 && count % wanted == 0;
    if (!fits) return fmt::format("path command {} takes {} numbers apart, not {}", command, wanted, count);
  }
  return {};
}

}  // namespace ember
