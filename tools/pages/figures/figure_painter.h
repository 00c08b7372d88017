// Turns a figure's pieces and icons into pictures for the rasteriser.
#pragma once

#include <filesystem>
#include <string>

#include "engine/draw/figure/model/figure_library.h"
#include "tools/pages/drawing.h"

namespace ember {

// Its functions throw DrawingError.
class FigurePainter {
 public:
  // Shares the parts below `folder` with the library.
  FigurePainter(const std::filesystem::path& folder, DrawingLibrary& library, const FigureLibrary::Reporter& report);

  // `density` is pixels a unit of a figure of size 1; `shown` as in Drawing.
  Drawing PieceOf(const FigureData& figure, const FigurePiece& piece, float density, float shown);
  // The square of the figure's stance on its coloured ground.
  Drawing IconOf(const FigureData& figure, IconSquare square, float units);

 private:
  UnitBox BoxOf(const FigureData& figure, const FigurePiece& piece);

  const DrawingLibrary& library_;
  ByName<UnitBox> boxes_;  // by drawing
};

}  // namespace ember
