// Whole figures as single pictures, composed at first use and shared by all who stand in the same pose at the same
// size. Clips are cut into a few frames and sizes into steps, so an army needs few. When they fill their budget, those
// that were not painted for longest make room. Only a few are composed in one frame; the others show a neighbour of
// the same clip meanwhile, and figures that were not on the screen come a frame later, so that neither the start of a
// fight nor a screen full of giants stalls.
#pragma once

#include <functional>
#include <span>

#include "engine/draw/figure/model/compose.h"
#include "engine/draw/sprite.h"

namespace ember {

// Pages never end, so one that made room serves the next frame under a new version.
class ReadyFrame : public Page {
 public:
  glm::ivec2 Size() const override { return pose_.size; }
  // The renderer keeps them, so they are given away, and composed again should it ask once more.
  void WriteLevel(int level, std::span<uint32_t> into) const override;
  int Version() const override { return version_; }
  // The upper left one, in pixels from the feet, y down.
  glm::ivec2 Corner() const { return pose_.corner; }

  void Replace(std::function<ComposedPose()> compose);

 private:
  std::function<ComposedPose()> compose_;
  mutable ComposedPose pose_;
  int version_ = 0;
};

// `sprites` is by piece and must never end; `scale` is pixels a unit, negative for a figure that looks left. The frame
// stays as it is at least to the end of this frame. None for a figure that may wait and has to.
const ReadyFrame* ReadyFrameOf(const FigureData& figure, std::span<const Sprite> sprites, ClipMoment moment,
                               float scale, bool mayWait);

}  // namespace ember
