// A figure is some twenty turned quads. That is cheap on a GPU and far too slow for an army in the software renderer,
// which gets one ready frame for each small figure instead. So does a GPU while the figure is faded, or its pieces
// would show through each other.
#include "engine/draw/figure/figure_paint.h"

#include <deque>
#include <map>
#include <tuple>

#include "engine/base/immortal.h"
#include "engine/base/value_text.h"
#include "engine/draw/figure/dye.h"
#include "engine/draw/figure/ready_frames.h"

namespace ember {
namespace {

// No weapon or effect reaches further from the feet, at size 1.
constexpr float kFigureReach = 2.5f * kFigureHeight;
// Larger frames would cost more memory than they save time. In pixels a unit.
constexpr float kLargestReadyScale = 1.1f;

// A face stays as it is beside cloth that is as pale, and could not be told from it.
bool TakesDye(const FigurePiece& piece, Color main) {
  constexpr float kPale = 0.8f;
  return main.g < kPale || !(piece.drawing.starts_with("face.") || piece.drawing.starts_with("eyes."));
}

struct Wardrobe {
  std::vector<Sprite> sprites;  // by piece
  std::deque<SpriteData> dyed;
  std::map<const Page*, DyedPage> pages;
};

const std::vector<Sprite>& SpritesOf(const FigureData& figure, Color dye) {
  using Key = std::tuple<const FigureData*, float, float, float, float>;
  Wardrobe& wardrobe = Immortal<std::map<Key, Wardrobe>>()[{&figure, dye.r, dye.g, dye.b, dye.a}];
  if (!wardrobe.sprites.empty()) return wardrobe.sprites;
  const std::optional<Color> main = TryParseColor(figure.body.colours.at("main"));
  for (const FigurePiece& piece : figure.pieces) {
    Sprite sprite = FindSprite(figure.atlas, piece.sprite);
    if (sprite && dye != kUndyed && main && TakesDye(piece, *main)) {
      SpriteData& dyed = wardrobe.dyed.emplace_back(*sprite);
      dyed.page = &wardrobe.pages.try_emplace(sprite->page, *sprite->page, *main, dye).first->second;
      sprite = &dyed;
    }
    wardrobe.sprites.push_back(sprite);
  }
  return wardrobe.sprites;
}

bool IsOutside(const Box& clip, const FigureData& figure, const Affine& place) {
  const Vec2 reach = (glm::abs(place.x) + glm::abs(place.y)) * (kFigureReach * std::max(1.0f, figure.body.size));
  return clip.Within({place.origin - reach, place.origin + reach}).IsEmpty();
}

// `area` has y down, as `source` has.
Quad QuadOf(const Page* page, const Box& source, const Affine& place, const Box& area, Color color) {
  return {.page = page,
          .source = source,
          .corners = {place * Vec2(area.min.x, area.max.y), place * area.max, place * Vec2(area.max.x, area.min.y),
                      place * area.min},
          .color = color};
}

void PaintPieces(Paint& paint, const FigureData& figure, const std::vector<Sprite>& sprites, ClipMoment moment,
                 ClipMoment over, const Affine& place, Color color) {
  std::vector<PlacedPiece>& pose = Immortal<std::vector<PlacedPiece>>();
  PoseFigure(figure, moment, over, pose);
  for (const PlacedPiece& placed : pose) {
    const Sprite sprite = sprites[placed.piece];
    if (!sprite) continue;
    paint.Add(QuadOf(sprite->page, sprite->source, place * placed.place,
                     {sprite->origin, sprite->origin + sprite->size}, color.WithAlpha(color.a * placed.alpha)));
  }
}

// Texel for pixel, which is the software renderer's fast way.
void PaintReadyFrame(Paint& paint, const ReadyFrame& frame, Vec2 feet, Color color) {
  const Vec2 size = frame.Size(), corner = frame.Corner();
  const float pixel = 1 / paint.pixelsPerUnit;
  const Affine place = Affine::Of(glm::round(feet / pixel) * pixel, 0, {pixel, -pixel});
  if (size.x > 0) paint.Add(QuadOf(&frame, {Vec2(0), size}, place, {corner, corner + size}, color));
}

// Neither turned, upside down nor squeezed; it may be mirrored.
bool StandsUpright(const Affine& place) {
  const float tolerance = -place.y.y * 0.01f;
  return std::abs(place.x.y) < tolerance && std::abs(place.y.x) < tolerance &&
         std::abs(std::abs(place.x.x) + place.y.y) < tolerance;
}

}  // namespace

void PaintFigure(Paint& paint, const FigureData& figure, ClipMoment moment, ClipMoment over, const Affine& place,
                 Color color, Color dye) {
  if (color.a <= 0 || IsOutside(paint.Clip(), figure, place)) return;
  const std::vector<Sprite>& sprites = SpritesOf(figure, dye);
  const float scale = place.x.x * paint.pixelsPerUnit;
  const bool asOne =
      (paint.software || color.a < 1) && !over.clip && StandsUpright(place) && std::abs(scale) <= kLargestReadyScale;
  const ReadyFrame* const frame = asOne ? ReadyFrameOf(figure, sprites, moment, scale, paint.goesOn) : nullptr;
  if (frame) {
    PaintReadyFrame(paint, *frame, place.origin, color);
  } else if (!asOne || !paint.software) {
    PaintPieces(paint, figure, sprites, moment, over, place, color);
  }
}

float PaintedHeightOf(const FigureData& figure) {
  Paint paint;
  paint.SetClip({Vec2(-2 * kFigureReach), Vec2(2 * kFigureReach)});
  PaintPieces(paint, figure, SpritesOf(figure, kUndyed), {}, {}, Affine::Of({0, 0}, 0, {1, -1}), Color());
  float top = 0;
  for (const Quad& quad : paint.Quads()) top = std::max(top, BoundsOf(quad.corners).max.y);
  return top;
}

}  // namespace ember
