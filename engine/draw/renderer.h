// Turns a list of quads into a picture. On a graphics card they go in a few calls (engine/draw/batches.h). In software
// each quad takes the quickest smooth way there is for its shape: a fill, a copy or a slanted copy, and only
// the parts of the picture that have changed are drawn again. Both put upright quads on whole pixels, so their pictures
// agree.
#pragma once

#include <SDL_render.h>

#include <memory>
#include <span>
#include <vector>

#include "engine/draw/batches.h"
#include "engine/draw/changed_parts.h"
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

  // Paints the frame, and draws it unless that would give the last picture again. Answers whether it drew. While
  // pictures go on, a new figure may come a frame later.
  bool DrawFrame(bool goesOn = true);
  // The same for a list that is painted already.
  bool Draw(std::span<const Quad> quads);
  // The next frame is drawn in any case: the picture is gone, and perhaps the textures too.
  void ForgetPicture() { changedParts_.Forget(); }
  void ForgetTextures();
  void Present() { SDL_RenderPresent(renderer_.get()); }
  // 0xAARRGGBB, top row first. Before Present.
  std::vector<uint32_t> ReadPixels() const;

 private:
  struct Placed;
  struct Row;

  void DrawParts(std::span<const Quad> quads, const Letterbox& letterbox, std::span<const Box> parts);
  static std::vector<Row> RowsOf(std::span<const Quad> quads, float pixelsPerUnit);
  void DrawRow(const Row& row, const Letterbox& letterbox, std::span<const Box> parts);
  void Blacken(std::span<const Box> parts);
  void DrawInSoftware(const Placed& quad, const CallState& state, const PixelRows& page, int edition);
  void AddTriangles(const Placed& quad, CallState state);
  void Flush();

  std::unique_ptr<SDL_Renderer, void (*)(SDL_Renderer*)> renderer_;
  bool software_;
  Textures textures_;
  ScaledPieces scaledPieces_;
  Raster raster_;
  Paint paint_;
  ChangedParts changedParts_;
  Batches batches_;
};

}  // namespace ember
