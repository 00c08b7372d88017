// Figures on a screen share one scale, but a rider, a tall hat or a banner must not reach into what stands above them.
#pragma once

#include "engine/draw/figure/figure.h"

namespace ember {

// For a figure that is anchored to the lower edge of its parent: this scale, or as much less as keeps it below the
// upper edge.
void ScaleWithinRoom(Figure& figure, float scale);

}  // namespace ember
