// The canvas is what the game draws on: 1080 units high, and as wide as the window's shape makes it, from 1920 to 2340.
// A window of another shape has black bars.
#pragma once

#include "engine/base/geometry.h"

namespace ember {

// 1920 by 1080 until a window says otherwise.
Vec2 CanvasSize();
// For a window of so many pixels.
Vec2 CanvasFor(glm::ivec2 window);
void SetCanvasSize(Vec2 size);

}  // namespace ember
