// Texts are shaped from a table of character widths that is part of the program, so a text has the same size and the
// same lines without a window, in any window, and without the font. Only painting needs the font.
//
// Lines break between Chinese characters and between Latin words; none begins with a closing mark or ends with an
// opening one. <color=#38DA59> and <color=red> colour what follows up to </color>; anything else in angle brackets is
// shown as it is.
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/draw/paint.h"

namespace ember {

enum class Face { Sans, Bold, Serif };
constexpr auto EnumNames(Face) { return std::array{"sans", "bold", "serif"}; }

// Lengths are units of the plane that the text lies in.
struct TextStyle {
  Face face = Face::Sans;
  float size = 26;
  Color color;                  // its alpha fades outline and shadow too
  std::optional<Color> color2;  // at the foot of each character, for a gradient
  float outline = 0;
  Color edge = Color::Hex(0x1a0c0c);  // of the outline
  float shadow = 0;                   // how far it falls
  float lead = 1.25f;                 // line height over size

  float LineHeight() const { return size * lead; }
  bool operator==(const TextStyle&) const = default;

  void Fields(auto& v) {
    v("font", face);
    EMBER_VISIT(v, size, color, color2, outline, edge, shadow, lead);
  }
};

struct TextLimits {
  float width = std::numeric_limits<float>::infinity();  // lines wrap here
  int lines = 0;                                         // what needs more is cut with …; 0 is any number
  bool tags = true;                                      // off for what a player types

  bool operator==(const TextLimits&) const = default;
};

struct PlacedCharacter {
  char32_t code = 0;
  int line = 0;
  float x = 0;  // from the start of its line
  float width = 0;
  std::optional<Color> color;  // of a tag
};

struct ShapedText {
  std::vector<PlacedCharacter> characters;  // without tags and line feeds
  std::vector<float> lineWidths;            // the empty text has one empty line
  float lineHeight = 0;
  Vec2 size{0};
  bool cut = false;
};

ShapedText ShapeText(std::string_view text, const TextStyle& style, const TextLimits& limits = {});

// Where a text stands in its box: `align` runs from (0, 0), top left, to (1, 1), bottom right.
struct TextPlace {
  Box area;
  Vec2 align{0};

  bool operator==(const TextPlace&) const = default;
};

// As high as its line.
Box CharacterBox(const ShapedText& text, size_t index, const TextPlace& place);

// `style` is the one it was shaped with, but for its colours. The brush's colour multiplies everything.
void PaintText(Paint& paint, const ShapedText& text, const TextStyle& style, const Plane& plane, const TextPlace& place,
               const Brush& brush = {});

// For one shaped text that is painted frame after frame: as long as all else stays the same too, it gives the quads of
// the last time again.
class TextPainter {
 public:
  void PaintText(Paint& paint, const ShapedText& text, const TextStyle& style, const Plane& plane,
                 const TextPlace& place, const Brush& brush);

 private:
  struct Setting {
    TextStyle style;
    Plane plane;
    TextPlace place;
    Brush brush;
    Box clip;
    SoftEdges soft;
    float pixelsPerUnit;
    int glyphEra;
    bool operator==(const Setting&) const = default;
  };
  std::optional<Setting> setting_;
  std::vector<Quad> quads_;
};

}  // namespace ember
