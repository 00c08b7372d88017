// The software renderer copies several times faster than it scales, and scales a clipped piece a little differently
// from a whole one. So each piece of a texture is scaled once to the size it is shown in, and kept while it is in use.
#pragma once

#include <SDL_render.h>

#include <array>
#include <map>

#include "engine/draw/textures.h"

namespace ember {

class ScaledPieces {
 public:
  explicit ScaledPieces(SDL_Renderer* renderer) : renderer_(renderer) {}

  // A texture of exactly `size`. `original` stays as it is for as long as `edition` does.
  SDL_Texture* Of(SDL_Texture* original, int edition, const SDL_Rect& source, glm::ivec2 size);
  // After each picture. Those that it did not use go when they have become too many.
  void Trim();

 private:
  struct Piece {
    OwnedTexture texture{nullptr, &SDL_DestroyTexture};
    size_t pixels = 0;
    bool used = false;
  };

  SDL_Renderer* renderer_;
  std::map<std::array<int, 7>, Piece> pieces_;
};

}  // namespace ember
