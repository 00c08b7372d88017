// Reads the pieces of a text into variables, for texts that may be damaged: ReadExactly(Split(text, '+'), id, level).
// After false the variables may be partly filled.
#pragma once

#include <cmath>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/number.h"

namespace ember {

inline bool ReadField(std::string_view text, int& value) {
  const std::optional<int> number = TryParseInt(text);
  value = number.value_or(0);
  return number.has_value();
}

inline bool ReadField(std::string_view text, float& value) {
  value = TryParseFloat(text).value_or(NAN);
  return std::isfinite(value);
}

inline bool ReadField(std::string_view text, std::string& value) {
  value = text;
  return true;
}

// Further pieces may follow.
bool ReadFirst(std::span<const std::string> pieces, auto&... values) {
  auto piece = pieces.begin();
  return pieces.size() >= sizeof...(values) && (ReadField(*piece++, values) && ...);
}

bool ReadExactly(std::span<const std::string> pieces, auto&... values) {
  return pieces.size() == sizeof...(values) && ReadFirst(pieces, values...);
}

}  // namespace ember
