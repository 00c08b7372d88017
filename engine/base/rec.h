#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <utility>

#include "engine/base/failure.h"

namespace ember {

// A shared record: whoever holds it sees later changes. None by default, and access through none throws.
template <class T>
class Rec {
 public:
  using Record = T;

  Rec() = default;
  Rec(std::nullptr_t) {}
  explicit Rec(std::shared_ptr<T> record) : record_(std::move(record)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Rec(const Rec<U>& other) : record_(other.Shared()) {}

  explicit operator bool() const { return record_ != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!record_) throw Failure("a record is missing");
    return *record_;
  }
  // The same record, not equal values.
  bool operator==(const Rec&) const = default;

  // None when the record is of another type.
  template <class U>
  Rec<U> As() const {
    return Rec<U>(std::dynamic_pointer_cast<U>(record_));
  }
  const std::shared_ptr<T>& Shared() const { return record_; }

 private:
  std::shared_ptr<T> record_;
};

// New<T>() makes a record with its defaults, New(*other) or New(T{...}) one with these values.
template <class T>
Rec<T> New(T values = {}) {
  return Rec<T>(std::make_shared<T>(std::move(values)));
}

}  // namespace ember
