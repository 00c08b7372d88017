// The inside of colliders: one plain row for each that is running, in order of age. A move only notes the collider;
// its row is brought up to date before the next query, so hundreds of queries in a frame read nothing but rows.
#pragma once

#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/space/queries.h"

namespace ember {

struct ColliderRow {
  std::pair<int, int> age;  // the ids of object and collider
  int tag = 0;
  int layer = 0;
  bool shown = false;  // false only from the hiding of its object to its own disabled callback
  bool trigger = false;
  bool body = false;
  Vec3 reach{0};
  Hull hull;
  ColliderHit hit;
  int stay = 0;                  // a new number each time that the collider is enabled
  std::optional<Vec3> wayStart;  // of the hull's center in this frame
};

class ColliderRows {
 public:
  static ColliderRows& Get();

  void Add(Collider& collider);
  void Remove(const Collider& collider);
  void NoteChange(Collider& collider);
  // Null when the collider is not running.
  ColliderRow* RowOf(const Collider& collider);
  // Up to date. Valid until a collider is enabled or disabled.
  std::span<ColliderRow> Current();
  int TagNumber(std::string_view tag);

 private:
  std::vector<ColliderRow>::iterator PlaceOf(const Collider& collider);
  void Refresh(ColliderRow& row, const Collider& collider);

  std::vector<ColliderRow> rows_;
  std::vector<Ref<Collider>> changed_;
  std::vector<std::string> tags_;
  int lastStay_ = 0;
};

}  // namespace ember
