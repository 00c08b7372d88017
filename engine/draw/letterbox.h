#pragma once

#include "engine/draw/canvas_size.h"

namespace ember {

inline Vec2 NearestPixel(Vec2 place) { return glm::floor(place + 0.5f); }

// The canvas as large as it fits into a picture of so many pixels, in its middle. Pixels count from the top left.
class Letterbox {
 public:
  explicit Letterbox(glm::ivec2 pixels) : pixels_(glm::max(pixels, 1)) {
    const Vec2 canvas = CanvasSize();
    scale_ = glm::min(pixels_.x / canvas.x, pixels_.y / canvas.y);
    const Vec2 bars = glm::round((pixels_ - canvas * scale_) / 2.f);
    origin_ = {bars.x, pixels_.y - bars.y};
  }

  Vec2 Pixels() const { return pixels_; }
  float PixelsPerUnit() const { return scale_; }
  Vec2 ToPixels(Vec2 point) const { return origin_ + Vec2(point.x, -point.y) * scale_; }
  Vec2 ToCanvas(Vec2 pixel) const { return Vec2(pixel.x - origin_.x, origin_.y - pixel.y) / scale_; }
  // Each edge goes to its nearest pixel, so boxes that touch leave no gap.
  Box ToWholePixels(const Box& box) const {
    return {NearestPixel(ToPixels({box.min.x, box.max.y})), NearestPixel(ToPixels({box.max.x, box.min.y}))};
  }

 private:
  Vec2 pixels_;
  float scale_;
  Vec2 origin_;  // a whole pixel
};

}  // namespace ember
