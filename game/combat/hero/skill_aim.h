// The point of the ground at which a skill is aimed. It begins in the middle of the screen and follows the way that
// the pointer has moved since, softly and on real time, because the game is slowed down meanwhile.
#pragma once

#include "engine/base/geometry.h"

namespace ember {

class SkillAim {
 public:
  static constexpr float kCastRange = 20;

  // Without a camera it begins at the hero.
  void Begin(Vec3 heroPlace);
  // `pointerWay` is in aim radii: 1 reaches the whole range.
  void Follow(Vec2 pointerWay, float seconds);
  void BackToBase() { point_ = base_; }
  Vec3 Point() const { return point_; }

  void Fields(auto& v) {
    v("manualSkillMarkerMoveSpeed", moveSpeed_);
    v("manualSkillMarkerRightMoveMultiplier", rightMoveMultiplier_);
    v("manualSkillMarkerSmoothTime", smoothTime_);
  }

 private:
  Vec3 Clamped(Vec3 point) const;

  float moveSpeed_ = 1;
  float rightMoveMultiplier_ = 2;  // the buttons lie at the right edge, where a finger has little room
  float smoothTime_ = 0.15f;

  Vec3 base_{0}, point_{0};
  Vec3 offset_{0}, velocity_{0};
};

}  // namespace ember
