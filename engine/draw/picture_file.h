// A picture file outside the game's content as a sprite: one unit a pixel, on a page of its own.
#pragma once

#include <filesystem>

#include "engine/draw/sprite.h"

namespace ember {

// None for a file that is missing or no PNG; it is tried again at the next call. A picture is read only once.
Sprite SpriteOfFile(const std::filesystem::path& file);

}  // namespace ember
