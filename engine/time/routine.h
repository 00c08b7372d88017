// A routine is a coroutine that belongs to a component:
//
//   Routine Lantern::Flicker(int times) { for (...) co_await Seconds(0.1f); }
//   StartRoutine(Flicker(3));
//
// It runs at once up to its first wait, and ends with its component, when its object is hidden, or when it is stopped;
// one that is stopped while it runs goes on to its next wait. It undoes what it must with an AtExit. Its parameters
// are values, and a lambda with captures is never a coroutine.
//
// It can wait for what is declared below, for another routine's handle, and for a Task.
#pragma once

#include <coroutine>
#include <functional>
#include <span>
#include <utility>

#include "engine/object/component.h"
#include "engine/time/clock.h"

namespace ember {

// Reads none once the routine has ended.
using RoutineHandle = Ref<RunningRoutine>;

// The promise of a routine's coroutine.
class RunningRoutine : public Entity {
 public:
  Routine get_return_object();
  std::suspend_always initial_suspend() { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  // For what the routine waits for: called with true it goes on, with false it ends.
  std::function<void(bool)> Continuation();

 private:
  friend struct Routines;
  Ref<Component> component_;
  bool executing_ = false;
};

// A routine that has not been started yet.
class [[nodiscard]] Routine {
 public:
  using promise_type = RunningRoutine;
  using Coroutine = std::coroutine_handle<RunningRoutine>;

  explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}
  Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, {})) {}
  ~Routine() {
    if (coroutine_) coroutine_.destroy();
  }

 private:
  friend class Component;
  Coroutine coroutine_;
};

// None does nothing.
void Stop(RoutineHandle routine);
void StopRoutinesOf(std::span<Component* const> components);

struct [[nodiscard]] Wait {
  enum class Kind { LaterFrame, Routine, EndOfFrame };
  Kind kind = Kind::LaterFrame;
  TimeKind clock = TimeKind::Game;
  double until = 0;
  std::function<bool()> condition;

  bool await_ready() const { return condition && condition(); }
  void await_suspend(Routine::Coroutine waiting);
  void await_resume() const {}
};

// These last until the next frame at least, also for 0 seconds. Waits that end together resume in the order in which
// they began.
Wait NextFrame();
Wait Seconds(float seconds);
Wait RealSeconds(float seconds);
// Tested each frame; no wait when it holds already.
Wait Until(std::function<bool()> condition);
// After late steps and layout, before drawing.
Wait EndOfFrame();
// Goes on when that routine has ended, however it ended: co_await StartRoutine(...).
Wait operator co_await(RoutineHandle routine);

}  // namespace ember
