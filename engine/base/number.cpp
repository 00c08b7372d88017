/*
 * Turns doubles into whole numbers within range, and converts between numbers and text. Parsing
 * rests on from_chars and writing on to_chars, neither of which follows the locale. To write in a
 * form, Shortest gives the decimal digits, ReadForm turns the form into digit counts, and InForm
 * rounds and pads the digits as text.
 */
#include "engine/base/number.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/failure.h"
#include "engine/base/text.h"

namespace ember {
namespace {

template <class Whole>
Whole Clamped(double value) {
  using Limits = std::numeric_limits<Whole>;
  // Not-a-number fails both comparisons below and would reach the cast, which is undefined for it.
  if (std::isnan(value)) return 0;
  // As a double the largest int64_t rounds up to 2^63, which no longer fits. So equality must
  // clamp too.
  if (value >= static_cast<double>(Limits::max())) return Limits::max();
  return value <= static_cast<double>(Limits::min()) ? Limits::min() : static_cast<Whole>(value);
}

template <class Number>
std::optional<Number> TryParse(std::string_view text) {
  text = Trim(text);
  // from_chars knows no plus sign. "+-5" keeps its plus and is refused, rather than read as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value);
  // from_chars stops at the first character it cannot use, so "12px" parses but does not reach the
  // end. It also accepts "inf" and "nan", which the last test refuses.
  if (result.ec != std::errc() || result.ptr != end || !std::isfinite(static_cast<double>(value))) return std::nullopt;
  return value;
}

template <class Number>
Number Parse(std::string_view text) {
  if (const auto value = TryParse<Number>(text)) return *value;
  Fail("\"{}\" is not a {}", text, std::is_integral_v<Number> ? "whole number in range" : "number");
}

template <class Real>
std::string Shortest(Real value) {
  // Large enough for any double without exponent: the longest are tiny ones, with over 300 zeros
  // after the point.
  char digits[400];
  // Negative zero equals zero and is replaced by it, so no "-0" appears.
  return {digits, std::to_chars(digits, std::end(digits), value == 0 ? Real{0} : value, std::chars_format::fixed).ptr};
}

// InForm first brings the decimals to the most, then drops trailing zeros down to the least.
struct Form {
  size_t wholeDigits = 1;
  size_t leastDecimals = 0;
  size_t mostDecimals = 0;
};

// "D3" gives at least three whole digits, "F1" exactly one decimal, and a bare "F" two. In other
// forms each '0' is a digit that must appear: "0.0#" gives 1 whole digit, at least 1 decimal and
// at most 2. A letter followed by something other than a number throws in ParseInt.
Form ReadForm(std::string_view text) {
  const auto count = [&](size_t unnamed) { return text.size() > 1 ? size_t(ParseInt(text.substr(1))) : unnamed; };
  if (text.starts_with('D') || text.starts_with('d')) return {std::max<size_t>(count(1), 1)};
  if (text.starts_with('F') || text.starts_with('f')) return {1, count(2), count(2)};
  const size_t point = std::min(text.find('.'), text.size());
  const std::string_view decimals = text.substr(std::min(point + 1, text.size()));
  const auto zeros = [](std::string_view part) { return size_t(std::ranges::count(part, '0')); };
  return {std::max<size_t>(zeros(text.substr(0, point)), 1), zeros(decimals), decimals.size()};
}

// "199" becomes "200", and "99" grows to "100".
void AddOne(std::string& digits) {
  size_t place = digits.size();
  while (place > 0 && digits[place - 1] == '9') digits[--place] = '0';
  if (place == 0) {
    digits.insert(0, "1");
  } else {
    ++digits[place - 1];
  }
}

// Rounds on the decimal digits, so that 0.15 gives 0.2 although the float lies just below.
std::string InForm(std::string_view number, const Form& form) {
  // Infinity and not-a-number have no digits to round; one of these letters gives them away.
  if (number.find_first_of("in") != std::string_view::npos) return std::string(number);
  const bool negative = number.starts_with('-');
  const auto pieces = Split(number.substr(negative), '.');
  std::string decimals = pieces.size() > 1 ? pieces[1] : "";
  // One decimal more than wanted, which decides the rounding. For 0.15 in "0.0", the digits are
  // "01" and the extra one is '5', so they become "02" and the result "0.2".
  decimals.resize(form.mostDecimals + 1, '0');
  std::string digits = pieces[0] + decimals.substr(0, form.mostDecimals);
  if (decimals.back() >= '5') AddOne(digits);

  // Counted from the end, because AddOne may have lengthened the whole part: 9.96 with one decimal
  // goes from "99" to "100", which is "10" and "0".
  std::string whole = digits.substr(0, digits.size() - form.mostDecimals);
  decimals = digits.substr(whole.size());
  if (whole.size() < form.wholeDigits) whole.insert(0, form.wholeDigits - whole.size(), '0');
  while (decimals.size() > form.leastDecimals && decimals.back() == '0') decimals.pop_back();
  // A number rounded to nothing loses its sign: -0.04 in "0.0" gives "0.0".
  const bool zero = digits.find_first_not_of('0') == std::string::npos;
  return (negative && !zero ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

}  // namespace

// nearbyint follows the current rounding mode, which is half to even unless changed.
int Round(double value) { return Clamped<int>(std::nearbyint(value)); }
int Truncate(double value) { return Clamped<int>(value); }
int64_t TruncateToLong(double value) { return Clamped<int64_t>(value); }
int ClampToInt(int64_t value) { return static_cast<int>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX)); }

std::optional<int> TryParseInt(std::string_view text) { return TryParse<int>(text); }
std::optional<int64_t> TryParseLong(std::string_view text) { return TryParse<int64_t>(text); }
std::optional<float> TryParseFloat(std::string_view text) { return TryParse<float>(text); }
std::optional<double> TryParseDouble(std::string_view text) { return TryParse<double>(text); }
int ParseInt(std::string_view text) { return Parse<int>(text); }
int64_t ParseLong(std::string_view text) { return Parse<int64_t>(text); }
float ParseFloat(std::string_view text) { return Parse<float>(text); }
double ParseDouble(std::string_view text) { return Parse<double>(text); }

std::string ShortestText(float value) { return Shortest(value); }
std::string ShortestText(double value) { return Shortest(value); }

std::string PlainText(double value) {
  if (value == 0 || !std::isfinite(value)) return Shortest(value);
  // 123.4 has 3 digits before the point and may keep 4 decimals. For 0.012 this is -1, which
  // allows 8 decimals, the first of them a zero that does not count.
  const int wholeDigits = static_cast<int>(std::floor(std::log10(std::abs(value)))) + 1;
  return InForm(Shortest(value), {1, 0, size_t(std::max(7 - wholeDigits, 0))});
}

std::string NumberText(float value, std::string_view form) { return InForm(Shortest(value), ReadForm(form)); }
std::string NumberText(double value, std::string_view form) { return InForm(Shortest(value), ReadForm(form)); }
std::string NumberText(int64_t value, std::string_view form) { return InForm(std::to_string(value), ReadForm(form)); }

}  // namespace ember
