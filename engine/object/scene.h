// The objects at the top level, and searches among all objects. Searches by name or type walk the whole tree: they
// are for setting up, not for every frame.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"

namespace ember {

// Those of the open scene and those that stay.
std::vector<Ref<Object>> RootObjects();
// Without those that stay.
std::vector<Ref<Object>> SceneRootObjects();

// The object survives scene changes with its subtree, as long as it stands at the top level.
void KeepAcrossScenes(Object& root);
// Also what their callbacks make meanwhile.
void DestroySceneObjects();
void DestroyAllObjects();

Ref<Object> FindObject(std::string_view name, Hidden hidden = Hidden::Skip);
// Active in the scene, oldest first. Costs no walk.
std::vector<Ref<Object>> FindTagged(const std::string& tag);

template <class T>
std::vector<Ref<T>> FindComponents(Hidden hidden = Hidden::Skip) {
  std::vector<Ref<T>> all;
  for (const Ref<Object>& root : RootObjects()) {
    if (hidden == Hidden::Skip && !root->IsActive()) continue;
    for (const Ref<T>& found : root->GetAllBelow<T>(hidden)) all.push_back(found);
  }
  return all;
}

template <class T>
Ref<T> FindComponent(Hidden hidden = Hidden::Skip) {
  const auto all = FindComponents<T>(hidden);
  return all.empty() ? Ref<T>() : all.front();
}

}  // namespace ember
