// Turns a figure's pieces and icons into pictures for the rasteriser.
#pragma once

#include <string>

#include "engine/draw/figure/model/figure_library.h"
#include "engine/draw/figure/model/pose.h"
#include "tools/pages/drawing.h"

namespace ember {

// The symbol "figure.NAME": the stance in its own colours, the feet at 0 0.
std::string StanceSymbol(const FigureData& figure);

// Its functions throw DrawingError.
class FigurePainter {
 public:
  // The library must know the parts (ShareFigures).
  explicit FigurePainter(const DrawingLibrary& library) : library_(library) {}

  // `density` is pixels a unit of a figure of size 1; `shown` as in Drawing.
  Drawing PieceOf(const FigureData& figure, const FigurePiece& piece, float density, float shown);
  // The square of the figure's stance on its coloured ground.
  Drawing IconOf(const FigureData& figure, IconSquare square, float units);

 private:
  UnitBox BoxOf(const FigureData& figure, const FigurePiece& piece);
  float TopOfHead(const FigureData& figure, const std::vector<PlacedPiece>& pose);

  const DrawingLibrary& library_;
  ByName<UnitBox> boxes_;  // by drawing
};

}  // namespace ember
