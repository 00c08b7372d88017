// The place of one track in its clip, and the events that it passes on the way.
#pragma once

#include <optional>

#include "engine/draw/figure/model/pose.h"

namespace ember {

class Playhead {
 public:
  // What the head has just passed: an event, or else the end of a pass.
  struct Mark {
    const ClipEvent* event = nullptr;
  };

  Playhead() = default;
  Playhead(const FigureClip* clip, bool loop) : clip_(clip), loop_(loop) {}

  // Spends `seconds` up to the next mark and leaves the rest in them; none when the time ran out before a mark.
  // Stopping at each mark lets the caller drop the rest when a listener starts another clip.
  std::optional<Mark> Run(float& seconds);

  ClipMoment Now() const { return {clip_, time_}; }
  bool Ended() const { return ended_; }

 private:
  const FigureClip* clip_ = nullptr;
  float time_ = 0;
  size_t nextEvent_ = 0;
  bool loop_ = false, ended_ = false;
};

}  // namespace ember
