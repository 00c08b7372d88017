// The inside of the layout: the rectangles that wait for it, and the walk that settles them.
#pragma once

#include "engine/ui/rect.h"

namespace ember {

struct LayoutPass {
  static void Queue(Rect& rect);
  static void SettleQueued();
  // Itself, then what is marked below it.
  static void Settle(Rect& rect);
  static void SettleSubtree(Object& object);
  static float Width(Rect& rect);
  static float Height(Rect& rect, float width);

 private:
  static void FitToContent(Rect& rect);
  static void PlaceChildren(Rect& rect);
  static float ContentWidth(Rect& rect);
  static float ContentHeight(Rect& rect, float width);
};

// The rectangles of the children that count: shown, and not floating.
std::vector<Rect*> CountedChildren(const Object& object);

// The length, as far as the rectangle's limits allow it.
float WithinWish(const Rect& rect, int axis, float length);

}  // namespace ember
