// A walker's place on the mesh and its path. How walkers meet each other is in crowd.cpp and queueing.cpp.
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/log.h"
#include "engine/space/area_filter.h"
#include "engine/space/crowd.h"

namespace ember {
namespace {

constexpr float kReplanDistance = 0.5f;
constexpr float kArrivalDistance = 0.02f;
constexpr float kPatience = 0.5f;  // seconds
constexpr float kFairPace = 0.9f;  // of its speed
constexpr float kSamePlace = 1e-3f;
constexpr float kShortcutDistance = 8;  // how far ahead it looks for a straighter way

Vec3 Read(const float* vector) { return {vector[0], vector[1], vector[2]}; }
void Write(float* to, Vec3 vector) { std::copy_n(&vector.x, 3, to); }

// The library reads only 32 entries around an agent, in the order of its grid. Were there more, those of one side
// would be missed and a dense crowd would drift there: so who has several neighbours looks no farther than it must.
float NeighbourRange(float radius, int neighbours) {
  return neighbours < 3 ? 2 * radius + 0.6f : std::max(2 * radius, radius + 0.45f);
}

// With its corridor's own end as the target, the library finds nothing to plan.
void AimAtCorridorEnd(dtCrowdAgent& body) {
  body.targetState = DT_CROWDAGENT_TARGET_VALID;
  body.targetRef = body.corridor.getLastPoly();
  Write(body.targetPos, Read(body.corridor.getTarget()));
}

}  // namespace

Walker::Walker(Crowd& crowd, const Gait& gait) : crowd_(crowd), gait_(gait) { crowd_.walkers_.push_back(this); }

Walker::~Walker() {
  Leave();
  std::erase(crowd_.walkers_, this);
}

Vec3 Walker::Place() const { return FlatOf(body_->npos); }

void Walker::SetVelocity(Vec3 velocity) {
  velocity_ = Flat(velocity);
  if (velocity_ != Vec3(0)) EndWait();
  Write(body_->vel, velocity_);
}

void Walker::PutAt(Vec3 place) {
  place = Flat(place);
  EndWait();
  if (body_) CatchUp();
  if (!body_ || glm::distance(place, Place()) > kReplanDistance || !SlideTo(place)) Enter(place);
}

void Walker::CatchUp() {
  if (meshVersion_ == crowd_.mesh_.Version() && areas_ == gait_.areas) return;
  if (!body_) return Enter(before_);
  const bool intact = areas_ == gait_.areas &&
                      body_->corridor.isValid(kLongestCorridor + 1, &crowd_.mesh_.Query(), group_->getFilter(0));
  if (!gait_.replans && !IsPathPending()) {
    meshVersion_ = crowd_.mesh_.Version();
    if (intact) return;
    DropPath();
  }
  Enter(Place());
}

// Looks for the mesh anew, and asks for a new path to its destination.
void Walker::Enter(Vec3 place) {
  const Vec3 velocity = velocity_;
  Leave();
  before_ = place;
  areas_ = gait_.areas;
  meshVersion_ = crowd_.mesh_.Version();
  const auto spot = crowd_.mesh_.SpotNear(place, WalkMesh::kStandingReach, areas_);
  if (!spot) return DropPath();
  group_ = &crowd_.GroupOf(areas_);
  const dtCrowdAgentParams params{.userData = this};
  slot_ = group_->addAgent(&spot->point.x, &params);
  if (slot_ < 0) {
    LogOnce("there are too many agents: some stay off the mesh");
    return DropPath();
  }
  body_ = group_->getEditableAgent(slot_);
  SetVelocity(velocity);
  path_ = PathState::None;
  if (destination_ && !AskForPath(*destination_)) DropPath();
}

void Walker::Leave() {
  EndWait();
  if (std::exchange(body_, nullptr)) group_->removeAgent(slot_);
  velocity_ = Vec3(0);
}

// Over the mesh, with its corridor. Answers whether nothing was in the way.
bool Walker::SlideTo(Vec3 place) {
  if (place == Place()) return true;
  body_->corridor.movePosition(&place.x, &crowd_.mesh_.Query(), group_->getFilter(0));
  Write(body_->npos, Read(body_->corridor.getPos()));
  return glm::distance(place, Place()) < kSamePlace;
}

bool Walker::SetDestination(Vec3 destination) {
  const bool nearPlanned = destination_ && glm::distance(Flat(destination), plannedFor_) < kReplanDistance;
  if (!nearPlanned && !AskForPath(destination)) return false;
  destinationMoved_ |= nearPlanned && Flat(destination) != Flat(*destination_);
  destination_ = destination;
  return true;
}

bool Walker::AskForPath(Vec3 destination) {
  const auto goal = crowd_.mesh_.SpotNear(destination, WalkMesh::kGoalReach, areas_);
  if (!goal) return false;
  goal_ = goal;
  plannedFor_ = Flat(destination);
  destinationMoved_ = false;
  return true;
}

void Walker::DropPath() {
  destination_.reset();
  goal_.reset();
  path_ = PathState::None;
  destinationMoved_ = false;
  if (body_) group_->resetMoveTarget(slot_);
}

void Walker::Plan() {
  if (goal_) {
    path_ = FindCorridorTo(*std::exchange(goal_, {}));
    arrived_ = false;
    if (path_ == PathState::None) DropPath();
  }
  if (!wait_ && std::exchange(destinationMoved_, false)) FollowDestination();
}

PathState Walker::FindCorridorTo(const WalkMesh::Spot& goal) {
  const auto corridor = crowd_.mesh_.FindCorridor({body_->corridor.getFirstPoly(), Place()}, goal, areas_);
  if (corridor.state == PathState::None) return corridor.state;
  body_->corridor.setCorridor(&corridor.end.x, corridor.polygons.data(), std::ssize(corridor.polygons));
  AimAtCorridorEnd(*body_);
  return corridor.state;
}

void Walker::FollowDestination() {
  const Vec3 end = Flat(*destination_);
  body_->corridor.moveTargetPosition(&end.x, &crowd_.mesh_.Query(), group_->getFilter(0));
  AimAtCorridorEnd(*body_);
  arrived_ = false;
}

// Near the end of its path, with no corner before it. It has then arrived for good, however others push it.
bool Walker::HasArrived() {
  if (arrived_) return true;
  if (glm::distance(Place(), Read(body_->targetPos)) > std::max(gait_.stoppingDistance, kArrivalDistance)) return false;
  float corners[3 * DT_CROWDAGENT_MAX_CORNERS];
  unsigned char flags[DT_CROWDAGENT_MAX_CORNERS];
  dtPolyRef polygons[DT_CROWDAGENT_MAX_CORNERS];
  return arrived_ = body_->corridor.findCorners(corners, flags, polygons, DT_CROWDAGENT_MAX_CORNERS,
                                                &crowd_.mesh_.Query(), group_->getFilter(0)) <= 1;
}

// Along the seam between two tiles it may pass a corner on the side where its corridor is not. The library would then
// send it to and fro over that corner for ever.
bool Walker::HasOverrunCorner() const {
  if (body_->ncorners < 2) return false;
  const Vec3 toCorner = FlatOf(body_->cornerVerts) - Place();
  return glm::length(toCorner) < kReplanDistance && glm::dot(toCorner, velocity_) < 0;
}

// Slow, with nobody ahead. To the library's avoidance, two who touch shoulders collide at any pace but the one they
// have, so they would creep on side by side for ever. One who is blocked does not count: he would run into the throng.
bool Walker::Dawdles() const {
  const float pace = glm::length(velocity_) / gait_.speed;
  if (pace < kBlockedPace || pace > kFairPace) return false;
  for (int i = 0; i < body_->nneis; ++i) {
    // The list is the last step's: a neighbour may be gone, and only his slot left.
    if (Ahead(FlatOf(group_->getAgent(body_->neis[i].idx)->npos)) > kInTheWay) return false;
  }
  return true;
}

// One that stands keeps its corridor, with speed 0, and is spared all steering.
void Walker::Prepare(float seconds) {
  before_ = Place();
  going_ = path_ != PathState::None && !stopped && gait_.speed > 0 && !HasArrived();
  EndWaitWhenDue(seconds);
  dtCrowdAgentParams& params = body_->params;
  params.radius = std::max(gait_.radius, 0.01f);
  params.height = 2;
  params.maxAcceleration = gait_.acceleration;
  params.collisionQueryRange = NeighbourRange(params.radius, body_->nneis);
  params.pathOptimizationRange = kShortcutDistance;
  params.maxSpeed = params.updateFlags = 0;
  const bool blocked = going_ && glm::length(velocity_) < kBlockedPace * gait_.speed;
  blockedFor_ = blocked ? blockedFor_ + seconds : 0;
  if (!going_ || wait_) return;
  if (blockedFor_ > kPatience || HasOverrunCorner()) {
    // Pushed about, it may be following a corridor that leads back against the stream.
    blockedFor_ = 0;
    FindCorridorTo({body_->targetRef, Read(body_->targetPos)});
  }
  // No faster than lets it brake before the end, also in a long step.
  const float left = glm::distance(before_, Read(body_->targetPos));
  params.maxSpeed = std::min({gait_.speed, std::sqrt(gait_.acceleration * left), left / seconds});
  params.updateFlags = DT_CROWD_OPTIMIZE_VIS;
  if (gait_.avoidance != Avoidance::Off && params.maxSpeed > 0 && !parting_ && !Dawdles()) {
    params.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
  }
}

}  // namespace ember
