// Texts are UTF-8.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace ember {

// Keeps empty pieces; the empty text gives one empty piece.
std::vector<std::string> Split(std::string_view text, char separator);
// The pieces between blanks, none of them empty.
std::vector<std::string> Words(std::string_view text);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string_view Trim(std::string_view text);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
// Changes A to Z only.
std::string Lower(std::string_view text);
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Bytes that are no UTF-8 become U+FFFD.
std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);

// A value for a place of a pattern.
struct PatternValue {
  PatternValue(std::integral auto number) : value(static_cast<int64_t>(number)) {}
  PatternValue(std::floating_point auto number) : value(number) {}
  PatternValue(const std::convertible_to<std::string_view> auto& text) : value(std::string_view(text)) {}
  std::variant<int64_t, float, double, std::string_view> value;
};
std::string FillPattern(std::string_view pattern, std::initializer_list<PatternValue> values);

// Fills "{0}" and "{1:D2}" of a pattern that comes from content. Other braces stay, and surplus values are ignored.
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  return FillPattern(pattern, {PatternValue(values)...});
}

}  // namespace ember
