// A task is an operation with a result that is awaited: Task<bool>, or Task<> without one. It runs at once when it is
// called, and whoever awaits it goes on inside the call that ends it. A failure passes to whoever awaits it, and is
// logged where nobody does. Nobody need await it: it lives until it ends, so it takes its parameters by value and is
// never a member of a component, but a free or static function that takes a Ref and asks it again after each wait.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/failure.h"

namespace ember {

// What an operation shares with those who await it.
template <class T>
struct TaskOutcome {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

  ~TaskOutcome() {
    if (failure && !failureTaken) LogFailure("task", failure);
  }
  bool IsDone() const { return value || failure; }
  // Those who wait go on, or, when the operation was abandoned, end.
  void Release() {
    for (const auto& continuation : std::exchange(waiting, {})) continuation(IsDone());
  }

  std::optional<Value> value;
  std::exception_ptr failure;
  bool failureTaken = false;
  std::vector<std::function<void(bool)>> waiting;
};

template <class T>
struct TaskPromise;

template <class T = void>
class Task {
 public:
  using promise_type = TaskPromise<T>;

  explicit Task(std::shared_ptr<TaskOutcome<T>> outcome) : outcome_(std::move(outcome)) {}

  bool IsDone() const { return outcome_->IsDone(); }
  // Throws what the task threw, and when it is not done.
  T Result() const {
    outcome_->failureTaken = outcome_->failure != nullptr;
    if (outcome_->failure) std::rethrow_exception(outcome_->failure);
    if (!outcome_->value) throw Failure("a task is asked for its result before its end");
    if constexpr (!std::is_void_v<T>) return *outcome_->value;
  }

  bool await_ready() const { return IsDone(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> waiting) const {
    outcome_->waiting.push_back(waiting.promise().Continuation());
  }
  T await_resume() const { return Result(); }

 private:
  std::shared_ptr<TaskOutcome<T>> outcome_;
};

template <class T>
struct TaskReturn {
  void return_value(T value) { outcome->value = std::move(value); }
  std::shared_ptr<TaskOutcome<T>> outcome = std::make_shared<TaskOutcome<T>>();
};

template <>
struct TaskReturn<void> {
  void return_void() { outcome->value.emplace(); }
  std::shared_ptr<TaskOutcome<void>> outcome = std::make_shared<TaskOutcome<void>>();
};

template <class T>
struct TaskPromise : TaskReturn<T> {
  TaskPromise() = default;
  ~TaskPromise() { this->outcome->Release(); }

  Task<T> get_return_object() { return Task<T>(this->outcome); }
  std::suspend_never initial_suspend() { return {}; }
  std::suspend_never final_suspend() noexcept { return {}; }
  void unhandled_exception() { this->outcome->failure = std::current_exception(); }

  std::function<void(bool)> Continuation() {
    return [self = std::coroutine_handle<TaskPromise>::from_promise(*this)](bool goOn) {
      goOn ? self.resume() : self.destroy();
    };
  }
};

// The other end of a task that is no coroutine. No wait stays open: a source that ends unanswered fails its task.
template <class T = void>
class TaskSource {
 public:
  TaskSource() = default;
  TaskSource(TaskSource&&) = default;
  TaskSource& operator=(TaskSource other) {
    std::swap(outcome_, other.outcome_);
    return *this;
  }
  ~TaskSource() {
    if (outcome_ && !outcome_->IsDone() && outcome_.use_count() > 1) {
      SetFailure(std::make_exception_ptr(Failure("an awaited operation was dropped")));
    }
  }

  Task<T> GetTask() const { return Task<T>(outcome_); }

  // The first answer counts. Those who wait go on inside the call, and may destroy the source.
  void SetResult(typename TaskOutcome<T>::Value value = {}) {
    if (!outcome_->IsDone()) outcome_->value = std::move(value);
    std::shared_ptr(outcome_)->Release();
  }
  void SetFailure(std::exception_ptr failure) {
    if (!outcome_->IsDone()) outcome_->failure = std::move(failure);
    std::shared_ptr(outcome_)->Release();
  }
  // At the end of the program: those who wait are destroyed, not resumed.
  void Abandon() { std::exchange(outcome_, std::make_shared<TaskOutcome<T>>())->Release(); }

 private:
  std::shared_ptr<TaskOutcome<T>> outcome_ = std::make_shared<TaskOutcome<T>>();
};

}  // namespace ember
