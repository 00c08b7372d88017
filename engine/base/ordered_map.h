/*
 * Keeps the pairs in a vector, in order of insertion, and a hash map from each key to its index
 * there. Whatever changes one must change the other, so that places_ leads to the entry with the
 * same key. Adding may move the vector's storage and erasing shifts entries, so pointers,
 * references and iterators taken before should not be used after either.
 */
#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/failure.h"

namespace ember {

// A map that is walked in the order of insertion; a replaced value keeps its place. Look-ups cost no search.
template <class Key, class Value>
class OrderedMap {
 public:
  Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  const Value* Find(const Key& key) const {
    const auto place = places_.find(key);
    return place == places_.end() ? nullptr : &entries_[place->second].second;
  }
  bool contains(const Key& key) const { return places_.contains(key); }

  Value& at(const Key& key) { return const_cast<Value&>(std::as_const(*this).at(key)); }
  const Value& at(const Key& key) const {
    if (const Value* value = Find(key)) return *value;
    throw Failure("a map has no such key");
  }
  Value& operator[](const Key& key) {
    // The current size is the index that the new entry gets below. A known key keeps its old
    // index.
    const auto [place, added] = places_.try_emplace(key, entries_.size());
    if (added) entries_.emplace_back(key, Value{});
    return entries_[place->second].second;
  }

  bool erase(const Key& key) {
    const auto node = places_.extract(key);
    if (!node) return false;
    entries_.erase(entries_.begin() + node.mapped());
    // All entries behind the gap have moved down by one: without A, the entries A, B, C leave B at
    // 0 and C at 1. Erasing near the front therefore costs the most.
    for (size_t i = node.mapped(); i < entries_.size(); ++i) places_[entries_[i].first] = i;
    return true;
  }
  void clear() { *this = {}; }

  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  std::vector<std::pair<Key, Value>> entries_;
  std::unordered_map<Key, size_t> places_;
};

}  // namespace ember
