// Lays a pose's pieces into one picture on the CPU: the ready frames of the software renderer, and contact sheets.
#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

#include "engine/draw/figure/model/pose.h"

namespace ember {

// A piece's picture inside a larger one. Pixels are 0xAARRGGBB with straight alpha, here and below.
struct PiecePixels {
  const uint32_t* first = nullptr;  // none: the piece is left out
  int stride = 0;
  glm::ivec2 size{0, 0};
  Affine place;  // from its pixels to the plane of its drawing
};

struct ComposedPose {
  glm::ivec2 size{0, 0};
  glm::ivec2 corner{0, 0};  // the upper left one, in pixels from the feet
  std::vector<uint32_t> pixels;
};

// `pictures` is by piece; `scale` is pixels a unit, and mirrors where it is negative.
ComposedPose ComposePose(std::span<const PlacedPiece> pose, std::span<const PiecePixels> pictures, glm::vec2 scale);

}  // namespace ember
