// The short effects on the cells of the board, "Prefabs/VFX/" and a name. Each comes from a pool, and goes back by
// itself.
#pragma once

#include <string>

#include "engine/time/routine.h"
#include "game/level/units/pools.h"

namespace ember {

class VfxObj : public Component {
 public:
  // From its beginning, with its sound. Without a pool it stays.
  void PlayerVfx(Ref<PoolManager> pools, std::string poolName, bool autoReturn, float seconds);

  EMBER_FIELDS(skeletonAnimationName, vfxClip)

  std::string skeletonAnimationName;  // of its figure, if it has one
  std::string vfxClip;

 private:
  Routine ReturnAfter(Ref<PoolManager> pools, std::string poolName, float seconds);

  RoutineHandle return_;
};

class VfxCreater : public Component {
 public:
  static constexpr const char* LevelUpVfx = "LevelUpVfx";
  static constexpr const char* FarmAddVfx = "FarmAddVfx";
  static constexpr const char* SmithVfx = "SmithVfx";

  // None where nobody watches, for a missing template, and when too many play.
  Ref<VfxObj> GetVfx(const std::string& name, Object& parent, Vec3 offset = Vec3(0));

  EMBER_FIELDS(poolManager)

  Ref<PoolManager> poolManager;
};

}  // namespace ember
