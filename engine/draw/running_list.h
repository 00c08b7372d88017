#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/immortal.h"
#include "engine/object/object.h"
#include "engine/time/clock.h"

namespace ember {

// The running components of a type that the frame advances, oldest first, each on its object's clock.
template <class T>
class RunningList {
 public:
  // From the component's enabled callback. One that has stopped running drops out by itself.
  static void Enter(T& component) {
    std::vector<Ref<T>>& list = Immortal<RunningList>().list_;
    const Ref<T> entry(component);
    const auto place = std::lower_bound(list.begin(), list.end(), entry);
    if (place == list.end() || *place != entry) list.insert(place, entry);
  }

  static void AdvanceAll() {
    RunningList& self = Immortal<RunningList>();
    const auto stopped = [](const Ref<T>& entry) { return !entry || !entry->IsRunning(); };
    std::erase_if(self.list_, stopped);
    self.turn_ = self.list_;
    for (const Ref<T>& entry : self.turn_) {
      if (!stopped(entry)) entry->Advance(Clock::Delta(TimeKindOf(entry->Owner())));
    }
  }

 private:
  std::vector<Ref<T>> list_;
  std::vector<Ref<T>> turn_;  // a copy, since listeners show, hide and destroy
};

}  // namespace ember
