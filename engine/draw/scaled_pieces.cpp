#include "engine/draw/scaled_pieces.h"

namespace ember {
namespace {

constexpr size_t kSpareInPictures = 1;
constexpr size_t kMostPieces = 4000;

}  // namespace

SDL_Texture* ScaledPieces::Of(SDL_Texture* original, int edition, const SDL_Rect& source, glm::ivec2 size) {
  Piece& piece = pieces_[{edition, source.x, source.y, source.w, source.h, size.x, size.y}];
  piece.used = true;
  if (piece.texture) return piece.texture.get();
  piece.texture.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, size.x, size.y));
  if (!piece.texture) return nullptr;
  piece.pixels = static_cast<size_t>(size.x) * size.y;
  SDL_SetTextureScaleMode(piece.texture.get(), SDL_ScaleModeLinear);
  SetLook(original, SDL_BLENDMODE_NONE);
  SDL_SetRenderTarget(renderer_, piece.texture.get());
  SDL_RenderCopy(renderer_, original, &source, nullptr);
  SDL_SetRenderTarget(renderer_, nullptr);
  return piece.texture.get();
}

void ScaledPieces::Trim() {
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(renderer_, &width, &height);
  size_t spare = 0;
  for (const auto& [key, piece] : pieces_) spare += piece.used ? 0 : piece.pixels;
  if (spare > kSpareInPictures * width * height || pieces_.size() > kMostPieces) {
    std::erase_if(pieces_, [](const auto& entry) { return !entry.second.used; });
  }
  for (auto& [key, piece] : pieces_) piece.used = false;
}

}  // namespace ember
