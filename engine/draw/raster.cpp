#include "engine/draw/raster.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/base/failure.h"
#include "engine/draw/four_pixels.h"

namespace ember {
namespace {

constexpr uint32_t kAlpha = 0xff000000, kWhite = 0xffffffff;

// Adding 1 makes a full tint exact: 200 * 256 >> 8 is 200, while 200 under a tint of 127 is 100.
Four Tinted(Four pixels, Four tint) {
  return Joined(BlueRed(pixels) * (BlueRed(tint) + 1) >> 8, GreenAlpha(pixels) * (GreenAlpha(tint) + 1) >> 8);
}

// In 256ths.
Four AlphaOf(Four pixels) { return (pixels >> 24) + (pixels >> 31); }

Four Blended(Four below, Four above) { return Between(below, above, AlphaOf(above)); }

// Channels stop at 255. An alpha of 128 weighs 129, so 100 laid over 200 adds (12900 + 128) >> 8 =
// 50 and gives 250, while 200 over 200 would come to 301 and gives 255.
Four Added(Four below, Four above) {
  const Channels weight = ForBothChannels(AlphaOf(above));
  const auto sum = [&](auto of) {
    return __builtin_elementwise_min(of(below) + ((of(above) * weight + 128) >> 8), Channels{} + 255);
  };
  return Joined(sum(BlueRed), sum(GreenAlpha));
}

bool AreClear(Four pixels) {
  const auto halves = std::bit_cast<std::array<uint64_t, 2>>(pixels & kAlpha);
  return (halves[0] | halves[1]) == 0;
}

void MixRow(uint32_t* into, std::span<const uint32_t> row, auto mix) {
  size_t x = 0;
  for (; x + 4 <= row.size(); x += 4) {
    const Four above = FourAt(&row[x]);
    if (!AreClear(above)) PutFour(into + x, mix(FourAt(into + x), above));
  }
  // The rest goes one at a time, so that nothing past the row's end is read or written: of 10
  // pixels, 8 go in fours and 2 alone.
  for (; x < row.size(); ++x) into[x] = mix(Four{into[x]}, Four{row[x]})[0];
}

uint32_t PixelOf(SDL_Color color) { return uint32_t{color.a} << 24 | color.r << 16 | color.g << 8 | color.b; }

// The first pixel whose middle is not before the place, held between two others.
int PixelFrom(float place, int first, int end) {
  // A place of 2.5 gives pixel 2, and 2.6 gives 3.
  return static_cast<int>(std::clamp<float>(std::ceil(place - 0.5f), first, end));
}

// A software texture hands out its own pixels, which stay where they are.
PixelRows PixelsOf(SDL_Texture* texture) {
  void* own = nullptr;
  int pitch = 0;
  if (SDL_LockTexture(texture, nullptr, &own, &pitch) != 0) Fail("{}", SDL_GetError());
  SDL_UnlockTexture(texture);
  PixelRows pixels{.first = static_cast<uint32_t*>(own), .stride = pitch / 4};
  SDL_QueryTexture(texture, nullptr, nullptr, &pixels.size.x, &pixels.size.y);
  return pixels;
}

}  // namespace

void Raster::Begin(glm::ivec2 size) {
  spareRow_.resize(size.x + 3);
  SDL_Window* const window = SDL_RenderGetWindow(renderer_);
  const SDL_Surface* const own = window ? SDL_GetWindowSurface(window) : nullptr;
  if (own && own->format->format == SDL_PIXELFORMAT_RGB888 && glm::ivec2(own->w, own->h) == size) {
    standIn_.reset();
    picture_ = {static_cast<uint32_t*>(own->pixels), size, own->pitch / 4};
  } else if (!standIn_ || picture_.size != size) {
    standIn_.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING, size.x, size.y));
    if (!standIn_) Fail("no picture of {} by {} pixels: {}", size.x, size.y, SDL_GetError());
    picture_ = PixelsOf(standIn_.get());
  }
}

void Raster::End(const SDL_Rect& drawn) {
  if (standIn_) TellFailure(SDL_RenderCopy(renderer_, standIn_.get(), &drawn, &drawn));
}

void Raster::Lay(glm::ivec2 at, std::span<const uint32_t> row, const Look& look) {
  if (look.soft) return LaySoftly(at, row, look);
  uint32_t* const into = picture_.Row(at.y) + at.x;
  const Four tint = Four{} + PixelOf(look.tint);
  if (look.blend == SDL_BLENDMODE_ADD) {
    MixRow(into, row, [=](Four below, Four above) { return Added(below, Tinted(above, tint)); });
  } else if (tint[0] != kWhite) {
    // A tint takes this way even without blending, as its alpha may let the picture through.
    MixRow(into, row, [=](Four below, Four above) { return Blended(below, Tinted(above, tint)); });
  } else if (look.blend == SDL_BLENDMODE_BLEND) {
    MixRow(into, row, [](Four below, Four above) { return Blended(below, above); });
  } else {
    std::copy_n(row.data(), row.size(), into);
  }
}

void Raster::LaySoftly(glm::ivec2 at, std::span<const uint32_t> row, const Look& look) {
  const SoftEdges& soft = *look.soft;
  SDL_Color tint = look.tint;
  // The share down the picture is the same for the whole row, so the tint carries it; the share
  // across is worked into the end pixels below.
  tint.a = static_cast<Uint8>(tint.a * soft.ShareAt(1, at.y + 0.5f) + 0.5f);
  const int end = at.x + static_cast<int>(row.size());
  // A row from 10 to 30 with `whole` from 14 to 26 is laid in one piece from 14 to 26, and only 10
  // to 14 and 26 to 30 are faded pixel by pixel.
  const int whole = PixelFrom(soft.whole.min.x, at.x, end), wholeEnd = PixelFrom(soft.whole.max.x, whole, end);
  Lay({whole, at.y}, row.subspan(whole - at.x, wholeEnd - whole), {look.blend, tint});
  for (const auto& [from, to] : {std::pair(at.x, whole), {wholeEnd, end}}) {
    // Not the spare row, because `row` may be a view of that.
    softRow_.clear();
    for (int x = from; x < to; ++x) {
      const uint32_t pixel = row[x - at.x];
      const auto alpha = static_cast<uint32_t>((pixel >> 24) * soft.ShareAt(0, x + 0.5f) + 0.5f);
      softRow_.push_back((pixel & ~kAlpha) | alpha << 24);
    }
    Lay({from, at.y}, softRow_, {look.blend, tint});
  }
}

void Raster::Fill(const SDL_Rect& area, const Look& look) {
  if (area.w <= 0) return;
  const std::span row = SpareRow(area.w);
  std::ranges::fill(row, PixelOf(look.tint));
  // The tint is in the row already; passing it on would apply it twice.
  for (int y = area.y; y < area.y + area.h; ++y) Lay({area.x, y}, row, {look.blend, kNoTint, look.soft});
}

void Raster::FillTriangle(std::array<Vec2, 3> corners, const SDL_Rect& area, const Look& look) {
  std::ranges::sort(corners, {}, [](Vec2 corner) { return corner.y; });
  const auto [top, middle, bottom] = corners;
  const auto rowFrom = [&](Vec2 corner) { return PixelFrom(corner.y, area.y, area.y + area.h); };
  for (int y = rowFrom(top); y < rowFrom(bottom); ++y) {
    const auto crossing = [&](Vec2 from, Vec2 to) {
      return PixelFrom(std::lerp(from.x, to.x, (y + 0.5f - from.y) / (to.y - from.y)), area.x, area.x + area.w);
    };
    // The long side bounds the row on one hand, an upper or lower side on the other. A level side
    // covers no row, so no crossing divides by 0.
    const int one = crossing(top, bottom),
              other = y < rowFrom(middle) ? crossing(top, middle) : crossing(middle, bottom);
    Fill({std::min(one, other), y, std::abs(one - other), 1}, look);
  }
}

void Raster::Copy(const PixelRows& texels, const SDL_Rect& place, glm::bvec2 mirrored, const SDL_Rect& area,
                  const Look& look) {
  // The first column to read. For a place from 10 to 30 and an area from 12 to 17 it is 2, or
  // mirrored 13, and the five columns from there are reversed.
  const int left = mirrored.x ? place.x + place.w - area.x - area.w : area.x - place.x;
  const bool asItIs = texels.size == glm::ivec2(place.w, place.h);
  if (!asItIs) scaledRows_.Begin(texels, {place.w, place.h}, left, area.w);
  for (int y = area.y; y < area.y + area.h; ++y) {
    const int down = mirrored.y ? place.y + place.h - 1 - y : y - place.y;
    std::span row = asItIs ? std::span<const uint32_t>(texels.Row(down) + left, area.w) : scaledRows_.Row(down);
    if (mirrored.x) {
      std::ranges::reverse_copy(row, spareRow_.begin());
      row = SpareRow(area.w);
    }
    Lay({area.x, y}, row, look);
  }
}

}  // namespace ember
