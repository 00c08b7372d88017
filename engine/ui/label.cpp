/*
 * Shapes a styled text for the room inside its rectangle and keeps the result until the text,
 * style, flow or room changes. The setters end in Changed, which drops the kept shape and tells
 * the rectangle; Shaped makes a new one when it is next asked. Drawing, the boxes and IsCutOff
 * read that shape. ContentWidth and ContentHeight shape the text afresh, because layout asks for
 * them before the room is settled.
 */
#include "engine/ui/label.h"

#include <algorithm>
#include <cmath>

#include "engine/object/types.h"
#include "engine/ui/control.h"
#include "engine/ui/image.h"
#include "engine/ui/theme.h"

namespace ember {
namespace {

const RegisterComponent<Label> kRegistered("Label");

constexpr float kSlack = 0.5f;  // a text that was measured for its rectangle fits into it, whatever the rounding
constexpr float kSmallestShare = 0.6f;

// The first and the last line may lose the air above and below their letters.
bool Fits(const ShapedText& text, float fontSize, Vec2 room) {
  // With letters of 24 in lines of 30, 6 units of height may be missing: a text 60 high still fits
  // into 54.
  return !text.cut && text.size.x <= room.x + kSlack && text.size.y - (text.lineHeight - fontSize) <= room.y + kSlack;
}

// Where the last line of a centred text is less than half as long as the longest, its lines get narrower, but not more.
ShapedText WithoutShortEnd(std::string_view text, const TextStyle& style, TextLimits limits, ShapedText shaped) {
  constexpr float kNarrowest = 0.6f, kStep = 0.05f;
  const float widest = shaped.size.x;
  // The shares are of the first width, not of the last trial. The text needs at least one line
  // here.
  for (float share = 1 - kStep; share > kNarrowest && shaped.lineWidths.back() < shaped.size.x / 2; share -= kStep) {
    limits.width = widest * share;
    ShapedText narrower = ShapeText(text, style, limits);
    // A trial that is cut or needs one more line is thrown away, and the last good one stays.
    if (narrower.cut || narrower.lineWidths.size() > shaped.lineWidths.size()) break;
    shaped = std::move(narrower);
  }
  return shaped;
}

const TextStyle* LockedStyle(const Control* control) {
  // Null means that the label keeps its own colours.
  if (!control || control->ShownState() != ControlState::Locked) return nullptr;
  const Ref<Image> image = control->Owner().Get<Image>();
  return image && image->Style() && image->Style()->lockedText ? image->Style()->lockedText : &TextStyleNamed("locked");
}

}  // namespace

void Label::SetText(std::string text) {
  // An equal text keeps its shape and causes no layout; an input field sets its label again at
  // each move of the cursor.
  if (text == text_) return;
  text_ = std::move(text);
  Changed();
}

std::string Label::PlainText() const {
  std::u32string plain;
  int line = 0;
  for (const PlacedCharacter& character : ShapeText(text_, style_, {.tags = flow_.tags}).characters) {
    plain.append(character.line - line, U'\n');
    plain += character.code;
    line = character.line;
  }
  return Encode(plain);
}

void Label::SetStyle(const TextStyle& style) {
  style_ = style;
  color = style.color;
  Changed();
}

void Label::SetStyle(std::string_view name) { SetStyle(TextStyleNamed(name)); }

void Label::SetFontSize(float size) {
  style_.size = size;
  Changed();
}

void Label::SetFlow(const Flow& flow) {
  flow_ = flow;
  Changed();
}

void Label::Changed() {
  // Shaped compares just the room, which may stay the same under a new text, so the old shape has
  // to be dropped here.
  shape_.reset();
  if (const Ref<Rect> rect = Owner().Get<Rect>()) rect->ContentChanged();
}

TextLimits Label::LimitsFor(float width) const {
  TextLimits limits{.lines = flow_.lines, .tags = flow_.tags};
  // A text that neither wraps nor is cut gets no width limit: it runs past the edge, or Fits finds
  // it too wide and it shrinks.
  if (flow_.wraps || flow_.overflow == Overflow::Cut) limits.width = width + kSlack;
  if (!flow_.wraps && flow_.overflow == Overflow::Cut) limits.lines = 1;
  return limits;
}

Label::Shape Label::ShapeFor(Vec2 room) const {
  TextLimits limits = LimitsFor(room.x);
  if (flow_.overflow == Overflow::Cut && limits.lines == 0) {
    // As many whole lines as the height holds, but at least one: a height of 70 with lines of 20
    // gives 3.
    limits.lines = std::max(1, Truncate((room.y + kSlack) / style_.LineHeight()));
  }
  // Shrinking goes down one unit at a time, as `continue` still runs the decrement. From 20 it
  // ends at 12 at the latest, and that size is taken even if the text does not fit.
  for (TextStyle style = style_;; --style.size) {
    ShapedText text = ShapeText(text_, style, limits);
    const bool shrinks = flow_.overflow == Overflow::Shrink && style.size > style_.size * kSmallestShare;
    if (shrinks && !Fits(text, style.size, room)) continue;
    if (align.x == 0.5f && text.lineWidths.size() > 1) text = WithoutShortEnd(text_, style, limits, std::move(text));
    return {room, style.size, std::move(text)};
  }
}

const ShapedText& Label::Shaped() const {
  // The padding's sum may differ in its last bit as the pivot moves.
  const Vec2 room = Area().InnerBox().Size();
  // The returned reference holds until the shape is dropped or made again.
  if (!shape_ || glm::distance(shape_->room, room) > 0.01f) shape_ = ShapeFor(room);
  return shape_->text;
}

Box Label::BoxOfCharacter(size_t index) const { return CharacterBox(Shaped(), index, {Area().InnerBox(), align}); }

Box Label::TextBox() const {
  const Box area = Area().InnerBox();
  const Vec2 size = Shaped().size;
  // The box has y up while align counts from the top, hence 1 - align.y: aligned to the top, the
  // free height lies below the text.
  const Vec2 corner = area.min + (area.Size() - size) * Vec2(align.x, 1 - align.y);
  const Vec2 air(0, (Shaped().lineHeight - shape_->fontSize) / 2);
  return {corner + air, corner + size - air};
}

bool Label::IsCutOff() const {
  // Shaped has to come first, since it fills the shape_ that is read next.
  const ShapedText& text = Shaped();
  return !text_.empty() && !Fits(text, shape_->fontSize, shape_->room);
}

void Label::Show(Paint& paint, const Showing& showing) const {
  if (IsBlank()) return;
  const ShapedText& text = Shaped();
  TextStyle style = style_;
  style.size = shape_->fontSize;
  // The second colour goes with the style's own first one, so a different label colour drops it.
  // Alpha is not compared, so a fading label keeps both.
  if (color.WithAlpha(1) != style.color.WithAlpha(1)) style.color2.reset();
  style.color = color.WithAlpha(1);
  // Dark letters without an outline would get lighter, not duller.
  if (const TextStyle* locked = style.outline > 0 ? LockedStyle(showing.control) : nullptr) {
    style.color = locked->color;
    style.color2 = locked->color2;
    style.edge = locked->edge;
  }
  // Alpha is applied here, after the style's colour was made opaque; in both places it would count
  // twice.
  const Brush brush{Color().WithAlpha(color.a * showing.alpha), Blend::Normal, grey};
  shape_->painter.PaintText(paint, text, style, showing.plane, {Area().InnerBox(), align}, brush);
}

// Rounded up, so that a rectangle of this size is not too narrow for its text.
float Label::ContentWidth() const { return std::ceil(ShapeText(text_, style_, LimitsFor(TextLimits().width)).size.x); }

float Label::ContentHeight(float width) const { return std::ceil(ShapeText(text_, style_, LimitsFor(width)).size.y); }

}  // namespace ember
