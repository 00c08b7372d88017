/*
 * Turns text from content into typed values. The ParseValue overloads write through a reference
 * and leave by an exception when the text does not fit, so Parsed needs no check of its own. Only
 * TryParseColor answers with an empty optional, which the Color overload turns into a failure.
 */
#include "engine/base/value_text.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "engine/base/failure.h"
#include "engine/base/text.h"

namespace ember {
namespace {

constexpr std::pair<std::string_view, unsigned> kNamedColors[] = {
    {"white", 0xFFFFFF},  {"black", 0x000000},  {"red", 0xFF0000},    {"green", 0x00FF00}, {"blue", 0x0000FF},
    {"yellow", 0xFFFF00}, {"orange", 0xFFA500}, {"purple", 0xA020F0}, {"cyan", 0x00FFFF},  {"magenta", 0xFF00FF},
    {"grey", 0x808080},   {"gray", 0x808080},   {"brown", 0xA52A2A},
};

template <class Vector>
void ParseVector(std::string_view text, Vector& value) {
  const auto words = Words(text);
  // An empty text has no words and fails here, so the remainder below never divides by zero.
  if (words.size() != 1 && std::ssize(words) != Vector::length()) {
    Fail("\"{}\" is not {} numbers", text, Vector::length());
  }
  // With one word the index is always 0, so "2" fills a Vec3 as 2 2 2; with three words it is i
  // itself.
  for (int i = 0; i < Vector::length(); ++i) value[i] = ParseFloat(words[i % words.size()]);
}

}  // namespace

std::optional<Color> TryParseColor(std::string_view text) {
  for (const auto& [name, rgb] : kNamedColors) {
    if (text == name) return Color::Hex(rgb);
  }
  if (text.starts_with('#')) text.remove_prefix(1);
  unsigned digits = 0;
  const char* end = text.data() + text.size();
  // The parser stops at the first character that is no hex digit, so "12345g" ends early and is
  // refused. The length check keeps the number within 32 bits.
  if ((text.size() != 6 && text.size() != 8) || std::from_chars(text.data(), end, digits, 16).ptr != end) return {};
  // Of eight digits the last two become a fraction: "ff000080" gives ff0000 and 128 / 255, about
  // 0.5.
  return text.size() == 6 ? Color::Hex(digits) : Color::Hex(digits >> 8, (digits & 255) / 255.f);
}

void ParseValue(std::string_view text, bool& value) {
  if (text != "true" && text != "false") Fail("\"{}\" is neither true nor false", text);
  value = text == "true";
}

void ParseValue(std::string_view text, int& value) { value = ParseInt(text); }
void ParseValue(std::string_view text, int64_t& value) { value = ParseLong(text); }
// Read as 64 bits, since values from 2147483648 up do not fit an int.
void ParseValue(std::string_view text, uint32_t& value) { value = static_cast<uint32_t>(ParseLong(text)); }
void ParseValue(std::string_view text, float& value) { value = ParseFloat(text); }
void ParseValue(std::string_view text, std::string& value) { value = text; }
void ParseValue(std::string_view text, Vec2& value) { ParseVector(text, value); }
void ParseValue(std::string_view text, Vec3& value) { ParseVector(text, value); }

int ParseChoice(std::string_view text, std::span<const char* const> names) {
  if (const auto named = std::ranges::find(names, text); named != names.end()) return named - names.begin();
  const std::optional<int> number = TryParseInt(text);
  // Of three names "2" gives 2 and "3" fails, so the result is always a valid index into the
  // names.
  if (number && *number >= 0 && *number < std::ssize(names)) return *number;
  Fail("\"{}\" is none of {}", text, Join({names.begin(), names.end()}, ", "));
}

void ParseValue(std::string_view text, Color& value) {
  const auto color = TryParseColor(text);
  if (!color) Fail("\"{}\" is no colour", text);
  value = *color;
}

}  // namespace ember
