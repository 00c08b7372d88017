/*
 * Counts for each piece, keyed by edition, source rectangle and target size, how many pictures
 * have used it, and scales it into memory of its own once that count is high enough. Of answers
 * with the kept pixels or with none. Trim has to follow each picture, since it clears the marks
 * and the budget that Of works with; without it a piece would never count a second picture.
 */
#include "engine/draw/scaled_pieces.h"

#include <utility>

#include "engine/draw/scaled_rows.h"

namespace ember {
namespace {

constexpr size_t kSpareInPictures = 1;
constexpr size_t kMostPieces = 4000;
constexpr int kPicturesToKeep = 20;
constexpr size_t kEnoughForPicture = 100'000;  // pixels; the pieces of a new screen are not all made at once
constexpr size_t kSmallPiece = 1000;           // pixels; finding it takes as long as scaling it
constexpr int kCheapEnlargement = 4;           // few rows are stretched, and the others only mixed

std::vector<uint32_t> Scaled(const PixelRows& source, glm::ivec2 size) {
  std::vector<uint32_t> pixels;
  pixels.reserve(static_cast<size_t>(size.x) * size.y);
  ScaledRows rows;
  rows.Begin(source, size, 0, size.x);
  for (int y = 0; y < size.y; ++y) {
    const std::span row = rows.Row(y);
    pixels.insert(pixels.end(), row.begin(), row.end());
  }
  return pixels;
}

}  // namespace

std::optional<PixelRows> ScaledPieces::Of(const PixelRows& page, int edition, const SDL_Rect& source, glm::ivec2 size) {
  if (static_cast<size_t>(size.x) * size.y < kSmallPiece || size.y >= kCheapEnlargement * source.h) return {};
  Piece& piece = pieces_[{edition, source.x, source.y, source.w, source.h, size.x, size.y}];
  // Counts a picture once, however often the piece is asked for in it.
  if (!std::exchange(piece.used, true)) ++piece.pictures;
  if (piece.pixels.empty()) {
    // The budget is checked before the scaling, so the last piece may overshoot it: with 90,000
    // pixels made, one of 50,000 is still made, and the next has to wait.
    if (piece.pictures < kPicturesToKeep || madeForPicture_ >= kEnoughForPicture) return {};
    piece.pixels = Scaled(page.Part(source), size);
    madeForPicture_ += piece.pixels.size();
  }
  return PixelRows{piece.pixels.data(), size, size.x};
}

void ScaledPieces::Trim(glm::ivec2 picture) {
  size_t spare = 0;
  for (const auto& [key, piece] : pieces_) spare += piece.used ? 0 : piece.pixels.size();
  if (spare > kSpareInPictures * picture.x * picture.y || pieces_.size() > kMostPieces) {
    // Needs the marks, so they are cleared only afterwards. A dropped piece loses its count too.
    std::erase_if(pieces_, [](const auto& entry) { return !entry.second.used; });
  }
  for (auto& [key, piece] : pieces_) piece.used = false;
  madeForPicture_ = 0;
}

}  // namespace ember
