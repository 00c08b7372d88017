#pragma once

#include "engine/draw/drawable.h"
#include "engine/ui/rect.h"

namespace ember {

class Control;

// How the canvas shows a graphic in this frame.
struct Showing {
  Plane plane;
  float alpha = 1;
  const Control* control = nullptr;  // the nearest one at or above it, whose state it shows
};

// What fills a rectangle on a canvas: an image or a label. It adds the rectangle where there is none.
class Graphic : public Drawable {
 public:
  bool takesHits = true;  // also where it is transparent
  bool grey = false;

  Rect& Area() const { return *Owner().GetOrAdd<Rect>(); }
  virtual void Show(Paint& paint, const Showing& showing) const = 0;
  // Whether it puts anything on the screen, and whether nothing behind its rectangle shows through.
  virtual bool IsBlank() const = 0;
  virtual bool IsOpaque() const { return false; }

  void Draw(Paint& paint, const Plane& plane, float alpha) const final { Show(paint, {plane, alpha}); }
  void OnCreated() override { Area().ContentChanged(); }

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, takesHits, grey);
  }
};

}  // namespace ember
