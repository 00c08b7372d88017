// References to what can be destroyed. Each living thing holds a slot with its id in it; a reference remembers slot
// and id, and reads none once they differ. Slots are reused but never freed, ids never reused, so a reference is a
// plain value that may be kept anywhere and for ever.
#pragma once

#include <compare>
#include <concepts>
#include <cstddef>
#include <functional>

namespace ember {

class Entity;

struct LifeSlot {
  int id = 0;
  Entity* entity = nullptr;
};

// Whatever a Ref can point to.
class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity() { EndLife(); }

  // Never 0 and never used twice in a process; a lower id is older.
  int Id() const { return id_; }
  bool IsAlive() const { return slot_->id == id_; }

 protected:
  Entity();
  // From here on every reference reads none, though the memory may stay.
  void EndLife();

 private:
  template <class>
  friend class Ref;
  int id_;
  LifeSlot* slot_;
};

[[noreturn]] void FailOnNone();

template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U* target) {
    if (target) *this = Ref(target, *target);
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U& target) : Ref(&target, target) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : target_(other.Get()), slot_(other.slot_), id_(other.id_) {}
  // For a target that is an interface of `entity`.
  Ref(T* target, const Entity& entity) : target_(target), slot_(entity.slot_), id_(entity.id_) {}

  explicit operator bool() const { return slot_ && slot_->id == id_; }
  // Both throw when the reference reads none.
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) FailOnNone();
    return *target_;
  }
  // Null for none. The pointer lives no longer than the call that got it.
  T* Get() const { return *this ? target_ : nullptr; }
  // The target's id, also after its end; 0 when there never was one.
  int Id() const { return id_; }

  // Equal when made to the same thing, also after its end. To ask for none, test the reference itself.
  bool operator==(const Ref& other) const { return id_ == other.id_; }
  auto operator<=>(const Ref& other) const { return id_ <=> other.id_; }
  bool operator==(std::nullptr_t) const = delete;

  // The same part of `twin`, which is of the same type as this reference's living target.
  Ref Into(Entity& twin) const {
    const auto offset = reinterpret_cast<const char*>(target_) - reinterpret_cast<const char*>(slot_->entity);
    return Ref(reinterpret_cast<T*>(reinterpret_cast<char*>(&twin) + offset), twin);
  }

 private:
  template <class>
  friend class Ref;
  T* target_ = nullptr;
  const LifeSlot* slot_ = nullptr;
  int id_ = 0;
};

template <class T>
Ref(T*) -> Ref<T>;
template <std::derived_from<Entity> T>
Ref(T&) -> Ref<T>;

}  // namespace ember

template <class T>
struct std::hash<ember::Ref<T>> {
  size_t operator()(const ember::Ref<T>& ref) const { return ref.Id(); }
};
