// Values as they are written in content: "12", "true", "1 0 -2", "c8954a". A text that does not fit throws. A further
// type joins by an overload of ParseValue beside it, an enum by naming its values:
//
//   constexpr auto EnumNames(Align) { return std::array{"start", "center", "end"}; }
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/geometry.h"
#include "engine/base/number.h"

namespace ember {

// Six or eight digits with or without "#", or a name such as "red".
std::optional<Color> TryParseColor(std::string_view text);

void ParseValue(std::string_view text, bool& value);
void ParseValue(std::string_view text, int& value);
void ParseValue(std::string_view text, int64_t& value);
void ParseValue(std::string_view text, uint32_t& value);
void ParseValue(std::string_view text, float& value);
void ParseValue(std::string_view text, std::string& value);
// One number stands for all of a vector.
void ParseValue(std::string_view text, Vec2& value);
void ParseValue(std::string_view text, Vec3& value);
void ParseValue(std::string_view text, Color& value);

// The place of the text among the names, from 0. That number itself is taken too.
int ParseChoice(std::string_view text, std::span<const char* const> names);

// By name where the enum has names; else by number.
template <class Enum>
  requires std::is_enum_v<Enum>
void ParseValue(std::string_view text, Enum& value) {
  if constexpr (requires { EnumNames(value); }) {
    value = static_cast<Enum>(ParseChoice(text, EnumNames(value)));
  } else {
    value = static_cast<Enum>(ParseInt(text));
  }
}

template <class T>
T Parsed(std::string_view text) {
  T value{};
  ParseValue(text, value);
  return value;
}

}  // namespace ember
