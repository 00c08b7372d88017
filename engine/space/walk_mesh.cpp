/*
 * Keeps a Detour mesh in step with two lists of patches, and finds points and paths on it. Lay
 * compares the new lists with the present ones and bakes only the tiles under patches that came or
 * went. FindPath snaps both ends to polygons with SpotNear, gets a chain of polygons from
 * FindCorridor, and pulls it tight into corners. All searches share the nodes of one query object,
 * so they must not run at the same time, const or not.
 */
#include "engine/space/walk_mesh.h"

#include <algorithm>
#include <set>
#include <span>
#include <utility>

#include "engine/space/area_filter.h"
#include "engine/space/walk_tile.h"

namespace ember {
namespace {

// A search that runs out of nodes may stop short of its goal, and FindCorridor then reports a
// partial path.
constexpr int kSearchNodes = 8192;

using TileSet = std::set<std::pair<int, int>>;

void NoteTilesOfMissing(const std::vector<Patch>& patches, const std::vector<Patch>& from, TileSet& tiles) {
  for (const Patch& patch : patches) {
    // Order and repeats do not count as changes, and need not: marking a patch twice gives the
    // same cells.
    if (std::ranges::find(from, patch) != from.end()) continue;
    for (const glm::ivec2 tile : TilesUnder(patch)) tiles.emplace(tile.x, tile.y);
  }
}

void Exchange(std::vector<Patch>& present, std::vector<Patch> wanted, TileSet& changed) {
  // Both directions are needed: a patch that moved must vanish from its old tiles and appear in
  // its new ones. The present list is replaced only after both comparisons.
  NoteTilesOfMissing(present, wanted, changed);
  NoteTilesOfMissing(wanted, present, changed);
  present = std::move(wanted);
}

// A way along the edges of polygons has a point at each of their ends, also where it goes straight on.
std::vector<Vec3> TrueCorners(std::span<const Vec3> points) {
  std::vector<Vec3> corners;
  for (size_t i = 0; i < points.size(); ++i) {
    const bool inner = i > 0 && i + 1 < points.size();
    // Of (0,0,0), (0,0,2), (0,0,5), (3,0,5) the second is dropped and the third, where the way
    // turns, stays. The first point is always kept, so back() has something to return.
    if (inner && glm::distance(Direction(points[i] - corners.back()), Direction(points[i + 1] - points[i])) < 1e-4f)
      continue;
    corners.push_back(points[i]);
  }
  return corners;
}

}  // namespace

WalkMesh::WalkMesh() : tiles_(std::make_unique<dtNavMesh>()), query_(std::make_unique<dtNavMeshQuery>()) {
  const dtNavMeshParams params{{0, 0, 0}, kTileSize, kTileSize, kMostTiles, kMostPolygonsOfTile};
  tiles_->init(&params);
  query_->init(tiles_.get(), kSearchNodes);
}

// Defined here because the header only declares the Detour types, and unique_ptr needs them
// complete to delete them.
WalkMesh::~WalkMesh() = default;

void WalkMesh::Lay(std::vector<Patch> grounds, std::vector<Patch> obstacles) {
  TileSet changed;
  Exchange(grounds_, std::move(grounds), changed);
  Exchange(obstacles_, std::move(obstacles), changed);
  // Baking reads both lists, so it waits until both have been exchanged.
  for (const auto& [x, z] : changed) BakeTile(*tiles_, {x, z}, grounds_, obstacles_);
  if (!changed.empty()) ++version_;
}

std::optional<WalkMesh::Spot> WalkMesh::SpotNear(Vec3 point, float radius, AreaMask areas) const {
  const dtQueryFilter filter = FilterOf(areas);
  point = Flat(point);
  // Written as a negation so that NaN is turned away too.
  if (!(glm::length(point) < 1e6f)) return {};
  // Most points are on the mesh or next to it, and a wide search looks at every polygon in it.
  for (const float reach : {0.01f, 1.f, 1e3f}) {
    const Vec3 box(std::min(reach, radius), 1, std::min(reach, radius));
    Spot spot{0, point};
    query_->findNearestPoly(&point.x, &box.x, &filter, &spot.polygon, &spot.point.x);
    // The search box is square and its corners lie beyond the reach. Within box.x the spot is
    // surely the nearest, as a nearer polygon would also have been in the box; otherwise the next
    // reach decides.
    if (spot.polygon && glm::distance(point, spot.point) <= box.x) return spot;
  }
  return {};
}

std::optional<Vec3> WalkMesh::Nearest(Vec3 point, float radius, AreaMask areas) const {
  const std::optional<Spot> spot = SpotNear(point, radius, areas);
  // SpotNear flattened its own copy, so height counts here: a point 3 above the mesh is not within
  // a radius of 2.
  if (!spot || glm::distance(point, spot->point) > radius) return {};
  return spot->point;
}

WalkMesh::Corridor WalkMesh::FindCorridor(const Spot& from, const Spot& to, AreaMask areas) const {
  const dtQueryFilter filter = FilterOf(areas);
  Polygon polygons[kLongestCorridor];
  int count = 0;
  // The search goes from edge to edge and may miss a straight line that is free, so that is tried first.
  float freePart = 0;
  const dtStatus straight = query_->raycast(from.polygon, &from.point.x, &to.point.x, &filter, &freePart, nullptr,
                                            polygons, &count, kLongestCorridor);
  // The ray gives a part above 1 when no wall stops it. The exact comparison also refuses a
  // success with a warning bit, such as a polygon list that was cut short.
  if (straight == DT_SUCCESS && freePart > 1) return {PathState::Complete, {polygons, polygons + count}, to.point};

  query_->findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter, polygons, &count, kLongestCorridor);
  if (count == 0) return {PathState::None, {}, from.point};
  Corridor corridor{PathState::Complete, {polygons, polygons + count}, to.point};
  if (polygons[count - 1] == to.polygon) return corridor;
  corridor.state = PathState::Partial;
  // The goal is out of reach or the list is full, so the path ends at the point of the last
  // polygon that is closest to the goal.
  query_->closestPointOnPoly(polygons[count - 1], &to.point.x, &corridor.end.x, nullptr);
  return corridor;
}

WalkPath WalkMesh::FindPath(Vec3 from, Vec3 to, AreaMask areas) const {
  const auto start = SpotNear(from, kStandingReach, areas), goal = SpotNear(to, kGoalReach, areas);
  if (!start || !goal) return {};
  const Corridor corridor = FindCorridor(*start, *goal, areas);
  // Room for the start, one corner for each border between polygons, and the end.
  Vec3 corners[kLongestCorridor + 1];
  int count = 0;
  query_->findStraightPath(&start->point.x, &corridor.end.x, corridor.polygons.data(), std::ssize(corridor.polygons),
                           &corners->x, nullptr, nullptr, &count, std::ssize(corners));
  return {corridor.state, TrueCorners({corners, corners + count})};
}

}  // namespace ember
