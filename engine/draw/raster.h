// The pixels of the software renderer's picture, and the one way to change them: laying a row of pixels over them. The
// library mixes a tinted or faded pixel channel by channel, ten times as slowly as four are mixed here at once.
#pragma once

#include <SDL_render.h>

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/scaled_rows.h"
#include "engine/draw/soft_edges.h"
#include "engine/draw/textures.h"

namespace ember {

inline constexpr SDL_Color kNoTint{255, 255, 255, 255};

// How pixels are laid over those below.
struct Look {
  SDL_BlendMode blend;
  SDL_Color tint;
  const SoftEdges* soft = nullptr;  // in pixels; none: it fades nowhere
};

class Raster {
 public:
  explicit Raster(SDL_Renderer* renderer) : renderer_(renderer) {}

  // Around the drawing of each picture. The last picture stays below it, unless the size has changed.
  void Begin(glm::ivec2 size);
  void End(const SDL_Rect& drawn);

  // All places lie inside the picture. Pixels are 0xAARRGGBB with straight alpha.
  void Lay(glm::ivec2 at, std::span<const uint32_t> row, const Look& look);
  void Fill(const SDL_Rect& area, const Look& look);
  // The pixels of `area` whose middles lie in the triangle. Two that share a side share no pixel and leave none out.
  void FillTriangle(std::array<Vec2, 3> corners, const SDL_Rect& area, const Look& look);
  // Shows the texels in `place`, as far as that lies in `area`.
  void Copy(const PixelRows& texels, const SDL_Rect& place, glm::bvec2 mirrored, const SDL_Rect& area,
            const Look& look);

  // Room to prepare a row in, four pixels at a time: the last four may reach over its end.
  std::span<uint32_t> SpareRow(int width) { return std::span(spareRow_).first(width); }

 private:
  void LaySoftly(glm::ivec2 at, std::span<const uint32_t> row, const Look& look);

  SDL_Renderer* renderer_;
  PixelRows picture_;
  // Where there is no window, or its pixels have another form, the picture is made here and then copied.
  OwnedTexture standIn_{nullptr, &SDL_DestroyTexture};
  std::vector<uint32_t> spareRow_;
  std::vector<uint32_t> softRow_;
  ScaledRows scaledRows_;
};

}  // namespace ember
