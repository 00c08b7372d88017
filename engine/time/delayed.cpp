/*
 * Holds the pending calls in one list and runs those that are due in the DelayedCalls phase of
 * each frame. A call stores the moment it is due on its object's clock. Once run or cancelled it
 * has ended, and FreeEnded clears it away after the loop.
 */
#include "engine/time/delayed.h"

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/time/frame.h"
#include "engine/time/free_ended.h"

namespace ember {
namespace {

using DelayedCalls = std::vector<std::unique_ptr<DelayedCall>>;

void RunDelayedCalls() {
  auto& calls = Immortal<DelayedCalls>();
  // The count is taken beforehand, so a call added meanwhile waits for the next frame. Indexing
  // still works when the list grows.
  for (size_t i = 0, count = calls.size(); i < count; ++i) calls[i]->RunIfDue();
  FreeEnded(calls);
}

const FrameWork kDelayedCalls(Phase::DelayedCalls, &RunDelayedCalls);

}  // namespace

DelayedCall::DelayedCall(Object& object, float seconds, std::function<void()> call)
    : object_(object), seconds_(seconds), call_(std::move(call)) {
  Restart();
}

void DelayedCall::Restart() {
  if (!object_) return Cancel();
  clock_ = TimeKindOf(*object_);
  due_ = Clock::Time(clock_) + seconds_;
}

void DelayedCall::RunIfDue() {
  if (!object_) Cancel();
  if (!IsAlive()) return;
  // An object that was moved onto a canvas, or off it, takes the seconds that are left to the other clock.
  if (const TimeKind clock = TimeKindOf(*object_); clock != clock_) {
    // With 2 s left, due at 12 on a clock at 10, a move to a clock at 50 gives 12 + 50 - 10 = 52.
    due_ += Clock::Time(clock) - Clock::Time(std::exchange(clock_, clock));
  }
  if (!Clock::HasReached(due_, clock_)) return;
  // Ended before it runs, so references to it already read none inside the call.
  EndLife();
  Guarded([&object = *object_] { return "delayed call of " + object.Path(); }, call_);
}

Ref<DelayedCall> CallAfter(Object& object, float seconds, std::function<void()> call) {
  return *Immortal<DelayedCalls>().emplace_back(std::make_unique<DelayedCall>(object, seconds, std::move(call)));
}

Ref<DelayedCall> DestroyAfter(Object& object, float seconds) {
  return CallAfter(object, seconds, [doomed = Ref(object)] { Destroy(doomed); });
}

}  // namespace ember
