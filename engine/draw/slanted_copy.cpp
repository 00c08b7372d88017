#include "engine/draw/slanted_copy.h"

#include <algorithm>
#include <cstdint>
#include <span>

namespace ember {
namespace {

constexpr int kTileSide = 256;
constexpr float kThinnest = 0.01f;  // pixels

// Each of the four bytes gets sixteen bits, so one product weighs them all.
constexpr uint64_t kLowBytes = 0x00ff00ff00ff00ff;
uint64_t Spread(uint64_t pixel) { return (pixel | pixel << 24) & kLowBytes; }
uint32_t Packed(uint64_t spread) { return static_cast<uint32_t>(spread | spread >> 24); }
uint64_t Mixed(uint64_t from, uint64_t to, int of256) { return (from * (256 - of256) + to * of256) >> 8 & kLowBytes; }

// A place on the page, in whole numbers.
using Fine = glm::vec<2, int64_t>;
constexpr int kFineBits = 24;
Fine FineOf(Vec2 texels) { return glm::dvec2(texels) * double{1 << kFineBits}; }

// Between the four texels around the place.
uint32_t ColorAt(const uint32_t* texels, glm::ivec2 size, Fine place) {
  const glm::ivec2 in256ths = glm::clamp(glm::ivec2(place >> int64_t{kFineBits - 8}) - 128, {0, 0}, (size - 1) * 256);
  const glm::ivec2 share = in256ths & 255;
  const uint32_t* const upper = texels + (in256ths.y >> 8) * size.x + (in256ths.x >> 8);
  const uint32_t* const lower = share.y > 0 ? upper + size.x : upper;
  const int next = share.x > 0;
  if ((upper[0] | upper[next] | lower[0] | lower[next]) >> 24 == 0) return 0;
  return Packed(Mixed(Mixed(Spread(upper[0]), Spread(upper[next]), share.x),
                      Mixed(Spread(lower[0]), Spread(lower[next]), share.x), share.y));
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

void FillTile(const OpenTexture& tile, SDL_Rect area, const OpenTexture& page, Mapping mapping) {
  const glm::ivec2 size = page.size;
  for (int y = 0; y < area.h; ++y) {
    Fine place = mapping.origin + mapping.right * int64_t{area.x} + mapping.down * int64_t{area.y + y};
    for (uint32_t& pixel : std::span(tile.pixels + y * kTileSide, area.w)) {
      pixel = mapping.Shows(place) ? ColorAt(page.pixels, size, place) : 0;
      place += mapping.right;
    }
  }
}

// So thin that it covers no pixel, and the steps over its page would be too long for their numbers.
bool IsSliver(const std::array<Vec2, 4>& corners) {
  const Vec2 across = corners[2] - corners[3], down = corners[0] - corners[3];
  return !(std::abs(glm::determinant(glm::mat2(across, down))) > kThinnest * (glm::length(across) + glm::length(down)));
}

}  // namespace

void SlantedCopy::Draw(SDL_Texture* page, const Box& source, const std::array<Vec2, 4>& corners, const SDL_Rect& area,
                       SDL_BlendMode blend, SDL_Color tint) {
  if (IsSliver(corners)) return;
  if (!tile_) {
    tile_.reset(
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING, kTileSide, kTileSide));
  }
  const OpenTexture texels(page);
  if (!tile_ || !texels.pixels) return;
  const Mapping mapping(source, corners);
  SetLook(tile_.get(), blend == SDL_BLENDMODE_NONE ? SDL_BLENDMODE_BLEND : blend, tint);
  for (int y = 0; y < area.h; y += kTileSide) {
    for (int x = 0; x < area.w; x += kTileSide) {
      const SDL_Rect piece{area.x + x, area.y + y, std::min(area.w - x, kTileSide), std::min(area.h - y, kTileSide)};
      FillTile(OpenTexture(tile_.get()), piece, texels, mapping);
      const SDL_Rect filled{0, 0, piece.w, piece.h};
      SDL_RenderCopy(renderer_, tile_.get(), &filled, &piece);
    }
  }
}

}  // namespace ember
