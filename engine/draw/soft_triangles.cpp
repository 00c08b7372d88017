/*
 * Cuts a quad into columns and rows along the borders of its fade, and scales the alpha of each
 * corner by what SoftEdges leaves at its place. BordersOf finds the cuts for one axis, PartBetween
 * clips the quad to a column and that strip to a row, and SoftTriangles fans each piece into
 * triangles. Where nothing fades there is a single piece, and an upright quad gives two triangles.
 */
#include "engine/draw/soft_triangles.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <span>

namespace ember {
namespace {

using Polygon = std::vector<SDL_Vertex>;

// The share is squared, so the inner cuts leave 1/16, 1/4 and 9/16, and straight lines between
// them stay close to the curve.
constexpr int kSteps = 4;  // in which a fade is drawn

float& PlaceOf(SDL_FPoint& point, int axis) { return axis == 0 ? point.x : point.y; }

SDL_FPoint Mixed(SDL_FPoint a, SDL_FPoint b, float share) {
  return {std::lerp(a.x, b.x, share), std::lerp(a.y, b.y, share)};
}

// The part of a convex polygon from one place along the axis to another.
Polygon PartBetween(Polygon polygon, int axis, float from, float to) {
  // Clips at `from`, then at `to`; `side` turns the sign so that what is kept counts as positive
  // both times.
  for (const auto& [border, side] : {std::pair(from, 1.f), {to, -1.f}}) {
    Polygon part;
    for (size_t i = 0; i < polygon.size(); ++i) {
      SDL_Vertex a = polygon[i], b = polygon[(i + 1) % polygon.size()];
      const float insideA = (PlaceOf(a.position, axis) - border) * side;
      const float insideB = (PlaceOf(b.position, axis) - border) * side;
      if (insideA >= 0) part.push_back(a);
      // No cut if both ends are on one side, or if one is on the border, where that corner would
      // come twice.
      if (insideA * insideB >= 0) continue;
      // With the border at 10, an edge from 4 to 16 has -6 and 6, so the share is -6 / -12, its
      // middle.
      const float share = insideA / (insideA - insideB);
      part.push_back({Mixed(a.position, b.position, share), a.color, Mixed(a.tex_coord, b.tex_coord, share)});
      // Set exactly, so that rounding leaves no gap between two pieces that meet here.
      PlaceOf(part.back().position, axis) = border;
    }
    polygon = std::move(part);
  }
  return polygon;
}

// The places along the axis between which the polygon fades almost evenly, from end to end.
std::vector<float> BordersOf(std::span<const SDL_Vertex> polygon, int axis, const SoftEdges& soft) {
  const auto along = [=](SDL_Vertex corner) { return PlaceOf(corner.position, axis); };
  const auto [low, high] = std::ranges::minmax(polygon | std::views::transform(along));
  const float first = std::max(low, soft.clear.min[axis]), last = std::min(high, soft.clear.max[axis]);
  std::vector<float> borders{first, last};
  for (int step = 0; step <= kSteps; ++step) {
    for (const auto side : {&Box::min, &Box::max}) {
      const float border = glm::mix((soft.clear.*side)[axis], (soft.whole.*side)[axis], step / float{kSteps});
      if (border > first && border < last) borders.push_back(border);
    }
  }
  // If the polygon lies beyond one side of the clear box, the two ends are in reverse order; once
  // sorted, they enclose no more than its rim, which gives no triangle.
  std::ranges::sort(borders);
  return borders;
}

}  // namespace

std::vector<SDL_Vertex> SoftTriangles(const std::array<SDL_Vertex, 4>& corners, const SoftEdges& soft) {
  const std::vector<float> columns = BordersOf(corners, 0, soft), rows = BordersOf(corners, 1, soft);
  std::vector<SDL_Vertex> triangles;
  for (size_t column = 1; column < columns.size(); ++column) {
    const Polygon strip = PartBetween({corners.begin(), corners.end()}, 0, columns[column - 1], columns[column]);
    for (size_t row = 1; row < rows.size(); ++row) {
      Polygon part = PartBetween(strip, 1, rows[row - 1], rows[row]);
      for (auto& [place, color, texel] : part) {
        color.a = static_cast<Uint8>(std::lround(color.a * soft.ShareAt(0, place.x) * soft.ShareAt(1, place.y)));
      }
      for (size_t i = 2; i < part.size(); ++i) triangles.insert(triangles.end(), {part[0], part[i - 1], part[i]});
    }
  }
  return triangles;
}

}  // namespace ember
