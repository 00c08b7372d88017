#pragma once

namespace ember {

// The one T of the process, made on first use and never destroyed: statics end in no fixed order, and whatever ends
// last may still ask for it.
template <class T>
T& Immortal() {
  static T* const instance = new T();
  return *instance;
}

}  // namespace ember
