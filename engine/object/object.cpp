/*
 * Keeps the object tree consistent while it changes, and searches it. A parent link and the
 * matching child list change together, through Siblings(), which is the parent's children or the
 * scene's roots. Changes settle the object's fields first and then go to Lifecycle for the
 * callbacks, which may change the tree again. The setters of tag, active flag, parent and sibling
 * order return at once on a dying object.
 */
#include "engine/object/object.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "engine/object/lifecycle.h"
#include "engine/time/routine.h"

namespace ember {
namespace {

constexpr size_t kCacheLine = 64, kUsualComponent = 256;  // bytes

// Never fails, whatever the address.
void Prefetch(const void* memory, size_t bytes = 1) {
  // Counts in integers, since pointer arithmetic is undefined on null or past an object's end. 256
  // bytes give four requests, one per cache line; the default of 1 gives one.
  const auto start = reinterpret_cast<uintptr_t>(memory);
  for (size_t i = 0; i < bytes; i += kCacheLine) __builtin_prefetch(reinterpret_cast<const void*>(start + i));
}

}  // namespace

Ref<Object> Object::Make(std::string name, Ref<Object> parent) {
  auto* object = new Object(std::move(name));
  object->parent_ = parent.Get();
  object->Siblings().push_back(object);
  if (!parent) return object;
  // A child made in the callbacks of a destroy goes with its parent and hears of nothing.
  object->dying_ = parent->dying_;
  // The new object's own flag is on, so its scene state is simply the parent's.
  object->activeInScene_ = parent->activeInScene_;
  Lifecycle::TellOfChildren(parent.Get());
  return object;
}

// Frees memory and calls nobody back; Lifecycle::Destroy has done that before the object gets
// here.
Object::~Object() {
  for (Component* component : components_) delete component;
  for (Object* child : children_) delete child;
}

std::string Object::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

void Object::SetTag(std::string tag) {
  if (dying_) return;
  // The old entry is found by the old tag, so it must go before `tag_` is overwritten. An empty
  // tag has no entry.
  if (!tag_.empty()) TheStage().byTag[tag_].erase(Id());
  tag_ = std::move(tag);
  if (!tag_.empty()) TheStage().byTag[tag_].emplace(Id(), this);
  ForgetWorldPlacement();  // whoever keeps rows of places keeps tag and layer beside them
}

void Object::SetLayer(int layer) {
  if (layer < 0 || layer > 31) Fail("there is no layer {}", layer);
  layer_ = layer;
  ForgetWorldPlacement();
}

void Object::SetLayerOfSubtree(int layer) {
  SetLayer(layer);
  for (Object* child : children_) child->SetLayerOfSubtree(layer);
}

// Under a hidden parent the own flag changes but the scene state does not, so no component is
// enabled or disabled; the parent's components are still told.
void Object::SetActive(bool active) {
  if (dying_ || std::exchange(active_, active) == active) return;
  Lifecycle::RefreshActive(*this);
  Lifecycle::TellOfChildren(parent_);
}

std::vector<Object*>& Object::Siblings() const { return parent_ ? parent_->children_ : TheStage().roots; }

void Object::SetParent(Ref<Object> parent, Keep keep) {
  if (dying_ || (parent && parent->dying_)) return;
  if (parent && parent->IsWithin(*this)) Fail("{} cannot become a child of {}", Path(), parent->Path());
  // The same parent only means a new place at the end, without OnParentChanged.
  if (parent.Get() == parent_) return MakeLastSibling();
  const Vec3 position = Position(), scale = Scale();
  const Quat rotation = Rotation();
  std::erase(Siblings(), this);
  const Object* former = std::exchange(parent_, parent.Get());
  Siblings().push_back(this);
  ForgetWorldPlacement();
  // Stored before the callbacks, because OnParentChanged may ask for it.
  kept_ = keep;
  if (keep == Keep::WorldPlacement) SetWorldPlacement(position, rotation, scale);

  Lifecycle::RefreshActive(*this);
  Lifecycle::Tell(Lifecycle::ComponentsOf(*this), &Component::OnParentChanged);
  Lifecycle::TellOfChildren(former);
  Lifecycle::TellOfChildren(parent_);
}

bool Object::IsWithin(const Object& ancestor) const {
  return this == &ancestor || (parent_ && parent_->IsWithin(ancestor));
}

Ref<Object> Object::Child(int index) const {
  if (index < 0 || index >= ChildCount()) Fail("{} has no child number {}", Path(), index);
  return children_[index];
}

// Each pass asks for what the next one reads: the child objects, then their arrays, then the
// components those arrays point to. In one pass the walk would wait at every step.
void Object::PrefetchChildren() const {
  for (const Object* child : children_) Prefetch(child, sizeof(Object));
  for (const Object* child : children_) {
    Prefetch(child->components_.data());
    Prefetch(child->children_.data());
  }
  for (const Object* child : children_) {
    if (!child->active_) continue;
    for (const Component* component : child->components_) Prefetch(component, kUsualComponent);
  }
}

int Object::SiblingIndex() const { return static_cast<int>(std::ranges::find(Siblings(), this) - Siblings().begin()); }

void Object::SetSiblingIndex(int index) {
  if (dying_) return;
  auto& siblings = Siblings();
  std::erase(siblings, this);
  // The range is that of the list without this object. With four siblings, INT_MAX is clamped to
  // 3, the end of the remaining three; a negative index becomes 0.
  siblings.insert(siblings.begin() + std::clamp<ptrdiff_t>(index, 0, std::ssize(siblings)), this);
  Lifecycle::TellOfChildren(parent_);
}

// Both must have the same parent, since the index is used in this object's own list. In A B C D,
// putting D after A gives index 1: A D B C. Putting A after C keeps index 2, as C moves down to 1
// once A is taken out: B C A D.
void Object::PlaceAfter(const Object& sibling) {
  const int index = sibling.SiblingIndex();
  SetSiblingIndex(SiblingIndex() > index ? index + 1 : index);
}

// Follows the first child of each name and does not go back: if two children are called "a" and
// only the second has a "b", "a/b" finds none.
Ref<Object> Object::Child(std::string_view path) const {
  const size_t slash = path.find('/');
  const auto child = std::ranges::find(children_, path.substr(0, slash), &Object::name_);
  if (child == children_.end()) return {};
  return slash == path.npos ? Ref(*child) : (*child)->Child(path.substr(slash + 1));
}

Ref<Object> Object::FindBelow(std::string_view name) const {
  for (Object* child : children_) {
    if (const Ref<Object> found = child->FindHereOrBelow(name)) return found;
  }
  return {};
}

bool Object::Send(std::string_view message, Unanswered unanswered) {
  bool answered = false;
  // A copy, because a handler may add or destroy components; those whose life has ended are
  // skipped. The answer of one does not keep the message from the rest.
  for (Component* component : std::vector(components_)) {
    if (!component->IsAlive()) continue;
    const bool ended = Guarded([&] { return Path(); }, [&] { answered |= component->OnMessage(message); });
    answered |= !ended;
  }
  if (!answered && unanswered == Unanswered::Log) LogError("{}: nobody answers the message {}", Path(), message);
  return answered;
}

void Object::StopRoutines() { StopRoutinesOf(components_); }

Component& Object::Attach(const ComponentType& type) {
  Component& component = *components_.emplace_back(type.make().release());
  component.owner_ = this;
  component.type_ = &type;
  if (type.hearsMoves && !dying_) moveListeners_.push_back(&component);
  // On an object whose life is over, the component ends at once and references to it read none;
  // the object still owns and frees it.
  if (!IsAlive()) component.EndLife();
  return component;
}

}  // namespace ember
