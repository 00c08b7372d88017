#pragma once

#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/space/walk_mesh.h"

namespace ember {

// The library's corridors hold 256 polygons, of which one must stay free.
inline constexpr int kLongestCorridor = 255;

inline dtQueryFilter FilterOf(AreaMask areas) {
  dtQueryFilter filter;
  filter.setIncludeFlags(areas & kAllAreas);
  return filter;
}

inline Vec3 Flat(Vec3 point) { return {point.x, 0, point.z}; }
inline Vec3 FlatOf(const float* point) { return {point[0], 0, point[2]}; }

}  // namespace ember
