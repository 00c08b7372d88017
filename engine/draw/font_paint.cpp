// Painting a shaped text: all shadows, then all outlines, then all characters, so that no outline covers a neighbour.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/draw/font.h"
#include "engine/draw/glyphs.h"
#include "engine/draw/typeface.h"

namespace ember {
namespace {

// The colour of every shadow; its alpha is further multiplied by that of the text's colour.
constexpr Color kShadow = Color::Hex(0x0c0406, 0.55f);

uint32_t Rgb(Color color) {
  // Parts beyond 0 to 1 are clamped, as a value above 255 would spill into the neighbouring
  // channel. Alpha is dropped, so that of `color2` has no effect on a gradient.
  const auto byte = [](float part) { return static_cast<uint32_t>(std::clamp(Round(part * 255), 0, 255)); };
  return byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
}

// Puts glyphs into the plane. A text at its own size gets glyphs made for its pixels, each standing on a whole pixel.
// One that is scaled or turned is likely to move, and shares the glyphs of the next of a few sizes.
class Pen {
 public:
  // A pen keeps references to all four arguments and must not outlive them.
  Pen(Paint& paint, const TextStyle& style, const Plane& plane, const Brush& brush)
      : paint_(paint), style_(style), plane_(plane), brush_(brush) {
    // True when the plane neither scales, turns nor mirrors: its axes differ from (1, 0) and (0,
    // 1) by less than a thousandth in sum.
    const bool ownSize = glm::distance(plane.x, {1, 0}) + glm::distance(plane.y, {0, 1}) < 1e-3f;
    const float wanted = style.size * paint.pixelsPerUnit * plane.Scale();
    sharp_ = ownSize && wanted <= kLargestGlyph;
    // Other sizes go up to the next third of an octave, so that similar sizes share glyphs: a
    // wanted 30 becomes 32, a wanted 33 becomes 40. What is wanted beyond kLargestGlyph gets the
    // largest glyphs, stretched.
    pixels_ = std::clamp(Round(sharp_ ? wanted : std::exp2(std::ceil(std::log2(wanted) * 3) / 3)), 1, kLargestGlyph);
    // A sharp glyph pixel is exactly one pixel of the picture, even though `pixels_` was rounded.
    // Otherwise the glyph is fitted to the style: size 26 with 32 pixels gives 0.8125 units a
    // pixel.
    unitsPerPixel_ = sharp_ ? 1 / paint.pixelsPerUnit : style.size / static_cast<float>(pixels_);
    // A thin outline still gets one pixel; 0 stands for none.
    outline_ = style.outline > 0 ? std::max(Round(style.outline / unitsPerPixel_), 1) : 0;
  }

  void DrawShadow(const PlacedCharacter& character, Vec2 at) const {
    // The shadow is as wide as the outlined character. Y runs up, so falling means subtracting.
    Draw({.code = character.code, .outline = outline_}, at - Vec2(0, style_.shadow), Faded(kShadow));
  }
  void DrawOutline(const PlacedCharacter& character, Vec2 at) const {
    Draw({.code = character.code, .outline = outline_}, at, Faded(style_.edge));
  }
  void DrawFill(const PlacedCharacter& character, Vec2 at) const {
    if (character.color) return Draw({.code = character.code}, at, Faded(*character.color));
    // A grey brush gives up the gradient, because its colours are baked into the page and Draw can
    // grey only the colour of the quad.
    if (!style_.color2 || brush_.grey) return Draw({.code = character.code}, at, style_.color);
    Draw({.code = character.code, .head = Rgb(style_.color), .foot = Rgb(*style_.color2)}, at, Faded({}));
  }

 private:
  Color Faded(Color color) const { return color.WithAlpha(color.a * style_.color.a); }

  void Draw(GlyphKey key, Vec2 at, Color color) const {
    key.face = style_.face;
    key.pixels = pixels_;
    const Glyph& glyph = FindGlyph(key);
    // Blanks have no page, nor has a glyph too large for one.
    if (!glyph.page) return;
    Plane pixels{plane_(at), plane_.x * unitsPerPixel_, plane_.y * unitsPerPixel_};
    // Scaled to pixels, rounded and scaled back: with two pixels a unit, 10.3 becomes 20.6, then
    // 21, then 10.5. Without this the glyph's pixels would fall between those of the picture and
    // blur.
    if (sharp_) pixels.origin = glm::floor(pixels.origin * paint_.pixelsPerUnit + 0.5f) * unitsPerPixel_;
    paint_.Add({.page = glyph.page,
                .source = glyph.source,
                .corners = pixels.Corners(glyph.area),
                .color = (brush_.grey ? Greyed(color) : color) * brush_.color,
                .blend = brush_.blend});
  }

  Paint& paint_;
  const TextStyle& style_;
  const Plane& plane_;
  const Brush& brush_;
  bool sharp_;
  int pixels_;
  int outline_;
  float unitsPerPixel_;
};

struct Stop {
  const PlacedCharacter* character;
  Vec2 baseline;
};

// Without those that the clip hides: most of a long letter is never rasterised.
std::vector<Stop> VisibleStops(const ShapedText& text, const TextStyle& style, const Plane& plane,
                               const TextPlace& place, const Box& clip) {
  std::vector<Stop> stops;
  stops.reserve(text.characters.size());
  for (size_t i = 0; i < text.characters.size(); ++i) {
    const Box box = CharacterBox(text, i, place);
    // Half a size more on each side makes room for ink, outline and shadow that leave the
    // character's box.
    const Box reach = BoundsOf(plane.Corners(box.Grown(style.size / 2)));
    if (text.characters[i].code <= U' ' || !reach.Overlaps(clip)) continue;
    // The middle of the box is the middle of the em square, whose top is half a size higher; the
    // baseline lies kAboveBaseline sizes below that top.
    stops.push_back({&text.characters[i], {box.min.x, box.Center().y - (kAboveBaseline - 0.5f) * style.size}});
  }
  return stops;
}

}  // namespace

void PaintText(Paint& paint, const ShapedText& text, const TextStyle& style, const Plane& plane, const TextPlace& place,
               const Brush& brush) {
  if (style.color.a * brush.color.a <= 0) return;
  const std::vector<Stop> stops = VisibleStops(text, style, plane, place, paint.Clip());
  const Pen pen(paint, style, plane, brush);
  const auto drawAll = [&](auto draw) {
    for (const Stop& stop : stops) (pen.*draw)(*stop.character, stop.baseline);
  };
  if (style.shadow > 0) drawAll(&Pen::DrawShadow);
  if (style.outline > 0) drawAll(&Pen::DrawOutline);
  drawAll(&Pen::DrawFill);
}

void TextPainter::PaintText(Paint& paint, const ShapedText& text, const TextStyle& style, const Plane& plane,
                            const TextPlace& place, const Brush& brush) {
  // Clip and soft edges belong here because Paint::Add stores them in the quads, and the era
  // because quads point into glyph pages. The text itself is not compared.
  const Setting setting{style,     plane, place, brush, paint.Clip(), paint.GetSoftEdges(), paint.pixelsPerUnit,
                        GlyphEra()};
  // An empty `setting_` equals nothing, so the first call paints.
  if (setting == setting_) return paint.AddAgain(quads_);
  // Only what this call adds is kept. The count stays right as long as nothing clears the list
  // meanwhile, as Paint::Add does for a solid quad over the whole canvas.
  const auto first = std::ssize(paint.Quads());
  ember::PaintText(paint, text, style, plane, place, brush);
  quads_.assign(paint.Quads().begin() + first, paint.Quads().end());
  setting_ = setting;
}

}  // namespace ember
