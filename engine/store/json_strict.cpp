// Descends through text and shape together, so whatever does not fit the shape is refused where it stands.
#include <algorithm>
#include <charconv>

#include "engine/base/text.h"
#include "engine/store/json.h"

namespace ember {
namespace {

using Kind = Shape::Kind;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Recursive descent over one position, at_. Read picks the method by the shape's kind, and a
// method leaves at_ right behind what it took. One reader serves one text, as the position is not
// set back.
class StrictReader {
 public:
  StrictReader(std::string_view text, const JsonForm& form)
      : begin_(text.data()), at_(begin_), end_(begin_ + text.size()), form_(form) {}

  void ReadWhole(AnyTarget target) {
    Read(target);
    // Peek skips the blanks at the end. Its result is not used, because a zero byte in the text
    // gives 0 just as the end does.
    Peek();
    if (at_ != end_) Refuse("text follows the end");
  }

 private:
  [[noreturn]] void Refuse(std::string_view reason) const {
    throw JsonError(fmt::format("byte {}{}{}: {}", at_ - begin_, member_.empty() ? "" : ", member ", member_, reason));
  }

  // The next character after blanks; 0 at the end.
  char Peek() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
    return at_ == end_ ? 0 : *at_;
  }
  bool Takes(char token) {
    if (Peek() != token) return false;
    ++at_;
    return true;
  }
  bool Takes(std::string_view word) { return Peek() == word.front() && TakesHere(word); }
  // For use inside a text, where blanks count. Nothing checks that a word ends: in "truex" the x
  // is refused by what is read next.
  bool TakesHere(std::string_view word) {
    if (!std::string_view(at_, end_).starts_with(word)) return false;
    at_ += word.size();
    return true;
  }
  void Expect(char token) {
    if (!Takes(token)) Refuse(fmt::format("{} is needed", token));
  }

  void Read(AnyTarget target) {
    // Tried before the kind, so a Maybe gets content only for a value that is not null.
    if (Takes("null")) return ReadNull(target);
    switch (target.shape->kind) {
      case Kind::Whole: return ReadWholeNumber(target);
      case Kind::Text: target.As<std::string>() = Text(); return;
      case Kind::Float: target.As<float>() = Number<float>(); return;
      case Kind::Double: target.As<double>() = Number<double>(); return;
      case Kind::Flag: target.As<bool>() = Flag(); return;
      case Kind::Maybe: return Read(target.Add());
      case Kind::Record: return ReadRecord(target);
      case Kind::List: target.shape->clear(target.address); return Each('[', ']', [&] { ReadElement(target); });
    }
  }

  void ReadElement(AnyTarget list) {
    // Has to come before Read, which would take null as an empty text.
    if (Takes("null")) Refuse("null is no element of a list");
    Read(list.Add());
  }

  void ReadNull(AnyTarget target) const {
    switch (target.shape->kind) {
      case Kind::Text: return target.As<std::string>().clear();
      case Kind::List:
      case Kind::Maybe: return target.shape->clear(target.address);
      case Kind::Record:
        // Inside another value, null leaves a record as it is; the outermost one must be there.
        if (depth_ > 0) return;
        [[fallthrough]];
      default: Refuse("null does not fit");
    }
  }

  template <class ReadEntry>
  void Each(char open, char close, const ReadEntry& readEntry) {
    Expect(open);
    // 16 open brackets pass and the 17th fails, which also bounds the recursion here and in Skip.
    if (++depth_ > kDeepestJson) Refuse("this is nested too deeply");
    if (!Takes(close)) {
      // After a comma another entry has to follow, so "[1,]" fails at the closing bracket.
      do readEntry();
      while (Takes(','));
      Expect(close);
    }
    --depth_;
  }

  void ReadRecord(AnyTarget record) {
    // Taken before Each raises depth_. Records in an outermost list are at depth 1, so tag and
    // extras do not apply to them.
    const bool outermost = depth_ == 0;
    const auto spelling = form_.raiseInnerNames && !outermost ? &FieldShape::raisedName : &FieldShape::name;
    const auto& fields = record.shape->fields();
    size_t next = 0;
    Each('{', '}', [&] {
      const std::string_view name = Text();
      Expect(':');
      const FieldShape* field = FindField(fields, name, next, spelling);
      // The name may lie in unescaped_, which the next text overwrites, so member_ refers to the
      // field's own spelling. An unknown name leaves it empty and is thus not quoted in the error.
      member_ = field ? field->*spelling : std::string_view();
      if (field) return Read(record.Field(*field));
      if (!outermost || !ReadExtra(name)) Refuse("there is no such member");
    });
  }

  bool ReadExtra(std::string_view name) {
    if (!form_.tagName.empty() && name == form_.tagName) {
      if (Text() != form_.tag) Refuse(fmt::format("this is no {}", form_.tag));
      return true;
    }
    if (std::ranges::count(form_.extras, name, &JsonForm::Extra::name) == 0) return false;
    // What is dropped must still be well formed and keep to the depth limit.
    Skip();
    return true;
  }

  void Skip() {
    switch (Peek()) {
      case '[': return Each('[', ']', [&] { Skip(); });
      case '{':
        return Each('{', '}', [&] {
          Text();
          Expect(':');
          Skip();
        });
      case '"': Text(); return;
      case 'N': Long(); return;
      default:
        if (!Takes("null") && !Takes("true") && !Takes("false")) Number<double>();
    }
  }

  bool Flag() {
    if (Takes("true")) return true;
    if (!Takes("false")) Refuse("true or false is needed");
    return false;
  }

  template <class T>
  T Number() {
    const char* digit = Peek() == '-' ? at_ + 1 : at_;
    // from_chars also knows "inf" and "nan", which are no JSON, so a digit must come first, after
    // a minus if there is one. For a whole number it stops at the dot of "1.5", and whoever reads
    // on refuses the rest.
    if (digit == end_ || !IsDigit(*digit)) Refuse("a number is needed");
    T number{};
    const auto [end, error] = std::from_chars(at_, end_, number);
    if (error != std::errc()) Refuse("the number is out of range");
    at_ = end;
    return number;
  }

  int64_t Long() {
    // With wrapLongs a bare 5 passes as well as NumberLong(5).
    if (!form_.wrapLongs || !Takes("NumberLong")) return Number<int64_t>();
    Expect('(');
    const bool quoted = Takes('"');
    const auto number = Number<int64_t>();
    if (quoted) Expect('"');
    Expect(')');
    return number;
  }

  void ReadWholeNumber(AnyTarget target) {
    const int64_t number = target.shape->IsLong() ? Long() : Number<int64_t>();
    if (number < target.shape->least || number > target.shape->most) Refuse("the number is out of range");
    target.shape->store(target.address, number);
  }

  // Valid until the next text is read. Only one with escapes is copied.
  std::string_view Text() {
    Expect('"');
    const std::string_view plain = PlainRun();
    // PlainRun stopped at a quote or a backslash, so there is one more character to take. A quote
    // ends the text; after a backslash, Escaped starts at the letter behind it.
    if (*at_++ == '"') return plain;
    unescaped_ = plain;
    do {
      unescaped_ += Escaped();
      unescaped_ += PlainRun();
    } while (*at_++ != '"');
    return unescaped_;
  }

  // Stops at a quote or a backslash.
  std::string_view PlainRun() {
    const char* const start = at_;
    const char* at = at_;
    while (at != end_ && *at != '"' && *at != '\\' && static_cast<unsigned char>(*at) >= ' ') ++at;
    at_ = at;
    // Control characters stop the run too, so a raw line break in a text fails. at_ is moved
    // first, so that the message names this byte.
    if (at == end_ || (*at != '"' && *at != '\\')) Refuse("a text does not end");
    return {start, at};
  }

  std::string Escaped() {
    constexpr std::string_view kLetters = "\"\\/bfnrt", kMeanings = "\"\\/\b\f\n\r\t";
    if (TakesHere("u")) return Encode(std::u32string(1, Character()));
    const size_t index = at_ == end_ ? kLetters.npos : kLetters.find(*at_++);
    if (index == kLetters.npos) Refuse("there is no such escape");
    // Both lists run in parallel: 'n' is at index 5, and so is the line feed.
    return {kMeanings[index]};
  }

  // One beyond 16 bits is written as a pair of halves.
  char32_t Character() {
    const char32_t first = FourDigits();
    if (first < 0xD800 || first > 0xDFFF) return first;
    const char32_t second = first < 0xDC00 && TakesHere("\\u") ? FourDigits() : 0;
    if (second < 0xDC00 || second > 0xDFFF) Refuse("half of a character is missing");
    return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
  }

  char32_t FourDigits() {
    uint32_t value = 0;
    // The length is checked first, so nothing past the end is read. "12g4" stops after two digits
    // and fails.
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, value, 16).ptr != at_ + 4) Refuse("four digits are needed");
    at_ += 4;
    return value;
  }

  const char* const begin_;
  const char* at_;
  const char* const end_;
  const JsonForm& form_;
  int depth_ = 0;
  std::string_view member_;
  std::string unescaped_;
};

}  // namespace

void ReadStrictJson(std::string_view text, AnyTarget target, const JsonForm& form) {
  StrictReader(text, form).ReadWhole(target);
}

}  // namespace ember
