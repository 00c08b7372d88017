// The elements of screens that a player works. Each builds its inner parts from its frame in the theme.
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/theme.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_element.h"

namespace ember {
namespace {

constexpr Spot kLeft{{0, 0.5f}}, kRightSide{{1, 0.5f}}, kBottom{{0.5f, 1}}, kTopLeft{{0, 0}};
constexpr float kBarRoom = 32;  // a scrollbar and its distance from the content
constexpr Color kSelection = Color::Hex(0xe6b961, 0.45f);

// A framed control with a caption is high enough for a finger.
std::string_view SizeOfPressed(const Element& element) {
  // Without a frame or without a caption no height is forced, so a bare picture is not blown up to
  // 64.
  return element.Has("style") && !element.Text().empty() ? "- 64" : "- -";
}

void BuildButton(Element& element) {
  ReadWidget(element, SizeOfPressed(element));
  const Image& surface = *ReadSurface(element, true);
  // A plain colour is the shade behind a window, which must not flicker.
  element.Owner().Attach<Button>().showsState = surface.Style() || surface.GetSprite() || !element.Has("color");
  ReadCaption(element);
}

// A box with its tick, and the caption beside it.
void BuildCheck(Element& element, const FrameStyle& style) {
  Object& object = element.Owner();
  ReadWidget(element);
  // An image without a picture draws nothing but takes hits, so a press on the caption or in the
  // gap works the toggle too.
  object.Attach<Image>();
  Layout::Settings row;
  row.gap = Vec2(12);
  row.align = {0, 0.5f};
  object.Attach<Layout>().Set(row);
  Rect& box = AttachPart(object, "Box", "48 48");
  AttachPicture(box, nullptr).SetStyle(style.name);
  Rect& tick = AttachPart(box.Owner(), "Tick", "- -");
  AttachPicture(tick, style.mark);
  object.Attach<Toggle>().onMark = tick.Owner();
  Label* const caption = ReadCaption(element);
  // The frame's own text style gives way to a `textStyle` written on the element.
  if (caption && style.text && !element.Has("textStyle")) caption->SetStyle(*style.text);
}

void BuildToggle(Element& element) {
  const FrameStyle* style = nullptr;
  element.With("style", [&](std::string_view name) { style = &FrameStyleNamed(name); });
  // The mark in the frame decides what is built: with one it is a box with a tick, without one the
  // whole surface is the toggle, laid out like a button.
  if (style && style->mark) return BuildCheck(element, *style);
  ReadWidget(element, SizeOfPressed(element));
  ReadSurface(element, true);
  element.Owner().Attach<Toggle>();
  ReadCaption(element);
}

const FrameStyle& ReadStyle(Element& element, std::string_view otherwise) {
  const FrameStyle* style = &FrameStyleNamed(otherwise);
  element.With("style", [&](std::string_view name) { style = &FrameStyleNamed(name); });
  return *style;
}

// Shared by sliders and bars. The padding keeps the fill, and a slider's handle, inside the border
// of the frame.
Slider& AttachGroove(Element& element, Rect& groove, const FrameStyle& style) {
  AttachPicture(groove, nullptr).SetStyle(style.name);
  groove.SetPadding(style.pad);
  Slider& slider = element.Owner().Attach<Slider>();
  slider.fill = AttachPart(groove.Owner(), "Fill", "* *");
  AttachPicture(*slider.fill, style.bar);
  return slider;
}

void BuildSlider(Element& element) {
  Object& object = element.Owner();
  const FrameStyle& style = ReadStyle(element, "slider");
  ReadWidget(element, "* 56");
  // The groove is only 24 high. This empty image lets the slider's whole area, 56 high by default,
  // take presses.
  object.Attach<Image>();
  // With a pad of 10 on the left and on the right, the groove becomes 20 wider than the slider,
  // and its padding takes the same 20 off again for the parts inside.
  Rect& groove = AttachPart(object, "Groove", "* 24");
  // The knob travels exactly the slider's width, so a press at 30 % of it means 0.3.
  groove.SetOwnSize(groove.OwnSize() + Vec2(style.pad.left + style.pad.right, 0));
  Slider& slider = AttachGroove(element, groove, style);
  slider.handle = AttachPart(groove.Owner(), "Handle", "- -");
  // The handle can stick out of the slider's rectangle, so it takes hits itself. They still reach
  // the slider, because the search for a listener climbs from the hit object to its parents.
  AttachPicture(*slider.handle, style.mark).takesHits = true;
}

void BuildBar(Element& element) {
  Slider& slider = AttachGroove(element, ReadWidget(element, "* 36"), ReadStyle(element, "bar"));
  // Both go off together: ShownState answers Locked for a control that is not interactable, and
  // the pictures of the bar would turn grey.
  slider.interactable = slider.showsState = false;
  ReadCaption(element);
}

Rect& AttachMark(Rect& window, std::string name, std::string_view size, Color color) {
  Rect& mark = AttachPart(window.Owner(), std::move(name), size, kLeft);
  AttachPicture(mark, nullptr).SetPlain(color);
  return mark;
}

Label& AttachLine(Rect& window, std::string name, const TextStyle& style) {
  Label& label = AttachPart(window.Owner(), std::move(name), "- *", kLeft).Owner().Attach<Label>();
  label.SetStyle(style);
  // A field has a single line, and typed text that looks like a tag must appear as it was typed.
  label.SetFlow({.wraps = false, .tags = false});
  return label;
}

void BuildInput(Element& element) {
  Object& object = element.Owner();
  ReadWidget(element, "* 64");
  ReadSurface(element, true, "input");
  const TextStyle& typed = TextStyleAt(object);
  InputField& field = object.Attach<InputField>();
  // Highlight, hint, text and caret share this masked window and are all anchored at its left
  // edge.
  Rect& window = AttachPart(object, "Window", "* *");
  window.Owner().Attach<Mask>();
  field.highlight = AttachMark(window, "Highlight", "0 0", kSelection);
  Label& hint = AttachLine(window, "Hint", TextStyleNamed("hint"));
  hint.SetText(element.Value<std::string>("hint"));
  field.hint = hint.Owner();
  field.label = AttachLine(window, "Text", typed);
  field.caret = AttachMark(window, "Caret", "2 0", typed.color);
  // The mark was made 2 wide and 0 high. Its height follows the line height of the typed text, so
  // a larger style gets a taller caret.
  field.caret->SetHeight(typed.LineHeight());
  // Comes last, when the label, the hint and the caret are already assigned to the field.
  field.SetSilently(element.Text());
}

Scrollbar& AttachScrollbar(Object& view, bool vertical) {
  const FrameStyle& style = FrameStyleNamed("scrollbar");
  // The track is 24 across and takes hits through its empty image, while the groove drawn in it is
  // only 12, so a thin bar is still easy to grab.
  Rect& track = AttachPart(view, "Scrollbar", vertical ? "24 *" : "* 24", vertical ? kRightSide : kBottom);
  track.Owner().Attach<Image>();
  AttachPicture(AttachPart(track.Owner(), "Groove", vertical ? "12 *" : "* 12"), style.sprite);
  Scrollbar& bar = track.Owner().Attach<Scrollbar>();
  bar.vertical = vertical;
  bar.thumb = AttachPart(track.Owner(), "Thumb", "* *");
  AttachPicture(*bar.thumb, style.mark);
  return bar;
}

void BuildScroll(Element& element) {
  Object& object = element.Owner();
  ReadWidget(element, "* *");
  ReadSurface(element, true);
  ScrollView& view = object.Attach<ScrollView>();
  element.Read("horizontal", view.horizontal);
  // One direction is the default: `horizontal` alone turns vertical scrolling off, and a view for
  // both needs both attributes. With neither it scrolls vertically.
  view.vertical = element.Value("vertical", !view.horizontal);
  view.viewport = AttachPart(object, "Viewport", "* *", kTopLeft);
  view.viewport->Owner().Attach<Mask>();
  if (element.Value("bar", false)) {
    if (view.horizontal) view.horizontalBar = AttachScrollbar(object, false);
    if (view.vertical) view.verticalBar = AttachScrollbar(object, true);
    // Each bar takes its room from the side where it lies: the vertical one moves the right edge
    // in by 32, the horizontal one lifts the bottom by 32. Of these, 24 are the bar and 8 the
    // distance.
    view.viewport->SetOffsets({{0, view.horizontal ? kBarRoom : 0}, {view.vertical ? -kBarRoom : 0, 0}});
  }
  element.PutChildrenInto(view.viewport->Owner());
  // The children do not exist yet, so the content is looked up once the element is built. The
  // first child is taken unless content is already set, and it must have a Rect. The view is
  // captured by reference and has to live until then.
  element.WhenBuilt([&view](const ObjectFinder&) {
    const Object& viewport = view.viewport->Owner();
    if (!view.content && viewport.ChildCount() > 0) view.content = viewport.Child(0)->Get<Rect>();
    if (!view.content) Fail("a scroll view needs a widget as its content");
  });
}

const RegisterElement kElements[] = {
    {"button", BuildButton}, {"toggle", BuildToggle}, {"slider", BuildSlider},
    {"bar", BuildBar},       {"input", BuildInput},   {"scroll", BuildScroll},
};

}  // namespace
}  // namespace ember
