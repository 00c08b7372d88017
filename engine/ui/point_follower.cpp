/*
 * Each late step puts the widget where the main camera sees the target plus an offset.
 */
#include "engine/ui/point_follower.h"

#include "engine/draw/camera.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<PointFollower> kRegistered("PointFollower");

}  // namespace

void PointFollower::Follow(Ref<Object> target) {
  target_ = target;
  LateStep();
}

void PointFollower::LateStep() {
  // No target was given yet, unlike one that is gone.
  if (target_.Id() == 0) return;
  if (!target_) return Destroy(Owner());
  const Ref<Camera> camera = Camera::Main();
  if (camera) Owner().SetPosition({Vec2(camera->ToScreen(target_->Position() + offset)), 0});
}

}  // namespace ember
