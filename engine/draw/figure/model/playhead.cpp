/*
 * Moves one track through its clip mark by mark; a caller repeats Run until it returns none.
 */
#include "engine/draw/figure/model/playhead.h"

#include <algorithm>

namespace ember {

std::optional<Playhead::Mark> Playhead::Run(float& seconds) {
  constexpr float kRoundingError = 1e-5f;  // of a sum of frames
  if (!clip_ || ended_) return std::nullopt;
  const ClipEvent* event = nextEvent_ < clip_->events.size() ? &clip_->events[nextEvent_] : nullptr;
  const float goal = event ? event->time : clip_->length;
  // A mark closer than the rounding error counts as reached, so a sum of frames cannot miss it
  // narrowly.
  if (time_ + seconds < goal - kRoundingError) {
    time_ += seconds;
    seconds = 0;
    return std::nullopt;
  }
  seconds = std::max(0.0f, seconds - (goal - time_));
  time_ = goal;
  if (event)
    ++nextEvent_;
  else if (loop_)
    *this = Playhead(clip_, true);
  else
    ended_ = true;
  return Mark{event};
}

}  // namespace ember
