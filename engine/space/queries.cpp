/*
 * Answers overlap and ray questions by walking over all collider rows. ForEachRow applies the
 * filter first, so the geometry is tested only for rows that pass it. NearestHit takes the front
 * of AllHits, so both settle ties alike, at the cost of testing and sorting everything. HitOn
 * looks at a single row and takes no filter.
 */
#include "engine/space/queries.h"

#include <algorithm>

#include "engine/space/collider_rows.h"

namespace ember {
namespace {

template <class Visit>
void ForEachRow(const ColliderFilter& filter, Visit visit) {
  ColliderRows& rows = ColliderRows::Get();
  const bool anyTag = filter.tag.empty();
  const int tag = rows.TagNumber(filter.tag);
  for (const ColliderRow& row : rows.Current()) {
    const bool wanted = row.shown && (anyTag || row.tag == tag) && (filter.layers & MaskOf(row.layer));
    if (wanted && !(filter.skipTriggers && row.trigger)) visit(row);
  }
}

// Most rows are far outside the sphere or have their center in it, and need no exact test.
bool TouchesSphere(const ColliderRow& row, const Hull& sphere) {
  const float x = row.hull.center.x - sphere.center.x;
  const float y = row.hull.center.y - sphere.center.y;
  const float z = row.hull.center.z - sphere.center.z;
  // Height is not compared here, so a row far above or below goes on to the next line.
  if (std::abs(x) > row.reach.x + sphere.radius || std::abs(z) > row.reach.z + sphere.radius) return false;
  // A hull holds its own center, so a center within the radius proves contact: at offset (1, 1, 1)
  // and radius 2, 3 <= 4 and Touch is not called.
  return x * x + y * y + z * z <= sphere.radius * sphere.radius || Touch(sphere, row.hull);
}

std::optional<RayHit> HitOnRow(const ColliderRow& row, const Ray& ray, float length) {
  const std::optional<float> distance = Entry(ray, length, row.hull);
  if (!distance) return {};
  return RayHit{row.hit, ray.At(*distance), *distance};
}

}  // namespace

void FindOverlaps(Vec3 center, float radius, const ColliderFilter& filter, std::vector<ColliderHit>& found) {
  found.clear();
  const Hull sphere = Hull::Sphere(center, radius);
  ForEachRow(filter, [&](const ColliderRow& row) {
    if (TouchesSphere(row, sphere)) found.push_back(row.hit);
  });
}

std::vector<ColliderHit> FindOverlaps(Vec3 center, float radius, const ColliderFilter& filter) {
  std::vector<ColliderHit> found;
  FindOverlaps(center, radius, filter, found);
  return found;
}

std::optional<RayHit> NearestHit(const Ray& ray, float length, const ColliderFilter& filter) {
  const std::vector<RayHit> hits = AllHits(ray, length, filter);
  if (hits.empty()) return {};
  return hits.front();
}

std::vector<RayHit> AllHits(const Ray& ray, float length, const ColliderFilter& filter) {
  std::vector<RayHit> hits;
  ForEachRow(filter, [&](const ColliderRow& row) {
    if (const auto hit = HitOnRow(row, ray, length)) hits.push_back(*hit);
  });
  // Stable, so that equally distant hits stay in the order of the rows.
  std::ranges::stable_sort(hits, {}, &RayHit::distance);
  return hits;
}

std::optional<RayHit> HitOn(const Collider& collider, const Ray& ray, float length) {
  ColliderRows& rows = ColliderRows::Get();
  // Comes before RowOf, as it comes before the walk in ForEachRow; the returned rows are not
  // needed here.
  rows.Current();
  const ColliderRow* row = rows.RowOf(collider);
  return row && row->shown ? HitOnRow(*row, ray, length) : std::nullopt;
}

}  // namespace ember
