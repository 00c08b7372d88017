/*
 * Bakes a tile in stages: AreaGrid samples the patches into cells, MakePolygons takes the cells
 * through Recast's regions and outlines, and AddTile packs the polygons for Detour. BakeTile
 * removes the old tile first, so a tile that comes out empty or fails is a hole in the mesh.
 * Grounds are marked before obstacles, because an obstacle can only clear bits that are already
 * set. TilesUnder has to agree with the extent of the grid, border included, or a changed patch
 * would leave a stale tile behind.
 */
#include "engine/space/walk_tile.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>

#include "engine/base/log.h"

namespace ember {
namespace {

constexpr float kCellSize = 0.125f;
constexpr int kBorderCells = 3;  // around a tile, so that its edges fit those of its neighbours
// 12 / 0.125 + 6 = 102 cells a side.
constexpr int kCells = static_cast<int>(kTileSize / kCellSize) + 2 * kBorderCells;
constexpr float kOutlineError = 0.8f;  // in cells
// Counted from tile 0 both ways, so ground is baked from -384 to 396 along x and z.
constexpr float kFarthestTile = 32;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// World z becomes y here, so the y of the 2D vectors below means z.
Vec2 FromAbove(Vec3 vector) { return {vector.x, vector.z}; }

class AreaGrid {
 public:
  // The grid begins outside its tile by the border: for tile (1, 0) at x = 11.625, z = -0.375.
  explicit AreaGrid(glm::ivec2 tile) : corner_(Vec2(tile) * kTileSize - kBorderCells * kCellSize) {}

  void Mark(const Patch& patch, bool present) {
    const Hull& hull = patch.hull;
    const Vec2 middle = FromAbove(hull.center) - corner_, reach = FromAbove(hull.Reach());
    // The end is exclusive, hence the extra cell. For a patch beside the grid both are clamped to
    // the same edge and the loops do nothing.
    const glm::ivec2 first = CellAt(middle - reach), end = CellAt(middle + reach + kCellSize);
    for (int z = first.y; z < end.y; ++z) {
      for (int x = first.x; x < end.x; ++x) {
        if (!Covers(hull, (x + 0.5f) * kCellSize - middle.x, (z + 0.5f) * kCellSize - middle.y)) continue;
        unsigned char& cell = cells_[z * kCells + x];
        // A cell with areas 9 keeps 8 under an obstacle with areas 1. The result stays within five
        // bits, and so below Detour's limit of 64 area numbers.
        cell = (present ? cell | patch.areas : cell & ~patch.areas) & kAllAreas;
      }
    }
  }

  // A cell's mask of areas serves as its area number, so polygons end where the mask changes.
  bool Fill(rcContext& context, rcCompactHeightfield& compact) const {
    const Vec3 min(corner_.x, 0, corner_.y), max = min + Vec3(kCells * kCellSize);
    rcHeightfield field;
    if (!rcCreateHeightfield(&context, field, kCells, kCells, &min.x, &max.x, kCellSize, kCellSize)) return false;
    for (int i = 0; i < kCells * kCells; ++i) {
      // Cells without areas get no span and so become holes. All spans lie at height 0, so
      // neighbouring cells always connect.
      if (cells_[i]) rcAddSpan(&context, field, i % kCells, i / kCells, 0, 0, cells_[i], 1);
    }
    return rcBuildCompactHeightfield(&context, 3, 1, field, compact);
  }

  bool IsEmpty() const {
    return std::ranges::none_of(cells_, [](unsigned char areas) { return areas != 0; });
  }

 private:
  static glm::ivec2 CellAt(Vec2 place) { return glm::clamp(place / kCellSize, 0.f, static_cast<float>(kCells)); }

  // The point is given from the hull's center.
  static bool Covers(const Hull& hull, float x, float z) {
    // How far the point lies beyond the box along one axis, 0 within it. With halves 1 and 2 and
    // radius 0.5, a point at 1.3 and 2.3 is 0.3 beyond on both, and 0.18 <= 0.25 covers it. The
    // hull's second axis is left out, which holds only for upright hulls.
    const auto outside = [&](Vec3 axis, float half) { return std::max(std::abs(x * axis.x + z * axis.z) - half, 0.f); };
    const float across = outside(hull.axes[0], hull.half.x), along = outside(hull.axes[2], hull.half.z);
    return across * across + along * along <= hull.radius * hull.radius;
  }

  Vec2 corner_;
  unsigned char cells_[kCells * kCells] = {};
};

bool MakePolygons(const AreaGrid& grid, rcPolyMesh& polygons) {
  rcContext context(false);
  const Owned<rcCompactHeightfield> compact(rcAllocCompactHeightfield(), &rcFreeCompactHeightfield);
  const Owned<rcContourSet> outlines(rcAllocContourSet(), &rcFreeContourSet);
  return grid.Fill(context, *compact) && rcBuildRegionsMonotone(&context, *compact, kBorderCells, 0, 0) &&
         rcBuildContours(&context, *compact, kOutlineError, 0, *outlines) &&
         rcBuildPolyMesh(&context, *outlines, DT_VERTS_PER_POLYGON, polygons);
}

bool AddTile(dtNavMesh& mesh, glm::ivec2 tile, rcPolyMesh& polygons) {
  // Happens when only border cells are marked, and is no failure.
  if (polygons.npolys == 0) return true;
  // Detour's filters test flags bit by bit but treat an area as a plain number, so the mask is
  // needed as both.
  std::copy_n(polygons.areas, polygons.npolys, polygons.flags);
  dtNavMeshCreateParams params{};
  params.verts = polygons.verts;
  params.vertCount = polygons.nverts;
  params.polys = polygons.polys;
  params.polyAreas = polygons.areas;
  params.polyFlags = polygons.flags;
  params.polyCount = polygons.npolys;
  params.nvp = polygons.nvp;
  params.tileX = tile.x;
  params.tileY = tile.y;
  std::copy_n(polygons.bmin, 3, params.bmin);
  std::copy_n(polygons.bmax, 3, params.bmax);
  params.walkableHeight = params.walkableClimb = 1;
  params.cs = params.ch = kCellSize;
  params.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  // References to polygons have bits only for the number the mesh was set up with, so a larger
  // tile is refused before any data is made.
  if (polygons.npolys > kMostPolygonsOfTile || !dtCreateNavMeshData(&params, &data, &size)) return false;
  if (dtStatusSucceed(mesh.addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) return true;
  // The mesh owns the data only once addTile has succeeded; until then it must be freed here.
  dtFree(data);
  return false;
}

}  // namespace

std::vector<glm::ivec2> TilesUnder(const Patch& patch) {
  const auto tileAt = [](Vec2 place) {
    return glm::ivec2(glm::clamp(glm::floor(place / kTileSize), -kFarthestTile, kFarthestTile));
  };
  // A neighbour's grid also samples its border. A patch that ends at x = 11.8 reaches 12.175 with
  // it, so tile 1 is baked as well.
  const Vec2 middle = FromAbove(patch.hull.center), reach = FromAbove(patch.hull.Reach()) + kBorderCells * kCellSize;
  const glm::ivec2 first = tileAt(middle - reach), last = tileAt(middle + reach);
  std::vector<glm::ivec2> tiles;
  for (int z = first.y; z <= last.y; ++z) {
    for (int x = first.x; x <= last.x; ++x) tiles.emplace_back(x, z);
  }
  return tiles;
}

void BakeTile(dtNavMesh& mesh, glm::ivec2 tile, std::span<const Patch> grounds, std::span<const Patch> obstacles) {
  // Detour refuses a tile whose place is still taken, so the old one goes first.
  if (const dtTileRef old = mesh.getTileRefAt(tile.x, tile.y, 0)) mesh.removeTile(old, nullptr, nullptr);
  AreaGrid grid(tile);
  for (const Patch& ground : grounds) grid.Mark(ground, true);
  for (const Patch& obstacle : obstacles) grid.Mark(obstacle, false);
  if (grid.IsEmpty()) return;
  const Owned<rcPolyMesh> polygons(rcAllocPolyMesh(), &rcFreePolyMesh);
  if (!MakePolygons(grid, *polygons) || !AddTile(mesh, tile, *polygons)) {
    LogOnce("the walkable ground is too large or too intricate: a part of it is missing");
  }
}

}  // namespace ember
