// Turns a list of quads into a picture. On a graphics card they go in a few calls (engine/draw/batches.h). In software
// each quad takes the quickest smooth way there is for its shape: a fill, a copy or a slanted copy, and only
// the part of the picture that has changed is drawn again. Both put upright quads on whole pixels, so their pictures
// agree.
#pragma once

#include <SDL_render.h>

#include <memory>
#include <span>
#include <vector>

#include "engine/draw/batches.h"
#include "engine/draw/letterbox.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"
#include "engine/draw/scaled_pieces.h"
#include "engine/draw/textures.h"

namespace ember {

// Null when there is none.
SDL_Renderer* MakeCardRenderer(SDL_Window* window, Uint32 flags = 0);

// The level of its page from which a quad is drawn: the smallest that is still sharp.
int LevelOf(const Quad& quad, float pixelsPerUnit);

class Renderer {
 public:
  // Owns it.
  explicit Renderer(SDL_Renderer* renderer);

  glm::ivec2 Pixels() const;
  bool IsSoftware() const { return software_; }

  // Paints the frame, and draws it unless that would give the last picture again. Answers whether it drew.
  bool DrawFrame();
  // The next frame is drawn in any case: the picture is gone, and perhaps the textures too.
  void ForgetPicture() { shown_ = {}; }
  void ForgetTextures();
  void Present() { SDL_RenderPresent(renderer_.get()); }
  // 0xAARRGGBB, top row first. Before Present.
  std::vector<uint32_t> ReadPixels() const;

 private:
  // What decides a picture besides its quads.
  struct Stamp {
    glm::ivec2 pixels{0};
    Vec2 canvas{0};
    int64_t pageVersions = 0;
    bool operator==(const Stamp&) const = default;
  };
  struct Placed;
  struct Row;

  void Draw(std::span<const Quad> quads, const Letterbox& letterbox, const Box& part);
  static std::vector<Row> RowsOf(std::span<const Quad> quads, float pixelsPerUnit);
  void DrawRow(const Row& row, const Letterbox& letterbox, const Box& part);
  void Blacken(const Box& part);
  void DrawInSoftware(const Placed& quad, const CallState& state, const PixelRows& page, int edition);
  void AddTriangles(const Placed& quad, CallState state);
  void Flush();

  std::unique_ptr<SDL_Renderer, void (*)(SDL_Renderer*)> renderer_;
  bool software_;
  Textures textures_;
  ScaledPieces scaledPieces_;
  Raster raster_;
  Paint paint_, shownPaint_;
  Stamp shown_;
  Batches batches_;
};

}  // namespace ember
