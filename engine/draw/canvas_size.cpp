#include "engine/draw/canvas_size.h"

#include "engine/base/failure.h"

namespace ember {
namespace {

constinit Vec2 canvasSize{1920, 1080};

}  // namespace

Vec2 CanvasSize() { return canvasSize; }

void SetCanvasSize(Vec2 size) {
  if (!(size.x >= 1 && size.y >= 1)) Fail("a canvas cannot be {} by {} units", size.x, size.y);
  canvasSize = size;
}

}  // namespace ember
