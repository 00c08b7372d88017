// What the engine knows of a component's type without knowing the type: how to make and copy one, when it steps, and
// which other types it also is.
#pragma once

#include <climits>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/fields.h"
#include "engine/object/component.h"

namespace ember {

// From the id of each object and component of an original to its copy.
using Twins = std::unordered_map<int, Entity*>;
// Finds the object that a value in a template names, or throws.
using ObjectFinder = std::function<Ref<Object>(std::string_view name)>;

struct ComponentType {
  int order = INT_MAX;
  bool steps = false;
  bool lateSteps = false;
  bool hearsMoves = false;
  std::unique_ptr<Component> (*make)() = nullptr;
  void (*copyFields)(Component& from, Component& to, const Twins&) = nullptr;

  // Of registered types only. setField answers whether there is such a field, and throws when the text does not fit.
  std::string name;
  bool (*setField)(Component&, std::string_view field, std::string_view text, const ObjectFinder&) = nullptr;

  // By the number of another type: where that one lies inside this one. Each entry is asked of dynamic_cast once.
  static constexpr int kNotAsked = INT_MIN;
  static constexpr int kUnrelated = INT_MAX;
  mutable std::vector<int> offsets;
};

size_t NextTypeNumber();

// The component as a T, which may be its own type, a base or an interface; null when it is none.
template <class T>
T* As(Component& component) {
  static const size_t number = NextTypeNumber();
  std::vector<int>& offsets = component.Type().offsets;
  char* const start = reinterpret_cast<char*>(&component);
  if (offsets.size() <= number) offsets.resize(number + 1, ComponentType::kNotAsked);
  int& offset = offsets[number];
  if (offset == ComponentType::kNotAsked) {
    T* const found = dynamic_cast<T*>(&component);
    offset = found ? static_cast<int>(reinterpret_cast<char*>(found) - start) : ComponentType::kUnrelated;
  }
  return offset == ComponentType::kUnrelated ? nullptr : reinterpret_cast<T*>(start + offset);
}

// Makes the references inside a copied value point into the copy.
template <class T>
void PointIntoCopy(T& value, const Twins& twins) {
  if constexpr (kIsKindOf<T, Ref>) {
    if (const auto twin = twins.find(value.Id()); twin != twins.end()) value = value.Into(*twin->second);
  } else if constexpr (IsList<T> && !std::is_same_v<T, std::vector<bool>>) {
    for (auto& entry : value) PointIntoCopy(entry, twins);
  } else if constexpr (HasFields<T>) {
    VisitFields(value, [&](std::string_view, auto& field) { PointIntoCopy(field, twins); });
  }
}

template <class T>
void CopyFields(Component& from, Component& to, const Twins& twins) {
  if constexpr (HasFields<T>) {
    std::vector<void*> sources;
    VisitFields(static_cast<T&>(from), [&](std::string_view, auto& field) { sources.push_back(&field); });
    VisitFields(static_cast<T&>(to), [&, next = sources.begin()]<class F>(std::string_view, F& field) mutable {
      field = *static_cast<F*>(*next++);
      PointIntoCopy(field, twins);
    });
  }
}

template <class T>
ComponentType& TypeOf() {
  static ComponentType* const type = [] {
    using Inherited = void (Component::*)();
    auto* made = new ComponentType;
    if constexpr (requires { T::kOrder; }) made->order = T::kOrder;
    made->steps = !std::is_same_v<decltype(&T::Step), Inherited>;
    made->lateSteps = !std::is_same_v<decltype(&T::LateStep), Inherited>;
    made->hearsMoves = !std::is_same_v<decltype(&T::OnMoved), Inherited>;
    made->make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    made->copyFields = &CopyFields<T>;
    return made;
  }();
  return *type;
}

}  // namespace ember
