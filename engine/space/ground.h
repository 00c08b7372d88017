// The components from which the scene's walkable mesh is laid. Each counts while it is enabled and active, and
// follows its object; the mesh is brought up to date when it is next asked.
//
//   <WalkArea size="64 70"/>                                a rectangle in x and z, for walkers and flyers
//   <Obstacle radius="0.4"/>                                a trunk, which flyers cross
//   <Obstacle form="box" size="1 2 30" areas="9"/>          a wall for both
#pragma once

#include "engine/base/fields.h"
#include "engine/space/collider.h"
#include "engine/space/walk_mesh.h"

namespace ember {

const WalkMesh& SceneMesh();

// Change the values of one that is running only between switching it off and on.
class MeshPiece : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;
};

class WalkArea : public MeshPiece {
 public:
  Vec2 size{10};
  AreaMask areas = kWalkingArea | kFlyingArea;

  EMBER_FIELDS(size, areas)
};

// Paths go round it, at a distance that lets a small agent pass without touching.
class Obstacle : public MeshPiece {
 public:
  Solid solid;
  AreaMask areas = kWalkingArea;  // those that it blocks

  void Fields(auto& v) {
    solid.Fields(v);
    EMBER_VISIT(v, areas);
  }
};

}  // namespace ember
