#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/base/failure.h"

namespace ember {

// Functions that want to hear of something. Raising runs over a copy, each call guarded by itself, so a handler may
// add, remove or replace handlers, and one that fails does not stop the next.
template <class... Args>
class Handlers {
 public:
  // The number serves Remove.
  int Add(std::function<void(Args...)> handler) {
    entries_.emplace_back(++lastNumber_, std::move(handler));
    return lastNumber_;
  }
  void Remove(int number) {
    std::erase_if(entries_, [&](const auto& entry) { return entry.first == number; });
  }
  void Clear() { entries_.clear(); }
  bool IsEmpty() const { return entries_.empty(); }

  // `where` names the place in the log, as for Guarded.
  template <class Where>
  void Raise(const Where& where, Args... args) const {
    for (const auto& entry : std::vector(entries_)) Guarded(where, [&] { entry.second(args...); });
  }

 private:
  std::vector<std::pair<int, std::function<void(Args...)>>> entries_;
  int lastNumber_ = 0;
};

}  // namespace ember
