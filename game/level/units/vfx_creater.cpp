/*
 * Plays short effects on an object and takes them back into their pools after a fixed time. GetVfx
 * makes a pool for a name at its first use, places a pooled object under the parent and starts its
 * VfxObj. That object then runs its own timer and returns itself, so callers need not release it.
 */
#include "game/level/units/vfx_creater.h"

#include "engine/base/log.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/level/units/battle_audio.h"

namespace ember {
namespace {

const RegisterComponent<VfxObj> kVfxObj("VfxObj");
const RegisterComponent<VfxCreater> kVfxCreater("VfxCreater");

constexpr float kVfxSeconds = 3;

}  // namespace

void VfxObj::PlayerVfx(Ref<PoolManager> pools, std::string poolName, bool autoReturn, float seconds) {
  PlayParticles(Owner());
  if (const auto figure = Owner().GetBelow<Figure>()) figure->Play(skeletonAnimationName);
  if (autoReturn) {
    // A timer left from an earlier play would otherwise take the effect away in the middle of this
    // one.
    Stop(return_);
    return_ = StartRoutine(ReturnAfter(pools, std::move(poolName), seconds));
  }
  if (const auto audio = Non3DBattleAudioManager::Instance) {
    audio->RequestVfxSound(vfxClip, 1, Non3DBattleAudioManager::kUsualPitchRange);
  }
}

Routine VfxObj::ReturnAfter(Ref<PoolManager> pools, std::string poolName, float seconds) {
  co_await Seconds(seconds);
  // The pool is checked after the wait, since it may have gone meanwhile; the effect then stays
  // where it is.
  if (!pools || !pools->HasPool(poolName)) co_return LogWarning("未找到Pool");
  LogMessage("特效回池");
  pools->Return(poolName, Owner());
}

Ref<VfxObj> VfxCreater::GetVfx(const std::string& name, Object& parent, Vec3 offset) {
  // Without pictures the template is not even looked up, and no pool is made.
  const Template source = Battle().showsPictures ? FindTemplate("Prefabs/VFX/" + name) : nullptr;
  if (!source) return {};
  if (!poolManager->HasPool(name)) {
    poolManager->CreatePool(name, [source](Object& holder) { return Instantiate(source, {holder}); });
  }
  const Ref<Object> object = poolManager->Get(name);
  if (!object) return {};
  object->SetParent(parent, Keep::LocalPlacement);
  object->SetLocalPosition(offset);
  const Ref<VfxObj> effect = object->Get<VfxObj>();
  effect->PlayerVfx(poolManager, name, true, kVfxSeconds);
  return effect;
}

}  // namespace ember
