// Contact sheets: how the sprites of a made atlas look at the sizes at which a player meets them.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "tools/pages/bitmap.h"

namespace ember {

struct NamedBitmap {
  std::string name;
  Bitmap bitmap;
};

struct AlikePair {
  int first = 0, second = 0;
  float difference = 0;  // root mean square, in greys of 255
};

// The made sprite named `part`, or else all whose names contain it.
// Throws std::runtime_error when the atlas cannot be read.
std::vector<NamedBitmap> ReadMadeSprites(const std::filesystem::path& madeFolder, std::string_view atlas,
                                         std::string_view part = "");

// The thirty pairs that are most alike in grey at 64 units, the closest first.
std::vector<AlikePair> MostAlike(const std::vector<NamedBitmap>& sprites);

// Every sprite at 128 and at 64 units on wood, and the pairs below. A single sprite is shown at its full size.
Bitmap ContactSheet(const std::vector<NamedBitmap>& sprites, const std::vector<AlikePair>& pairs);

}  // namespace ember
