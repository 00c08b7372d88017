// Showing, hiding and destroying all go the same way: first the flags of the whole subtree change, then its routines
// end, then its components are called back. A callback may change anything, so before each call we look again.
#include "engine/object/lifecycle.h"

#include <algorithm>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/time/frame.h"
#include "engine/time/routine.h"

namespace ember {
namespace {

// By the type's order first, then older before younger: order 0 with id 9 comes before order 1
// with id 3. Both references must be alive, since -> throws on none.
bool StepsEarlier(const Ref<Component>& a, const Ref<Component>& b) {
  return std::pair(a->Type().order, a.Id()) < std::pair(b->Type().order, b.Id());
}

void DropDead(std::vector<Ref<Component>>& components) {
  std::erase_if(components, [](const Ref<Component>& component) { return !component; });
}

// Merges newly started components into a step list that is already sorted. `started` must arrive
// in StepsEarlier order, as RunStarts delivers it, because inplace_merge only joins two sorted
// runs. The dead are dropped from both first, since the comparison dereferences them.
void Enlist(std::vector<Ref<Component>>& list, std::vector<Ref<Component>> started, bool ComponentType::* wanted) {
  std::erase_if(started, [&](const Ref<Component>& component) { return !component || !(component->Type().*wanted); });
  if (started.empty()) return;
  DropDead(list);
  const auto added = list.insert(list.end(), started.begin(), started.end());
  std::inplace_merge(list.begin(), added, list.end(), StepsEarlier);
}

// Only starts change the lists, so they stand still during this walk.
void StepAll(const std::vector<Ref<Component>>& components, Lifecycle::Callback step) {
  for (const Ref<Component>& component : components) {
    if (component && component->IsRunning()) Lifecycle::Call(*component, step);
  }
}

void FreeDestroyed() {
  // A destructor may destroy more.
  while (!TheStage().destroyed.empty()) std::exchange(TheStage().destroyed, {}).clear();
}

const FrameWork kStarts(Phase::Starts, &Lifecycle::RunStarts);
const FrameWork kSteps(Phase::Steps, [] { StepAll(TheStage().stepping, &Component::Step); });
const FrameWork kLateSteps(Phase::LateSteps, [] { StepAll(TheStage().lateStepping, &Component::LateStep); });
const FrameWork kFreeing(Phase::Freeing, &FreeDestroyed);

}  // namespace

Stage& TheStage() { return Immortal<Stage>(); }

std::vector<Component*> Lifecycle::ComponentsOf(const Object& root) {
  std::vector<Component*> all;
  const auto gather = [&](const auto& self, const Object& object) -> void {
    all.insert(all.end(), object.components_.begin(), object.components_.end());
    for (const Object* child : object.children_) self(self, *child);
  };
  gather(gather, root);
  return all;
}

// Raw pointers are enough here: destroyed components stay in memory until the frame's freeing, and
// their flags are read again before each call.
void Lifecycle::Tell(const std::vector<Component*>& components, Callback callback) {
  for (Component* component : components) {
    if (component->created_ && !component->dying_) Call(*component, callback);
  }
}

void Lifecycle::TellOfChildren(const Object* parent) {
  // Works on a copy, because a callback may attach or destroy components of this parent.
  if (parent) Tell(std::vector(parent->components_), &Component::OnChildrenChanged);
}

void Lifecycle::Create(Component& component) {
  // The exchange stands last, so a dying component is not marked as created. The flag is set
  // before the call, so a nested Create cannot call OnCreated again.
  if (component.dying_ || component.Owner().dying_ || std::exchange(component.created_, true)) return;
  Call(component, &Component::OnCreated);
}

// Compares what the component should be with `running_` and calls back only on a difference.
// `running_` changes before the call, so a component that disables itself inside OnEnabled gets
// its OnDisabled nested in that call, and the two stay in alternation.
void Lifecycle::Reconcile(Component& component) {
  const bool due = component.created_ && component.enabled_ && !component.dying_ && component.Owner().activeInScene_;
  if (std::exchange(component.running_, due) == due) return;
  // Turning off and on again before the first start queues a component twice; RunStarts skips the
  // second entry through `started_`.
  if (due && !component.started_) TheStage().awaitingStart.push_back(component);
  Call(component, due ? &Component::OnEnabled : &Component::OnDisabled);
}

void Lifecycle::SetActiveInScene(Object& object, bool active, std::vector<Component*>& concerned) {
  // An unchanged state ends the descent. When a parent is shown, a child whose own flag is off
  // stays false, and nothing below it is visited or called.
  if (std::exchange(object.activeInScene_, active) == active) return;
  concerned.insert(concerned.end(), object.components_.begin(), object.components_.end());
  for (Object* child : object.children_) SetActiveInScene(*child, active && child->active_, concerned);
}

void Lifecycle::RefreshActive(Object& root) {
  const bool active = root.active_ && (!root.parent_ || root.parent_->activeInScene_);
  std::vector<Component*> concerned;
  SetActiveInScene(root, active, concerned);
  if (!concerned.empty()) root.ForgetWorldPlacement();  // rows of places must know before the first callback
  if (!active) StopRoutinesOf(concerned);
  for (Component* component : concerned) Reconcile(*component);
}

// Repeats until the queue is empty, so what an OnStart creates is started in this same run. Each
// round takes the queue away first, because callbacks append to it.
void Lifecycle::RunStarts() {
  Stage& stage = TheStage();
  while (!stage.awaitingStart.empty()) {
    auto waiting = std::exchange(stage.awaitingStart, {});
    DropDead(waiting);
    std::ranges::sort(waiting, StepsEarlier);
    std::vector<Ref<Component>> started;
    for (const Ref<Component>& component : waiting) {
      // Order matters: a component that is not running keeps `started_` false, and Reconcile
      // queues it again when it is next enabled.
      if (!component || !component->running_ || std::exchange(component->started_, true)) continue;
      started.push_back(component);
      Call(*component, &Component::OnStart);
    }
    Enlist(stage.stepping, started, &ComponentType::steps);
    Enlist(stage.lateStepping, started, &ComponentType::lateSteps);
  }
}

// Marks the whole subtree before any callback, so that setters called from one find the object
// dying, and Reconcile finds every component due to be disabled.
void Lifecycle::MarkDying(Object& object) {
  object.dying_ = true;
  object.activeInScene_ = false;
  for (Object* child : object.children_) MarkDying(*child);
}

// Takes the subtree out of the tag table and makes references to it read none. Runs after the last
// callback, which may still need those references.
void Lifecycle::EndLives(Object& object) {
  if (!object.tag_.empty()) TheStage().byTag[object.tag_].erase(object.Id());
  object.EndLife();
  object.moveListeners_.clear();
  for (Component* component : object.components_) component->EndLife();
  for (Object* child : object.children_) EndLives(*child);
}

void Lifecycle::Destroy(Object& root) {
  if (root.dying_) return;
  // Read while the parent still counts, and written back once it is gone, so the callbacks find
  // the object where it stood in the world.
  const Vec3 position = root.Position(), scale = root.Scale();
  const Quat rotation = root.Rotation();
  MarkDying(root);
  // Must come before `parent_` is cleared, because Siblings() picks the list by it.
  std::erase(root.Siblings(), &root);
  const Object* parent = std::exchange(root.parent_, nullptr);
  root.ForgetWorldPlacement();
  root.SetWorldPlacement(position, rotation, scale);

  auto components = ComponentsOf(root);
  // Marks each component and leaves out those already dying, so none is told of its end twice.
  std::erase_if(components, [](Component* component) { return std::exchange(component->dying_, true); });
  StopRoutinesOf(components);
  TellOfChildren(parent);
  for (Component* component : components) Reconcile(*component);
  for (Component* component : components) {
    if (component->created_) Call(*component, &Component::OnDestroyed);
  }
  EndLives(root);
  // Only the root is queued; its destructor deletes the components and children.
  TheStage().destroyed.emplace_back(&root);
}

void Lifecycle::Destroy(Component& component) {
  Object& owner = component.Owner();
  if (owner.dying_ || std::exchange(component.dying_, true)) return;
  // The object gives up ownership here. If the component stayed in the list, ~Object would delete
  // it as well as the `destroyed` queue.
  std::erase(owner.components_, &component);
  std::erase(owner.moveListeners_, &component);
  component.StopRoutines();
  Reconcile(component);
  if (component.created_) Call(component, &Component::OnDestroyed);
  component.EndLife();
  TheStage().destroyed.emplace_back(&component);
}

// Before the component is created this only stores the flag, which lets a tree be prepared without
// callbacks.
void Component::SetEnabled(bool enabled) {
  if (dying_) return;
  enabled_ = enabled;
  Lifecycle::Reconcile(*this);
}

void Object::BringToLife(Component& component) {
  Lifecycle::Create(component);
  Lifecycle::Reconcile(component);
}

void BringToLife(const std::vector<Ref<Object>>& roots) {
  std::vector<Component*> all;
  for (const Ref<Object>& root : roots) {
    if (root) std::ranges::copy(Lifecycle::ComponentsOf(*root), std::back_inserter(all));
  }
  // Two loops, so that an OnEnabled can count on the other components of all these trees having
  // been created. Each loop checks the flags afresh, as an earlier callback may have destroyed a
  // later component.
  for (Component* component : all) Lifecycle::Create(*component);
  for (Component* component : all) Lifecycle::Reconcile(*component);
  for (const Ref<Object>& root : roots) {
    if (root) Lifecycle::TellOfChildren(root->Parent().Get());
  }
}

void Destroy(Ref<Object> object) {
  if (object) Lifecycle::Destroy(*object);
}

void Destroy(Ref<Component> component) {
  if (component) Lifecycle::Destroy(*component);
}

void DestroyChildren(Object& parent) {
  // Children() is a copy of references, so the loop survives the list shrinking, and a child that
  // a callback has already destroyed reads none and is passed over.
  for (const Ref<Object>& child : parent.Children()) Destroy(child);
}

}  // namespace ember
