// Layout gives rectangles the sizes that they wish for (engine/ui/rect.h) and lines up the children of rows, columns
// and grids. Widths are settled before heights, since a text's height follows from its width. A change marks its
// rectangle and those above whose size depends on it; only marked ones are laid out, and measures are kept until then.
// Hidden children do not count.
#pragma once

#include <vector>

#include "engine/ui/rect.h"

namespace ember {

// A component that has a size of its own to show: a text, a picture, a row of children. Without the padding.
class Measured {
 public:
  virtual float ContentWidth() const = 0;
  virtual float ContentHeight(float width) const = 0;

 protected:
  ~Measured() = default;
};

// With the padding, and within the least and the most that the rectangle wishes.
float PreferredWidth(Rect& rect);
float PreferredHeight(Rect& rect, float width);

// Settles this rectangle, what it depends on and all below it, also while it is hidden.
void LayOutNow(Rect& rect);
// Grows whenever something was laid out.
int LayoutCount();

// Places the children of its object. While it is disabled they stay where they are.
class Layout : public Component, public Measured {
 public:
  enum class Kind {
    Row,
    Column,
    Grid,  // left to right, then down; with fixed rows, down first
  };
  struct Settings {
    Kind kind = Kind::Row;
    Vec2 gap{0};    // may be negative
    Vec2 align{0};  // from (0, 0), top left, to (1, 1), bottom right
    // Of a grid. Without a cell each child has its own size; without a fixed count, lines break where they are full.
    std::optional<Vec2> cell;
    int columns = 0;
    int rows = 0;
  };
  // A child's place, from the top left corner of the padded area, y down.
  struct Slot {
    Rect* child;
    Vec2 corner{0};
    Vec2 size{0};
  };

  const Settings& Get() const { return settings_; }
  void Set(const Settings& settings);

  std::vector<Slot> Arrange(Vec2 room) const;
  float ContentWidth() const override;
  float ContentHeight(float width) const override;

  void OnEnabled() override;

  EMBER_FIELDS(settings_)

 private:
  Settings settings_;
};

}  // namespace ember
