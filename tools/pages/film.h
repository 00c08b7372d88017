// A layer while it is painted: premultiplied colour in floats, kept only for the part of the canvas that has paint,
// so that a small treated group in a large picture costs little.
#pragma once

#include <array>
#include <vector>

#include "tools/pages/bitmap.h"
#include "tools/pages/drawing.h"

namespace ember {

using Samples = std::vector<float>;

struct Film {
  static constexpr int kAlpha = 3;

  PixelBox box;
  std::array<Samples, 4> planes;  // blue, green, red, alpha

  bool Empty() const { return box.width == 0 || box.height == 0; }
};

// The canvas on which a picture is painted.
struct Easel {
  int width = 0, height = 0;
  float unit = 1;         // pixels a unit
  float outlineUnit = 1;  // the same for outlines
};

enum class Laying { Over, Clip, Erase };

Film ToFilm(const Bitmap& bitmap);
Bitmap ToBitmap(const Film& film, const Easel& easel);
// Makes room for `margin` more pixels on each side, as far as the canvas goes.
void Widen(Film& film, float margin, const Easel& easel);
void Lay(Film& ground, const Film& top, Laying laying);

// Clip and Erase do nothing here: they are ways to lay a film.
void Treat(Film& film, const Treatment& treatment, const Easel& easel);

}  // namespace ember
