/*
 * Finds a starting point on the ground and lets the aim drift around it. Begin must come first,
 * for it sets the base and clears the offset and velocity that Follow eases from frame to frame.
 * Follow then clamps the result around that base.
 */
#include "game/combat/hero/skill_aim.h"

#include "engine/draw/camera.h"
#include "engine/space/queries.h"
#include "game/combat/battle_scene.h"

namespace ember {
namespace {

constexpr float kRayLength = 1000;

// A critically damped spring, solved exactly, so a long frame cannot make it swing.
void EaseTowards(Vec3& value, Vec3& velocity, Vec3 goal, float smoothTime, float seconds) {
  const float stiffness = 2 / smoothTime;
  const Vec3 away = value - goal;
  const Vec3 push = (velocity + stiffness * away) * seconds;
  const float decay = std::exp(-stiffness * seconds);
  value = goal + (away + push) * decay;
  velocity = (velocity - stiffness * push) * decay;
}

}  // namespace

void SkillAim::Begin(Vec3 heroPlace) {
  base_ = heroPlace;
  offset_ = velocity_ = Vec3(0);
  if (const Ref<Camera> camera = Camera::Main()) {
    const Ray ray = camera->RayAt(CanvasSize() / 2.f);
    const auto hit = NearestHit(ray, kRayLength, {.layers = MaskOf(Layers().Number("Ground")), .skipTriggers = true});
    // base_ is still the hero's place while Clamped runs, so a hit is kept within 20 of him.
    base_ = hit ? Clamped(hit->point) : ray.OnPlane(heroPlace).value_or(heroPlace);
  }
  point_ = base_;
}

void SkillAim::Follow(Vec2 pointerWay, float seconds) {
  if (pointerWay.x > 0) pointerWay.x *= std::max(rightMoveMultiplier_, 0.f);
  const Vec3 direction = Vec3(pointerWay.x, 0, pointerWay.y) * std::max(moveSpeed_, 0.01f);
  // With the default settings a way of (0.25, 0) is doubled to 0.5 and aims 10 to the right; from
  // length 1 on it stays at 20.
  const Vec3 goal = direction / std::max(glm::length(direction), 1.f) * kCastRange;
  EaseTowards(offset_, velocity_, goal, std::max(smoothTime_, 0.01f), seconds);
  point_ = Clamped(base_ + offset_);
}

Vec3 SkillAim::Clamped(Vec3 point) const {
  return Battle().CheckInBoundPos(MoveTowards({base_.x, point.y, base_.z}, point, kCastRange));
}

}  // namespace ember
