/*
 * Cuts, joins and changes UTF-8 text, and fills values into patterns. Searching by bytes is enough
 * for ASCII separators, since no byte of a longer character equals an ASCII one. Lower needs whole
 * characters, so it goes through Decode and Encode. FillPattern finds the braces and leaves their
 * content to FillPlace, which picks a value by its number and formats it by its type.
 */
#include "engine/base/text.h"

#include <algorithm>
#include <bit>
#include <clocale>
#include <cwctype>
#include <optional>

#include "engine/base/number.h"

namespace ember {
namespace {

constexpr std::string_view kBlanks = " \t\r\n\v\f";
constexpr char32_t kReplacement = 0xFFFD;

struct ValueInForm {
  std::string_view form;
  std::string operator()(std::string_view text) const { return std::string(text); }
  std::string operator()(int64_t number) const { return NumberText(number, form); }
  std::string operator()(std::floating_point auto number) const {
    // An empty form would allow no decimals at all, so real numbers without one go to PlainText.
    return form.empty() ? PlainText(number) : NumberText(number, form);
  }
};

// `place` is what stands between two braces.
std::optional<std::string> FillPlace(std::string_view place, std::initializer_list<PatternValue> values) {
  const size_t colon = place.find(':');
  // "1:0.0" means the value with index 1 in the form "0.0". What does not name a given value
  // yields none, and FillPattern then leaves the braces as they are.
  const auto index = TryParseInt(place.substr(0, colon));
  if (!index || *index < 0 || size_t(*index) >= values.size()) return std::nullopt;
  return std::visit(ValueInForm{colon == place.npos ? "" : place.substr(colon + 1)}, values.begin()[*index].value);
}

char32_t TakeCharacter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  // The leading one bits tell the length in bytes: none for ASCII, two for 0xC3. A single one
  // marks a byte from the middle of a character.
  const int length = std::countl_one(first);
  text.remove_prefix(1);
  if (length == 0) return first;
  if (length == 1 || length > 4) return kReplacement;
  char32_t character = first & (0x7F >> length);
  for (int i = 1; i < length; ++i, text.remove_prefix(1)) {
    // The byte that breaks the sequence is not taken, so the next call starts with it and no good
    // character is lost.
    if (text.empty() || (text.front() & 0xC0) != 0x80) return kReplacement;
    // Each further byte adds six bits: 0xC3 0xA9 gives 3, then 3 << 6 | 0x29, which is 0xE9.
    character = character << 6 | (text.front() & 0x3F);
  }
  return character <= 0x10FFFF ? character : kReplacement;
}

}  // namespace

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  // Empty pieces are kept: "a,,b" gives three, and an empty text gives one.
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    pieces.emplace_back(text.substr(0, end));
  }
  pieces.emplace_back(text);
  return pieces;
}

std::vector<std::string> Words(std::string_view text) {
  std::vector<std::string> words;
  for (text = Trim(text); !text.empty(); text = Trim(text.substr(words.back().size()))) {
    words.emplace_back(text.substr(0, text.find_first_of(kBlanks)));
  }
  return words;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (const std::string& piece : pieces) {
    // Compares addresses, not texts, so a later piece equal to the first still gets its separator.
    if (&piece != &pieces.front()) text += separator;
    text += piece;
  }
  return text;
}

std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(kBlanks);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  // An empty `from` would match forever without using up any text. What `to` brings in is not
  // searched again.
  for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size())) {
    result.append(text.substr(0, at)).append(to);
  }
  return result.append(text);
}

std::string Lower(std::string_view text) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u32string characters = Decode(text);
  for (char32_t& character : characters) character = unicode ? towlower_l(character, unicode) : towlower(character);
  return Encode(characters);
}

std::u32string Decode(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += TakeCharacter(text);
  return characters;
}

std::string Encode(std::u32string_view characters) {
  constexpr unsigned char kLeads[] = {0, 0xC0, 0xE0, 0xF0};
  std::string text;
  for (const char32_t c : characters) {
    // How many bytes follow the lead: 0xE9 needs one, giving 0xC3 and 0xA9.
    const int following = (c >= 0x80) + (c >= 0x800) + (c >= 0x10000);
    text += char(kLeads[following] | c >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += char(0x80 | (c >> 6 * i & 0x3F));
  }
  return text;
}

std::string FillPattern(std::string_view pattern, std::initializer_list<PatternValue> values) {
  std::string text;
  for (size_t close; (close = pattern.find('}')) != pattern.npos; pattern.remove_prefix(close + 1)) {
    // The nearest opening brace counts, so "{a {0}" keeps "{a " and fills only the "{0}".
    const size_t open = pattern.rfind('{', close);
    const auto filled =
        open == pattern.npos ? std::nullopt : FillPlace(pattern.substr(open + 1, close - open - 1), values);
    text.append(pattern.substr(0, filled ? open : close + 1)).append(filled.value_or(""));
  }
  return text.append(pattern);
}

}  // namespace ember
