// A walker that is held up by others who stand, or wait themselves, stops pushing and waits for its turn. The library
// then takes it for an obstacle and spends nothing on it, so the rear ranks of a deep crowd cost no more than the
// front. It tries again as soon as one of those ahead makes room, when it is pushed or sent elsewhere, and now and then
// anyway. Walkers that only hold each other up never wait, since nobody would make room. Nor does one who is alone: he
// costs little, and may yet sidle round.
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>

#include "engine/space/area_filter.h"
#include "engine/space/crowd.h"

namespace ember {
namespace {

constexpr float kTrySeconds = 0.1f;
constexpr float kLongestWait = 1;   // seconds
constexpr float kRoomMade = 0.25f;  // by one ahead who has moved so far
constexpr float kPushingOverlap = 0.1f;
constexpr float kInTheWay = 0.3f, kSameWay = 0.85f;  // cosines

}  // namespace

Vec3 Walker::Bearing() const { return Direction(FlatOf(body_->targetPos) - Place()); }

void Walker::WaitIfHeldUp(float seconds) {
  triedFor_ += seconds;
  if (!going_ || glm::distance(Place(), triedFrom_) > kBlockedPace * gait_.speed * kTrySeconds) BeginTry();
  if (triedFor_ < kTrySeconds) return;

  Wait wait{.bearing = Bearing(), .secondsLeft = kLongestWait};
  const Vec3 way = Direction(FlatOf(body_->dvel));
  bool heldUp = false, inThrong = false;
  for (int i = 0; i < body_->nneis; ++i) {
    const Walker& other = Neighbour(i);
    const float ahead = glm::dot(Direction(other.Place() - Place()), way);
    if (ahead > 0) wait.ahead.push_back({other.body_, other.Place()});
    heldUp |= ahead > kInTheWay && (!other.going_ || other.wait_);
    inThrong |= other.going_;
  }
  if (!heldUp || !inThrong) return;
  SetVelocity(Vec3(0));
  std::fill_n(body_->dvel, 3, 0.f);
  body_->state = DT_CROWDAGENT_STATE_INVALID;
  unpushed_ = settled_ = Place();
  wait_ = std::move(wait);
}

void Walker::StirThosePushed() {
  for (int i = 0; i < body_->nneis; ++i) {
    Walker& other = Neighbour(i);
    if (!other.wait_ || other.gait_.priority < gait_.priority) continue;
    if (glm::length(PushBy(other, &Walker::settled_)) > kPushingOverlap) other.wait_->secondsLeft = 0;
  }
}

void Walker::EndWaitWhenDue(float seconds) {
  if (!wait_) return;
  const auto madeRoom = [](const Wait::Other& other) {
    return !other.body->active || glm::distance(FlatOf(other.body->npos), other.place) > kRoomMade;
  };
  wait_->secondsLeft -= seconds;
  const bool sentElsewhere = !going_ || glm::dot(Bearing(), wait_->bearing) < kSameWay;
  if (wait_->secondsLeft <= 0 || sentElsewhere || std::ranges::any_of(wait_->ahead, madeRoom)) EndWait();
}

void Walker::EndWait() {
  if (!wait_) return;
  wait_.reset();
  body_->state = DT_CROWDAGENT_STATE_WALKING;
  BeginTry();
}

void Walker::BeginTry() {
  triedFrom_ = Place();
  triedFor_ = 0;
}

}  // namespace ember
