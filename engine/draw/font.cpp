// Shaping: read the tags, fill line after line up to the last place where it may break, and cut the last allowed line.
#include "engine/draw/font.h"

#include <algorithm>
#include <span>

#include "engine/base/text.h"
#include "engine/base/value_text.h"
#include "engine/draw/character_width.h"

namespace ember {
namespace {

using Characters = std::span<const PlacedCharacter>;

constexpr std::u32string_view kNeverFirst = U"，。、；：？！）》〉」』】”’…—～·%％,.;:?!)]}";
constexpr std::u32string_view kNeverLast = U"（《〈「『【“‘([{";
constexpr std::u32string_view kColorBegin = U"<color=";
constexpr std::u32string_view kColorEnd = U"</color>";
constexpr char32_t kEllipsis = U'…';
// A text laid out in its own measured width must not wrap over a rounding error.
constexpr float kSlack = 0.01f;

// The length of the colour tag that `rest` begins with, 0 if there is none. Tags nest.
size_t ReadTag(std::u32string_view rest, std::vector<Color>& colors) {
  // A closing tag with no colour open falls through to 0 and is shown as plain text, as is a tag
  // whose colour cannot be read.
  if (rest.starts_with(kColorEnd) && !colors.empty()) {
    colors.pop_back();
    return kColorEnd.size();
  }
  if (!rest.starts_with(kColorBegin)) return 0;
  const size_t end = rest.find(U'>');
  if (end == rest.npos) return 0;
  const auto color = TryParseColor(Encode(rest.substr(kColorBegin.size(), end - kColorBegin.size())));
  if (!color) return 0;
  colors.push_back(*color);
  return end + 1;
}

std::vector<PlacedCharacter> ReadCharacters(std::u32string_view rest, const TextStyle& style, bool tags) {
  std::vector<PlacedCharacter> characters;
  std::vector<Color> colors;
  while (!rest.empty()) {
    if (const size_t length = tags ? ReadTag(rest, colors) : 0) {
      rest.remove_prefix(length);
      continue;
    }
    const char32_t code = rest.front() == U'\t' ? U' ' : rest.front();
    rest.remove_prefix(1);
    if (code == U'\r') continue;
    characters.push_back({.code = code, .width = CharacterWidth(code, style)});
    if (!colors.empty()) characters.back().color = colors.back();
  }
  return characters;
}

// Covers the Latin letters, digits and ASCII signs, which hold together as words. Characters
// beyond them, such as Chinese ones, may be parted anywhere that the two lists above allow.
bool IsPartOfWord(char32_t code) { return code > U' ' && code <= U'ɏ'; }

bool MayBreakBetween(char32_t before, char32_t after) {
  // No break before a blank, so blanks stay at the end of the line they follow and the next line
  // begins with the word.
  if (after == U' ' || kNeverFirst.find(after) != kNeverFirst.npos) return false;
  if (kNeverLast.find(before) != kNeverLast.npos) return false;
  return !IsPartOfWord(before) || !IsPartOfWord(after);
}

// How many fit, up to a line feed. Blanks may hang over the edge.
size_t CountFitting(Characters rest, float width) {
  size_t count = 0;
  for (float x = 0; count < rest.size() && rest[count].code != U'\n'; ++count) {
    x += rest[count].width;
    // With characters 4 wide and a width of 10, the third would reach 12, so two fit.
    if (x > width + kSlack && rest[count].code != U' ') break;
  }
  return count;
}

// If "well do" of "well done" fits, the search steps back to the blank and returns 5. A word with
// no place to break is cut where the room ends. At least one character is taken even if none fits,
// or AddLines would never get on.
size_t CountOfLine(Characters rest, float width) {
  const size_t fitting = CountFitting(rest, width);
  if (fitting == rest.size() || rest[fitting].code == U'\n') return fitting;
  for (size_t count = fitting; count > 0; --count) {
    if (MayBreakBetween(rest[count - 1].code, rest[count].code)) return count;
  }
  return std::max<size_t>(fitting, 1);
}

void AddLine(ShapedText& text, Characters line, bool wrapped) {
  float x = 0, inked = 0;
  for (PlacedCharacter character : line) {
    character.line = static_cast<int>(text.lineWidths.size());
    character.x = x;
    x += character.width;
    if (character.code != U' ') inked = x;
    text.characters.push_back(character);
  }
  // A wrapped line is measured without the blanks hanging at its end, so they do not shift its
  // alignment. Lines ended by a line feed or by the text itself keep theirs.
  text.lineWidths.push_back(wrapped ? inked : x);
}

void AddCutLine(ShapedText& text, Characters rest, const TextStyle& style, float width) {
  PlacedCharacter ellipsis{.code = kEllipsis, .width = CharacterWidth(kEllipsis, style)};
  // Room for the ellipsis is set aside first. Counting stops at a line feed, so nothing of the
  // following line is drawn in.
  const Characters kept = rest.first(CountFitting(rest, width - ellipsis.width));
  std::vector line(kept.begin(), kept.end());
  while (!line.empty() && line.back().code == U' ') line.pop_back();
  if (!line.empty()) ellipsis.color = line.back().color;
  line.push_back(ellipsis);
  AddLine(text, line, false);
  text.cut = true;
}

void AddLines(ShapedText& text, Characters rest, const TextStyle& style, const TextLimits& limits) {
  for (int line = 1;; ++line) {
    const size_t count = CountOfLine(rest, limits.width);
    // Also taken for an empty text, which thus gets one line of width 0. ShapeText relies on that,
    // as it takes the largest of the widths.
    if (count == rest.size()) return AddLine(text, rest, false);
    const bool fed = rest[count].code == U'\n';
    // Skips the line feed itself, so "ab" with a line feed after it gives a second, empty line if
    // the limit allows one.
    const Characters next = rest.subspan(count + fed);
    // Lines count from 1, so a limit of 0 is never met and cuts nothing. On the last allowed line
    // a closing line feed alone is no reason for an ellipsis.
    if (line == limits.lines && !next.empty()) return AddCutLine(text, rest, style, limits.width);
    AddLine(text, rest.first(count), !fed);
    if (line == limits.lines) return;
    rest = next;
  }
}

}  // namespace

ShapedText ShapeText(std::string_view text, const TextStyle& style, const TextLimits& limits) {
  ShapedText shaped{.lineHeight = style.LineHeight()};
  AddLines(shaped, ReadCharacters(Decode(text), style, limits.tags), style, limits);
  shaped.size = {std::ranges::max(shaped.lineWidths), shaped.lineHeight * static_cast<float>(shaped.lineWidths.size())};
  return shaped;
}

Box CharacterBox(const ShapedText& text, size_t index, const TextPlace& place) {
  const PlacedCharacter& character = text.characters.at(index);
  const Vec2 room = place.area.Size() - Vec2(text.lineWidths[character.line], text.size.y);
  const float left = place.area.min.x + room.x * place.align.x + character.x;
  const float top = place.area.max.y - room.y * place.align.y - text.lineHeight * static_cast<float>(character.line);
  return {{left, top - text.lineHeight}, {left + character.width, top}};
}

}  // namespace ember
