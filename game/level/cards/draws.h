// Even draws from a list, by the rules' generator.
#pragma once

#include <iterator>
#include <utility>
#include <vector>

#include "engine/base/random.h"

namespace ember {

// These two throw for an empty list.
template <class List>
auto AnyOf(const List& list) {
  return list.at(RandomInt(0, std::ssize(list)));
}

template <class T>
T TakeAnyOf(std::vector<T>& list) {
  const int index = RandomInt(0, std::ssize(list));
  T taken = list.at(index);
  list.erase(list.begin() + index);
  return taken;
}

// At most so many, in random order.
template <class T>
std::vector<T> SomeOf(std::vector<T> list, int count) {
  std::vector<T> some;
  while (!list.empty() && std::ssize(some) < count) some.push_back(TakeAnyOf(list));
  return some;
}

}  // namespace ember
