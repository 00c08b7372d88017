// JSON from and into any type with Fields, or a list of such (shape.h says which field types can be used).
// A reader that fails may have filled a part of its target, so give it a new one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/failure.h"
#include "engine/store/shape.h"

namespace ember {

// All that readers and writers throw. It says where, and never quotes a value, which may be secret.
class JsonError : public Failure {
 public:
  using Failure::Failure;
};

inline constexpr int kDeepestJson = 16;

// For what people write: takes digits in quotes for a number and a number for a text, ignores unknown members, and
// leaves what is missing or null at its default. An error names row and key.
void ReadLenientJson(std::string_view text, AnyTarget target);

template <class Row>
std::vector<Rec<Row>> ReadTable(std::string_view text) {
  std::vector<Rec<Row>> rows;
  ReadLenientJson(text, rows);
  std::erase(rows, nullptr);
  return rows;
}

// How a stored text differs from plain, compact JSON.
struct JsonForm {
  struct Extra {
    std::string_view name;
    std::string_view written;  // as JSON; empty for a member that is never written
  };

  bool spaced = false;           // { "a" : 1, "b" : [1, 2] }
  bool wrapLongs = false;        // 64-bit fields as NumberLong(5), beyond 32 bits as NumberLong("5000000000")
  bool raiseInnerNames = false;  // fields of the records inside the outermost one get a capital first letter
  // The outermost object's first member, if named: a text that says what it is. Reading another text there fails.
  std::string_view tagName;
  std::string_view tag;
  // Members of the outermost object that follow the tag and are no fields. Whatever they hold is read and dropped.
  std::vector<Extra> extras;
};

// One line, members in the declared order; none is null.
std::string WriteJson(AnyValue value, const JsonForm& form = {});

// For what the program wrote: members in any order, a missing one keeps its default, null is none or empty. Fails for
// an unknown member, a wrong kind, a number out of range, text after the end, and nesting deeper than kDeepestJson.
void ReadStrictJson(std::string_view text, AnyTarget target, const JsonForm& form = {});

// For the log. A record hides fields, also inside other records, by
//   bool IsSecret(std::string_view field) const
std::string LogText(AnyValue value);

}  // namespace ember
