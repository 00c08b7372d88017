/*
 * Pans the camera between the place where it stood at creation and a point 21 units further along
 * x. Both ends are fixed once in OnCreated, so they do not follow a camera that is moved later by
 * other means.
 */
#include "game/level/cards/board_camera.h"

#include "engine/base/log.h"
#include "engine/draw/camera.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<CameraManager> kRegistered("CameraManager");

constexpr Vec3 kFromBoardToField{21, 0, 0};

}  // namespace

void CameraManager::OnCreated() {
  if (!camera) camera = Owner().Get<Camera>();
  if (!camera) return;
  StartPosition = camera->Owner().Position();
  BattlePosition = StartPosition + kFromBoardToField;
}

Ref<Tween> CameraManager::MoveCameraToPosition(Vec3 target, float duration, std::function<void()> arrived) {
  // Without a camera the result is an empty Ref and `arrived` is never called, so a caller must
  // not wait for it alone.
  if (!camera) {
    LogError("Camera is not assigned!");
    return {};
  }
  KillTweensOf(camera->Owner());
  const Ref<Tween> move = MoveTo(camera->Owner(), target, duration > 0 ? duration : moveDuration);
  return move->SetEase(easeType)->OnRealTime()->OnComplete(std::move(arrived));
}

void CameraManager::MoveToBattlePosition(float duration, std::function<void()> arrived) {
  MoveCameraToPosition(BattlePosition, duration, std::move(arrived));
}

void CameraManager::MoveToBattlePositionWithCallback() {
  MoveToBattlePosition(moveDuration, [] { LogMessage("Camera reached battle position!"); });
}

}  // namespace ember
