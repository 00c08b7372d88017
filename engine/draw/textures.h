// One renderer's copies of the pages: made at first use, in the level and look that is asked for, and dropped when
// nothing has been drawn from them for a while, or sooner, the oldest first, when together they would fill a few
// pictures.
#pragma once

#include <SDL_render.h>

#include <atomic>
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

struct PageTexture {
  SDL_Texture* texture = nullptr;  // on a card; null when that cannot hold it, which is logged
  PixelRows pixels;                // in software
  int edition = 0;                 // no other pixels ever have the same
};

// Takes the answer of a drawing call. What fails is missing from the picture and the game goes on, but the first time
// is logged.
void TellFailure(int result);

class Textures {
 public:
  Textures(SDL_Renderer* renderer, bool software);

  // A picture (of so many pixels) first announces all its pages. So old ones have gone before new ones are read, and
  // several threads share in reading those from files, the only long work that touches nothing of the game.
  void Announce(const Page& page, int level, bool grey);
  void ReadAnnounced(glm::ivec2 picture);
  PageTexture Of(const Page& page, int level, bool grey);
  void DropAll() { copies_.clear(); }

 private:
  using Key = std::tuple<const Page*, int, bool>;  // with level and grey
  struct Copy {
    OwnedTexture texture{nullptr, &SDL_DestroyTexture};
    std::unique_ptr<uint32_t[]> pixels;  // on a card only until they are there
    glm::ivec2 size{0};
    int version = -1;
    int edition = 0;
    double lastUse = 0;
  };
  void DropUnused(glm::ivec2 picture);
  void Write(Copy& copy, const Key& key);
  void Upload(Copy& copy);

  SDL_Renderer* renderer_;
  bool software_;
  std::map<Key, Copy> copies_;
  std::atomic<int> editions_ = 0;
};

}  // namespace ember
