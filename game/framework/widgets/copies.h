// Lists whose entries are copies of one hidden holder, which lies outside the list.
#pragma once

#include <utility>

#include "engine/object/copy.h"

namespace ember {

// A shown copy at the end of the list.
inline Object& AddCopy(const Object& item, Ref<Object> list) {
  const Ref<Object> copy = Copy(item, {.parent = list});
  copy->SetActive(true);
  return *copy;
}

// Makes or destroys the difference. The copies that stay keep what they show, so the caller fills all anew.
inline void KeepCopies(const Object& item, Ref<Object> list, size_t count) {
  while (std::cmp_greater(list->ChildCount(), count)) Destroy(list->Child(list->ChildCount() - 1));
  while (std::cmp_less(list->ChildCount(), count)) AddCopy(item, list);
}

// One copy for each entry, and `fill(copy, entry)` for each.
template <class Entries, class Fill>
void ShowCopies(const Object& item, Ref<Object> list, const Entries& entries, Fill fill) {
  KeepCopies(item, list, std::size(entries));
  int index = 0;
  for (const auto& entry : entries) fill(*list->Child(index++), entry);
}

}  // namespace ember
