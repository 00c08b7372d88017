// Lays the painted sprites of one atlas out on pages and writes the page files.
#pragma once

#include <filesystem>
#include <vector>

#include "engine/draw/page_file.h"
#include "tools/pages/bitmap.h"
#include "tools/pages/workshop.h"

namespace ember {

struct PaintedSprite {
  const SpriteOrder* order = nullptr;
  uint64_t key = 0;
  Bitmap bitmap;
};

// Returns the index, without its stamp. A page whose file is already there is not written again.
AtlasIndex PackAtlas(std::vector<PaintedSprite> sprites, const std::filesystem::path& pagesFolder);

}  // namespace ember
