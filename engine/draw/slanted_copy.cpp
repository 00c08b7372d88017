#include "engine/draw/slanted_copy.h"

#include <algorithm>
#include <cstdint>
#include <span>

#include "engine/draw/four_pixels.h"

namespace ember {
namespace {

constexpr float kThinnest = 0.01f;  // pixels

// A place on the page, in whole numbers.
using Fine = glm::vec<2, int64_t>;
constexpr int kFineBits = 24;
Fine FineOf(Vec2 texels) { return glm::dvec2(texels) * double{1 << kFineBits}; }

// Of four places that are a step apart, each between the four texels around it. Outside the page its rim goes on.
Four ColorsFrom(const PixelRows& page, Fine place, Fine step) {
  Four upperLeft, upperRight, lowerLeft, lowerRight, across, down;
#pragma unroll
  for (int i = 0; i < 4; ++i, place += step) {
    const auto in256ths = [&](int axis) {
      return std::clamp<int64_t>((place[axis] >> (kFineBits - 8)) - 128, 0, (page.size[axis] - 1) * 256);
    };
    const int64_t x = in256ths(0), y = in256ths(1);
    across[i] = x & 255;
    down[i] = y & 255;
    const uint32_t* const upper = page.Row(y >> 8) + (x >> 8);
    const uint32_t* const lower = y & 255 ? upper + page.stride : upper;
    const bool next = x & 255;
    upperLeft[i] = upper[0], upperRight[i] = upper[next], lowerLeft[i] = lower[0], lowerRight[i] = lower[next];
  }
  return Between(Between(upperLeft, upperRight, across), Between(lowerLeft, lowerRight, across), down);
}

// Where each pixel of the picture lies on the page. No step is rounded, so a part that is drawn again fits the rest.
struct Mapping {
  Mapping(const Box& source, const std::array<Vec2, 4>& corners) : min(FineOf(source.min)), max(FineOf(source.max)) {
    const glm::mat2 toShare = glm::inverse(glm::mat2(corners[2] - corners[3], corners[0] - corners[3]));
    right = FineOf(toShare[0] * source.Size());
    down = FineOf(toShare[1] * source.Size());
    origin = FineOf(source.min + toShare * (0.5f - corners[3]) * source.Size());
  }
  bool Shows(Fine place) const { return place.x >= min.x && place.x < max.x && place.y >= min.y && place.y < max.y; }

  Fine min, max, origin, right, down;
};

// So thin that it covers no pixel, and the steps over its page would be too long for their numbers.
bool IsSliver(const std::array<Vec2, 4>& corners) {
  const Vec2 across = corners[2] - corners[3], down = corners[0] - corners[3];
  return !(std::abs(glm::determinant(glm::mat2(across, down))) > kThinnest * (glm::length(across) + glm::length(down)));
}

}  // namespace

void CopySlanted(Raster& raster, const PixelRows& page, const Box& source, const std::array<Vec2, 4>& corners,
                 const SDL_Rect& area, const Look& look) {
  if (IsSliver(corners)) return;
  const Mapping mapping(source, corners);
  for (int y = area.y; y < area.y + area.h; ++y) {
    const auto placeOf = [&](int64_t x) { return mapping.origin + mapping.right * x + mapping.down * int64_t{y}; };
    int first = area.x, end = area.x + area.w;
    while (first < end && !mapping.Shows(placeOf(first))) ++first;
    while (first < end && !mapping.Shows(placeOf(end - 1))) --end;
    const std::span row = raster.SpareRow(end - first);
    for (size_t x = 0; x < row.size(); x += 4) PutFour(&row[x], ColorsFrom(page, placeOf(first + x), mapping.right));
    raster.Lay({first, y}, row, look);
  }
}

}  // namespace ember
