// Soft edges on a graphics card, which can only let the colour change evenly over a triangle.
#pragma once

#include <SDL_render.h>

#include <array>
#include <vector>

#include "engine/draw/soft_edges.h"

namespace ember {

// Triangles for a quad with these corners, all in pixels, cut where it begins to fade. Without what is wholly clear.
std::vector<SDL_Vertex> SoftTriangles(const std::array<SDL_Vertex, 4>& corners, const SoftEdges& soft);

}  // namespace ember
