// Baking one tile of the walkable mesh: the patches are sampled on a fine grid, and cells of equal areas become
// polygons. The ground is flat, so there is no detail mesh.
#pragma once

#include <span>

#include "engine/space/walk_mesh.h"

namespace ember {

inline constexpr float kTileSize = 12;
inline constexpr int kMostTiles = 1024;
inline constexpr int kMostPolygonsOfTile = 1024;

// The tiles whose baking looks at this patch.
std::vector<glm::ivec2> TilesUnder(const Patch& patch);
// Replaces that tile of the mesh.
void BakeTile(dtNavMesh& mesh, glm::ivec2 tile, std::span<const Patch> grounds, std::span<const Patch> obstacles);

}  // namespace ember
