// Reads content/sprites/: each folder is an atlas, each file one sprite or, with <sprite> elements, several.
#pragma once

#include <filesystem>

#include "tools/pages/drawing.h"
#include "tools/pages/workshop.h"

namespace ember {

// Shares the files that lie directly in the folder, then orders the sprites of its atlases. What is broken is
// reported to the workshop and left out.
void AddSpriteFiles(const std::filesystem::path& spritesFolder, DrawingLibrary& library, Workshop& workshop);

}  // namespace ember
