/*
 * Turns the attributes of a template element into a rectangle, an image and a label. ReadWidget
 * settles size, anchor and margins; ReadSurface adds the picture and ReadCaption the text, while
 * AttachPart makes inner objects from the same size words. A caption takes its style from the
 * nearest frame, so the element's own frame counts only if ReadSurface ran before. Templates
 * measure y downwards and rectangles upwards, so spots and positions are flipped on the way in.
 */
#include "engine/ui/widget_element.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/theme.h"
#include "engine/ui/toggle.h"

namespace ember {
namespace {

struct SpotWord {
  std::string_view word;
  int axis;
  float at;
};
// "center" has no axis and changes nothing, because a Spot starts in the middle. So "top" alone is
// 0.5, 0, and the order of words does not matter.
constexpr SpotWord kSpotWords[] = {{"left", 0, 0}, {"right", 0, 1}, {"top", 1, 0}, {"bottom", 1, 1}, {"center", -1, 0}};

// One word stands for both sides.
std::array<std::string, 2> BothSides(std::string_view text) {
  const std::vector<std::string> words = Words(text);
  if (words.empty() || words.size() > 2) Fail("\"{}\" is not a width and a height", text);
  return {words.front(), words.back()};
}

struct Sides {
  SizeWish wish;
  Vec2 length{0};
};

void ParseValue(std::string_view text, Sides& sides) {
  const auto words = BothSides(text);
  for (const int axis : {0, 1}) {
    const std::string& word = words[axis];
    // "120" is a fixed length, "-" follows the content, "*" takes the rest, and "2*" takes it with
    // a share of 2.
    const Sizing sizing = word == "-" ? Sizing::Content : word.ends_with('*') ? Sizing::Rest : Sizing::Fixed;
    sides.wish.sizing[axis] = sizing;
    // A stretched side needs length 0 here: its anchors already span the parent, and its own size
    // is added to that.
    sides.length[axis] = sizing == Sizing::Fixed ? ParseFloat(word) : 0;
    if (sizing == Sizing::Rest && word != "*") sides.wish.share[axis] = ParseFloat(word.substr(0, word.size() - 1));
    if (sides.wish.share[axis] <= 0) Fail("the share \"{}\" is not above 0", word);
  }
}

void ReadLimit(Element& element, std::string_view attribute, Vec2& limit) {
  element.With(attribute, [&](std::string_view text) {
    const auto words = BothSides(text);
    // "-" leaves that side's limit as it was, so "200 -" limits the width alone.
    for (const int axis : {0, 1}) limit[axis] = words[axis] == "-" ? limit[axis] : ParseFloat(words[axis]);
  });
}

bool LinesUp(Ref<Object> object) { return object && object->Get<Layout>(); }

void Place(Rect& rect, const Sides& sides, Spot anchor, Spot pivot) {
  // Both corners at one point fix the rectangle there; the loop then spreads the sides that take
  // the rest over the whole parent.
  Box anchors{anchor.Upwards(), anchor.Upwards()};
  for (const int axis : {0, 1}) {
    if (sides.wish.sizing[axis] != Sizing::Rest) continue;
    anchors.min[axis] = 0;
    anchors.max[axis] = 1;
  }
  rect.SetPivot(pivot.Upwards());
  rect.SetAnchors(anchors.min, anchors.max);
  rect.SetOwnSize(sides.length);
  rect.SetWish(sides.wish);
}

// A stretched side gets shorter by both margins; any other moves away from the edge that it is anchored to.
void KeepMargin(Rect& rect, const Edges& margin) {
  const Vec2 low(margin.left, margin.bottom), high(margin.right, margin.top);
  // With margins 10 and 20 and pivot 0.5, a stretched side gets 30 shorter and moves by 10 - 15 =
  // -5, which leaves 10 before it and 20 after. A fixed side has anchor size 0 and keeps its
  // length: it moves by 10 at pivot 0 and by -20 at pivot 1.
  rect.SetOwnSize(rect.OwnSize() - (low + high) * rect.Anchors().Size());
  rect.SetAnchoredPosition(rect.AnchoredPosition() + low - (low + high) * rect.Pivot());
}

Ref<ScrollView> ViewAround(const Object& object) {
  const Ref<Rect> parent = ParentRect(object);
  return parent ? ViewThrough(*parent) : nullptr;
}

void ReadSubtreeSettings(Element& element) {
  Object& object = element.Owner();
  if (element.Value("mask", false)) object.Attach<Mask>();
  if (element.Value("exclusive", false)) object.Attach<ToggleGroup>();
  if (element.Has("order")) element.Read("order", object.Attach<OwnOrder>().order);
  if (element.Has("alpha")) element.Read("alpha", object.Attach<FadeGroup>().alpha);
}

}  // namespace

void ParseValue(std::string_view text, Spot& value) {
  const std::vector<std::string> words = Words(text);
  // The first word decides whether the text is read as numbers or as words.
  if (!words.empty() && TryParseFloat(words.front())) return ParseValue(text, value.at);
  // Starts again from the middle, so that nothing of a default spot shows through.
  value = {};
  for (const std::string& word : words) {
    const auto known = std::ranges::find(kSpotWords, word, &SpotWord::word);
    if (known == std::end(kSpotWords)) Fail("\"{}\" is not left, right, top, bottom or center", word);
    if (known->axis >= 0) value.at[known->axis] = known->at;
  }
}

Rect& ReadWidget(Element& element, std::string_view size) {
  Object& object = element.Owner();
  Spot anchor;
  if (const Ref<ScrollView> view = ViewAround(object)) {
    anchor.at = Vec2(0);
    // Content that scrolls one way fills the view across it and grows along it; scrolling both
    // ways, it grows both ways. These are defaults, and `size` and `anchor` still override them.
    size = view->horizontal && view->vertical ? "- -" : view->horizontal ? "- *" : "* -";
  }
  Sides sides;
  ParseValue(size, sides);
  element.With("size", [&](std::string_view text) { ParseValue(text, sides); });
  ReadLimit(element, "min", sides.wish.least);
  ReadLimit(element, "max", sides.wish.most);
  // Naming an anchor under a parent with a Layout makes the element float unless `float` says
  // otherwise.
  sides.wish.floats = element.Value("float", element.Has("anchor") && LinesUp(object.Parent()));
  element.Read("anchor", anchor);

  Rect& rect = object.Attach<Rect>();
  // The pivot follows the anchor, so "top right" puts the rectangle's own top right corner on that
  // of the parent.
  Place(rect, sides, anchor, element.Value("pivot", anchor));
  rect.SetAnchoredPosition(element.Value("pos", Vec2(0)) * Vec2(1, -1));
  // Must follow the size and the position, since KeepMargin adds to both and a later set would
  // wipe out the shift.
  if (element.Has("margin")) KeepMargin(rect, element.Value<Edges>("margin"));
  if (element.Has("pad")) rect.SetPadding(element.Value<Edges>("pad"));
  ReadSubtreeSettings(element);
  return rect;
}

Image* ReadSurface(Element& element, bool takesHits, std::string_view style) {
  // An empty `style` counts as well: it keeps the default style away and leaves the image without
  // a sprite.
  const bool pictured = element.Has("style") || element.Has("sprite");
  const bool coloured = element.Has("color");
  if (!pictured && !coloured && style.empty() && !takesHits && !element.Has("hits")) return nullptr;
  Image& image = element.Owner().Attach<Image>();
  image.takesHits = element.Value("hits", true);
  element.Read("color", image.color);
  if (!pictured && coloured) image.SetPlain(image.color);
  if (!pictured && !style.empty()) image.SetStyle(style);
  element.With("style", [&](std::string_view name) { name.empty() ? image.SetSprite(nullptr) : image.SetStyle(name); });
  if (element.Has("sprite")) image.SetSprite(element.Value<Sprite>("sprite"));
  // The frame's padding must not replace a `pad` of the element's own, which ReadWidget applies.
  if (image.Style() && !element.Has("pad")) image.Area().SetPadding(image.Style()->pad);
  return &image;
}

const TextStyle& TextStyleAt(const Object& object) {
  const Ref<Image> image = object.Get<Image>();
  if (image && image->Style() && image->Style()->text) return *image->Style()->text;
  // Climbs until an image's style names a text style; above the topmost object "light" is left.
  return object.Parent() ? TextStyleAt(*object.Parent()) : TextStyleNamed("light");
}

Label* ReadCaption(Element& element) {
  if (element.Text().empty()) return nullptr;
  Object& object = element.Owner();
  // Under a Layout the text takes the size of its content; otherwise it covers the whole object.
  // So the Layout has to be attached before the caption is read.
  Label& label = AttachPart(object, "Text", LinesUp(object) ? "- -" : "* *").Owner().Attach<Label>();
  // The fallback is looked up even when `textStyle` is given, so without a styled frame above, the
  // theme must have "light".
  label.SetStyle(*element.Value("textStyle", &TextStyleAt(object)));
  label.SetFlow({.wraps = false, .overflow = Overflow::Shrink});
  label.SetText(std::string(element.Text()));
  label.align = Vec2(0.5f);
  return &label;
}

Rect& AttachPart(Object& parent, std::string name, std::string_view size, Spot anchor) {
  Sides sides;
  ParseValue(size, sides);
  Rect& rect = Object::Make(std::move(name), parent)->Attach<Rect>();
  // The anchor serves as the pivot too, so the part sits inside the parent at that spot.
  Place(rect, sides, anchor, anchor);
  return rect;
}

Image& AttachPicture(Rect& rect, Sprite sprite) {
  Image& image = rect.Owner().Attach<Image>();
  image.SetSprite(sprite);
  // An image attached here is a picture within a widget and leaves hits to others.
  image.takesHits = false;
  return image;
}

}  // namespace ember
