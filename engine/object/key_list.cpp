/*
 * Keeps entries in the order they were entered and searches them linearly, so a repeated key leads
 * to its earliest entry.
 */
#include "engine/object/key_list.h"

#include <algorithm>

namespace ember {

void KeyList::Enter(std::string key, Ref<Object> object) {
  entries_.push_back({key.empty() ? object->Name() : std::move(key), object});
}

Ref<Object> KeyList::FindObject(std::string_view key) const {
  const auto entry = std::ranges::find(entries_, key, &Entry::key);
  return entry == entries_.end() ? Ref<Object>() : entry->object;
}

}  // namespace ember
