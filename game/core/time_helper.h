// Calls after a delay on the steady clock: not slowed by the time scale, counting on while the game is in the
// background, and outliving scenes. At most three run in a frame, which spreads a burst over several.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/handlers.h"
#include "engine/base/rec.h"
#include "engine/object/component.h"

namespace ember {

struct DelayMethod {
  double StartTime = 0;  // when it is due
  std::function<void()> Method;
  bool finished = false;  // has run or was cancelled: it leaves at the end of a pass
};

class TimeHelper : public Component {
 public:
  static Rec<DelayMethod> Invoke(std::function<void()> action, float seconds);
  template <class Argument>
  static Rec<DelayMethod> Invoke(std::type_identity_t<std::function<void(Argument)>> action, Argument argument,
                                 float seconds) {
    return Invoke(std::bind_front(std::move(action), std::move(argument)), seconds);
  }
  // Raised in every frame: after the due calls, and after all steps.
  static Handlers<>& UpdateEvent() { return Instance().updateEvent_; }
  static Handlers<>& LateUpdateEvent() { return Instance().lateUpdateEvent_; }
  // Takes effect at the end of the next pass: a call that falls due in that very pass still runs. None does nothing.
  static void Break(const Rec<DelayMethod>& handle);

  void OnCreated() override;
  void Step() override;
  void LateStep() override { lateUpdateEvent_.Raise("late update"); }

 private:
  static constexpr int MaxExcuteCount = 3;
  static TimeHelper& Instance();
  void RunDueCalls();

  std::vector<Rec<DelayMethod>> listDelayMethod;
  Handlers<> updateEvent_, lateUpdateEvent_;
  int count = 0;  // calls run, carried from frame to frame
};

}  // namespace ember
