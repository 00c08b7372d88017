// An image shows a sprite, a frame of the theme or a plain colour; with none of them it shows nothing and still takes
// hits. Its colour, its grey look and whether it takes hits are those of every graphic.
#pragma once

#include <string_view>

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace ember {

struct FrameStyle;

// The side from which a partly filled image grows.
enum class FillFrom { Left, Right, Bottom, Top };
constexpr auto EnumNames(FillFrom) { return std::array{"left", "right", "bottom", "top"}; }

// How a sprite goes into a rectangle of another shape.
enum class Fit {
  Stretch,
  Inside,  // keeps its aspect
  Cover,   // keeps its aspect, and is cut
  Tile,
};
constexpr auto EnumNames(Fit) { return std::array{"stretch", "inside", "cover", "tile"}; }

class Image : public Graphic, public Measured {
 public:
  Fit fit = Fit::Stretch;
  FillFrom fillFrom = FillFrom::Left;

  // Each of the three setters replaces what was shown before.
  Sprite GetSprite() const { return sprite_; }
  void SetSprite(Sprite sprite);
  const FrameStyle* Style() const { return style_; }
  void SetStyle(std::string_view name);
  void SetPlain(Color plain);

  float Fill() const { return fill_; }
  // Clamped to 0..1.
  void SetFill(float fill);

  void Show(Paint& paint, const Showing& showing) const override;
  bool IsBlank() const override;
  bool IsOpaque() const override;
  float ContentWidth() const override;
  float ContentHeight(float width) const override;

  void Fields(auto& v) {
    Graphic::Fields(v);
    EMBER_VISIT(v, fit, fillFrom, sprite_, style_, plain_, fill_);
  }

 private:
  void SetPicture(Sprite sprite, const FrameStyle* style);
  void ShowPicture(Paint& paint, const Showing& showing, const Brush& brush) const;

  Sprite sprite_ = nullptr;
  const FrameStyle* style_ = nullptr;
  bool plain_ = false;
  float fill_ = 1;
};

}  // namespace ember
