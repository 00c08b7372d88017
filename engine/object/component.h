// A component is one behaviour of a scene object. It overrides, in public, only the callbacks that it needs; each is
// guarded, so one that throws is logged with the object's path and the frame goes on.
//
// A type may also have
//   static constexpr int kOrder = 10;         its place among starts and steps: lower first, all before the unplaced
//   EMBER_FIELDS(a, b)                        the values that templates set and copies take
// and becomes known to templates by a RegisterComponent (engine/object/types.h).
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"
#include "engine/object/ref.h"

namespace ember {

class Object;
class Routine;
class RunningRoutine;
struct ComponentType;

class Component : public Entity {
 public:
  // Once, for hidden objects too, when the whole scene, template or copy stands.
  virtual void OnCreated() {}
  // These two alternate, inside the call that changes the component's flag or the object's active state.
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Once, in the frame's starts, before the first step.
  virtual void OnStart() {}
  virtual void Step() {}
  virtual void LateStep() {}
  // References still read here.
  virtual void OnDestroyed() {}
  // Answers whether the message meant something to it. Disabled components hear messages too.
  virtual bool OnMessage(std::string_view /*name*/) { return false; }
  // The object's placement in the world has changed for the first time since it was last read. Only take note here.
  virtual void OnMoved() {}
  // The object, or one of its ancestors, has another parent.
  virtual void OnParentChanged() {}
  // A child came, went, changed its place among its siblings or its own active flag.
  virtual void OnChildrenChanged() {}

  // Valid to the end of the frame in which the object is destroyed. Not yet there in a constructor.
  Object& Owner() const { return *owner_; }
  const ComponentType& Type() const { return *type_; }

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Between its enabled and its disabled callback: enabled, on an object that is active in the scene.
  bool IsRunning() const { return running_; }

  // Runs it at once up to its first wait (engine/time/routine.h). Nothing runs on an object that is not active.
  Ref<RunningRoutine> StartRoutine(Routine routine);
  void StopRoutines();

 private:
  friend class Object;
  friend struct Lifecycle;

  Object* owner_ = nullptr;
  const ComponentType* type_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool running_ = false;
  bool started_ = false;
  bool dying_ = false;
};

}  // namespace ember
