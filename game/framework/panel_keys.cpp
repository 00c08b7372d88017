/*
 * Looks up a holder's objects by key; an object without a KeyList gives none, just as an unknown
 * key does.
 */
#include "game/framework/panel_keys.h"

#include "engine/base/log.h"

namespace ember {

Ref<Object> ObjectOfKey(Object& holder, std::string_view key) {
  if (key == ".") return holder;
  const Ref<KeyList> keys = holder.Get<KeyList>();
  return keys ? keys->Find(key) : nullptr;
}

void ReportMissingKey(const Object& holder, std::string_view key) {
  // The path in the message tells which holder is meant.
  LogOnce(fmt::format("{} lacks the key {}, or has another kind of widget under it", holder.Path(), key));
}

}  // namespace ember
