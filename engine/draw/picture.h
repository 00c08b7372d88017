// The frame's picture without a window, by the software renderer.
#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/draw/paint.h"

namespace ember {

// 0xAARRGGBB, top row first.
struct Snapshot {
  glm::ivec2 size{0};
  std::vector<uint32_t> pixels;

  uint32_t At(int x, int y) const { return pixels.at(static_cast<size_t>(y) * size.x + x); }
};

// What a window of so many pixels would show now, bars included. Size 0 is one pixel a canvas unit.
Snapshot TakePicture(glm::ivec2 size = {0, 0});
// The same as a PNG file. Makes the folder; throws when the file cannot be written.
void SavePicture(const std::filesystem::path& file, glm::ivec2 size = {0, 0});

}  // namespace ember
