/*
 * Holds the rows sorted by age, so that a binary search finds a collider's row. Changes gather in
 * a list, and Current works it off before it hands out the rows.
 */
#include "engine/space/collider_rows.h"

#include <algorithm>

#include "engine/base/immortal.h"

namespace ember {
namespace {

std::pair<int, int> AgeOf(const Collider& collider) { return {collider.Owner().Id(), collider.Id()}; }

}  // namespace

ColliderRows& ColliderRows::Get() { return Immortal<ColliderRows>(); }

void ColliderRows::Add(Collider& collider) {
  // The fresh stay number makes contacts from before a disabling count as new.
  rows_.insert(PlaceOf(collider), {.age = AgeOf(collider), .hit = {collider}, .stay = ++lastStay_});
  NoteChange(collider);
}

void ColliderRows::Remove(const Collider& collider) {
  // Without a row of its own, PlaceOf points at another collider's row or the end, which must not
  // be erased.
  if (RowOf(collider)) rows_.erase(PlaceOf(collider));
}

void ColliderRows::NoteChange(Collider& collider) {
  // The flag is set only for a running collider, and lets it into the list once however often it
  // changes.
  if (collider.IsRunning() && !std::exchange(collider.stale_, true)) changed_.push_back(collider);
}

ColliderRow* ColliderRows::RowOf(const Collider& collider) {
  const auto place = PlaceOf(collider);
  // With rows (3,7) and (5,2), a search for (4,1) lands on (5,2); the differing age gives null.
  return place != rows_.end() && place->age == AgeOf(collider) ? &*place : nullptr;
}

std::span<ColliderRow> ColliderRows::Current() {
  for (const Ref<Collider>& collider : changed_) {
    if (!collider) continue;
    // Cleared even without a row, or a collider disabled meanwhile could never be noted again.
    collider->stale_ = false;
    if (ColliderRow* row = RowOf(*collider)) Refresh(*row, *collider);
  }
  changed_.clear();
  return rows_;
}

int ColliderRows::TagNumber(std::string_view tag) {
  const int number = static_cast<int>(std::ranges::find(tags_, tag) - tags_.begin());
  // An unknown tag is found at the end, so its number equals the old size and becomes its index.
  if (number == std::ssize(tags_)) tags_.emplace_back(tag);
  return number;
}

std::vector<ColliderRow>::iterator ColliderRows::PlaceOf(const Collider& collider) {
  return std::ranges::lower_bound(rows_, AgeOf(collider), {}, &ColliderRow::age);
}

// Leaves age, stay and wayStart alone: contacts need the start of the way after the hull has moved
// on.
void ColliderRows::Refresh(ColliderRow& row, const Collider& collider) {
  const Object& object = collider.Owner();
  row.tag = TagNumber(object.Tag());
  row.layer = object.Layer();
  row.shown = object.IsActiveInScene();
  row.trigger = collider.trigger_;
  row.body = collider.body_;
  row.hull = collider.InWorld();
  row.reach = row.hull.Reach();
  row.hit.subject = collider.subject_;
  row.hit.place = object.Position();
}

}  // namespace ember
