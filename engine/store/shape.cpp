/*
 * Notes the fields of a record by name and offset, and finds them again by either spelling of the
 * name.
 */
#include "engine/store/shape.h"

#include "engine/base/failure.h"

namespace ember {

FieldLister::FieldLister(const void* record, size_t size)
    : record_(static_cast<const char*>(record)), size_(size), fields_(new std::vector<FieldShape>) {}

void FieldLister::Note(std::string_view name, const void* field, const Shape* shape) {
  // Unsigned, so a field before the record wraps to a huge offset and fails the same test as one
  // behind it.
  const size_t offset = reinterpret_cast<uintptr_t>(field) - reinterpret_cast<uintptr_t>(record_);
  if (offset >= size_) Fail("the field {} is no member of its record", name);
  std::string raised(name);
  if (raised[0] >= 'a' && raised[0] <= 'z') raised[0] += 'A' - 'a';
  fields_->push_back({std::string(name), std::move(raised), offset, shape});
}

const FieldShape* FindField(const std::vector<FieldShape>& fields, std::string_view name, size_t& next,
                            std::string FieldShape::* spelling) {
  // Starts after the last hit, so fields asked for in their order match at the first try; from 2
  // of 3 it tries 2, 0, 1.
  for (size_t tried = 0, i = next; tried < fields.size(); ++tried, ++i) {
    if (i >= fields.size()) i = 0;
    if (fields[i].*spelling != name) continue;
    next = i + 1;
    return &fields[i];
  }
  return nullptr;
}

}  // namespace ember
