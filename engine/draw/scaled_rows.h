// Pixels in another size, a row at a time and only as far as they are needed, so that no scaled copy takes memory.
// A pixel is the same whichever part is asked for.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/textures.h"

namespace ember {

class ScaledRows {
 public:
  // Of the scaled picture, only `width` columns from `left` on are made.
  void Begin(const PixelRows& source, glm::ivec2 size, int left, int width);
  // Valid until the next. Quickest when each follows its neighbour.
  std::span<const uint32_t> Row(int y);

 private:
  struct Stretched {
    int sourceRow = -1;
    std::vector<uint32_t> pixels;
  };
  const uint32_t* Stretch(int sourceRow);

  PixelRows source_;
  int height_ = 0;
  size_t width_ = 0;
  // For each column, filled up to whole fours.
  std::vector<uint32_t> before_, after_, shares_, row_;
  std::array<Stretched, 2> stretched_;  // the last even and the last odd row of the source
};

}  // namespace ember
