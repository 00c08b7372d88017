/*
 * Collects the objects below a thing and sets the drawing order of others. One component gathers
 * its active descendants once, when it is created. Another sorts by depth in each step and numbers
 * anew, while the third sets its number once, and its presence also marks towers for the sorting.
 */
#include "game/level/units/scenery.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/world_sprite.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<ObsThing> kObsThing("ObsThing");
const RegisterComponent<UnitsSortC> kUnitsSort("UnitsSortC");
const RegisterComponent<MeshChangeSort> kMeshChangeSort("MeshChangeSort");

constexpr int kFarthestOrder = 10;

void CollectActive(const Object& parent, std::vector<Ref<Object>>& all) {
  for (const Ref<Object>& child : parent.Children()) {
    // An inactive child hides its whole branch: active objects below it are not collected either.
    if (!child->IsActive()) continue;
    all.push_back(child);
    CollectActive(*child, all);
  }
}

// The depth at which it is sorted; none for what is left alone. A sprite stands where its parent does.
std::optional<float> DepthOf(Drawable& drawable) {
  const Object& object = drawable.Owner();
  // Towers are tested first, so neither their tag nor their kind of drawable matters.
  if (object.Get<MeshChangeSort>() && Contains(object.Name(), "tower")) return object.Position().z;
  if (object.Tag() == "SkillOrBuffEffect") return std::nullopt;
  if (As<Figure>(drawable)) return object.Position().z;
  if (As<WorldSprite>(drawable) && object.Parent()) return object.Parent()->Position().z;
  return std::nullopt;
}

}  // namespace

void ObsThing::OnCreated() { CollectActive(Owner(), obsTrans); }

void UnitsSortC::Step() {
  std::vector<std::pair<float, Drawable*>> byDepth;
  for (const Ref<Drawable>& drawable : Owner().GetAllBelow<Drawable>()) {
    if (const auto depth = DepthOf(*drawable)) byDepth.emplace_back(*depth, drawable.Get());
  }
  // With fewer than two there is nothing to compare, and the present order stays.
  if (byDepth.size() < 2) return;
  std::ranges::stable_sort(byDepth, std::greater(), [](const auto& entry) { return entry.first; });
  int order = kFarthestOrder;
  // Depths of 5, 3 and 1 get the orders 10, 11 and 12, so the nearest has the highest. Equal
  // depths keep the order in which they were found.
  for (const auto& [depth, drawable] : byDepth) drawable->order = order++;
}

void MeshChangeSort::OnCreated() {
  if (const auto drawable = Owner().Get<Drawable>()) drawable->order = SortingOrder;
}

}  // namespace ember
