/*
 * Draws images and makes them show the state of the control they belong to. Show settles the
 * visible part, the colour and the clip, and ShowPicture then draws the plain colour, the frame or
 * the sprite. A state appears either through the sprites of a frame, chosen in SpriteFor, or
 * through a tint from TintState, so that it is not shown twice. The setters all go through
 * SetPicture, which tells the rectangle when its content size may have changed.
 */
#include "engine/ui/image.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/control.h"
#include "engine/ui/theme.h"

namespace ember {
namespace {

const RegisterComponent<Image> kRegistered("Image");

constexpr Color kPressedShade = Color::Hex(0xbfbfbf);
constexpr float kPointedLight = 0.18f;
// Over a control that has no picture at all.
constexpr Color kPointedWash = Color::Hex(0xfff0cc, 0.08f);
constexpr Color kPressedWash = Color::Hex(0x1a0c0c, 0.2f);

ControlState StateOf(const Showing& showing) {
  return showing.control ? showing.control->ShownState() : ControlState::Normal;
}

// The order is the priority: a locked toggle that is on looks locked, and one that is on keeps
// that look while pressed. A frame without a `down` sprite uses `over` for a press. What is
// missing falls through to the normal sprite.
Sprite SpriteFor(const FrameStyle& style, const Showing& showing) {
  const ControlState state = StateOf(showing);
  if (style.locked && state == ControlState::Locked) return style.locked;
  if (style.on && showing.control && showing.control->IsOn()) return style.on;
  if (style.down && state == ControlState::Pressed) return style.down;
  if (style.over && (state == ControlState::Pointed || state == ControlState::Pressed)) return style.over;
  return style.sprite;
}

bool HasStateSprites(const Object& object) {
  const Ref<Image> image = object.Get<Image>();
  // A sprite for the pointed state is the sign that a frame shows states itself.
  return image && image->Style() && image->Style()->over;
}

// The state that this image must show by its colour, since no frame shows it.
ControlState TintState(const Object& object, const Showing& showing) {
  const ControlState state = StateOf(showing);
  if (state == ControlState::Normal || HasStateSprites(object)) return ControlState::Normal;
  // An icon on a button whose frame changes stays as it is when pointed at or pressed, but still
  // turns grey with a locked one. The control is not null here, since without one the state is
  // Normal.
  return state != ControlState::Locked && HasStateSprites(showing.control->Owner()) ? ControlState::Normal : state;
}

Box FilledPart(Box box, FillFrom from, float fill) {
  // An image 200 wide with a fill of 0.25 misses 150. Growing from the left, it loses them at its
  // right edge and keeps the left 50.
  const Vec2 missing = box.Size() * (1 - fill);
  switch (from) {
    case FillFrom::Left: box.max.x -= missing.x; break;
    case FillFrom::Right: box.min.x += missing.x; break;
    case FillFrom::Bottom: box.max.y -= missing.y; break;
    case FillFrom::Top: box.min.y += missing.y; break;
  }
  return box;
}

// Clips are upright, so of a turned image a little more is left.
void NarrowClip(Paint& paint, const Plane& plane, const Box& box) {
  // Only ever narrows the clip that is already set. Show puts the old one back when it has drawn.
  paint.SetClip(paint.Clip().Within(BoundsOf(plane.Corners(box))));
}

Vec2 LaidOutSize(const SpriteData& sprite) {
  // Leaves out the margins that are drawn beyond the rectangle: a sprite of 100 by 60 with 10 on
  // each side lays out as 80 by 40.
  return sprite.size - Vec2(sprite.out.left + sprite.out.right, sprite.out.top + sprite.out.bottom);
}

// A frame that stretches has no size of its own.
Vec2 NaturalSize(const Image& image) {
  const Sprite sprite = image.Style() ? image.Style()->sprite : image.GetSprite();
  if (!sprite || (image.Style() && sprite->slice.left + sprite->slice.top > 0)) return Vec2(0);
  return LaidOutSize(*sprite);
}

}  // namespace

void Image::SetSprite(Sprite sprite) { SetPicture(sprite, nullptr); }
void Image::SetStyle(std::string_view name) { SetPicture(nullptr, &FrameStyleNamed(name)); }

void Image::SetPicture(Sprite sprite, const FrameStyle* style) {
  // Has to come before the early return: after SetPlain the sprite and style are already null, and
  // SetSprite(nullptr) must still remove the plain colour.
  plain_ = false;
  if (sprite == sprite_ && style == style_) return;
  sprite_ = sprite;
  style_ = style;
  if (const Ref<Rect> rect = Owner().Get<Rect>()) rect->ContentChanged();
}

void Image::SetPlain(Color plain) {
  // Must come first, since it clears the flag that the next line sets.
  SetSprite(nullptr);
  plain_ = true;
  color = plain;
}

// A negative fill and NaN both fail the comparison and give 0, and 1.5 gives 1.
void Image::SetFill(float fill) { fill_ = fill > 0 ? std::min(fill, 1.f) : 0; }

void Image::Show(Paint& paint, const Showing& showing) const {
  const Box box = Area().LocalBox();
  if (box.IsEmpty() || fill_ == 0) return;
  const ControlState state = TintState(Owner(), showing);
  if (!sprite_ && !style_ && !plain_) {
    // The wash is for a control with nothing else to show its state: the empty image sits on the
    // control's own object, which has no children.
    const bool bare = showing.control && &showing.control->Owner() == &Owner() && Owner().ChildCount() == 0;
    if (bare && state == ControlState::Pointed) paint.AddArea(showing.plane, box, kPointedWash);
    if (bare && state == ControlState::Pressed) paint.AddArea(showing.plane, box, kPressedWash);
    return;
  }
  Brush brush{color.WithAlpha(color.a * showing.alpha), Blend::Normal, grey || state == ControlState::Locked};
  if (brush.color.a <= 0) return;
  if (state == ControlState::Pressed) brush.color = brush.color * kPressedShade;

  const Box clip = paint.Clip();
  // Cover draws beyond the box and needs the clip even when full. FilledPart then returns the
  // whole box.
  if (fill_ < 1 || fit == Fit::Cover) NarrowClip(paint, showing.plane, FilledPart(box, fillFrom, fill_));
  ShowPicture(paint, showing, brush);
  // The highlight is the same picture added once more at 18 % of its alpha, so it follows the
  // sprite's outline.
  if (state == ControlState::Pointed && !plain_) {
    ShowPicture(paint, showing, {brush.color.WithAlpha(brush.color.a * kPointedLight), Blend::Add, brush.grey});
  }
  paint.SetClip(clip);
}

void Image::ShowPicture(Paint& paint, const Showing& showing, const Brush& brush) const {
  const Box box = Area().LocalBox();
  const Plane& plane = showing.plane;
  if (plain_) return paint.AddArea(plane, box, grey ? Greyed(brush.color) : brush.color);
  if (style_) {
    if (style_->fill) paint.AddTiled(style_->fill, plane, box, brush);
    // The shade goes under the sprite of the state, and both go over the tiled fill.
    for (const Sprite sprite : {style_->shade, SpriteFor(*style_, showing)}) {
      if (sprite) paint.AddSprite(sprite, plane, box, brush);
    }
    return;
  }
  if (fit == Fit::Tile) return paint.AddTiled(sprite_, plane, box, brush);
  if (fit == Fit::Stretch) return paint.AddSprite(sprite_, plane, box, brush);
  const Vec2 natural = LaidOutSize(*sprite_), ratio = box.Size() / natural;
  // A sprite of 100 by 50 in a box of 200 by 200 has the ratios 2 and 4. Inside takes 2 and draws
  // 200 by 100, Cover takes 4 and draws 400 by 200, cut by the clip from Show.
  const Vec2 half = natural * (fit == Fit::Inside ? std::min(ratio.x, ratio.y) : std::max(ratio.x, ratio.y)) / 2.f;
  paint.AddSprite(sprite_, plane, {box.Center() - half, box.Center() + half}, brush);
}

bool Image::IsBlank() const { return (!sprite_ && !style_ && !plain_) || color.a <= 0 || fill_ == 0; }

bool Image::IsOpaque() const {
  if (color.a < 0.95f || fill_ < 1) return false;
  // A frame counts only with a tiled fill behind it. Inside does not count, as it can leave strips
  // of the box bare.
  return plain_ || (style_ && style_->fill) || (sprite_ && sprite_->opaque && fit != Fit::Inside);
}

// A side that follows the content keeps the sprite's aspect with a fixed other side.
float Image::ContentWidth() const {
  const Rect& rect = Area();
  const Vec2 natural = NaturalSize(*this);
  if (rect.Wish().sizing[0] != Sizing::Content || natural.y <= 0) return 0;
  // With a natural size of 100 by 50 and a fixed height of 80, the width becomes 100 * 80 / 50 =
  // 160.
  return rect.Wish().sizing[1] == Sizing::Fixed ? natural.x * rect.OwnSize().y / natural.y : natural.x;
}

float Image::ContentHeight(float width) const {
  const Vec2 natural = NaturalSize(*this);
  if (Area().Wish().sizing[1] != Sizing::Content || natural.x <= 0) return 0;
  // The reverse of ContentWidth, but it uses the width handed in: 300 for a sprite of 100 by 50
  // gives a height of 150.
  return Area().Wish().sizing[0] == Sizing::Fixed ? natural.y * width / natural.x : natural.y;
}

}  // namespace ember
