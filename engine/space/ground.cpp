/*
 * Lays the scene's mesh from the running areas and obstacles. Switching or moving a piece only
 * sets a flag, and SceneMesh then lays everything anew once, however many pieces changed. The mesh
 * is changed in place, so the reference that the agents' crowd holds stays good.
 */
#include "engine/space/ground.h"

#include <map>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/object/types.h"

namespace ember {
namespace {

constexpr float kClearance = 0.25f;

const RegisterComponent<WalkArea> kWalkArea("WalkArea");
const RegisterComponent<Obstacle> kObstacle("Obstacle");

struct SceneGround {
  WalkMesh mesh;
  std::map<int, MeshPiece*> pieces;  // the running ones, by id
  bool changed = false;
};

// Of the object's rotation only the turn about y counts.
Hull Upright(Hull hull) {
  // An x axis that points straight up has no heading left when flattened, so the hull then stays
  // unturned.
  const Vec3 along = Direction({hull.axes[0].x, 0, hull.axes[0].z});
  hull.axes = along == Vec3(0) ? glm::mat3(1) : glm::mat3(along, kUp, glm::cross(along, kUp));
  return hull;
}

Patch PatchOf(const WalkArea& area) {
  // The area's second number is its extent in z: a size of 64 by 70 gives half sizes 32, 0 and 35.
  const Solid slab{.form = SolidForm::Box, .size = {area.size.x, 0, area.size.y}};
  return {Upright(slab.PlacedAt(area.Owner())), area.areas};
}

Patch PatchOf(const Obstacle& obstacle) {
  Hull hull = Upright(obstacle.solid.PlacedAt(obstacle.Owner()));
  // Widens any form by rounding it: a trunk of 0.4 blocks 0.65, and a box gets a radius of 0.25.
  hull.radius += kClearance;
  return {hull, obstacle.areas};
}

template <class Piece>
std::vector<Patch> PatchesOf(const SceneGround& ground) {
  std::vector<Patch> patches;
  // The map goes by id, so the patches come in the same order whichever piece was enabled first.
  for (const auto& [id, piece] : ground.pieces) {
    if (const Piece* found = As<Piece>(*piece)) patches.push_back(PatchOf(*found));
  }
  return patches;
}

}  // namespace

const WalkMesh& SceneMesh() {
  SceneGround& ground = Immortal<SceneGround>();
  if (std::exchange(ground.changed, false)) ground.mesh.Lay(PatchesOf<WalkArea>(ground), PatchesOf<Obstacle>(ground));
  return ground.mesh;
}

void MeshPiece::OnEnabled() {
  SceneGround& ground = Immortal<SceneGround>();
  ground.pieces[Id()] = this;
  ground.changed = true;
}

void MeshPiece::OnDisabled() {
  SceneGround& ground = Immortal<SceneGround>();
  ground.pieces.erase(Id());
  ground.changed = true;
  // The order in which tiles were baked decides between equal paths: no scene inherits those of the one before.
  if (ground.pieces.empty()) ground.mesh.Lay({}, {});
}

void MeshPiece::OnMoved() {
  // A piece that is not running can be ignored, since enabling it sets the flag anyway.
  if (IsRunning()) Immortal<SceneGround>().changed = true;
}

}  // namespace ember
