// How a shot flies: a plain one homes in on its target, a piercing one goes straight on, a beam is there at once.
// The object's forward direction is always the way it flies.
#pragma once

#include "engine/space/collider.h"
#include "engine/store/template.h"
#include "game/combat/step_order.h"

namespace ember {

class BulletStatusC;

class BulletShotC : public Component, public ContactListener {
 public:
  static constexpr int kOrder = kShotsOrder;

  // Where a beam ends at this moment; its own place once the target is gone.
  Vec3 BeamEnd() const;

  void OnStart() override;
  void Step() override;
  void OnContact(Collider& other) override;

  EMBER_FIELDS(Speed, upSpeed, hitEffect, LaserStart, LaserBeam, LaserEnd)

  float Speed = 20;
  float upSpeed = 0.8f;          // how high above the target's feet it aims
  Template hitEffect = nullptr;  // on the ground
  // The pictures of a beam. The line is made below the shot, and draws itself from there to BeamEnd.
  Template LaserStart = nullptr, LaserBeam = nullptr, LaserEnd = nullptr;

 private:
  Vec3 AimPoint() const;
  void FireBeam();
  void Home();

  Ref<BulletStatusC> mybullet_;
  Vec3 atkForward_{0};
  bool homes_ = false;
  float flyTime_ = 0;
};

}  // namespace ember
