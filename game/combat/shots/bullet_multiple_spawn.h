// Rains a skill's shots around its place, five a second for five seconds, or until its caster no longer exists.
#pragma once

#include "game/combat/unit/status.h"

namespace ember {

class BulletMultipleSpawnC : public Component {
 public:
  static constexpr int kOrder = kShotsOrder;

  // Nothing falls before this.
  void BeginSet(int skillIndex, Rec<Skills> skill, StatusC& user);

  void Step() override;

  EMBER_FIELDS(spawnPrefab)

  Template spawnPrefab = nullptr;  // a piercing shot

 private:
  void Drop();

  Ref<StatusC> myStatus_;
  Rec<Skills> mySkills_;
  int skIndex_ = -1;
  float wait_ = 0;
};

}  // namespace ember
