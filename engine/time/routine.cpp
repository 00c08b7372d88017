/*
 * Runs the coroutines of components. A new routine is entered under its component and runs at once
 * to its first wait, which puts an entry into one of two lists. Two phases of the frame go through
 * these lists and resume what is due, while a wait for a task is ended by the task's own call. A
 * started routine leaves through End, whether it finished, failed or was stopped.
 */
#include "engine/time/routine.h"

#include <unordered_map>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/object/object.h"
#include "engine/time/frame.h"

namespace ember {

struct Routines {
  struct Waiting {
    RoutineHandle routine;
    const Wait* wait;  // lies in the coroutine, so it is there as long as the handle reads
    int frame;
  };
  std::unordered_map<Ref<Component>, std::vector<RunningRoutine*>> byComponent;
  std::vector<Waiting> waiting;  // both in the order in which the waits began
  std::vector<Waiting> waitingForEndOfFrame;

  static Routines& All() { return Immortal<Routines>(); }
  static Routine::Coroutine CoroutineOf(RunningRoutine& routine) { return Routine::Coroutine::from_promise(routine); }
  // The object's memory outlasts a routine that destroys it, so a failure after that still has its path.
  static bool Execute(RunningRoutine& routine, const auto& call) {
    const Object& object = routine.component_->Owner();
    routine.executing_ = true;
    const bool well = Guarded([&] { return "routine of " + object.Path(); }, call);
    routine.executing_ = false;
    return well;
  }

  static void Begin(RunningRoutine& routine, Component& component) {
    routine.component_ = component;
    // Entered before the first stretch runs, since code in it may already stop the routine, and
    // End relies on finding the entry.
    All().byComponent[component].push_back(&routine);
    Resume(routine);
  }

  static void Resume(RunningRoutine& routine) {
    const bool well = Execute(routine, CoroutineOf(routine));
    if (!well || CoroutineOf(routine).done() || !routine.IsAlive()) End(routine);
  }

  // A routine that is executing keeps its coroutine until Resume gets it back.
  static void End(RunningRoutine& routine) {
    // A routine stopped while it executes comes here twice. The first call ends its life and takes
    // it off the list but spares the coroutine; the second, from Resume or IsDue, finds it ended
    // and only destroys the coroutine.
    if (routine.IsAlive()) {
      routine.EndLife();
      const auto entry = All().byComponent.find(routine.component_);
      std::erase(entry->second, &routine);
      if (entry->second.empty()) All().byComponent.erase(entry);
    }
    if (!routine.executing_) CoroutineOf(routine).destroy();
  }

  static bool IsDue(const Waiting& entry) {
    const Wait& wait = *entry.wait;
    if (wait.kind == Wait::Kind::LaterFrame && entry.frame == Clock::Frame()) return false;
    if (!wait.condition) return Clock::HasReached(wait.until, wait.clock);
    // The condition may stop its own routine, and must outlast that.
    RunningRoutine& routine = *entry.routine;
    bool holds = false;
    if (Execute(routine, [&] { holds = wait.condition(); }) && routine.IsAlive()) return holds;
    End(routine);
    return false;
  }

  // Answers whether any routine went on.
  static bool ResumeDue(std::vector<Waiting>& list, Wait::Kind const* only = nullptr) {
    bool resumed = false;
    // Routines resumed here may add waits and move the list's storage, hence the index and the
    // copied entry. What they add stands behind the count and is left for a later pass.
    for (size_t i = 0, count = list.size(); i < count; ++i) {
      const Waiting entry = list[i];
      if (!entry.routine || (only && entry.wait->kind != *only) || !IsDue(entry)) continue;
      // Cleared before the routine goes on, because its old wait is gone by then and it may enter
      // a new one.
      list[i].routine = {};
      Resume(*entry.routine);
      resumed = true;
    }
    std::erase_if(list, [](const Waiting& entry) { return !entry.routine; });
    return resumed;
  }

  static void RunPhase() {
    // Who waits for a routine that has just ended goes on in this same frame.
    constexpr Wait::Kind kFollowers = Wait::Kind::Routine;
    // If the list holds A waiting for B, B waiting for C, and then C, the first pass ends C, the
    // second B, and the third resumes A. The loop stops after a pass that resumed nobody.
    for (bool more = ResumeDue(All().waiting); more;) more = ResumeDue(All().waiting, &kFollowers);
  }
};

namespace {

const FrameWork kRoutines(Phase::Routines, &Routines::RunPhase);
// A single pass. These waits skip the frame test, so one begun earlier in this frame ends here,
// and one begun during the pass ends in the next frame.
const FrameWork kEndOfFrame(Phase::EndOfFrameRoutines,
                            [] { Routines::ResumeDue(Routines::All().waitingForEndOfFrame); });

Wait For(float seconds, TimeKind clock) { return {.clock = clock, .until = Clock::Time(clock) + seconds}; }

}  // namespace

Routine RunningRoutine::get_return_object() { return Routine(Routines::CoroutineOf(*this)); }
void RunningRoutine::unhandled_exception() { throw; }  // to whoever resumed it

// It holds a handle, so an answer that comes after the routine has ended does nothing.
std::function<void(bool)> RunningRoutine::Continuation() {
  return [routine = RoutineHandle(this)](bool goOn) {
    if (routine) (goOn ? Routines::Resume : Routines::End)(*routine);
  };
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (dying_ || Owner().IsDying()) return {};
  if (!Owner().IsActiveInScene()) {
    LogError("{}: a routine cannot start on an object that is not active", Owner().Path());
    return {};
  }
  // Taken out of the parameter, whose destructor would otherwise destroy the coroutine, as it does
  // on the returns above. The handle already reads none if the routine ended in its first stretch.
  const RoutineHandle handle = std::exchange(routine.coroutine_, {}).promise();
  Routines::Begin(*handle, *this);
  return handle;
}

void Component::StopRoutines() {
  Component* const self = this;
  StopRoutinesOf({&self, 1});
}

void Stop(RoutineHandle routine) {
  if (routine) Routines::End(*routine);
}

void StopRoutinesOf(std::span<Component* const> components) {
  const auto& byComponent = Routines::All().byComponent;
  // Collected first, because End changes the very lists read here. A routine that ends along with
  // an earlier one reads none when its turn comes.
  std::vector<RoutineHandle> routines;
  for (Component* component : components) {
    const auto entry = byComponent.find(component);
    if (entry != byComponent.end()) routines.insert(routines.end(), entry->second.begin(), entry->second.end());
  }
  for (const RoutineHandle& routine : routines) Stop(routine);
}

void Wait::await_suspend(Routine::Coroutine waiting) {
  auto& list = kind == Kind::EndOfFrame ? Routines::All().waitingForEndOfFrame : Routines::All().waiting;
  list.push_back({waiting.promise(), this, Clock::Frame()});
}

Wait NextFrame() { return {}; }
Wait Seconds(float seconds) { return For(seconds, TimeKind::Game); }
Wait RealSeconds(float seconds) { return For(seconds, TimeKind::Real); }
Wait Until(std::function<bool()> condition) { return {.condition = std::move(condition)}; }
Wait EndOfFrame() { return {.kind = Wait::Kind::EndOfFrame}; }

Wait operator co_await(RoutineHandle routine) {
  return {.kind = Wait::Kind::Routine, .condition = [routine] { return !routine; }};
}

}  // namespace ember
