// Turned and skewed quads in software. The library takes ten times as long for a turned pixel as for an upright one,
// and does not smooth a skewed one. So the texels are mixed here, row by row.
#pragma once

#include <array>

#include "engine/draw/raster.h"

namespace ember {

// Shows `source` of a page in a parallelogram, as far as that lies in `area`. Corners as a quad has them.
void CopySlanted(Raster& raster, const PixelRows& page, const Box& source, const std::array<Vec2, 4>& corners,
                 const SDL_Rect& area, const Look& look);

}  // namespace ember
