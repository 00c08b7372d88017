// One renderer's copies of the pages: made at first use, in the level and look that is asked for, and dropped when
// nothing has been drawn from them for a while, or sooner, the oldest first, when together they would fill a few
// pictures.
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

// A software texture hands out its own pixels, whose rows follow each other without a gap.
struct OpenTexture {
  explicit OpenTexture(SDL_Texture* texture);
  OpenTexture(const OpenTexture&) = delete;
  ~OpenTexture() { SDL_UnlockTexture(texture); }

  SDL_Texture* texture;
  uint32_t* pixels = nullptr;  // null when it refuses
  glm::ivec2 size{0};
};

struct PageTexture {
  SDL_Texture* texture = nullptr;  // null when the renderer cannot hold it, which is logged
  int edition = 0;                 // no other pixels ever have the same
};

class Textures {
 public:
  Textures(SDL_Renderer* renderer, bool software) : renderer_(renderer), software_(software) {}

  // A picture (of so many pixels) first announces all its pages, so that old ones have gone before new ones are read.
  void Announce(const Page& page, int level, bool grey);
  void DropUnused(glm::ivec2 picture);
  PageTexture Of(const Page& page, int level, bool grey);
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
  bool software_;
  std::map<Key, Copy> copies_;
  int editions_ = 0;
};

}  // namespace ember
