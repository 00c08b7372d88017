// Other ways for a shot to move than BulletShotC's. A template adds one of them to a piercing BulletStatusC.
#pragma once

#include "engine/space/collider.h"
#include "game/combat/step_order.h"

namespace ember {

// Waits, then flies straight on for a while. A wall ends it.
class DelayBulletMove : public Component, public ContactListener {
 public:
  static constexpr int kOrder = kShotsOrder;

  void OnStart() override;
  void Step() override;
  void OnContact(Collider& other) override;

  EMBER_FIELDS(delay, speed, relativeDirection, duration)

  float delay = 1;
  float speed = 20;
  Vec3 relativeDirection = kForward;
  float duration = 1;  // of the flight

 private:
  Routine Fly();

  bool moving_ = false;
};

// Stays with its attacker for a while.
class BulletSetParentC : public Component, public ContactListener {
 public:
  static constexpr int kOrder = kShotsOrder;

  void OnStart() override;
  void OnContact(Collider& other) override;

  EMBER_FIELDS(duration, penetrate, setRotation, rotationSetTo)

  float duration = 1;
  bool penetrate = false;  // walls do not end it
  bool setRotation = false;
  Vec3 rotationSetTo{0};
};

// A further hit zone of a shot: it strikes for the same attacker, and as hard.
class BulletChildGetDamageC : public Component {
 public:
  static constexpr int kOrder = kShotsOrder;

  void OnStart() override;

  EMBER_FIELDS(master)

  Ref<Object> master;
};

}  // namespace ember
