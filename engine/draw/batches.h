// Gathers triangles into few calls. Quads of one kind that follow and touch each other, as letters and slices do, are a
// run. A run joins the earliest call of its kind that comes no sooner than all that the run lies on, so the picture is
// the one that drawing in order gives.
#pragma once

#include <SDL_render.h>

#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ember {

// What the quads of one call share.
struct CallState {
  SDL_Texture* texture = nullptr;
  SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
  Box clip;  // an empty one is none
  bool operator==(const CallState&) const = default;
};

class Batches {
 public:
  struct Batch {
    CallState state;
    std::vector<SDL_Vertex> vertices;
  };

  // The triangles of a quad that covers these pixels.
  void Add(const CallState& state, const Box& bounds, std::span<const SDL_Vertex> vertices);
  // All that was added since the last time, in the order of drawing. Valid until more is added.
  std::span<const Batch> Take();

 private:
  struct Cover {
    Box bounds;
    int batch;
    int topmostSoFar;  // no earlier run is in a later batch
  };
  void EndRun();
  int TopmostUnder(const Box& bounds) const;
  void Begin(const CallState& state);

  Batch run_;
  Box runBounds_;
  std::vector<Cover> covers_;   // of the last runs
  int topmostForgotten_ = 0;    // the runs before those may lie anywhere
  std::vector<Batch> batches_;  // those beyond the count keep their memory for the next picture
  int count_ = 0;
};

}  // namespace ember
