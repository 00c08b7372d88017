// Where a picture or a figure really hides what is behind it. Its rectangle does not tell: frames are hollow, glows
// and shadows let through, and most drawings have clear corners.
#pragma once

#include "engine/draw/paint.h"
#include "engine/ui/sight.h"

namespace ember {

class SolidInk {
 public:
  explicit SolidInk(const Shown& shown);
  // The share of the box that it hides, from 0 to 1.
  float ShareOf(const Box& box) const;

 private:
  bool IsAt(Vec2 point) const;

  Paint paint_;
  Box bounds_;
};

}  // namespace ember
