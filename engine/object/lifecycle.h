// The inside of engine/object/: who owns the objects, and who calls their components back.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/failure.h"
#include "engine/object/object.h"

namespace ember {

struct Stage {
  std::vector<Object*> roots;                                     // owned
  std::unordered_map<std::string, std::map<int, Object*>> byTag;  // by id, so oldest first
  std::vector<Ref<Component>> awaitingStart;
  std::vector<Ref<Component>> stepping;  // both in the order of steps
  std::vector<Ref<Component>> lateStepping;
  std::vector<std::unique_ptr<Entity>> destroyed;  // freed at the end of the frame
};
Stage& TheStage();

struct Lifecycle {
  using Callback = void (Component::*)();

  static void Call(Component& component, Callback callback) {
    Guarded([&] { return component.Owner().Path(); }, [&] { (component.*callback)(); });
  }
  // All components of a subtree, parents before children. Their memory outlasts whatever a callback destroys.
  static std::vector<Component*> ComponentsOf(const Object& root);
  // Calls those that have been created and are not dying.
  static void Tell(const std::vector<Component*>& components, Callback callback);
  static void TellOfChildren(const Object* parent);

  static void Create(Component& component);
  // Calls enabled or disabled if that is due at this moment.
  static void Reconcile(Component& component);
  // After a change of flag or parent: sets the subtree's states, ends routines, and calls back.
  static void RefreshActive(Object& root);
  static void RunStarts();

  static void Destroy(Object& root);
  static void Destroy(Component& component);

 private:
  static void SetActiveInScene(Object& object, bool active, std::vector<Component*>& concerned);
  static void MarkDying(Object& object);
  static void EndLives(Object& object);
};

}  // namespace ember
