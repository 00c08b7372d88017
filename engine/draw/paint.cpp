/*
 * Turns sprites, tiles and plain areas into a list of quads in painting order. Each of them ends
 * in Paint::Add, which drops what cannot be seen, stores the current clip and soft edges in the
 * quad, and forgets everything below a quad that hides the whole canvas. Painter objects register
 * functions by layer, and PaintFrame runs these on one Paint, layer after layer. Planes have y
 * running up while page rows run down, so vertical source coordinates are swapped wherever a
 * sprite is cut.
 */
#include "engine/draw/paint.h"

#include <algorithm>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/draw/glyphs.h"

namespace ember {
namespace {

constexpr float kUprightTolerance = 0.02f;

using Painters = std::array<std::vector<void (*)(Paint&)>, 2>;
// The four borders of three slices along one axis.
using Cuts = std::array<float, 4>;

// The fixed ends shrink together where there is no room for both.
Cuts CutArea(float from, float to, float first, float last) {
  // In an area 30 wide, ends of 20 and 40 are halved to 10 and 20; the middle is then empty and
  // AddSlices skips it.
  const float shrink = first + last > to - from ? (to - from) / (first + last) : 1;
  return {from, from + first * shrink, to - last * shrink, to};
}

// Page pixels a unit, taken from the width alone; the height is assumed to have the same.
float DensityOf(Sprite sprite) { return sprite->source.Size().x / sprite->size.x; }

// `enlargement` is how much larger than its own size the sprite appears: two pixels a unit drawn
// twice as large leave a density of 1.
Quad QuadOf(Sprite sprite, const Brush& brush, float enlargement) {
  return {.page = sprite->page,
          .source = sprite->source,
          .color = brush.color,
          .blend = brush.blend,
          .grey = brush.grey,
          .opaque = sprite->opaque,
          .density = DensityOf(sprite) / enlargement};
}

void AddSlices(Paint& paint, Sprite sprite, const Plane& plane, const Box& area, const Brush& brush) {
  const Edges& slice = sprite->slice;
  const Box& source = sprite->source;
  const float density = DensityOf(sprite);
  const Cuts x = CutArea(area.min.x, area.max.x, slice.left, slice.right);
  const Cuts y = CutArea(area.min.y, area.max.y, slice.bottom, slice.top);
  // The source is cut at the full slices even where CutArea shrank the ends, so a squeezed border
  // is still shown whole.
  const Cuts u{source.min.x, source.min.x + slice.left * density, source.max.x - slice.right * density, source.max.x};
  // Runs from the foot of the sprite to its top, to match `y`; its numbers therefore fall, and the
  // source box below takes `v[row + 1]` as its minimum.
  const Cuts v{source.max.y, source.max.y - slice.bottom * density, source.min.y + slice.top * density, source.min.y};
  Quad quad = QuadOf(sprite, brush, plane.Scale());
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Box piece{{x[column], y[row]}, {x[column + 1], y[row + 1]}};
      if (piece.IsEmpty() || (sprite->hollow && row == 1 && column == 1)) continue;
      quad.source = {{u[column], v[row + 1]}, {u[column + 1], v[row]}};
      quad.corners = plane.Corners(piece);
      paint.Add(quad);
    }
  }
}

}  // namespace

std::array<Vec2, 4> Plane::Corners(const Box& area) const {
  const Plane& at = *this;
  // Counter-clockwise from the lower left in the plane's own directions. IsUpright relies on this
  // order.
  return {at(area.min), at({area.max.x, area.min.y}), at(area.max), at({area.min.x, area.max.y})};
}

float Plane::Scale() const { return std::max(glm::length(x), glm::length(y)); }

Color Greyed(Color color) {
  // The usual weights of brightness, then a quarter darker: white becomes 0.75.
  const float light = (0.299f * color.r + 0.587f * color.g + 0.114f * color.b) * 0.75f;
  return {light, light, light, color.a};
}

bool IsUpright(const std::array<Vec2, 4>& c) {
  const auto same = [](float a, float b) { return std::abs(a - b) < kUprightTolerance; };
  // Mirrored quads and half turns pass; a quarter turn does not, as its first edge is no longer
  // level.
  return same(c[0].y, c[1].y) && same(c[2].y, c[3].y) && same(c[0].x, c[3].x) && same(c[1].x, c[2].x);
}

bool IsSolid(const Quad& quad) {
  // Solid means that nothing below shows through. A quad without a page is plain colour and needs
  // no `opaque`.
  return quad.blend == Blend::Normal && (quad.opaque || !quad.page) && quad.color.a >= 1 && quad.soft == SoftEdges();
}

void Paint::Add(Quad quad) {
  const Box seen = BoundsOf(quad.corners).Within(clip_), canvas{Vec2(0), CanvasSize()};
  // Written so that a corner that is not a number leaves the quad out too.
  if (!(quad.color.a > 0 && seen.Area() > 0)) return;
  quad.clip = clip_;
  // Where the soft edges leave the quad whole it keeps the default ones, so it can still count as
  // solid.
  if (!soft_.LeaveWhole(seen)) quad.soft = soft_;
  // The upright test is needed because `seen` comes from the bounds: a turned quad may have bounds
  // that cover the canvas while its corners leave parts open.
  if (IsSolid(quad) && seen.Within(canvas) == canvas && IsUpright(quad.corners)) quads_.clear();
  quads_.push_back(quad);
}

void Paint::AddSprite(Sprite sprite, const Plane& plane, const Box& area, const Brush& brush) {
  if (!sprite || area.IsEmpty()) return;
  const Edges &out = sprite->out, &slice = sprite->slice;
  const Box whole{area.min - Vec2(out.left, out.bottom), area.max + Vec2(out.right, out.top)};
  if (slice.left + slice.top + slice.right + slice.bottom > 0) return AddSlices(*this, sprite, plane, whole, brush);
  const Vec2 stretch = whole.Size() / sprite->size;
  // The smaller stretch counts, so a sprite stretched unevenly gets the higher density.
  Quad quad = QuadOf(sprite, brush, plane.Scale() * std::min(stretch.x, stretch.y));
  quad.corners = plane.Corners(whole);
  Add(quad);
}

void Paint::AddTiled(Sprite sprite, const Plane& plane, const Box& area, const Brush& brush) {
  if (!sprite || area.IsEmpty()) return;
  Quad quad = QuadOf(sprite, brush, plane.Scale());
  // Tiles start at the upper left and are cut at the right and lower edges. With a sprite 64 units
  // wide and an area of 100, the second tile is 36 wide and shows the first 36 units of the
  // source. The sprite's size must be above zero, or the loops would not advance.
  for (float top = area.max.y; top > area.min.y; top -= sprite->size.y) {
    for (float left = area.min.x; left < area.max.x; left += sprite->size.x) {
      const Box tile = area.Within({{left, top - sprite->size.y}, {left + sprite->size.x, top}});
      quad.source.max = sprite->source.min + tile.Size() * DensityOf(sprite);
      quad.corners = plane.Corners(tile);
      Add(quad);
    }
  }
}

void Paint::AddArea(const Plane& plane, const Box& area, Color color) {
  if (!area.IsEmpty()) Add({.corners = plane.Corners(area), .color = color});
}

void Paint::Clear() {
  quads_.clear();
  clip_ = {Vec2(0), CanvasSize()};
  soft_ = {};
}

Painter::Painter(PaintLayer layer, void (*paint)(Paint&)) {
  // The list is made on first use, so painters can register from static objects in any order of
  // initialisation.
  Immortal<Painters>()[static_cast<size_t>(layer)].push_back(paint);
}

void PaintFrame(Paint& paint) {
  // Must come before the first painter, since quads added from here on point into the glyph pages.
  ForgetGlyphsIfTooMany();
  const Box clip = paint.Clip();
  for (const auto& layer : Immortal<Painters>()) {
    for (const auto painter : layer) {
      Guarded("painting", [&] { painter(paint); });
      // Puts the clip back, so that a painter that changed it does not affect the next.
      paint.SetClip(clip);
    }
  }
}

}  // namespace ember
