// A walker that is held up by others who stand, or wait themselves, stops pushing and waits for its turn. The library
// then takes it for an obstacle and spends nothing on it, so the rear ranks of a deep crowd cost no more than the
// front. It tries again as soon as one of those ahead makes room, when it is pushed or sent elsewhere, and now and then
// anyway. Nobody waits for one who must give way to him, or for one whose way he blocks himself: neither would ever
// make room. Nor does one who is alone wait: he costs little, and may yet sidle round. Those who wait step aside for
// one who comes against the stream, or nobody would get back out of a throng. Likewise those who keep to the rear
// open a lane for the others of their party, and all who are held up one for its leaders.
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <cmath>

#include "engine/space/area_filter.h"
#include "engine/space/crowd.h"

namespace ember {
namespace {

constexpr float kTrySeconds = 0.1f;
constexpr float kLongestWait = 1;   // seconds
constexpr float kRoomMade = 0.25f;  // by one ahead who has moved so far
constexpr float kPushingOverlap = 0.1f;
constexpr float kNearlyTouching = 0.15f;
constexpr float kSameWay = 0.85f, kOppositeWay = -0.5f;  // cosines

}  // namespace

Vec3 Walker::Bearing() const { return Direction(FlatOf(body_->targetPos) - Place()); }

Vec3 Walker::Way() const { return wait_ ? wait_->way : Direction(FlatOf(body_->dvel)); }

// 1 straight ahead, 0 at its side.
float Walker::Ahead(Vec3 place) const { return glm::dot(Direction(place - Place()), Way()); }

// Of one who is in its way.
bool Walker::MayWaitFor(const Walker& other) const {
  if (other.gait_.priority > gait_.priority || other.LetsPass(*this)) return false;
  return other.wait_ ? other.Ahead(Place()) <= kInTheWay : !other.going_;
}

void Walker::WaitIfHeldUp(float seconds) {
  triedFor_ += seconds;
  if (!going_ || glm::distance(Place(), triedFrom_) > kBlockedPace * gait_.speed * kTrySeconds) BeginTry();
  if (triedFor_ < kTrySeconds) return;

  Wait wait{.bearing = Bearing(), .way = Way(), .secondsLeft = kLongestWait};
  bool heldUp = false, inThrong = false;
  for (int i = 0; i < body_->nneis; ++i) {
    const Walker& other = Neighbour(i);
    const float ahead = Ahead(other.Place());
    if (ahead > 0) wait.ahead.push_back({other.body_, other.Place()});
    heldUp |= ahead > kInTheWay && MayWaitFor(other);
    inThrong |= other.going_;
  }
  if (!heldUp || !inThrong) return;
  SetVelocity(Vec3(0));
  std::fill_n(body_->dvel, 3, 0.f);
  body_->state = DT_CROWDAGENT_STATE_INVALID;
  unpushed_ = settled_ = Place();
  wait_ = std::move(wait);
}

bool Walker::RunsInto(const Walker& other) const {
  const bool near = glm::distance(Place(), other.Place()) <= gait_.radius + other.gait_.radius + kNearlyTouching;
  return going_ && near && Ahead(other.Place()) > kInTheWay;
}

// Of one who waits.
bool Walker::MeetsHeadOn(const Walker& other) const {
  return RunsInto(other) && glm::dot(Way(), other.Way()) < kOppositeWay;
}

// It goes on waiting: roused, it would press back into the gap.
void Walker::StepAsideFor(const Walker& other, float seconds) {
  const Vec3 across = glm::cross(kUp, other.Way());
  SlideTo(Place() + across * std::copysign(gait_.speed * seconds, glm::dot(Place() - other.Place(), across)));
  unpushed_ = settled_ = Place();
}

void Walker::PartTheRear(float seconds) {
  parting_ = false;
  for (int i = 0; i < body_->nneis; ++i) {
    Walker& other = Neighbour(i);
    if (!other.LetsPass(*this) || !RunsInto(other)) continue;
    other.StepAsideFor(*this, seconds);
    parting_ = true;
  }
}

void Walker::StirThoseWaiting(float seconds) {
  for (int i = 0; i < body_->nneis; ++i) {
    Walker& other = Neighbour(i);
    if (!other.wait_ || other.gait_.priority < gait_.priority) continue;
    const bool mustMakeWay = going_ && other.gait_.priority > gait_.priority;
    if (!mustMakeWay && MeetsHeadOn(other)) {
      other.StepAsideFor(*this, seconds);
    } else if (mustMakeWay || glm::length(PushBy(other, &Walker::settled_)) > kPushingOverlap) {
      other.wait_->secondsLeft = 0;
    }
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
