#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace ember {

// Frees the entities whose life has ended. What they hold may run any code as it goes, and add to this very list, so
// they leave it first.
template <class T>
void FreeEnded(std::vector<std::unique_ptr<T>>& entities) {
  std::vector<std::unique_ptr<T>> ended;
  for (std::unique_ptr<T>& entity : entities) {
    if (entity && !entity->IsAlive()) ended.push_back(std::move(entity));
  }
  std::erase(entities, nullptr);
}

}  // namespace ember
