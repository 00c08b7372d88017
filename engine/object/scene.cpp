/*
 * Looks through the object tree and clears it, starting from the roots and the tag index that the
 * stage holds. The one state kept here is the set of roots that stay: SceneRootObjects takes them
 * out of the list of roots, and DestroySceneObjects destroys whatever that leaves.
 */
#include "engine/object/scene.h"

#include <unordered_set>

#include "engine/base/immortal.h"
#include "engine/object/lifecycle.h"

namespace ember {
namespace {

struct Staying : std::unordered_set<Ref<Object>> {};

// Depth first: an object is tested before its children, and its whole subtree before its next
// sibling. With Hidden::Skip an inactive object cuts off everything below it.
Ref<Object> FindAmong(std::span<Object* const> objects, std::string_view name, Hidden hidden) {
  for (Object* object : objects) {
    if (hidden == Hidden::Skip && !object->IsActive()) continue;
    if (object->Name() == name) return object;
    if (const Ref<Object> found = FindAmong(object->PeekChildren(), name, hidden)) return found;
  }
  return {};
}

void DestroyUntilNoneIsLeft(std::vector<Ref<Object>> (*roots)()) {
  // The list is a copy, so Destroy may change the stage during the inner loop; asking again
  // catches roots made by callbacks.
  for (auto left = roots(); !left.empty(); left = roots()) {
    for (const Ref<Object>& root : left) Destroy(root);
  }
}

}  // namespace

std::vector<Ref<Object>> RootObjects() { return {TheStage().roots.begin(), TheStage().roots.end()}; }

std::vector<Ref<Object>> SceneRootObjects() {
  auto roots = RootObjects();
  std::erase_if(roots, [](const Ref<Object>& root) { return Immortal<Staying>().contains(root); });
  return roots;
}

void KeepAcrossScenes(Object& root) {
  // Entries that no longer refer to an object are dropped here, the one place where the set
  // shrinks.
  std::erase_if(Immortal<Staying>(), [](const Ref<Object>& object) { return !object; });
  Immortal<Staying>().insert(root);
}

void DestroySceneObjects() { DestroyUntilNoneIsLeft(&SceneRootObjects); }
void DestroyAllObjects() { DestroyUntilNoneIsLeft(&RootObjects); }

Ref<Object> FindObject(std::string_view name, Hidden hidden) { return FindAmong(TheStage().roots, name, hidden); }

std::vector<Ref<Object>> FindTagged(const std::string& tag) {
  std::vector<Ref<Object>> found;
  for (const auto& [id, object] : TheStage().byTag[tag]) {
    // No walk has passed the parents here, so IsActive, which is enough for FindAmong at each
    // level, would not do.
    if (object->IsActiveInScene()) found.push_back(object);
  }
  return found;
}

}  // namespace ember
