// One renderer's copies of the pages: made at first use, in the level and look that is asked for, and dropped when
// nothing has been drawn from them for a while, or sooner when those out of sight would fill a few pictures.
#pragma once

#include <SDL_render.h>

#include <map>
#include <memory>
#include <tuple>

#include "engine/draw/sprite.h"

namespace ember {

using OwnedTexture = std::unique_ptr<SDL_Texture, void (*)(SDL_Texture*)>;

// For what is drawn from it next.
void SetLook(SDL_Texture* texture, SDL_BlendMode blend, SDL_Color tint = {255, 255, 255, 255});

struct PageTexture {
  SDL_Texture* texture = nullptr;  // null when the renderer cannot hold it, which is logged
  int edition = 0;                 // no other pixels ever have the same
};

class Textures {
 public:
  explicit Textures(SDL_Renderer* renderer) : renderer_(renderer) {}

  PageTexture Of(const Page& page, int level, bool grey);
  // After each picture, of so many pixels.
  void DropUnused(glm::ivec2 picture);
  void DropAll() { copies_.clear(); }

 private:
  using Key = std::tuple<const Page*, int, bool>;  // with level and grey
  struct Copy {
    OwnedTexture texture{nullptr, &SDL_DestroyTexture};
    glm::ivec2 size{0};
    int version = -1;
    int edition = 0;
    double lastUse = 0;
  };
  void Fill(Copy& copy, const Page& page, int level, bool grey);

  SDL_Renderer* renderer_;
  std::map<Key, Copy> copies_;
  int editions_ = 0;
};

}  // namespace ember
