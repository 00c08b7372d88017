// Paints a resolved drawing: SDL's SVG reader draws each run of plain shapes, and the layers are treated and laid
// over each other here. Small pictures are painted at twice their size and averaged down, which evens the outlines.
#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "tools/pages/drawing.h"
#include "tools/pages/film.h"

namespace ember {
namespace {

// Compared with the longer side of the finished picture: 700 is painted at 1400 and averaged down,
// while 701 is painted as it is.
constexpr int kLargestDoubled = 700;
// Change it with anything that makes the same drawing come out differently: it renews all cached sprites.
constexpr std::string_view kPainterVersion = "1";

// The box is stretched over the whole easel. A point is moved first and then scaled: a box 50 wide
// that begins at x = 10, on an easel of 200, gets scale 4, so 10 lands on 0 and 60 on 200.
Bitmap PaintShapes(const std::string& shapes, const UnitBox& box, const Easel& easel) {
  const std::string svg =
      fmt::format("<svg width='{}' height='{}'><g transform='scale({:f} {:f}) translate({:f} {:f})'>{}</g></svg>",
                  easel.width, easel.height, static_cast<float>(easel.width) / box.width,
                  static_cast<float>(easel.height) / box.height, -box.x, -box.y, shapes);
  // SDL reads straight from the string without copying it, so svg must live until the surface is
  // made.
  SDL_RWops* text = SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size()));
  SDL_Surface* surface = IMG_LoadSVG_RW(text);
  SDL_RWclose(text);
  if (surface == nullptr) throw DrawingError(SDL_GetError());
  Bitmap bitmap(surface->w, surface->h);
  SDL_ConvertPixels(surface->w, surface->h, surface->format->format, surface->pixels, surface->pitch,
                    SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), bitmap.width * 4);
  SDL_FreeSurface(surface);
  return bitmap;
}

// The first clip or erase in the list decides; a layer with neither is laid over what is there.
Laying LayingOf(const Layer& layer) {
  for (const Treatment& treatment : layer.treatments) {
    if (treatment.kind == Treatment::Kind::Clip) return Laying::Clip;
    if (treatment.kind == Treatment::Kind::Erase) return Laying::Erase;
  }
  return Laying::Over;
}

// Treatments come last, so that they act on the layer's own shapes and its children as one
// picture. How a child is laid is asked of the child, not of this layer.
Film Paint(const Layer& layer, const UnitBox& box, const Easel& easel) {
  Film film = layer.shapes.empty() ? Film{} : ToFilm(PaintShapes(layer.shapes, box, easel));
  for (const Layer& child : layer.children) Lay(film, Paint(child, box, easel), LayingOf(child));
  for (const Treatment& treatment : layer.treatments) Treat(film, treatment, easel);
  return film;
}

// The brackets keep the nesting in the key: without them, two sibling layers would hash like one
// inside the other.
uint64_t LayerKey(const Layer& layer, uint64_t key) {
  key = Hash(layer.shapes, Hash("(", key));
  for (const Layer& child : layer.children) key = LayerKey(child, key);
  for (const Treatment& treatment : layer.treatments) {
    key = Hash(
        fmt::format("{} {} {};", static_cast<int>(treatment.kind), fmt::join(treatment.numbers, " "), treatment.colour),
        key);
  }
  return Hash(")", key);
}

}  // namespace

// A box of 100 x 50 at density 2 gives 200 x 100, painted on an easel of 400 x 200 with a unit of
// 4. At least one pixel is kept each way, however thin the box.
Bitmap Rasterise(const Drawing& drawing) {
  const int width = std::max(1, static_cast<int>(std::lround(drawing.box.width * drawing.density)));
  const int height = std::max(1, static_cast<int>(std::lround(drawing.box.height * drawing.density)));
  const int factor = std::max(width, height) <= kLargestDoubled ? 2 : 1;
  const float unit = drawing.density * static_cast<float>(factor);
  const Easel easel{width * factor, height * factor, unit, unit / std::sqrt(drawing.shown)};
  Bitmap bitmap = ToBitmap(Paint(drawing.layer, drawing.box, easel), easel);
  return factor == 1 ? bitmap : Resized(bitmap, width, height);
}

// Must cover whatever Rasterise reads from the drawing, or a changed drawing would keep its old
// key.
uint64_t KeyOf(const Drawing& drawing) {
  const UnitBox& box = drawing.box;
  return LayerKey(drawing.layer, Hash(fmt::format("{} {} {} {} {} {} {}", kPainterVersion, box.x, box.y, box.width,
                                                  box.height, drawing.density, drawing.shown)));
}

}  // namespace ember
