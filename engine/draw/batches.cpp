#include "engine/draw/batches.h"

#include <algorithm>

namespace ember {
namespace {

constexpr int kCell = 16;  // pixels

}  // namespace

std::vector<SDL_Vertex>& Batches::For(const CallState& state, const Box& bounds, glm::ivec2 picture) {
  const glm::ivec2 cells = picture / kCell + 1;
  if (batches_.empty()) topmost_.assign(static_cast<size_t>(cells.x) * cells.y, 0);
  const auto cellAt = [&](Vec2 pixel) { return glm::ivec2(glm::clamp(pixel, Vec2(0), Vec2(picture))) / kCell; };
  const glm::ivec2 first = cellAt(bounds.min), last = glm::max(first, cellAt(bounds.max - 0.5f));
  const auto row = [&](int y) { return std::span(topmost_).subspan(y * cells.x + first.x, last.x - first.x + 1); };

  int index = 0;
  for (int y = first.y; y <= last.y; ++y) index = std::max(index, std::ranges::max(row(y)));
  while (index < std::ssize(batches_) && batches_[index].state != state) ++index;
  if (index == std::ssize(batches_)) batches_.push_back({state, {}});
  for (int y = first.y; y <= last.y; ++y) std::ranges::fill(row(y), index);
  return batches_[index].vertices;
}

}  // namespace ember
