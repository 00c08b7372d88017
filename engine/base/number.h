// Whole numbers that never overflow, and numbers as texts that never follow the locale.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace ember {

// Half to even. All three clamp to their range, and not-a-number gives 0.
int Round(double value);
// Towards zero.
int Truncate(double value);
int64_t TruncateToLong(double value);

int ClampToInt(int64_t value);
inline int ClampedSum(int a, int b) { return ClampToInt(int64_t{a} + b); }
inline int ClampedProduct(int a, int b) { return ClampToInt(int64_t{a} * b); }

// The whole text, apart from blanks around it, must be a number in range.
std::optional<int> TryParseInt(std::string_view text);
std::optional<int64_t> TryParseLong(std::string_view text);
std::optional<float> TryParseFloat(std::string_view text);
std::optional<double> TryParseDouble(std::string_view text);
// The same, but these throw.
int ParseInt(std::string_view text);
int64_t ParseLong(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);

// The shortest text without exponent that reads back as the same number.
std::string ShortestText(float value);
std::string ShortestText(double value);
// For screens: at most 7 significant digits, no trailing zeros, whole numbers in full.
std::string PlainText(double value);
// Forms "0", "00", "0.0", "0.#", "0.##", "F1", "D2": half away from zero, on the shortest text.
std::string NumberText(float value, std::string_view form);
std::string NumberText(double value, std::string_view form);
std::string NumberText(int64_t value, std::string_view form);
inline std::string NumberText(int value, std::string_view form) { return NumberText(int64_t{value}, form); }

}  // namespace ember
