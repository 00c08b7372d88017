// A finished picture in memory, as pages hold it, and the few things that are done to one.
#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <vector>

namespace ember {

struct PixelBox {
  int x = 0, y = 0, width = 0, height = 0;
};

// Rows from the top, 0xAARRGGBB with straight alpha.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;

  Bitmap() = default;
  Bitmap(int w, int h, uint32_t colour = 0) : width(w), height(h), pixels(static_cast<size_t>(w) * h, colour) {}
  uint32_t& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
  uint32_t At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
};

// The smallest box around all paint; empty for a clear picture.
PixelBox PaintedBox(const Bitmap& bitmap);
// What lies outside the picture comes out clear.
Bitmap Cut(const Bitmap& bitmap, PixelBox box);
// Each new pixel is the mean of the area that it covers, weighted by alpha.
Bitmap Resized(const Bitmap& bitmap, int width, int height);
// Blends `top` over `ground` with its upper left corner at x, y.
void LayOver(Bitmap& ground, const Bitmap& top, int x, int y);
// The full-size level of a page file; empty when it cannot be read.
Bitmap ReadBitmap(const std::filesystem::path& page_file);
// Throws std::runtime_error when the file cannot be written.
void SavePng(const Bitmap& bitmap, const std::filesystem::path& file);

}  // namespace ember
