/*
 * Reduces a text to a simple shape and searches that with patterns in order; the first that
 * matches names the flaw.
 */
#include "tests/play/writing.h"

#include <regex>

#include "engine/base/text.h"

namespace ember {
namespace {

struct Form {
  std::regex wrong;  // "~" is any Chinese character or full-width sign
  const char* flaw;
};

constexpr char32_t kFirstChinese = 0x2000;  // with quotation marks, dashes and dots

// One character of shape stands for each code point, because std::regex would take the bytes of
// UTF-8 one by one. "×" lies below 0x2000 and becomes "_".
std::string Shape(std::string_view text) {
  std::string shape;
  for (const char32_t c : Decode(text)) shape += c >= kFirstChinese ? '~' : c < 0x80 ? static_cast<char>(c) : '_';
  return shape;
}

}  // namespace

std::string WrongForm(std::string_view text) {
  // Compiled once, at the first call. "3.0" is faulted, while "3.05" and "1.0.2" pass.
  static const Form forms[] = {
      {std::regex(R"([~%][,.:;!?]|[,:;!?]~)"), "has a half-width sign in Chinese"},
      {std::regex(R"([(\[] ?~|~ ?[)\]])"), "has half-width brackets around Chinese"},
      {std::regex(R"([{}])"), "has a brace"},
      {std::regex(R"((^|[~ ])[*xX] ?[0-9])"), "has no × before a count"},
      {std::regex(R"((^|[^0-9.])[0-9]+\.0+(?![0-9.]| \+))"), "has an empty decimal"},
  };
  const std::string shape = Shape(text);
  for (const auto& [wrong, flaw] : forms) {
    if (std::regex_search(shape, wrong)) return flaw;
  }
  return "";
}

}  // namespace ember
