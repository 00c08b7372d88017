#include "engine/draw/batches.h"

#include <algorithm>

namespace ember {
namespace {

constexpr int kCell = 8;               // pixels
constexpr int kLateBatch = INT16_MAX;  // in a cell: this one or any later

}  // namespace

std::vector<SDL_Vertex>& Batches::For(const CallState& state, const Box& bounds, glm::ivec2 picture) {
  const glm::ivec2 cells = picture / kCell + 1;
  if (count_ == 0) topmost_.assign(static_cast<size_t>(cells.x) * cells.y, 0);
  const auto cellAt = [&](Vec2 pixel) { return glm::ivec2(glm::clamp(pixel, Vec2(0), Vec2(picture))) / kCell; };
  const glm::ivec2 first = cellAt(bounds.min), last = glm::max(first, cellAt(bounds.max - 0.5f));
  const auto row = [&](int y) { return std::span(topmost_).subspan(y * cells.x + first.x, last.x - first.x + 1); };

  int16_t top = 0;
  for (int y = first.y; y <= last.y; ++y) {
    for (const int16_t below : row(y)) top = std::max(top, below);
  }
  int index = top < kLateBatch ? top : count_ - 1;
  while (index < count_ && batches_[index].state != state) ++index;
  if (index == count_) Begin(state);
  top = static_cast<int16_t>(std::min(index, kLateBatch));
  for (int y = first.y; y <= last.y; ++y) std::ranges::fill(row(y), top);
  return batches_[index].vertices;
}

void Batches::Begin(const CallState& state) {
  if (count_ == std::ssize(batches_)) batches_.emplace_back();
  Batch& batch = batches_[count_++];
  batch.state = state;
  batch.vertices.clear();
}

}  // namespace ember
