/*
 * Keeps its object at a fixed offset from the target: at once on start, then by a share of the
 * remaining gap at each step.
 */
#include "game/level/units/follow_camera.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

const RegisterComponent<FollowCamera> kRegistered("FollowCamera");

}  // namespace

Ref<FollowCamera> FollowCamera::Main() {
  return Camera::Main() ? Camera::Main()->Owner().Get<FollowCamera>() : nullptr;
}

void FollowCamera::OnStart() {
  if (target) Owner().SetPosition(target->Position() + offset);
}

void FollowCamera::Step() {
  if (!target) return SetEnabled(false);
  // At speed 2 a step of 0.02 seconds closes 0.04 of the gap; the clamp keeps a long step from
  // overshooting.
  const float share = std::clamp(speed * Clock::Delta(), 0.f, 1.f);
  Owner().SetPosition(glm::mix(Owner().Position(), target->Position() + offset, share));
}

}  // namespace ember
