// What stands on the canvases at this moment, in the order of drawing. Painting and hits read the same list, and so do
// tests that ask what a player sees. Points and boxes are canvas units, y up.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/ui/graphic.h"

namespace ember {

// Valid until the scene changes.
struct Shown {
  Drawable* drawable;
  Graphic* graphic;  // the same, unless it is a figure or particles
  Showing showing;
  Box clip;        // the canvas and its masks
  SoftEdges soft;  // of the lists that it is scrolled in
  bool hitable;    // no fade group lets pointers through
  int order;
};

// Lowest first.
std::vector<Shown> ShownOnCanvases();

// The objects whose graphics take a hit at this point, topmost first.
std::vector<Ref<Object>> HitsAt(Vec2 point);
// None where the pointer reaches the world.
Ref<Object> TopHitAt(Vec2 point);

// Its rectangle; around the letters of a label; a point for an object without a size.
Box SeenBox(const Object& object);
// The part of that box inside the canvas and its masks.
Box UnmaskedBox(const Object& object);
// The topmost opaque thing, not of its own subtree, that lies over more than half of it.
Ref<Object> CoverOf(const Object& object);
// None when a player sees it: active, on a canvas, not faded out, at least half inside canvas and masks, not covered.
// Else the reason, in a few words.
std::optional<std::string> WhyUnseen(const Object& object);

}  // namespace ember
