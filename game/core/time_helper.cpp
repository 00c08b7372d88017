/*
 * Keeps delayed calls in a list on a component made at its first use and runs the due ones before
 * the update event, in the order they were added, not by due time.
 */
#include "game/core/time_helper.h"

#include "engine/object/scene.h"
#include "engine/time/clock.h"

namespace ember {

TimeHelper& TimeHelper::Instance() {
  static Ref<TimeHelper> instance;
  if (!instance) instance = Object::Make("TimeHelper")->Add<TimeHelper>();
  return *instance;
}

Rec<DelayMethod> TimeHelper::Invoke(std::function<void()> action, float seconds) {
  return Instance().listDelayMethod.emplace_back(New(DelayMethod{Clock::Steady() + seconds, std::move(action)}));
}

void TimeHelper::Break(const Rec<DelayMethod>& handle) {
  if (handle) handle->finished = true;
}

void TimeHelper::OnCreated() { KeepAcrossScenes(Owner()); }

void TimeHelper::Step() {
  RunDueCalls();
  updateEvent_.Raise("update");
}

void TimeHelper::RunDueCalls() {
  // Also after a call that fails: it counts as run, and the others wait for the next frame.
  const AtExit tidy([&] { std::erase_if(listDelayMethod, [](const auto& call) { return call->finished; }); });
  for (size_t i = 0; i < listDelayMethod.size(); ++i) {
    // A call may add others and so move the list's storage: hence the index and this copy of the
    // handle.
    const Rec<DelayMethod> call = listDelayMethod[i];
    if (call->StartTime > Clock::Steady()) continue;
    call->finished = true;
    call->Method();
    // Not reset between frames: after a pass of two calls, the next pass stops after its first.
    count = (count + 1) % MaxExcuteCount;
    if (count == 0) return;
  }
}

}  // namespace ember
