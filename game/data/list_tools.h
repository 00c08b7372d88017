// What the tables and the player model do with their lists and maps of shared records.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/random.h"
#include "engine/base/rec.h"

namespace ember {

// The value of a key, or an empty one: no record, or an empty list.
template <class Key, class Value>
const Value& ValueOrEmpty(const OrderedMap<Key, Value>& map, const Key& key) {
  static const Value kEmpty{};
  const Value* value = map.Find(key);
  return value ? *value : kEmpty;
}

template <class Key, class T, class Test>
std::vector<Rec<T>> RecordsWhere(const OrderedMap<Key, Rec<T>>& map, Test test) {
  std::vector<Rec<T>> records;
  for (const auto& [key, record] : map) {
    if (test(*record)) records.push_back(record);
  }
  return records;
}

template <class T, class Test>
std::vector<Rec<T>> RecordsWhere(std::vector<Rec<T>> records, Test test) {
  std::erase_if(records, [&](const Rec<T>& record) { return !test(*record); });
  return records;
}

template <class Key, class T>
std::vector<Rec<T>> RecordsOf(const OrderedMap<Key, Rec<T>>& map) {
  return RecordsWhere(map, [](const T&) { return true; });
}

// Groups in the order in which their keys first appear.
template <class T>
OrderedMap<int, std::vector<Rec<T>>> GroupedBy(const std::vector<Rec<T>>& records, int T::* key) {
  OrderedMap<int, std::vector<Rec<T>>> groups;
  for (const Rec<T>& record : records) groups[*record.*key].push_back(record);
  return groups;
}

// By rising key; equal ones keep their order.
template <class T, class KeyOf>
std::vector<Rec<T>> SortedBy(std::vector<Rec<T>> records, KeyOf keyOf) {
  std::stable_sort(records.begin(), records.end(),
                   [&](const Rec<T>& a, const Rec<T>& b) { return keyOf(*a) < keyOf(*b); });
  return records;
}

// These three give an empty value for an empty list.
template <class T>
T FirstOf(const std::vector<T>& list) {
  return list.empty() ? T{} : list.front();
}
template <class T>
T LastOf(const std::vector<T>& list) {
  return list.empty() ? T{} : list.back();
}
template <class T>
T RandomOf(const std::vector<T>& list) {
  return list.empty() ? T{} : list[RandomInt(0, static_cast<int>(list.size()))];
}

template <class T>
void Shuffle(std::vector<T>& list) {
  for (int last = static_cast<int>(list.size()) - 1; last > 0; --last)
    std::swap(list[last], list[RandomInt(0, last + 1)]);
}

}  // namespace ember
