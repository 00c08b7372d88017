// Where a picture differs from the last one. Both are cut into small tiles, and of each tile only one number is kept:
// it is made of the quads that touch the tile, in their order.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/letterbox.h"
#include "engine/draw/paint.h"

namespace ember {

class ChangedParts {
 public:
  // In whole pixels. They lie apart, and hold all that looks different.
  std::vector<Box> Of(std::span<const Quad> quads, const Letterbox& letterbox);
  // The next picture differs everywhere.
  void Forget() { tiles_.clear(); }

 private:
  std::vector<uint64_t> tiles_;
};

}  // namespace ember
