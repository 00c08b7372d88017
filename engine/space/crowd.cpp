#include "engine/space/crowd.h"

#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <cmath>

#include "engine/space/area_filter.h"

namespace ember {
namespace {

constexpr int kMostOfGroup = 2048;
constexpr float kGridRadius = 0.16f;   // sizes the cells of the library's neighbour grid, which must be small
constexpr float kLongestMove = 0.04f;  // seconds; over longer ones walkers pass through each other
constexpr float kMostMoves = 4;
constexpr float kShare = 0.35f;  // of an overlap; with a whole half, one between several would tremble

}  // namespace

std::unique_ptr<dtCrowd> MakeLibraryCrowd(const WalkMesh& mesh, AreaMask areas) {
  auto crowd = std::make_unique<dtCrowd>();
  crowd->init(kMostOfGroup, kGridRadius, &mesh.Tiles());
  *crowd->getEditableFilter(0) = FilterOf(areas);
  dtObstacleAvoidanceParams medium = *crowd->getObstacleAvoidanceParams(0);
  medium.velBias = 0.5f;
  medium.horizTime = 1;
  medium.adaptiveDivs = 5;
  medium.adaptiveRings = 2;
  medium.adaptiveDepth = 2;
  crowd->setObstacleAvoidanceParams(0, &medium);
  return crowd;
}

Crowd::Crowd(const WalkMesh& mesh) : mesh_(mesh) {}

Crowd::~Crowd() = default;

dtCrowd& Crowd::GroupOf(AreaMask areas) {
  std::unique_ptr<dtCrowd>& group = groups_[areas];
  if (!group) group = MakeLibraryCrowd(mesh_, areas);
  return *group;
}

void Crowd::Step(float seconds) {
  for (Walker* walker : walkers_) {
    walker->CatchUp();
    if (walker->IsOnMesh()) walker->Plan();
  }
  const float moves = std::min(std::ceil(seconds / kLongestMove), kMostMoves);
  for (int move = 0; move < moves && !walkers_.empty(); ++move) Move(seconds / moves);
}

void Crowd::Move(float seconds) {
  const auto forAllButWaiting = [&](const auto& act) {
    for (Walker* walker : walkers_) {
      if (walker->IsOnMesh() && !walker->wait_) act(*walker);
    }
  };
  for (Walker* walker : walkers_) {
    if (walker->IsOnMesh()) walker->Prepare(seconds);
  }
  for (const auto& [areas, group] : groups_) group->update(seconds, nullptr);
  forAllButWaiting([&](Walker& walker) { walker.unpushed_ = walker.before_ + FlatOf(walker.body_->vel) * seconds; });
  forAllButWaiting([](Walker& walker) { walker.StandFirm(); });
  forAllButWaiting([&](Walker& walker) {
    walker.GiveWay();
    walker.velocity_ = (walker.Place() - walker.before_) / seconds;
  });
  forAllButWaiting([&](Walker& walker) {
    walker.PartTheRear(seconds);
    walker.StirThoseWaiting(seconds);
    walker.WaitIfHeldUp(seconds);
  });
}

Walker& Walker::Neighbour(int number) const {
  return *static_cast<Walker*>(group_->getAgent(body_->neis[number].idx)->params.userData);
}

bool Walker::LetsPass(const Walker& other) const {
  if (!other.going_ || gait_.party != other.gait_.party) return false;
  if (other.gait_.leads && (!going_ || blockedFor_ > 0)) return true;
  return gait_.keepsToTheRear && (!going_ || !other.gait_.keepsToTheRear);
}

// How far it must go to be clear of the other, when both stand at `place`. One who is let past pushes nobody, or he
// would drive them ahead of him.
Vec3 Walker::PushBy(const Walker& other, Vec3 Walker::* place) const {
  const Vec3 away = this->*place - other.*place;
  const float distance = glm::length(away), overlap = gait_.radius + other.gait_.radius - distance;
  if (overlap <= 0 || SlipsPast(other)) return Vec3(0);
  if (distance < 1e-4f) return kForward * (slot_ < other.slot_ ? overlap : -overlap);
  return away * (overlap / distance);
}

// The library has let everybody push everybody. One with a neighbour that must give way to it, or slips past it, is put
// back, and takes only its share of the push of its equals.
void Walker::StandFirm() {
  bool firm = false;
  for (int i = 0; i < body_->nneis; ++i)
    firm |= Neighbour(i).gait_.priority > gait_.priority || SlipsPast(Neighbour(i));
  if (firm) {
    Vec3 place = unpushed_;
    for (int i = 0; i < body_->nneis; ++i) {
      if (Neighbour(i).gait_.priority == gait_.priority) place += PushBy(Neighbour(i), &Walker::unpushed_) * kShare;
    }
    SlideTo(place);
  }
  settled_ = Place();
}

void Walker::GiveWay() {
  Vec3 place = settled_;
  for (int i = 0; i < body_->nneis; ++i) {
    if (Neighbour(i).gait_.priority < gait_.priority) place += PushBy(Neighbour(i), &Walker::settled_);
  }
  SlideTo(place);
}

}  // namespace ember
