/*
 * Hands each new entity a slot and the next id, and takes the slot back when its life ends.
 */
#include "engine/object/ref.h"

#include <deque>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"

namespace ember {
namespace {

struct Slots {
  // A deque, because growth at its end leaves the slots where references point to them.
  std::deque<LifeSlot> all;
  std::vector<LifeSlot*> free;
  int lastId = 0;
};

}  // namespace

Entity::Entity() {
  auto& slots = Immortal<Slots>();
  if (slots.free.empty()) slots.free.push_back(&slots.all.emplace_back());
  id_ = ++slots.lastId;
  slot_ = slots.free.back();
  slots.free.pop_back();
  *slot_ = {id_, this};
}

void Entity::EndLife() {
  // Destroy ends a life before the destructor does; without this test the slot would be handed
  // back twice and shared by two entities.
  if (!IsAlive()) return;
  *slot_ = {};
  Immortal<Slots>().free.push_back(slot_);
}

void FailOnNone() { throw Failure("a reference to nothing, or to something destroyed, was used"); }

}  // namespace ember
