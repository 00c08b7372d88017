// Turned and skewed quads in software. The library takes ten times as long for a turned pixel as for an upright one,
// and does not smooth a skewed one. So the texels are mixed here, tile by tile, and each tile is an upright copy.
#pragma once

#include <SDL_render.h>

#include <array>

#include "engine/draw/textures.h"

namespace ember {

class SlantedCopy {
 public:
  explicit SlantedCopy(SDL_Renderer* renderer) : renderer_(renderer) {}

  // Shows `source` of a software texture in a parallelogram, as far as that lies in `area`. Corners as a quad has them.
  void Draw(SDL_Texture* page, const Box& source, const std::array<Vec2, 4>& corners, const SDL_Rect& area,
            SDL_BlendMode blend, SDL_Color tint);

 private:
  SDL_Renderer* renderer_;
  OwnedTexture tile_{nullptr, &SDL_DestroyTexture};
};

}  // namespace ember
