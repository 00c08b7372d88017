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

// Pixels that something else owns.
struct PixelRows {
  uint32_t* first = nullptr;
  glm::ivec2 size{0};
  int stride = 0;

  uint32_t* Row(int y) const { return first + ptrdiff_t{y} * stride; }
  PixelRows Part(const SDL_Rect& part) const { return {Row(part.y) + part.x, {part.w, part.h}, stride}; }
};

// A software texture hands out its own pixels, which stay where they are, and whose rows follow each other without a
// gap.
PixelRows PixelsOf(SDL_Texture* texture);

struct PageTexture {
  SDL_Texture* texture = nullptr;  // null when the renderer cannot hold it, which is logged
  int edition = 0;                 // no other pixels ever have the same
};

class Textures {
 public:
  Textures(SDL_Renderer* renderer, bool software);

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
