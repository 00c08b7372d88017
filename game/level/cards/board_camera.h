// The camera rests on the board while cards are played, and pans to the field for a fight. It moves on real time.
#pragma once

#include <functional>

#include "engine/time/tween.h"

namespace ember {

class Camera;

class CameraManager : public Component {
 public:
  // Replaces a move that is under way. A duration of 0 or less means `moveDuration`.
  Ref<Tween> MoveCameraToPosition(Vec3 target, float duration, std::function<void()> arrived = {});
  void MoveToBattlePosition(float duration, std::function<void()> arrived = {});
  void MoveToBattlePositionWithCallback();
  void MoveToStartPosition() { MoveCameraToPosition(StartPosition, moveDuration); }

  void OnCreated() override;

  EMBER_FIELDS(camera, moveDuration, easeType)

  Ref<Camera> camera;  // that of its own object, unless set
  Vec3 StartPosition{0}, BattlePosition{0};
  float moveDuration = 1;
  Ease easeType = Ease::OutQuad;
};

}  // namespace ember
