// A scene object: a name, a place in the tree and in the world, and components that give it behaviour. Keep a
// Ref<Object>; a pointer or C++ reference lives no longer than the call that got it.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/component.h"
#include "engine/object/component_type.h"
#include "engine/object/ref.h"
#include "engine/object/transform.h"

namespace ember {

// What stays the same when an object gets another parent.
enum class Keep { WorldPlacement, LocalPlacement };
// Whether a search looks at objects that are not active in the scene.
enum class Hidden { Skip, Include };
// Whether a message that no component answers is logged.
enum class Unanswered { Ignore, Log };

class Object final : public Entity, public Transform {
 public:
  // An empty, active object: the last child of `parent`, or at the top level of the scene.
  static Ref<Object> Make(std::string name, Ref<Object> parent = {});
  ~Object() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  // The names from the top level down, joined by "/".
  std::string Path() const;
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag);
  // 0 to 31: one bit of a layer mask.
  int Layer() const { return layer_; }
  void SetLayer(int layer);
  void SetLayerOfSubtree(int layer);

  // The object's own flag.
  bool IsActive() const { return active_; }
  // The own flag and that of every ancestor.
  bool IsActiveInScene() const { return activeInScene_; }
  void SetActive(bool active);
  // From the moment that Destroy is called. Changes to such an object do nothing.
  bool IsDying() const { return dying_; }

  // What lies on a canvas is drawn by it and runs on real frame time; the world runs on game time.
  bool IsOnCanvas() const { return isCanvas_ || (parent_ && parent_->IsOnCanvas()); }
  void MarkAsCanvas() { isCanvas_ = true; }

  Ref<Object> Parent() const { return parent_; }
  // The object becomes the last child. None is the top level of the scene.
  void SetParent(Ref<Object> parent, Keep keep = Keep::WorldPlacement);
  // For OnParentChanged.
  Keep KeptInLastMove() const { return kept_; }
  // True for the object itself too.
  bool IsWithin(const Object& ancestor) const;
  int ChildCount() const { return static_cast<int>(children_.size()); }
  // Throws for an index outside.
  Ref<Object> Child(int index) const;
  // A copy, so the loop over it may destroy and move children.
  std::vector<Ref<Object>> Children() const { return {children_.begin(), children_.end()}; }
  // No copy: for walks that change nothing.
  std::span<Object* const> PeekChildren() const { return children_; }
  // A walk over a large tree mostly waits for memory. This asks for the children and their components all at once.
  void PrefetchChildren() const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void MakeFirstSibling() { SetSiblingIndex(0); }
  void MakeLastSibling() { SetSiblingIndex(INT_MAX); }
  void PlaceAfter(const Object& sibling);

  // Searches by name see hidden objects too, and go depth first, parents before children.
  // A direct child by name, or a path "a/b/c" of them.
  Ref<Object> Child(std::string_view path) const;
  Ref<Object> FindBelow(std::string_view name) const;
  Ref<Object> FindHereOrBelow(std::string_view name) { return name_ == name ? Ref(this) : FindBelow(name); }

  // Its created and enabled callbacks run inside the call.
  template <class T>
  Ref<T> Add() {
    T& component = Attach<T>();
    BringToLife(component);
    return component;
  }
  // T may be a base type or an interface.
  template <class T>
  Ref<T> Get() const {
    for (Component* component : components_) {
      if (T* found = As<T>(*component)) return {found, *component};
    }
    return {};
  }
  template <class T>
  Ref<T> GetOrAdd() {
    const Ref<T> found = Get<T>();
    return found ? found : Add<T>();
  }
  // These three begin at the object itself, whether it is hidden or not.
  template <class T>
  Ref<T> GetBelow(Hidden hidden = Hidden::Skip) const {
    Ref<T> found = Get<T>();
    for (auto child = children_.begin(); !found && child != children_.end(); ++child) {
      if ((*child)->IsSearched(hidden)) found = (*child)->GetBelow<T>(hidden);
    }
    return found;
  }
  template <class T>
  std::vector<Ref<T>> GetAllBelow(Hidden hidden = Hidden::Skip) const {
    std::vector<Ref<T>> found;
    Collect(hidden, found);
    return found;
  }
  template <class T>
  Ref<T> GetAbove() const {
    const Ref<T> found = Get<T>();
    return found || !parent_ ? found : parent_->GetAbove<T>();
  }
  // In the order in which they were added. No copy: for walks that change nothing.
  std::span<Component* const> PeekComponents() const { return components_; }

  // Tells every component of this one object, and answers whether one of them understood.
  bool Send(std::string_view message, Unanswered unanswered = Unanswered::Ignore);
  // Those of all its components.
  void StopRoutines();

  // For whoever builds a whole tree before any callback may run: attach and fill its components, then BringToLife.
  Component& Attach(const ComponentType& type);
  template <class T>
  T& Attach() {
    return static_cast<T&>(Attach(TypeOf<T>()));
  }

 private:
  friend class Transform;
  friend struct Lifecycle;

  explicit Object(std::string name) : name_(std::move(name)) {}
  static void BringToLife(Component& component);
  bool IsSearched(Hidden hidden) const { return hidden == Hidden::Include || activeInScene_; }
  template <class T>
  void Collect(Hidden hidden, std::vector<Ref<T>>& all) const {
    for (Component* component : components_) {
      if (T* found = As<T>(*component)) all.emplace_back(found, *component);
    }
    for (const Object* child : children_) {
      if (child->IsSearched(hidden)) child->Collect(hidden, all);
    }
  }
  std::vector<Object*>& Siblings() const;

  std::string name_;
  std::string tag_;
  int layer_ = 0;
  bool active_ = true;
  bool activeInScene_ = true;
  bool dying_ = false;
  bool isCanvas_ = false;
  Keep kept_ = Keep::LocalPlacement;
  std::vector<Component*> components_;  // owned, as the children are
};

// Runs the created callbacks of all attached components in these trees, then their enabled callbacks.
void BringToLife(const std::vector<Ref<Object>>& roots);

// Acts inside the call, on the whole subtree: it leaves its parent, its routines end, its disabled and destroyed
// callbacks run, and every reference into it reads none. The memory stays to the end of the frame. None does nothing.
void Destroy(Ref<Object> object);
void Destroy(Ref<Component> component);
void DestroyChildren(Object& parent);

}  // namespace ember
