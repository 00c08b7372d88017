// Calls after n seconds. Unlike a routine such a call also runs while its object is hidden; it ends with the object,
// and counts on the object's clock: real frame time on a canvas, game time in the world.
#pragma once

#include <functional>

#include "engine/object/object.h"
#include "engine/time/clock.h"

namespace ember {

// A reference to it reads none once it has run or was cancelled.
class DelayedCall : public Entity {
 public:
  DelayedCall(Object& object, float seconds, std::function<void()> call);
  // Counts its seconds anew from now.
  void Restart();
  void Cancel() { EndLife(); }
  void RunIfDue();

 private:
  Ref<Object> object_;
  float seconds_;
  std::function<void()> call_;
  TimeKind clock_{};
  double due_ = 0;
};

Ref<DelayedCall> CallAfter(Object& object, float seconds, std::function<void()> call);
Ref<DelayedCall> DestroyAfter(Object& object, float seconds);

}  // namespace ember
