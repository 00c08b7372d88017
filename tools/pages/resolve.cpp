// Turns a drawing into layers of self-contained shapes. SDL's SVG reader knows no <use> and drops much else without a
// word, so nothing reaches it unseen: every element and attribute is on a list here, each shape is written out with
// all that it inherits, and each gradient is written before the shape that needs it.
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cmath>

#include "tools/pages/svg_text.h"

namespace ember {
namespace {

using Kind = Treatment::Kind;

// Counts uses within uses, and contents placed within them. It also ends a circle, since nothing
// else looks for one.
constexpr int kDeepestUse = 32;
// Checked against the number as written, before any scaling.
constexpr float kLongestFx = 400;

constexpr std::string_view kShapes = "path rect circle ellipse polygon polyline line";
// Skipped wherever they stand, with all that is inside them and before their attributes are
// checked. A symbol or gradient still takes effect through its id.
constexpr std::string_view kUndrawn = "defs symbol linearGradient radialGradient sprite values title desc";
// Accepted on shapes only, and copied to the written shape once the values are filled in.
constexpr std::string_view kGeometry = "d x y width height rx ry cx cy r points x1 y1 x2 y2";
// Gathered in Scope::style on the way down and written on each shape, since the groups themselves
// never reach the reader.
constexpr std::string_view kInherited =
    "fill fill-rule stroke stroke-width stroke-linecap stroke-linejoin stroke-miterlimit stroke-dasharray "
    "stroke-dashoffset";
// Entered takes the transform and Treatments the fx. Opacity stays an attribute on a shape and
// becomes a fade on anything else.
constexpr std::string_view kOnAnyElement = "id transform fx opacity";
constexpr std::string_view kGradientPlaces = "x1 y1 x2 y2 cx cy r";

// The words after a treatment's name: l a length, w an outline's width, n a number, c a colour, C one that may be
// left out.
struct FxForm {
  std::string_view name;
  Kind kind;
  std::string_view words;
};
// Step looks for an optional word at the end alone, so C must stand last. By its form, shadow
// takes four or five values: three lengths, a number and perhaps a colour.
constexpr FxForm kFxForms[] = {
    {"clip", Kind::Clip, ""},   {"relief", Kind::Relief, "lnn"},   {"grow", Kind::Grow, "wc"},
    {"blur", Kind::Blur, "l"},  {"shadow", Kind::Shadow, "lllnC"}, {"glow", Kind::Glow, "lnc"},
    {"fade", Kind::Fade, "n"},  {"grain", Kind::Grain, "nnn"},     {"grey", Kind::Grey, ""},
    {"erase", Kind::Erase, ""},
};

// Finds whole words: in "rx ry" it finds "rx" but not "r", because a match must be bounded by
// spaces or the ends of the list.
bool Lists(std::string_view list, std::string_view word) {
  for (size_t at = list.find(word); at != std::string_view::npos; at = list.find(word, at + 1)) {
    const size_t end = at + word.size();
    if ((at == 0 || list[at - 1] == ' ') && (end == list.size() || list[end] == ' ')) return true;
  }
  return false;
}

// Share 0 keeps the colour and 1 gives the other. Each channel is mixed and rounded by itself:
// black moved .32 towards ffecc8 gives 524c40. Bits above the lowest 24 are dropped.
uint32_t Mixed(uint32_t colour, uint32_t towards, float share) {
  uint32_t mixed = 0;
  for (const int shift : {0, 8, 16}) {
    const float from = static_cast<float>(colour >> shift & 255), to = static_cast<float>(towards >> shift & 255);
    mixed |= static_cast<uint32_t>(std::lround(from + (to - from) * share)) << shift;
  }
  return mixed;
}

// A gradient without its id: the id is made from the rest, so that equal ones are written once.
struct Gradient {
  std::string element, attributes, stops;
};

// The material of a single colour: warm light above, purplish shade below.
Gradient Shaded(uint32_t colour) {
  // Black, for example, runs from #524c40 at the top through #000000 to #0a0410 at the bottom.
  return {"linearGradient", " x1='0%' y1='0%' x2='0%' y2='100%'",
          fmt::format("<stop offset='0' stop-color='#{:06x}'/><stop offset='.5' stop-color='#{:06x}'/>"
                      "<stop offset='1' stop-color='#{:06x}'/>",
                      Mixed(colour, 0xffecc8, .32f), colour, Mixed(colour, 0x140820, .5f))};
}

// The reader bends the last dash of a line by the corners that the line before it has left behind, and may tear it
// across the picture. So each line is first drawn whole and unseen. `shape` still lacks its end.
std::string Dashed(const std::string& shape) {
  // The hidden copy gets its two attributes after the shape's own, and comes first so that its
  // corners are the ones left behind.
  const auto withDashes = [](const std::string& line) {
    return line + " stroke-dasharray='none' opacity='0'/>" + line + "/>";
  };
  const size_t path = shape.find(" d='M");
  if (path == shape.npos) return withDashes(shape);
  // begin points at the M itself and end at the closing quote. Each subpath is put back between
  // the same head and tail: 'M0 0L9 0M0 5L9 5' becomes two lines, each with a hidden one before
  // it. Shapes without such a path are doubled whole.
  const size_t begin = path + 4, end = shape.find('\'', begin);
  std::string shapes;
  for (const std::string_view line : SvgWords(std::string_view(shape).substr(begin, end - begin), "M")) {
    shapes += withDashes(fmt::format("{}M{}{}", shape.substr(0, begin), line, shape.substr(end)));
  }
  return shapes;
}

// What an element takes over from those around it.
struct Scope {
  // Points at the skin of the innermost use, which lives on the stack of Use; a Scope must not be
  // kept beyond that call.
  const Skin* skin = nullptr;
  std::map<std::string, std::string> style;
  std::map<std::string, SvgNode> style_source;  // gradients are looked up where they were named
  // Outer transforms stand to the left of inner ones, so a point goes through the innermost first.
  std::string transform;
  // The product of the scales of all transforms so far; Step uses it to bring lengths to the
  // drawing's own size.
  float scale = 1;
  int depth = 0;
};

// Walks the elements from the outside in, handing each a copy of the Scope around it, so that
// siblings cannot affect each other. Element picks the layer to draw into, Entered extends the
// scope, and Shape, Use and Content do the drawing. Anything unknown ends in Fail. One Resolver
// serves one Run, because contentPlaced_ is not reset.
class Resolver {
 public:
  Resolver(const DrawingLibrary::Shelf& shelf, const std::vector<SvgNode>& contents)
      : shelf_(shelf), contents_(contents) {}

  Layer Run(SvgNode body, const Skin& skin) {
    Layer layer;
    Scope scope;
    scope.skin = &skin;
    Children(body, scope, layer);
    // Without a <content/> on the way, the contents go on top of the body, untouched by its
    // groups' transforms and styles.
    if (!contentPlaced_) Content(scope, layer);
    return layer;
  }

 private:
  [[noreturn]] static void Fail(SvgNode at, const std::string& reason) { at.text->Fail(at.node, reason); }

  // The skin comes before the shelf's shared values. The pointer leads into one of these maps, and
  // nullptr means that neither has the name.
  const std::string* ValueOf(std::string_view name, const Scope& scope) const {
    for (const Skin* values : {scope.skin, &shelf_.values}) {
      if (const auto found = values->find(name); found != values->end()) return &found->second;
    }
    return nullptr;
  }

  // Replaces each $name; a name ends at the first character that is no letter, digit or
  // underscore. With x = 12, 'M$x 0' becomes 'M12 0'. The value goes in as it stands: a $ within
  // it is not looked up again.
  std::string Filled(std::string_view text, SvgNode at, const Scope& scope) const {
    std::string filled;
    for (size_t mark = text.find('$'); mark != std::string_view::npos; mark = text.find('$')) {
      const auto end = std::find_if(text.begin() + mark + 1, text.end(),
                                    [](unsigned char c) { return std::isalnum(c) == 0 && c != '_'; });
      const std::string_view name(text.begin() + mark + 1, end);
      const std::string* value = ValueOf(name, scope);
      if (value == nullptr) Fail(at, fmt::format("${} has no value", name));
      filled.append(text.substr(0, mark)).append(*value);
      text = {end, text.end()};
    }
    return filled.append(text);
  }

  // A missing attribute reads as an empty string.
  std::string Read(SvgNode at, const char* name, const Scope& scope) const {
    return Filled(at.node.attribute(name).value(), at, scope);
  }

  // Ids in the text where the name was written go before those on the shelf. The result carries
  // its own text, so names inside the found node are looked up from there. An empty node means not
  // found.
  SvgNode Named(std::string_view id, SvgNode from) const {
    if (const pugi::xml_node own = from.text->Find(id, from.node)) return {from.text, own};
    const auto shared = shelf_.ids.find(id);
    return shared == shelf_.ids.end() ? SvgNode{} : shared->second;
  }

  SvgNode NamedGradient(std::string_view id, SvgNode from) const {
    const auto isGradient = [](SvgNode found) { return std::string_view(found.node.name()).ends_with("Gradient"); };
    if (const SvgNode found = Named(id, from); isGradient(found)) return found;
    // A symbol of the drawing's own may bear a material's name.
    const auto shared = shelf_.ids.find(id);
    if (shared != shelf_.ids.end() && isGradient(shared->second)) return shared->second;
    Fail(from, fmt::format("'{}' is no colour (#rrggbb), material or gradient", id));
  }

  // What the skin puts in a material's place.
  std::string_view Reskinned(std::string_view id, SvgNode at, const Scope& scope) const {
    // A gradient in the drawing's own text keeps its place whatever the skin says. Replacement
    // goes one step: the name that the skin gives is not looked up in the skin again. The result
    // may point into the skin or at id itself, so both must outlive it.
    const auto value = scope.skin->find(id);
    const bool own = std::string_view(at.text->Find(id, at.node).name()).ends_with("Gradient");
    return value == scope.skin->end() || own ? id : value->second;
  }

  // A material counts as its middle colour.
  uint32_t FlatColour(std::string_view word, SvgNode at, const Scope& scope) const {
    if (const auto colour = SvgColour(word)) return *colour;
    word = Reskinned(word, at, scope);
    if (const auto colour = SvgColour(word)) return *colour;
    const SvgNode material = NamedGradient(word, at);
    const auto stops = material.node.children("stop");
    const std::vector<pugi::xml_node> all(stops.begin(), stops.end());
    // Of three stops this takes the second, of four also the second, of two the first.
    const auto middle =
        all.empty() ? std::nullopt : SvgColour(all[(all.size() - 1) / 2].attribute("stop-color").value());
    if (!middle) Fail(at, fmt::format("'{}' has no middle colour", word));
    return *middle;
  }

  std::string Stops(SvgNode gradient, const Scope& scope) const {
    std::string stops;
    for (const pugi::xml_node node : gradient.node.children("stop")) {
      const SvgNode stop{gradient.text, node};
      // A stop may itself name a material, which then counts as its middle colour. Values come
      // from the scope of the shape being painted, so one gradient can come out differently under
      // different skins.
      stops += fmt::format("<stop offset='{}' stop-color='#{:06x}'", Read(stop, "offset", scope),
                           FlatColour(Read(stop, "stop-color", scope), stop, scope));
      if (node.attribute("stop-opacity")) stops += fmt::format(" stop-opacity='{}'", Read(stop, "stop-opacity", scope));
      stops += "/>";
    }
    if (stops.empty()) Fail(gradient, "a gradient needs stops of its own");
    return stops;
  }

  Gradient Written(SvgNode gradient, const Scope& scope) const {
    // Read ahead of the loop, because the places are judged by it and may be written before it.
    const bool inUnits = Read(gradient, "gradientUnits", scope) == "userSpaceOnUse";
    std::string attributes;
    for (const pugi::xml_attribute attribute : gradient.node.attributes()) {
      const std::string_view name = attribute.name();
      const std::string value = Filled(attribute.value(), gradient, scope);
      if (name == "id") continue;
      const bool place = Lists(kGradientPlaces, name);
      if (!place && !Lists("gradientUnits gradientTransform", name)) {
        Fail(gradient, fmt::format("'{}' has no effect on a gradient", name));
      }
      // Bare numbers would be ambiguous without the units; 0 means the same either way.
      if (place && !inUnits && !value.ends_with('%') && value != "0") {
        Fail(gradient, fmt::format("{}='{}' needs percent or gradientUnits='userSpaceOnUse'", name, value));
      }
      attributes += fmt::format(" {}='{}'", name, value);
    }
    return {gradient.node.name(), attributes, Stops(gradient, scope)};
  }

  // A fill or stroke as the reader wants it; a gradient that it needs is added to `shapes`.
  std::string Paint(std::string_view word, SvgNode at, const Scope& scope, std::string& shapes) const {
    if (word == "none") return "none";
    // A colour written in the drawing stays flat. The same colour put in a material's place by the
    // skin goes through Shaded below and becomes a gradient.
    if (const auto colour = SvgColour(word)) return fmt::format("#{:06x}", *colour);
    // Drops the five characters of 'url(#' and the closing bracket, so that both ways of naming a
    // gradient continue alike.
    if (word.starts_with("url(#") && word.ends_with(')')) word = word.substr(5, word.size() - 6);
    word = Reskinned(word, at, scope);
    const auto colour = SvgColour(word);
    const Gradient gradient = colour ? Shaded(*colour) : Written(NamedGradient(word, at), scope);
    const std::string id = fmt::format("g{:x}", Hash(gradient.stops, Hash(gradient.attributes)));
    // Looks in this run of shapes alone: each run is read as a picture of its own and needs its
    // own gradients.
    if (shapes.find(id) == std::string::npos) {
      shapes += fmt::format("<{0} id='{1}'{2}>{3}</{0}>", gradient.element, id, gradient.attributes, gradient.stops);
    }
    return fmt::format("url(#{})", id);
  }

  // Expects at least the treatment's name in words. Numbers and the colour are kept apart: 'glow 4
  // .5 gold' leaves two numbers, the first scaled, and one colour. A colour that is left out stays
  // 0.
  Treatment Step(const std::vector<std::string_view>& words, SvgNode at, const Scope& scope) const {
    const auto* form = std::ranges::find(kFxForms, words[0], &FxForm::name);
    if (form == std::end(kFxForms)) Fail(at, fmt::format("'{}' is no treatment", words[0]));
    const size_t given = words.size() - 1, wanted = form->words.size();
    if (given != wanted && !(form->words.ends_with('C') && given + 1 == wanted)) {
      Fail(at, fmt::format("'{}' takes {} values, not {}", form->name, wanted, given));
    }
    Treatment treatment{form->kind, {}, 0};
    for (size_t i = 0; i < given; ++i) {
      const char sort = form->words[i];
      if (sort == 'c' || sort == 'C') {
        treatment.colour = FlatColour(words[i + 1], at, scope);
        continue;
      }
      const auto number = SvgNumber(words[i + 1]);
      // The first two lengths of a shadow may be negative, down to -400; all other numbers start
      // at 0.
      const float least = form->kind == Kind::Shadow && i < 2 ? -kLongestFx : 0;
      if (!number || *number < least || *number > kLongestFx) {
        Fail(at, fmt::format("'{}' does not fit '{}'", words[i + 1], form->name));
      }
      // At scale 4 a blur of 3 becomes 12, but a grow of 3 becomes 6, as outline widths follow the
      // square root.
      treatment.numbers.push_back(*number * (sort == 'l' ? scope.scale : sort == 'w' ? std::sqrt(scope.scale) : 1));
    }
    return treatment;
  }

  // The opacity of a group is a treatment too: the reader would apply it to each shape, and overlaps would show.
  std::vector<Treatment> Treatments(SvgNode at, bool shape, const Scope& scope) const {
    std::string list = Read(at, "fx", scope);
    // The fade is added at the end, after the listed treatments. Without any fx the list begins
    // with an empty step, which the loop passes over.
    if (!shape && at.node.attribute("opacity")) list += ";fade " + Read(at, "opacity", scope);
    std::vector<Treatment> treatments;
    for (const std::string_view step : SvgWords(list, ";")) {
      if (const auto words = SvgWords(step); !words.empty()) treatments.push_back(Step(words, at, scope));
    }
    return treatments;
  }

  // Takes the outer scope by value and returns it extended. Attributes of a <use> are filled from
  // the skin outside it, and unknown ones pass here because Use turns them into values.
  Scope Entered(SvgNode at, bool shape, Scope scope) const {
    const bool use = std::string_view(at.node.name()) == "use";
    for (const pugi::xml_attribute attribute : at.node.attributes()) {
      const std::string_view name = attribute.name();
      if (Lists(kInherited, name)) {
        // Source and value are set together, as Shape looks up the source of each fill and stroke
        // it finds in the style.
        scope.style[attribute.name()] = Filled(attribute.value(), at, scope);
        scope.style_source[attribute.name()] = at;
      } else if (!use && !Lists(kOnAnyElement, name) && !(shape && Lists(kGeometry, name))) {
        Fail(at, fmt::format("attribute '{}' is not drawn on <{}>", name, at.node.name()));
      }
    }
    std::string transform = Read(at, "transform", scope);
    if (use && (at.node.attribute("x") || at.node.attribute("y"))) {
      // Added to the right of the use's own transform, so the shift happens within it: scale(2)
      // with x = 3 moves the symbol by 6.
      transform += fmt::format(" translate({} {})", SvgNumber(Read(at, "x", scope)).value_or(0),
                               SvgNumber(Read(at, "y", scope)).value_or(0));
    }
    const auto scale = TransformScale(transform);
    if (!scale) Fail(at, fmt::format("'{}' is no transform", transform));
    if (!transform.empty()) scope.transform += " " + transform;
    scope.scale *= *scale;
    return scope;
  }

  void Shape(SvgNode at, const Scope& scope, Layer& layer) const {
    // Neighbouring plain shapes share one layer and are painted in one go. A treated element adds
    // a layer without shapes of its own, so the next shape starts a new one and stays above it.
    if (layer.children.empty() || layer.children.back().shapes.empty()) layer.children.emplace_back();
    std::string& shapes = layer.children.back().shapes;
    std::string shape = fmt::format("<{} transform='{}'", at.node.name(), scope.transform);
    for (const auto& [name, value] : scope.style) {
      // Paint may add a gradient to shapes here, while the shape is still in its own string; that
      // puts the gradient first.
      const bool paint = name == "fill" || name == "stroke";
      shape += fmt::format(" {}='{}'", name, paint ? Paint(value, scope.style_source.at(name), scope, shapes) : value);
    }
    for (const pugi::xml_attribute attribute : at.node.attributes()) {
      const std::string_view name = attribute.name();
      if (name != "opacity" && !Lists(kGeometry, name)) continue;
      const std::string value = Filled(attribute.value(), at, scope);
      if (const std::string fault = name == "d" ? PathFault(value) : ""; !fault.empty()) Fail(at, fault);
      // Covers opacity and lists such as points as well as single numbers.
      if (name != "d" && !SvgNumbers(value)) Fail(at, fmt::format("{}='{}' is no number", name, value));
      shape += fmt::format(" {}='{}'", name, value);
    }
    const auto dashes = scope.style.find("stroke-dasharray");
    const bool isDashed = dashes != scope.style.end() && dashes->second != "none";
    shapes += isDashed ? Dashed(shape) : shape + "/>";
  }

  // The attributes of a <use> are values inside it; those of the symbol are what holds when nobody gives one.
  void Use(SvgNode at, Scope scope, Layer& layer) {
    const std::string href = Read(at, "href", scope);
    const SvgNode used = href.starts_with('#') ? Named(href.substr(1), at) : SvgNode{};
    if (!used.node) Fail(at, fmt::format("href='{}' names nothing", href));
    // A symbol that uses itself goes round until this limit and then fails, rather than exhausting
    // the stack.
    if (++scope.depth > kDeepestUse) Fail(at, fmt::format("'{}' uses itself", href));
    Skin skin = *scope.skin;
    for (const pugi::xml_attribute given : at.node.attributes()) {
      if (Lists("href x y", given.name()) || Lists(kOnAnyElement, given.name())) continue;
      // scope.skin is still the outer one here, so size='$size' hands the outer value on. It must
      // not be switched before this loop ends.
      skin[given.name()] = Filled(given.value(), at, scope);
    }
    scope.skin = &skin;
    if (std::string_view(used.node.name()) != "symbol") return Element(used, scope, layer);
    // emplace leaves existing entries alone. With size='4' on the symbol, a use with size='8'
    // gives 8; one without gives 4, unless a use further out has set size.
    for (const pugi::xml_attribute usual : used.node.attributes()) skin.emplace(usual.name(), usual.value());
    Children(used, scope, layer);
  }

  // Contents take on the transform, style and skin of the place where they are put. Each
  // <content/> that is reached draws them again.
  void Content(const Scope& scope, Layer& layer) {
    contentPlaced_ = true;
    for (const SvgNode content : contents_) Children(content, scope, layer);
  }

  void Children(SvgNode parent, const Scope& scope, Layer& layer) {
    for (const pugi::xml_node child : parent.node.children()) Element({parent.text, child}, scope, layer);
  }

  void Element(SvgNode at, const Scope& outer, Layer& parent) {
    if (at.node.type() != pugi::node_element) Fail(at, "text is not drawn");
    const std::string_view name = at.node.name();
    if (Lists(kUndrawn, name)) return;
    const bool shape = Lists(kShapes, name);
    if (!shape && !Lists("g use content", name)) Fail(at, fmt::format("<{}> is not drawn", name));
    Scope scope = Entered(at, shape, outer);
    // Must follow Entered: the lengths of the treatments are scaled by the element's own transform
    // too.
    Layer own{{}, {}, Treatments(at, shape, scope)};
    // An untreated element draws straight into its parent, which keeps runs of shapes long. A
    // treated one collects its own layer, so the treatments meet it as a whole.
    Layer& layer = own.treatments.empty() ? parent : own;
    if (shape) Shape(at, scope, layer);
    if (name == "g") Children(at, scope, layer);
    if (name == "use") Use(at, scope, layer);
    if (name == "content" && ++scope.depth > kDeepestUse) Fail(at, "<content/> stands in a sprite");
    if (name == "content") Content(scope, layer);
    // Stays empty when there was no treatment or nothing was drawn; then no layer is added.
    if (!own.children.empty()) parent.children.push_back(std::move(own));
  }

  const DrawingLibrary::Shelf& shelf_;
  const std::vector<SvgNode>& contents_;
  bool contentPlaced_ = false;
};

}  // namespace

Layer ResolveDrawing(const DrawingLibrary& library, SvgNode body, const std::vector<SvgNode>& contents,
                     const Skin& skin) {
  return Resolver(library.Contents(), contents).Run(body, skin);
}

}  // namespace ember
