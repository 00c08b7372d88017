// The software renderer copies several times faster than it scales, but fresh memory costs more than both. So a piece
// of a texture that stays in one size is scaled once and kept while it is in use; one that grows or shrinks is not.
#pragma once

#include <SDL_rect.h>

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "engine/draw/textures.h"

namespace ember {

class ScaledPieces {
 public:
  // Exactly `size` pixels, until the next Trim; none while they are not worth keeping. `page` stays as it is for as
  // long as `edition` does.
  std::optional<PixelRows> Of(const PixelRows& page, int edition, const SDL_Rect& source, glm::ivec2 size);
  // After each picture. Those that it did not use go when they have become too many.
  void Trim(glm::ivec2 picture);

 private:
  struct Piece {
    std::vector<uint32_t> pixels;
    int pictures = 0;  // that have used it
    bool used = false;
  };

  std::map<std::array<int, 7>, Piece> pieces_;
  size_t madeForPicture_ = 0;  // pixels
};

}  // namespace ember
