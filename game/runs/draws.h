// A run's uniform draws from lists. Both throw for an empty list.
#pragma once

#include <vector>

#include "engine/base/random.h"

namespace ember {

template <class T>
T DrawOne(const std::vector<T>& list) {
  return list.at(RandomInt(0, static_cast<int>(list.size())));
}

// What is drawn leaves the list.
template <class T>
T TakeOne(std::vector<T>& list) {
  const int place = RandomInt(0, static_cast<int>(list.size()));
  T taken = list.at(place);
  list.erase(list.begin() + place);
  return taken;
}

}  // namespace ember
