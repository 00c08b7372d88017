// Gathers triangles into few calls. A quad joins the earliest call of its kind that comes no sooner than all that the
// quad lies on, so the picture is the one that drawing in order gives. A grid over the picture knows that call for each
// of its cells.
#pragma once

#include <SDL_render.h>

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ember {

// What the quads of one call share.
struct CallState {
  SDL_Texture* texture = nullptr;
  SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
  Box clip;
  bool operator==(const CallState&) const = default;
};

class Batches {
 public:
  struct Batch {
    CallState state;
    std::vector<SDL_Vertex> vertices;
  };

  // Where the vertices of a quad belong that covers these pixels of a picture.
  std::vector<SDL_Vertex>& For(const CallState& state, const Box& bounds, glm::ivec2 picture);
  std::span<const Batch> All() const { return std::span(batches_).first(count_); }
  void Clear() { count_ = 0; }

 private:
  void Begin(const CallState& state);

  std::vector<Batch> batches_;  // those beyond the count keep their memory for the next picture
  int count_ = 0;
  std::vector<int16_t> topmost_;  // for each cell, the last batch that draws there
};

}  // namespace ember
