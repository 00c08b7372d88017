// The canvas is what the game draws on: 1080 units high and 1920 or 2340 wide, whatever the window's size.
#pragma once

#include "engine/base/geometry.h"

namespace ember {

// 1920 by 1080 until another size is asked for.
Vec2 CanvasSize();
void SetCanvasSize(Vec2 size);

}  // namespace ember
