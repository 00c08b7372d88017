/*
 * Works on pictures of straight alpha pixel by pixel: finds the painted part, cuts, resizes, lays
 * one over another, and goes from page files and to PNG. Resized and LayOver both gather weighted
 * pixels in a Mix, which keeps the colour of clear pixels out of the result.
 */
#include "tools/pages/bitmap.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "engine/draw/page_file.h"

namespace ember {
namespace {

// Adds up pixels so that clear ones lend no colour.
class Mix {
 public:
  // Colour is weighted by alpha and divided by it again in Pixel. Half opaque red and half clear
  // give 0x80ff0000: half the alpha, but the full red.
  void Add(uint32_t pixel, float share) {
    const float alpha = static_cast<float>(pixel >> 24) * share;
    alpha_ += alpha;
    for (int c = 0; c < 3; ++c) colour_[c] += static_cast<float>(pixel >> (8 * c) & 255) * alpha;
  }
  uint32_t Pixel() const {
    // Such an alpha would round to 0 anyway, and the return keeps the division below from a zero.
    if (alpha_ < .5f) return 0;
    uint32_t pixel = Byte(alpha_) << 24;
    for (int c = 0; c < 3; ++c) pixel |= Byte(colour_[c] / alpha_) << (8 * c);
    return pixel;
  }

 private:
  // Adding a half before the cut rounds to the nearest value; the limit keeps 255 from running
  // over into the next channel.
  static uint32_t Byte(float value) { return static_cast<uint32_t>(std::min(value + .5f, 255.f)); }
  std::array<float, 3> colour_{};
  float alpha_ = 0;
};

// Calls visit(old index, share) for the old pixels of one axis that the new pixel `at` covers.
template <class Visit>
void EachCovered(int at, int oldSize, int newSize, Visit visit) {
  // Both sizes as a common measure, so that the shares are exact.
  const int from = at * oldSize, to = from + oldSize;
  // From 3 old pixels to 2 new ones, new pixel 0 spans 0 to 3 while each old one spans 2. It takes
  // 2/3 of the first and 1/3 of the second, so the shares add up to 1.
  for (int i = from / newSize; i * newSize < to; ++i) {
    const int overlap = std::min(to, (i + 1) * newSize) - std::max(from, i * newSize);
    visit(i, static_cast<float>(overlap) / static_cast<float>(oldSize));
  }
}

}  // namespace

PixelBox PaintedBox(const Bitmap& bitmap) {
  int left = bitmap.width, top = bitmap.height, right = 0, bottom = 0;
  for (int y = 0; y < bitmap.height; ++y) {
    for (int x = 0; x < bitmap.width; ++x) {
      if (bitmap.At(x, y) >> 24 == 0) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      bottom = y + 1;
    }
  }
  // Any painted pixel sets right to at least 1, so 0 means that none was found.
  if (right == 0) return {};
  return {left, top, right - left, bottom - top};
}

Bitmap Cut(const Bitmap& bitmap, PixelBox box) {
  Bitmap cut(box.width, box.height);
  // Visits only where box and picture overlap. With box.x at -2, column 0 of the picture lands in
  // column 2 of the cut.
  for (int y = std::max(box.y, 0); y < std::min(box.y + box.height, bitmap.height); ++y) {
    for (int x = std::max(box.x, 0); x < std::min(box.x + box.width, bitmap.width); ++x) {
      cut.At(x - box.x, y - box.y) = bitmap.At(x, y);
    }
  }
  return cut;
}

Bitmap Resized(const Bitmap& bitmap, int width, int height) {
  Bitmap resized(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      Mix mix;
      EachCovered(y, bitmap.height, height, [&](int row, float rowShare) {
        EachCovered(x, bitmap.width, width,
                    [&](int column, float share) { mix.Add(bitmap.At(column, row), share * rowShare); });
      });
      resized.At(x, y) = mix.Pixel();
    }
  }
  return resized;
}

void LayOver(Bitmap& ground, const Bitmap& top, int x, int y) {
  for (int row = std::max(0, -y); row < std::min(top.height, ground.height - y); ++row) {
    for (int column = std::max(0, -x); column < std::min(top.width, ground.width - x); ++column) {
      const uint32_t pixel = top.At(column, row);
      uint32_t& below = ground.At(x + column, y + row);
      Mix mix;
      mix.Add(pixel, 1);
      // The ground counts by what the top lets through. Red of alpha 0x80 over solid blue gives
      // 128 + 127 = 255 alpha and the colour 0xff80007f.
      mix.Add(below, 1 - static_cast<float>(pixel >> 24) / 255);
      below = mix.Pixel();
    }
  }
}

Bitmap ReadBitmap(const std::filesystem::path& page_file) {
  PagePixels page = ReadPagePixels(page_file, 0).value_or(PagePixels{});
  Bitmap bitmap;
  bitmap.width = page.width;
  bitmap.height = page.height;
  bitmap.pixels = std::move(page.pixels);
  return bitmap;
}

void SavePng(const Bitmap& bitmap, const std::filesystem::path& file) {
  // The surface borrows the pixels and does not own them, so freeing it leaves the bitmap whole.
  // Saving only reads them, which allows the const_cast.
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(bitmap.pixels.data()), bitmap.width, bitmap.height, 32,
                                         bitmap.width * 4, SDL_PIXELFORMAT_ARGB8888);
  const bool saved = surface != nullptr && IMG_SavePNG(surface, file.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error(file.string() + ": cannot be written");
}

}  // namespace ember
