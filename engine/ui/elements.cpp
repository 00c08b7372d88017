// The elements of screens that hold and show things: containers, texts, pictures, figures.
#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/particles/particles.h"
#include "engine/ui/canvas.h"
#include "engine/ui/theme.h"
#include "engine/ui/widget_element.h"

namespace ember {
namespace {

enum class Along { Start, Center, End };
constexpr auto EnumNames(Along) { return std::array{"start", "center", "end"}; }

float ReadAlong(Element& element, std::string_view attribute) {
  // Relies on the order of the enumerators: start is 0, center 1 / 2 = 0.5 and end 2 / 2 = 1.
  return static_cast<float>(element.Value(attribute, Along::Start)) / 2;
}

void BuildCanvas(Element& element) {
  Object& object = element.Owner();
  object.MarkAsCanvas();
  object.Attach<Rect>().SetSize(CanvasSize());
  object.Attach<Canvas>();
}

void BuildScreen(Element& element) {
  ReadWidget(element, "* *");
  // A screen may go without a surface, hence the check for null. Cover fills any shape of screen
  // without distorting the picture, at the price of cutting its edges.
  if (Image* backdrop = ReadSurface(element, false)) backdrop->fit = Fit::Cover;
}

void BuildBox(Element& element) {
  ReadWidget(element);
  ReadSurface(element, false);
  ReadCaption(element);
}

void BuildLinedUp(Element& element, Layout::Kind kind) {
  ReadWidget(element);
  ReadSurface(element, false);
  Layout::Settings settings;
  settings.kind = kind;
  element.Read("gap", settings.gap);
  const float along = ReadAlong(element, "justify"), across = ReadAlong(element, "align");
  // `justify` goes along the line and `align` across it, so a column swaps the axes. With justify
  // center and align end, a column gets (1, 0.5), a row or a grid (0.5, 1).
  settings.align = kind == Layout::Kind::Column ? Vec2(across, along) : Vec2(along, across);
  if (kind == Layout::Kind::Grid) {
    if (element.Has("cell")) settings.cell = element.Value("cell", Vec2(100));
    element.Read("columns", settings.columns);
    element.Read("rows", settings.rows);
  }
  element.Owner().Attach<Layout>().Set(settings);
}

// What spans a row is upright, and what spans a column lies flat.
bool IsInRow(const Object& object) {
  const Ref<Layout> layout = object.Parent() ? object.Parent()->Get<Layout>() : nullptr;
  return layout && layout->Get().kind == Layout::Kind::Row;
}

// Stretches along the parent's line and has no size across it, so it pushes its neighbours apart
// without making the row higher or the column wider. Any parent that is not a row counts as a
// column.
void BuildSpace(Element& element) { ReadWidget(element, IsInRow(element.Owner()) ? "* 0" : "0 *"); }

void BuildLine(Element& element) {
  ReadWidget(element, IsInRow(element.Owner()) ? "2 *" : "* 2");
  // A line is decoration, so a press on it goes to what lies behind.
  ReadSurface(element, false, "line")->takesHits = false;
}

void BuildText(Element& element) {
  ReadWidget(element);
  Label& label = element.Owner().Attach<Label>();
  // The style has to be set before the size, since the size falls back to what the label has just
  // got from its style.
  label.SetStyle(*element.Value("style", &TextStyleAt(element.Owner())));
  label.SetFontSize(element.Value("fontSize", label.FontSize()));
  // A backslash followed by an n in the screen's text becomes a real line break.
  label.SetText(Replace(element.Text(), "\\n", "\n"));
  label.align = element.Value("align", Spot{label.align}).at;
  element.Read("hits", label.takesHits);
  Label::Flow flow;
  element.Read("wrap", flow.wraps);
  element.Read("lines", flow.lines);
  element.Read("overflow", flow.overflow);
  element.Read("tags", flow.tags);
  label.SetFlow(flow);
}

void BuildImage(Element& element) {
  ReadWidget(element);
  // Pictures let hits through unless `hits` asks for them, although a new Image takes them by
  // default.
  ReadSurface(element, true)->takesHits = element.Value("hits", false);
}

void BuildFigure(Element& element) {
  ReadWidget(element, "0 0");
  // The empty image draws nothing and is there only to take the hits.
  if (element.Value("hits", false)) element.Owner().Attach<Image>();
  element.Owner().Attach<Figure>();
}

void BuildParticles(Element& element) {
  Object& object = element.Owner();
  Rect& rect = object.Attach<Rect>();
  // Its `size` is that of the particles, so it is a point of its parent and takes no room.
  rect.SetSize(Vec2(0));
  SizeWish wish;
  wish.floats = true;
  rect.SetWish(wish);
  rect.SetAnchor(element.Value<Spot>("anchor").Upwards());
  // `pos` counts downwards and the anchored position upwards, so "10 20" becomes (10, -20).
  rect.SetAnchoredPosition(element.Value("pos", Vec2(0)) * Vec2(1, -1));
  Particles& particles = object.Attach<Particles>();
  element.Read("size", particles.size);
  // The component is attached only on request, so without the attribute no order of its own is
  // set.
  if (element.Has("order")) element.Read("order", object.Attach<OwnOrder>().order);
}

const RegisterElement kElements[] = {
    {"canvas", BuildCanvas},
    {"screen", BuildScreen},
    {"box", BuildBox},
    {"row", [](Element& element) { BuildLinedUp(element, Layout::Kind::Row); }},
    {"col", [](Element& element) { BuildLinedUp(element, Layout::Kind::Column); }},
    {"grid", [](Element& element) { BuildLinedUp(element, Layout::Kind::Grid); }},
    {"space", BuildSpace},
    {"line", BuildLine},
    {"text", BuildText},
    {"image", BuildImage},
    {"figure", BuildFigure},
    {"particles", BuildParticles},
};

}  // namespace
}  // namespace ember
