/*
 * Keeps one canvas size for the whole program and derives the size that suits a window.
 */
#include "engine/draw/canvas_size.h"

#include <algorithm>

#include "engine/base/failure.h"

namespace ember {
namespace {

constexpr float kHeight = 1080, kNarrowest = 1920, kWidest = 2340;

constinit Vec2 canvasSize{kNarrowest, kHeight};

}  // namespace

Vec2 CanvasSize() { return canvasSize; }

Vec2 CanvasFor(glm::ivec2 window) {
  const Vec2 shape = glm::max(window, 1);
  // A window of 2000 by 1000 gives a width of 2160.
  return {std::clamp(kHeight * shape.x / shape.y, kNarrowest, kWidest), kHeight};
}

void SetCanvasSize(Vec2 size) {
  // Written as a negation so that NaN fails too.
  if (!(size.x >= 1 && size.y >= 1)) Fail("a canvas cannot be {} by {} units", size.x, size.y);
  canvasSize = size;
}

}  // namespace ember
