// Moves its object over the scene's walkable mesh, on game time, and never turns it. Its settings are the plain
// values of Gait: `agent->speed = 3`.
//
// Moving the object by code moves the agent, which keeps its destination. Near the mesh it is drawn onto it in the
// agents' turn of the frame; farther away it is off the mesh. While it is off the mesh or disabled, only Warp acts.
//
//   <Agent radius="0.25" speed="3" areas="1"/>
#pragma once

#include <memory>
#include <optional>

#include "engine/object/object.h"
#include "engine/space/gait.h"

namespace ember {

class Walker;

class Agent : public Component, public Gait {
 public:
  Agent();
  ~Agent() override;

  float baseOffset = 0;  // the object's height above the mesh

  // False too while it is disabled or hidden.
  bool IsOnMesh() { return OnMesh() != nullptr; }
  // Places the object, drops the path, and answers whether the agent is on the mesh now.
  bool Warp(Vec3 place);

  // Answers whether it is accepted: the mesh must be within reach of it. Asking again each frame is cheap.
  bool SetDestination(Vec3 destination);
  // As it was asked for; without one, the object's place.
  Vec3 Destination();
  void DropPath();
  // From a new destination to the agents' turn in the frame. After it the path is whole.
  bool IsPathPending();
  // The path stays when its end is reached.
  PathState Path();
  bool HasPath() { return Path() != PathState::None; }

  // A stopped agent brakes and keeps its path. Disabling clears the flag, and drops the path.
  bool IsStopped();
  void SetStopped(bool stopped);
  // What it really moved at: near zero when it is blocked.
  Vec3 Velocity();
  void SetVelocity(Vec3 velocity);

  // Its plain data (engine/space/crowd.h); null unless it is on the mesh.
  Walker* OnMesh();

  void Fields(auto& v) {
    Gait::Fields(v);
    EMBER_VISIT(v, baseOffset);
  }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct AgentTurn;
  void PlaceObject();

  std::unique_ptr<Walker> walker_;  // while it is running
  std::optional<Vec3> seenAt_;      // the object's place when the two last agreed
};

}  // namespace ember
