/*
 * Turns bitmaps into premultiplied float planes, lays such films on each other and turns the
 * result back. Boxes are in canvas pixels, so films of different sizes meet at the right place,
 * while each plane stores just its own box, row by row. A film grows when another is laid over it
 * or when Widen makes room for a treatment. Colours stay multiplied by alpha until ToBitmap
 * divides it out.
 */
#include "tools/pages/film.h"

#include <algorithm>
#include <cmath>

namespace ember {
namespace {

// Boxes that do not meet give a right edge left of the left one; the size then becomes 0 instead
// of negative.
PixelBox Between(int left, int top, int right, int bottom) {
  return {left, top, std::max(0, right - left), std::max(0, bottom - top)};
}

PixelBox Common(PixelBox a, PixelBox b) {
  return Between(std::max(a.x, b.x), std::max(a.y, b.y), std::min(a.x + a.width, b.x + b.width),
                 std::min(a.y + a.height, b.y + b.height));
}

PixelBox Around(PixelBox a, PixelBox b) {
  return Between(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x + a.width, b.x + b.width),
                 std::max(a.y + a.height, b.y + b.height));
}

// Where the canvas pixel x, y lies in a plane of that box.
int Place(PixelBox box, int x, int y) { return (y - box.y) * box.width + x - box.x; }

// `box` must enclose the old one, which is why an equal size means an equal box. New samples start
// at 0, which is clear.
void Enlarge(Film& film, PixelBox box) {
  const PixelBox old = film.box;
  if (box.width == old.width && box.height == old.height) return;
  for (Samples& plane : film.planes) {
    Samples larger(static_cast<size_t>(box.width) * box.height);
    for (int y = old.y; y < old.y + old.height; ++y) {
      std::copy_n(&plane[Place(old, old.x, y)], old.width, &larger[Place(box, old.x, y)]);
    }
    plane = std::move(larger);
  }
  film.box = box;
}

void LayRow(float* ground, const float* groundAlpha, const float* top, const float* topAlpha, int count,
            Laying laying) {
  for (int i = 0; i < count; ++i) {
    const float share = laying == Laying::Over ? 1 : laying == Laying::Clip ? groundAlpha[i] : 0;
    ground[i] = top[i] * share + ground[i] * (1 - topAlpha[i]);
  }
}

uint32_t Byte(float value) { return static_cast<uint32_t>(std::clamp(value, 0.f, 1.f) * 255 + .5f); }

}  // namespace

Film ToFilm(const Bitmap& bitmap) {
  Film film{PaintedBox(bitmap), {}};
  const PixelBox box = film.box;
  for (Samples& plane : film.planes) plane.resize(static_cast<size_t>(box.width) * box.height);
  for (int y = box.y, i = 0; y < box.y + box.height; ++y) {
    for (int x = box.x; x < box.x + box.width; ++x, ++i) {
      const uint32_t pixel = bitmap.At(x, y);
      const float alpha = static_cast<float>(pixel >> 24) / 255;
      film.planes[Film::kAlpha][i] = alpha;
      for (int c = 0; c < 3; ++c) film.planes[c][i] = static_cast<float>(pixel >> (8 * c) & 255) * alpha * (1.f / 255);
    }
  }
  return film;
}

Bitmap ToBitmap(const Film& film, const Easel& easel) {
  Bitmap bitmap(easel.width, easel.height);
  const PixelBox box = film.box;
  for (int y = box.y, i = 0; y < box.y + box.height; ++y) {
    for (int x = box.x; x < box.x + box.width; ++x, ++i) {
      const float alpha = film.planes[Film::kAlpha][i];
      uint32_t pixel = Byte(alpha) << 24;
      // Alpha that rounds to 0 leaves the pixel clear, and this also keeps the division below from
      // meeting a zero.
      if (pixel == 0) continue;
      for (int c = 0; c < 3; ++c) pixel |= Byte(film.planes[c][i] / alpha) << (8 * c);
      bitmap.At(x, y) = pixel;
    }
  }
  return bitmap;
}

void Widen(Film& film, float margin, const Easel& easel) {
  // A margin of 2.3 gives 3 + 2 = 5 pixels a side, cut at the canvas edge.
  const int by = static_cast<int>(std::ceil(margin)) + 2;
  const PixelBox wide{film.box.x - by, film.box.y - by, film.box.width + 2 * by, film.box.height + 2 * by};
  Enlarge(film, Common(wide, {0, 0, easel.width, easel.height}));
}

void Lay(Film& ground, const Film& top, Laying laying) {
  if (top.Empty()) return;
  // Only Over can put paint outside the ground's box. An empty ground takes the top's box, since
  // Around would also stretch to the empty box's corner.
  if (laying == Laying::Over) Enlarge(ground, ground.Empty() ? top.box : Around(ground.box, top.box));
  const PixelBox both = Common(ground.box, top.box);
  if (both.width == 0) return;
  for (int y = both.y; y < both.y + both.height; ++y) {
    const int below = Place(ground.box, both.x, y), above = Place(top.box, both.x, y);
    // Alpha comes last, since the colours need its old value.
    for (int c = 0; c < 4; ++c) {
      // In the alpha pass the ground row and its alpha row are the same memory; LayRow reads each
      // sample before it writes it.
      LayRow(&ground.planes[c][below], &ground.planes[Film::kAlpha][below], &top.planes[c][above],
             &top.planes[Film::kAlpha][above], both.width, laying);
    }
  }
}

}  // namespace ember
