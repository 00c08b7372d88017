// Calls after a delay on the steady clock: not slowed by the time scale, counting on while the game is in the
// background, and outliving scenes. At most three run in a frame, which spreads a burst over several.
#pragma once

#include <functional>
#include <vector>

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
  // Takes effect at the end of the next pass: a call that falls due in that very pass still runs. None does nothing.
  static void Break(const Rec<DelayMethod>& handle);

  void OnCreated() override;
  void Step() override;

 private:
  static constexpr int MaxExcuteCount = 3;
  static TimeHelper& Instance();

  std::vector<Rec<DelayMethod>> listDelayMethod;
  int count = 0;  // calls run, carried from frame to frame
};

}  // namespace ember
