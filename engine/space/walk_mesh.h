// Where agents can go: flat ground at height 0, cut into polygons that each belong to some areas. It is laid from
// patches, in square tiles, so that a change bakes only the tiles that it touches. The scene's own mesh is
// SceneMesh() (engine/space/ground.h).
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/space/hull.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace ember {

// Of the five lowest bits.
using AreaMask = int;
inline constexpr AreaMask kWalkingArea = 1;
inline constexpr AreaMask kFlyingArea = 8;
inline constexpr AreaMask kAllAreas = 31;

// What lies under a hull, seen from above. The hull stands upright, turned about y only.
struct Patch {
  Hull hull;
  AreaMask areas = kWalkingArea;
  bool operator==(const Patch&) const = default;
};

// A partial path ends where its goal seemed nearest.
enum class PathState { None, Partial, Complete };

struct WalkPath {
  PathState state = PathState::None;
  std::vector<Vec3> corners;  // with start and end
};

class WalkMesh {
 public:
  WalkMesh();
  ~WalkMesh();

  // A point has the areas of the grounds under it, less those of the obstacles on it.
  void Lay(std::vector<Patch> grounds, std::vector<Patch> obstacles);
  // Counts the changes.
  int Version() const { return version_; }

  // The nearest point of these areas within the radius. None is a normal answer.
  std::optional<Vec3> Nearest(Vec3 point, float radius, AreaMask areas = kAllAreas) const;
  // Heights do not count. None when `from` is not within kStandingReach of the mesh, or `to` within kGoalReach.
  WalkPath FindPath(Vec3 from, Vec3 to, AreaMask areas = kAllAreas) const;
  static constexpr float kStandingReach = 2;
  static constexpr float kGoalReach = 10;

  // For the crowd: the same in polygons.
  using Polygon = unsigned;
  struct Spot {
    Polygon polygon;
    Vec3 point;
  };
  struct Corridor {
    PathState state;
    std::vector<Polygon> polygons;
    Vec3 end;
  };
  // Heights do not count.
  std::optional<Spot> SpotNear(Vec3 point, float radius, AreaMask areas) const;
  Corridor FindCorridor(const Spot& from, const Spot& to, AreaMask areas) const;
  dtNavMesh& Tiles() const { return *tiles_; }
  dtNavMeshQuery& Query() const { return *query_; }

 private:
  std::unique_ptr<dtNavMesh> tiles_;
  std::unique_ptr<dtNavMeshQuery> query_;
  std::vector<Patch> grounds_;
  std::vector<Patch> obstacles_;
  int version_ = 0;
};

}  // namespace ember
