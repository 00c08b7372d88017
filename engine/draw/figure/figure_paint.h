#pragma once

#include "engine/draw/figure/model/pose.h"
#include "engine/draw/paint.h"

namespace ember {

inline constexpr Color kUndyed{0, 0, 0, 0};

// `place` leads from the units of the pose to the canvas. A figure without a made page paints nothing.
void PaintFigure(Paint& paint, const FigureData& figure, ClipMoment moment, ClipMoment over, const Affine& place,
                 Color color, Color dye);

// How far above its feet the stance reaches with hat, weapon and banner, in units of the pose.
float PaintedHeightOf(const FigureData& figure);

}  // namespace ember
