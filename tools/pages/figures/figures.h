// The page maker's share of the figures: a page of coloured parts for each, their icons, and contact sheets.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/pages/drawing.h"
#include "tools/pages/workshop.h"

namespace ember {

// Makes the parts known to the library, and each figure as the symbol "figure.NAME", for drawings to use. Comes before
// the sprites and before the two below.
void ShareFigures(const std::filesystem::path& content, DrawingLibrary& library, Workshop& workshop);

// Orders the atlas "Figure/NAME" of every figure below `content`, and the icons in the atlases Budui and Hero.
void AddFigures(const std::filesystem::path& content, const DrawingLibrary& library, Workshop& workshop);

// A sheet of the figures whose names match one of `patterns` ("yunlan", "h_*_Lv0"). With `moves` each has a row that
// shows its animations in four moments, the event's moment on gold; else they stand side by side. Prints what stands
// where. Throws std::runtime_error when nothing matches.
Bitmap FigureSheet(const std::filesystem::path& content, const DrawingLibrary& library,
                   const std::vector<std::string>& patterns, bool moves);

}  // namespace ember
