// Nothing that a player does ends the program: what goes wrong is thrown, and whoever calls foreign code guards the
// call, logs the failure and goes on.
#pragma once

#include <fmt/core.h>

#include <concepts>
#include <exception>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace ember {

// An exception that remembers the calls that led to it.
class Failure : public std::runtime_error {
 public:
  explicit Failure(const std::string& reason);
  std::string StackText() const;

 private:
  std::vector<void*> frames_;
};

template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> reason, Args&&... args) {
  throw Failure(fmt::format(reason, std::forward<Args>(args)...));
}

void LogFailure(std::string_view where, std::exception_ptr failure);

// Runs the call and answers whether it ended well. `where` is a text, or a function that makes one when it is needed.
template <class Where, class Call>
bool Guarded(const Where& where, Call&& call) {
  try {
    call();
    return true;
  } catch (...) {
    if constexpr (std::invocable<Where>) {
      LogFailure(where(), std::current_exception());
    } else {
      LogFailure(where, std::current_exception());
    }
    return false;
  }
}

// Undoes something at the end of a scope or routine. An exception that left a destructor would end the program.
class AtExit {
 public:
  explicit AtExit(std::function<void()> undo) : undo_(std::move(undo)) {}
  AtExit(const AtExit&) = delete;
  AtExit& operator=(const AtExit&) = delete;
  ~AtExit() { Guarded("undoing", undo_); }

 private:
  std::function<void()> undo_;
};

}  // namespace ember
