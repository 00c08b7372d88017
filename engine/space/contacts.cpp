// Once a frame: which colliders have begun to touch? Each is taken with the whole way that it has moved. Sorted along
// x, only neighbours in that order can meet; the pairs that still touch at the end are kept for the next frame, so
// that a touch is told once. All contacts are found before the first is told, since listeners change the scene.
#include <algorithm>
#include <tuple>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/space/collider_rows.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

struct Sweep {
  Vec3 min;
  Vec3 max;
  const ColliderRow* row;
};

struct Contact {
  float moment;  // in the frame, 0 to 1
  std::pair<int, int> olderAge, youngerAge;
  Ref<Collider> older, younger;

  bool operator<(const Contact& o) const {
    return std::tie(moment, olderAge, youngerAge) < std::tie(o.moment, o.olderAge, o.youngerAge);
  }
};

Vec3 StartOf(const ColliderRow& row) { return row.wayStart.value_or(row.hull.center); }

bool MayMeet(const Sweep& a, const Sweep& b) {
  if (a.max.z < b.min.z || b.max.z < a.min.z || a.max.y < b.min.y || b.max.y < a.min.y) return false;
  return (a.row->trigger || b.row->trigger) && (a.row->body || b.row->body) &&
         (Layers().MetBy(a.row->layer) & MaskOf(b.row->layer)) && a.row->age.first != b.row->age.first;
}

class ContactFinder {
 public:
  std::vector<Contact> Find(std::span<ColliderRow> rows) {
    begun_.clear();
    touched_.swap(touching_);
    touching_.clear();
    if (std::ranges::any_of(rows, &ColliderRow::trigger)) TestNeighbours(rows);
    for (ColliderRow& row : rows) row.wayStart = row.hull.center;
    std::ranges::sort(touching_);
    std::sort(begun_.begin(), begun_.end());
    return begun_;
  }

 private:
  void TestNeighbours(std::span<const ColliderRow> rows) {
    sweeps_.clear();
    for (const ColliderRow& row : rows) {
      const Vec3 start = StartOf(row), end = row.hull.center;
      const Sweep sweep{glm::min(start, end) - row.reach, glm::max(start, end) + row.reach, &row};
      if (sweep.min.x <= sweep.max.x) sweeps_.push_back(sweep);  // a place that is no number would upset the sort
    }
    std::ranges::sort(sweeps_, [](const Sweep& a, const Sweep& b) { return a.min.x < b.min.x; });
    const Sweep* const end = sweeps_.data() + sweeps_.size();
    for (const Sweep* a = sweeps_.data(); a != end; ++a) {
      for (const Sweep* b = a + 1; b != end && b->min.x <= a->max.x; ++b) {
        if (MayMeet(*a, *b)) a->row->age < b->row->age ? Test(*a->row, *b->row) : Test(*b->row, *a->row);
      }
    }
  }

  void Test(const ColliderRow& older, const ColliderRow& younger) {
    const std::pair pair(older.stay, younger.stay);
    const bool touchesNow = Touch(older.hull, younger.hull);
    if (touchesNow) touching_.push_back(pair);
    if (std::ranges::binary_search(touched_, pair)) return;
    // Seen from the older one, only the younger has moved.
    const Vec3 way = (younger.hull.center - StartOf(younger)) - (older.hull.center - StartOf(older));
    Hull moving = younger.hull;
    moving.center -= way;
    const std::optional<float> moment = FirstTouch(moving, way, older.hull);
    if (!moment && !touchesNow) return;
    begun_.push_back({moment.value_or(1), older.age, younger.age, older.hit.collider, younger.hit.collider});
  }

  std::vector<Sweep> sweeps_;
  std::vector<Contact> begun_;
  std::vector<std::pair<int, int>> touching_, touched_;  // stays, sorted: of this frame and of the last
};

// An object's listeners all hear, also when the first switches the collider off; a destroy ends it.
void Tell(const Ref<Collider>& own, const Ref<Collider>& other) {
  if (!own) return;
  const Object& object = own->Owner();
  const auto components = object.PeekComponents();
  for (Component* component : std::vector(components.begin(), components.end())) {
    ContactListener* listener = As<ContactListener>(*component);
    if (!listener || !component->IsAlive() || !other) continue;
    Guarded([&] { return object.Path(); }, [&] { listener->OnContact(*other); });
  }
}

void TellContacts() {
  for (const Contact& contact : Immortal<ContactFinder>().Find(ColliderRows::Get().Current())) {
    if (!contact.older || !contact.younger || !contact.older->IsRunning() || !contact.younger->IsRunning()) continue;
    Tell(contact.older, contact.younger);
    Tell(contact.younger, contact.older);
  }
}

const FrameWork kContacts(Phase::Contacts, &TellContacts);

}  // namespace
}  // namespace ember
