/*
 * Duplicates a subtree in two passes, then brings it to life. Copier::Build makes the objects and
 * components and notes in `twins` which new one belongs to which old id. copyFields runs only
 * after that, when even a reference to a later sibling has its twin. FinishInstance comes last, so
 * created callbacks meet a tree that is filled and placed.
 */
#include "engine/object/copy.h"

#include <utility>

namespace ember {
namespace {

struct Copier {
  Twins twins;
  std::vector<std::pair<Component*, Component*>> components;

  Ref<Object> Build(const Object& original, Ref<Object> parent) {
    const Ref<Object> copy = Object::Make(original.Name(), parent);
    copy->SetTag(original.Tag());
    copy->SetLayer(original.Layer());
    // Set before the children are built, because Make hands the scene state down from the parent.
    copy->SetActive(original.IsActive());
    copy->SetLocalPosition(original.LocalPosition());
    copy->SetLocalAngles(original.LocalAngles());
    copy->SetLocalScale(original.LocalScale());
    twins[original.Id()] = copy.Get();
    for (Component* component : original.PeekComponents()) {
      Component& twin = copy->Attach(component->Type());
      twin.SetEnabled(component->IsEnabled());
      twins[component->Id()] = &twin;
      components.emplace_back(component, &twin);
    }
    for (const Object* child : original.PeekChildren()) Build(*child, copy);
    return copy;
  }
};

}  // namespace

Ref<Object> Copy(const Object& original, const Placement& placement) {
  Copier copier;
  // Built directly under a parent inside the original, the copy would join a child list that Build
  // still has to walk, so it is made at the top level and moved afterwards.
  const bool intoItself = placement.parent && placement.parent->IsWithin(original);
  const Ref<Object> copy = copier.Build(original, intoItself ? nullptr : placement.parent);
  if (intoItself) copy->SetParent(placement.parent, Keep::LocalPlacement);
  for (const auto& [from, to] : copier.components) from->Type().copyFields(*from, *to, copier.twins);
  return FinishInstance(copy, placement);
}

Ref<Object> FinishInstance(Ref<Object> root, const Placement& placement) {
  root->SetName(root->Name() + "(Clone)");
  if (placement.position) root->SetPosition(*placement.position);
  if (placement.rotation) root->SetRotation(*placement.rotation);
  BringToLife({root});
  return root;
}

}  // namespace ember
