/*
 * Turns a value into one line of JSON by walking its shape. WriteJson and LogText differ in the
 * purpose they give to a Writer: for the store it throws at what could not be read again, for the
 * log it puts a mark there and hides secret fields. Write picks the method by kind, and lists and
 * records call it again with a greater depth. They all append to one buffer, which TextOf copies
 * out at the end. The depth also decides where tag and extras go and which names are raised.
 */
#include <fmt/format.h>

#include <cmath>
#include <cstring>

#include "engine/base/number.h"
#include "engine/store/json.h"

namespace ember {
namespace {

using Kind = Shape::Kind;

// What is stored must be readable again, so what is not fails; the log takes anything, but no secrets.
enum class Purpose { Store, Log };

class Writer {
 public:
  Writer(const JsonForm& form, Purpose purpose)
      : form_(form), purpose_(purpose), comma_(form.spaced ? ", " : ","), colon_(form.spaced ? "\" : " : "\":") {}

  std::string TextOf(AnyValue value) {
    Write(value, 0);
    return {out_.data(), out_.size()};
  }

 private:
  // Called for every token, and much quicker than the buffer's own append.
  void Put(std::string_view text) {
    const size_t size = out_.size();
    out_.resize(size + text.size());
    // An empty view may hold a null pointer, which memcpy must not get even for zero bytes.
    if (!text.empty()) std::memcpy(out_.data() + size, text.data(), text.size());
  }

  void Unwritable(const char* reason) {
    // For the log this returns, so the caller has to write nothing more for the value.
    if (purpose_ == Purpose::Store) throw JsonError(reason);
    Put("?");
  }

  void Write(AnyValue value, int depth) {
    const Shape& shape = *value.shape;
    switch (shape.kind) {
      case Kind::Flag: return Put(*static_cast<const bool*>(value.address) ? "true" : "false");
      case Kind::Whole: return WriteWhole(shape.load(value.address), form_.wrapLongs && shape.IsLong());
      case Kind::Float: return WriteFraction(*static_cast<const float*>(value.address));
      case Kind::Double: return WriteFraction(*static_cast<const double*>(value.address));
      case Kind::Text: return WriteText(*static_cast<const std::string*>(value.address));
      case Kind::Maybe:
        if (shape.count(value.address) == 0) return Put("null");
        // A Maybe has no brackets of its own, so the depth stays.
        return Write({shape.entry(value.address, 0), shape.inner}, depth);
      case Kind::List:
      case Kind::Record:
        // Depths 0 to 15 pass, which are the 16 levels that the readers accept.
        if (depth == kDeepestJson) return Unwritable("records are nested too deeply");
        return shape.kind == Kind::List ? WriteList(value, depth) : WriteRecord(value, depth);
    }
  }

  void WriteWhole(int64_t number, bool wrapped) {
    const bool quoted = !std::in_range<int32_t>(number);
    if (wrapped) Put(quoted ? "NumberLong(\"" : "NumberLong(");
    const fmt::format_int digits(number);
    Put({digits.data(), digits.size()});
    if (wrapped) Put(quoted ? "\")" : ")");
  }

  void WriteFraction(auto number) {
    std::isfinite(number) ? Put(ShortestText(number)) : Unwritable("a number is not finite");
  }

  void WriteText(std::string_view text) {
    constexpr std::string_view kEscaped = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
    out_.push_back('"');
    for (const char c : text) {
      // The cast keeps bytes from 0x80 up, as in UTF-8, from looking negative and being escaped.
      if (static_cast<unsigned char>(c) >= ' ' && c != '"' && c != '\\') {
        out_.push_back(c);
        continue;
      }
      const size_t index = kEscaped.find(c);
      Put(index == kEscaped.npos ? fmt::format("\\u{:04x}", int{c}) : std::string{'\\', kLetters[index]});
    }
    out_.push_back('"');
  }

  void WriteList(AnyValue list, int depth) {
    out_.push_back('[');
    for (size_t i = 0, count = list.shape->count(list.address); i < count; ++i) {
      if (i > 0) Put(comma_);
      Write({list.shape->entry(list.address, i), list.shape->inner}, depth + 1);
    }
    out_.push_back(']');
  }

  void WriteRecord(AnyValue record, int depth) {
    out_.push_back('{');
    const size_t start = out_.size();
    if (depth == 0) WriteExtras(start);
    const auto isSecret = purpose_ == Purpose::Log ? record.shape->isSecret : nullptr;
    for (const FieldShape& field : record.shape->fields()) {
      WriteName(form_.raiseInnerNames && depth > 0 ? field.raisedName : field.name, start);
      // The value of a secret field is not visited, so its kind and length do not show either.
      if (isSecret && isSecret(record.address, field.name)) {
        WriteText("***");
      } else {
        Write({static_cast<const char*>(record.address) + field.offset, field.shape}, depth + 1);
      }
    }
    Put(form_.spaced ? " }" : "}");
  }

  void WriteExtras(size_t recordStart) {
    if (!form_.tagName.empty()) {
      WriteName(form_.tagName, recordStart);
      WriteText(form_.tag);
    }
    for (const auto& [name, written] : form_.extras) {
      if (written.empty()) continue;
      WriteName(name, recordStart);
      // Goes out unescaped, so it has to be valid JSON already.
      Put(written);
    }
  }

  void WriteName(std::string_view name, size_t recordStart) {
    // Nothing since the opening brace means no comma. The position tells this where a field's
    // index could not, because tag and extras may have come first.
    if (out_.size() > recordStart) out_.push_back(',');
    if (form_.spaced) out_.push_back(' ');
    out_.push_back('"');
    Put(name);
    Put(colon_);
  }

  const JsonForm& form_;
  const Purpose purpose_;
  const std::string_view comma_, colon_;
  fmt::memory_buffer out_;
};

}  // namespace

std::string WriteJson(AnyValue value, const JsonForm& form) { return Writer(form, Purpose::Store).TextOf(value); }

// The temporary form lives until the end of this statement, as long as the Writer refers to it.
std::string LogText(AnyValue value) { return Writer({}, Purpose::Log).TextOf(value); }

}  // namespace ember
