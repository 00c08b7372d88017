// The parser reports each token as it meets it, and each goes straight into its field: no tree is built in between.
#include <cmath>
#include <nlohmann/json.hpp>
#include <optional>

#include "engine/base/number.h"
#include "engine/store/json.h"

namespace ember {
namespace {

using Json = nlohmann::json;
using Kind = Shape::Kind;

// Handles the parser's calls one at a time. next_ or the innermost entry of levels_ says where the
// coming value belongs, and ignoredDepth_ skips what belongs nowhere. A callback that returns
// false stops the parser, so errors are reported by throwing instead.
class LenientReader final : public nlohmann::json_sax<Json> {
 public:
  LenientReader(std::string_view text, AnyTarget whole) : text_(text), next_(whole) {}

  bool null() override {
    // NextTarget and not NextValue, which would create the content of a Maybe that null has to
    // clear. In a list the new entry still counts and keeps its default.
    const auto target = NextTarget();
    if (target && target->shape->kind == Kind::Maybe) target->shape->clear(target->address);
    return true;
  }
  bool boolean(bool flag) override { return Put(flag ? "true" : "false"); }
  bool string(string_t& text) override { return Put(text); }
  bool number_float(number_float_t, const string_t& written) override { return Put(written); }
  bool number_unsigned(number_unsigned_t number) override {
    // Beyond int64_t the digits go on as text: 18446744073709551615 can fill a text or a fraction,
    // while WholeIn refuses it as out of range.
    return std::in_range<int64_t>(number) ? number_integer(number) : Put(std::to_string(number));
  }
  bool number_integer(number_integer_t number) override {
    const auto target = NextValue();
    if (!target) return true;
    target->shape->kind == Kind::Whole ? StoreWhole(*target, number) : Store(*target, std::to_string(number));
    return true;
  }
  bool binary(binary_t&) override { return false; }

  bool start_object(size_t) override { return Open(Kind::Record); }
  bool start_array(size_t) override { return Open(Kind::List); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }

  bool key(string_t& name) override {
    if (ignoredDepth_ > 0) return true;
    Level& level = levels_.back();
    level.field = FindField(level.target.shape->fields(), name, level.count);
    // An unknown name leaves next_ empty, so its value is dropped, and Open counts the brackets in
    // it.
    next_ = level.field ? std::optional(level.target.Field(*level.field)) : std::nullopt;
    return true;
  }

  bool parse_error(size_t position, const std::string&, const Json::exception&) override {
    Refuse(fmt::format("this is no JSON (line {})", std::ranges::count(text_.substr(0, position), '\n') + 1));
  }

 private:
  // A list or record that is being filled.
  struct Level {
    AnyTarget target;
    size_t count = 0;  // entries so far, or where the search for the next field begins
    const FieldShape* field = nullptr;
  };

  [[noreturn]] void Refuse(std::string_view reason) const {
    std::string where;
    for (const Level& level : levels_) {
      if (level.target.shape->kind == Kind::List) where += fmt::format("row {}, ", level.count);
      if (level.field) where += fmt::format("key {}, ", level.field->name);
    }
    // Each piece ends in a comma and a blank, so the last comma becomes the colon: "row 2, key
    // size: ". Rows count from 1, as NextTarget counts before it adds.
    if (!where.empty()) where.replace(where.size() - 2, 1, ":");
    throw JsonError(where.append(reason));
  }

  // None for a value that is ignored.
  std::optional<AnyTarget> NextTarget() {
    if (ignoredDepth_ > 0) return std::nullopt;
    // next_ holds the outermost target at first; inside a record, key() sets it before the value
    // comes.
    if (levels_.empty() || levels_.back().target.shape->kind == Kind::Record) return next_;
    ++levels_.back().count;
    return levels_.back().target.Add();
  }

  std::optional<AnyTarget> NextValue() {
    auto target = NextTarget();
    while (target && target->shape->kind == Kind::Maybe) target = target->Add();
    return target;
  }

  bool Open(Kind kind) {
    const auto target = NextValue();
    if (!target) return ++ignoredDepth_;
    if (target->shape->kind != kind) Refuse(kind == Kind::List ? "a list does not fit" : "an object does not fit");
    if (levels_.size() == kDeepestJson) Refuse("this is nested too deeply");
    // The list may hold defaults, or entries from an earlier member of the same name. A record is
    // not cleared, so its missing members keep their defaults.
    if (kind == Kind::List) target->shape->clear(target->address);
    levels_.push_back({*target});
    return true;
  }

  bool Close() {
    ignoredDepth_ > 0 ? void(--ignoredDepth_) : levels_.pop_back();
    return true;
  }

  bool Put(std::string_view text) {
    if (const auto target = NextValue()) Store(*target, text);
    return true;
  }

  void Store(AnyTarget target, std::string_view text) const {
    switch (target.shape->kind) {
      case Kind::Text: target.As<std::string>() = text; return;
      case Kind::Whole: return StoreWhole(target, WholeIn(text));
      case Kind::Float: target.As<float>() = Needed(TryParseFloat(text)); return;
      case Kind::Double: target.As<double>() = Needed(TryParseDouble(text)); return;
      // The words are tested before WholeIn, which would refuse them. "0" gives false and "5"
      // gives true.
      case Kind::Flag: target.As<bool>() = text == "true" || (text != "false" && WholeIn(text) != 0); return;
      case Kind::List: Refuse("a list is needed");
      default: Refuse("an object is needed");
    }
  }

  template <class Number>
  Number Needed(std::optional<Number> number) const {
    if (!number) Refuse("a number is needed");
    return *number;
  }

  // 5.0 is whole too.
  int64_t WholeIn(std::string_view text) const {
    if (const auto whole = TryParseLong(text)) return *whole;
    const double number = Needed(TryParseDouble(text));
    if (number != std::trunc(number)) Refuse("a whole number is needed");
    // Above 2^53 a double cannot hold every whole number, so a rounded one could be stored
    // unnoticed. "1e3" passes and gives 1000.
    if (std::abs(number) > 0x1p53) Refuse("the number is out of range");
    return static_cast<int64_t>(number);
  }

  void StoreWhole(AnyTarget target, int64_t number) const {
    // The range is the field's own: where most is 255, 300 is refused rather than cut.
    if (number < target.shape->least || number > target.shape->most) Refuse("the number is out of range");
    target.shape->store(target.address, number);
  }

  std::string_view text_;
  std::optional<AnyTarget> next_;
  std::vector<Level> levels_;
  int ignoredDepth_ = 0;
};

}  // namespace

void ReadLenientJson(std::string_view text, AnyTarget target) {
  LenientReader reader(text, target);
  // The result needs no look, since the handler throws on errors and exceptions pass through the
  // parser. Text after the end is an error too.
  Json::sax_parse(text.data(), text.data() + text.size(), &reader);
}

}  // namespace ember
