#pragma once

#include "engine/draw/figure/model/figure_library.h"

namespace ember {

// The library of the game's content, read at first use. What is broken in it goes to the log.
FigureLibrary& GameFigures();

}  // namespace ember
