/*
 * Finds the changed areas of a picture by comparing hashes. Each call to Of hashes the quads into
 * the tiles they touch, compares the result with tiles_ from the call before, and joins differing
 * neighbours into parts. Every call replaces tiles_, so the same input twice in a row gives no
 * parts the second time.
 */
#include "engine/draw/changed_parts.h"

#include <bit>
#include <initializer_list>

namespace ember {
namespace {

constexpr int kTileSide = 32;        // pixels
constexpr float kRoundingReach = 2;  // pixels that a quad may touch beyond its corners

uint64_t Mixed(uint64_t sum, uint64_t part) {
  // Multiplying after each part makes the order count, so two quads that swap places change the
  // number. The shift brings high bits down, as a product carries only upwards.
  sum = (sum ^ part) * 0x9e3779b97f4a7c15;
  return sum ^ sum >> 32;
}

uint64_t Mixed(uint64_t sum, std::initializer_list<Vec2> parts) {
  for (const Vec2 part : parts) sum = Mixed(sum, std::bit_cast<uint64_t>(part));
  return sum;
}

uint64_t NumberOf(const Quad& quad) {
  // The binding must name every field of Quad, so a newly added one stops the build here until it
  // is dealt with.
  const auto& [page, source, corners, color, blend, grey, opaque, density, clip, soft] = quad;
  const uint64_t version = page ? page->Version() : 0;
  // Opaque is bit 0, grey bit 1, blend starts at bit 2 and the version at bit 8, so blend must
  // stay below 64 to keep them apart.
  const uint64_t look = version << 8 | static_cast<uint64_t>(blend) << 2 | grey << 1 | opaque;
  return Mixed(Mixed(look, std::bit_cast<uint64_t>(page)),
               {source.min, source.max, corners[0], corners[1], corners[2], corners[3], Vec2(color.r, color.g),
                Vec2(color.b, color.a), clip.min, clip.max, soft.clear.min, soft.clear.max, soft.whole.min,
                soft.whole.max, Vec2(density)});
}

// Those that follow each other in a row are one part.
void AddTile(std::vector<Box>& parts, const Box& tile) {
  if (!parts.empty() && parts.back().max == Vec2(tile.min.x, tile.max.y)) {
    parts.back().max.x = tile.max.x;
  } else {
    parts.push_back(tile);
  }
}

}  // namespace

std::vector<Box> ChangedParts::Of(std::span<const Quad> quads, const Letterbox& letterbox) {
  const Box picture{Vec2(0), letterbox.Pixels()};
  // Rounds up: pixel 33 gives (33 + 31) / 32 = 2 tiles.
  const auto tileEnd = [](Vec2 pixel) { return (glm::ivec2(pixel) + kTileSide - 1) / kTileSide; };
  const glm::ivec2 count = tileEnd(picture.max);
  // The sizes are in the seed, so a new window or canvas size changes all tiles.
  std::vector<uint64_t> tiles(static_cast<size_t>(count.x) * count.y, Mixed(1, {picture.max, CanvasSize()}));
  for (const Quad& quad : quads) {
    const Box seen = letterbox.ToWholePixels(BoundsOf(quad.corners).Within(quad.clip));
    const Box touched = seen.Grown(kRoundingReach).Within(picture);
    if (touched.IsEmpty()) continue;
    const uint64_t number = NumberOf(quad);
    const glm::ivec2 first = glm::ivec2(touched.min) / kTileSide, end = tileEnd(touched.max);
    for (int y = first.y; y < end.y; ++y) {
      for (int x = first.x; x < end.x; ++x) {
        uint64_t& tile = tiles[y * count.x + x];
        tile = Mixed(tile, number);
      }
    }
  }
  tiles.swap(tiles_);
  // After the swap this holds the old numbers. Tiles that the last picture lacked, or all after
  // Forget, become 0 and so count as changed.
  tiles.resize(tiles_.size());
  std::vector<Box> parts;
  for (int i = 0; i < std::ssize(tiles); ++i) {
    if (tiles[i] == tiles_[i]) continue;
    const Vec2 corner = glm::ivec2(i % count.x, i / count.x) * kTileSide;
    AddTile(parts, Box{corner, corner + Vec2(kTileSide)}.Within(picture));
  }
  return parts;
}

}  // namespace ember
