/*
 * Drops shots of one skill from above a spot. BeginSet must come first: it hands over the skill
 * and the caster and starts the lifetime, after which Step times the gaps and Drop makes each
 * shot.
 */
#include "game/combat/shots/bullet_multiple_spawn.h"

#include "engine/base/random.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/shots/bullet_status.h"

namespace ember {
namespace {

const RegisterComponent<BulletMultipleSpawnC> kRegistered("BulletMultipleSpawnC");

constexpr float kRainSeconds = 5;
constexpr float kDropEvery = 0.2f;
constexpr float kSpread = 3;
constexpr float kHeight = 5;

}  // namespace

void BulletMultipleSpawnC::BeginSet(int skillIndex, Rec<Skills> skill, StatusC& user) {
  skIndex_ = skillIndex;
  mySkills_ = std::move(skill);
  myStatus_ = user;
  DestroyAfter(Owner(), kRainSeconds);
}

void BulletMultipleSpawnC::Step() {
  if (!mySkills_) return;
  if (!myStatus_) return Destroy(Ref(Owner()));
  // The step that brings wait_ up to kDropEvery still returns, so the shot falls in the step after
  // it.
  if (wait_ < kDropEvery) {
    wait_ += Clock::Delta();
    return;
  }
  wait_ = 0;
  Drop();
}

void BulletMultipleSpawnC::Drop() {
  const float x = RandomFloat(-kSpread, kSpread);
  const float z = RandomFloat(-kSpread, kSpread);
  const Ref<BulletStatusC> shot = MakeShot(spawnPrefab, Owner().Position() + Vec3(x, kHeight, z), -kUp);
  // With 0 links MagicSetting returns before it uses the percent, so the 100 has no effect here.
  if (shot) shot->MagicSetting(skIndex_, mySkills_, *myStatus_, {}, {}, 0, 100);
}

}  // namespace ember
