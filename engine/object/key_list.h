#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/object/object.h"

namespace ember {

// Makes its object a holder: code reaches the objects below it by key. One entry serves every typed look-up.
class KeyList : public Component {
 public:
  struct Entry {
    std::string key;
    Ref<Object> object;

    EMBER_FIELDS(key, object)
  };

  // An entry without a key takes its object's name.
  void Enter(std::string key, Ref<Object> object);
  const std::vector<Entry>& Entries() const { return entries_; }

  // The object of the key's first entry, or its component T. None for a missing key or a wrong kind.
  template <class T = Object>
  Ref<T> Find(std::string_view key) const {
    const Ref<Object> object = FindObject(key);
    if constexpr (std::is_same_v<T, Object>) {
      return object;
    } else {
      return object ? object->Get<T>() : Ref<T>();
    }
  }

  EMBER_FIELDS(entries_)

 private:
  Ref<Object> FindObject(std::string_view key) const;
  std::vector<Entry> entries_;
};

}  // namespace ember
