/*
 * Keeps walkable objects and the walkers of one crowd in step. In the agents' turn of the frame,
 * walkers first take up their objects' places, then the crowd moves, then the objects follow.
 * Calls from outside go through OnMesh, which does the same catching up on demand, so they see a
 * moved object or changed mesh at once.
 */
#include "engine/space/agent.h"

#include "engine/base/immortal.h"
#include "engine/object/types.h"
#include "engine/space/crowd.h"
#include "engine/space/ground.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

namespace ember {

struct AgentTurn {
  Crowd crowd{SceneMesh()};
  std::vector<Agent*> running;

  static void Run() {
    AgentTurn& turn = Immortal<AgentTurn>();
    // Called for its effect: the crowd must not step with walkers that lag behind their objects.
    for (Agent* agent : turn.running) agent->OnMesh();
    turn.crowd.Step(Clock::Delta());
    for (Agent* agent : turn.running) agent->PlaceObject();
  }
};

namespace {

const RegisterComponent<Agent> kRegistered("Agent");
const FrameWork kAgents(Phase::Agents, &AgentTurn::Run);

}  // namespace

// Defined here because the unique_ptr needs the whole of Walker, which the header only declares.
Agent::Agent() = default;
Agent::~Agent() = default;

void Agent::OnEnabled() {
  AgentTurn& turn = Immortal<AgentTurn>();
  turn.running.push_back(this);
  walker_ = std::make_unique<Walker>(turn.crowd, *this);
  // An empty place differs from every real one, so the next OnMesh puts the new walker down.
  seenAt_.reset();
}

void Agent::OnDisabled() {
  std::erase(Immortal<AgentTurn>().running, this);
  walker_.reset();
}

// The walker follows object and mesh only when it is asked, so neither needs to know of agents.
Walker* Agent::OnMesh() {
  if (!walker_) return nullptr;
  // Lays a changed mesh now, so that CatchUp below meets the new one.
  SceneMesh();
  if (const Vec3 place = Owner().Position(); place != seenAt_) {
    seenAt_ = place;
    walker_->PutAt(place);
  }
  walker_->CatchUp();
  return walker_->IsOnMesh() ? walker_.get() : nullptr;
}

void Agent::PlaceObject() {
  if (!walker_->IsOnMesh()) return;
  Owner().SetPosition(walker_->Place() + kUp * baseOffset);
  // Read back, not computed, so that rounding in the object is not taken for a move by other code.
  seenAt_ = Owner().Position();
}

bool Agent::Warp(Vec3 place) {
  Owner().SetPosition(place);
  // Notices the jump and puts the walker there; that keeps the destination, hence the DropPath
  // after it.
  Walker* walker = OnMesh();
  if (walker) {
    walker->DropPath();
    walker->SetVelocity(Vec3(0));
    PlaceObject();
  }
  for (const Ref<Collider>& collider : Owner().GetAllBelow<Collider>()) collider->ForgetWay();
  return walker != nullptr;
}

bool Agent::SetDestination(Vec3 destination) { return OnMesh() && walker_->SetDestination(destination); }

Vec3 Agent::Destination() { return OnMesh() && walker_->Destination() ? *walker_->Destination() : Owner().Position(); }

void Agent::DropPath() {
  if (OnMesh()) walker_->DropPath();
}

bool Agent::IsPathPending() { return OnMesh() && walker_->IsPathPending(); }

PathState Agent::Path() { return OnMesh() ? walker_->Path() : PathState::None; }

bool Agent::IsStopped() { return OnMesh() && walker_->stopped; }

void Agent::SetStopped(bool stopped) {
  if (OnMesh()) walker_->stopped = stopped;
}

Vec3 Agent::Velocity() { return OnMesh() ? walker_->Velocity() : Vec3(0); }

void Agent::SetVelocity(Vec3 velocity) {
  if (OnMesh()) walker_->SetVelocity(velocity);
}

}  // namespace ember
