// A label shows a text, with colour tags and line feeds (engine/draw/font.h). `color` is the colour of its letters;
// taking a style sets it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/font.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace ember {

// What becomes of a text that is larger than its rectangle.
enum class Overflow {
  Show,
  Cut,     // ends with …
  Shrink,  // gets smaller letters
};
constexpr auto EnumNames(Overflow) { return std::array{"show", "cut", "shrink"}; }

class Label : public Graphic, public Measured {
 public:
  struct Flow {
    bool wraps = true;
    int lines = 0;  // more are cut with …; 0 is any number
    Overflow overflow = Overflow::Show;
    bool tags = true;
  };

  Label() { takesHits = false; }

  Vec2 align{0, 0.5f};  // from (0, 0), top left, to (1, 1), bottom right

  const std::string& Text() const { return text_; }
  void SetText(std::string text);
  // The text without its colour tags.
  std::string PlainText() const;

  const TextStyle& Style() const { return style_; }
  void SetStyle(const TextStyle& style);
  void SetStyle(std::string_view name);
  float FontSize() const { return style_.size; }
  void SetFontSize(float size);
  const Flow& GetFlow() const { return flow_; }
  void SetFlow(const Flow& flow);

  // These hold at once after a change of the text, for the rectangle as it is.
  const ShapedText& Shaped() const;
  // Of a drawn character, in the object's own units.
  Box BoxOfCharacter(size_t index) const;
  // Around the letters, in the object's own units.
  Box TextBox() const;
  // Ended with …, or larger than its rectangle.
  bool IsCutOff() const;

  void Show(Paint& paint, const Showing& showing) const override;
  bool IsBlank() const override { return text_.empty() || color.a <= 0; }
  float ContentWidth() const override;
  float ContentHeight(float width) const override;

  void Fields(auto& v) {
    Graphic::Fields(v);
    EMBER_VISIT(v, align, text_, style_, flow_);
  }

 private:
  struct Shape {
    Vec2 room;
    float fontSize;
    ShapedText text;
    TextPainter painter;
  };
  TextLimits LimitsFor(float width) const;
  Shape ShapeFor(Vec2 room) const;
  void Changed();

  std::string text_;
  TextStyle style_;
  Flow flow_;
  mutable std::optional<Shape> shape_;
};

}  // namespace ember
