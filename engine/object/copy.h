#pragma once

#include <optional>

#include "engine/object/object.h"

namespace ember {

// Where a new instance goes: {} is the top level of the scene. What is not given stays as the template has it.
struct Placement {
  Ref<Object> parent;
  std::optional<Vec3> position;  // both in the world
  std::optional<Quat> rotation;
};

// Takes the subtree, the own active flags and the components' fields, with references pointing into the copy; no
// handler, routine or tween. The original must be clean: hidden, and itself never filled or shown.
// None when the copy destroyed itself on creation.
Ref<Object> Copy(const Object& original, const Placement& placement = {});

// The last step of making an instance, for a tree that was built under `placement.parent` and has had no callback yet:
// names it as a clone, places it and brings it to life.
Ref<Object> FinishInstance(Ref<Object> root, const Placement& placement);

}  // namespace ember
