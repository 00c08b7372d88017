/*
 * Moves a shot and tells the BulletStatusC on the same object when it has reached its target.
 * OnStart reads that component once to choose between beam, homing and straight flight, so
 * Setting, MagicSetting or AniDo must have filled it in before then. A beam strikes within
 * OnStart, a homing shot when Home arrives. A shot that flies straight never reports a hit from
 * here: its strikes come from BulletStatusC's own OnContact.
 */
#include "game/combat/shots/bullet_shot.h"

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"

namespace ember {
namespace {

const RegisterComponent<BulletShotC> kRegistered("BulletShotC");

constexpr int kFallingShotLayer = 12;
constexpr float kLongestWave = 5;  // seconds
constexpr float kBeamSeconds = 0.4f;

}  // namespace

void BulletShotC::OnStart() {
  mybullet_ = Owner().Get<BulletStatusC>();
  // Step reads mybullet_ without a check, so the component must not run without one.
  if (!mybullet_) return SetEnabled(false);
  if (mybullet_->isLaser) return FireBeam();
  // A display shot ends in its dummy, which stands still.
  homes_ = mybullet_->target.Id() != 0 && (!mybullet_->canThrough || mybullet_->IsForDisplay());
  if (mybullet_->target) Owner().LookAt(AimPoint());
  atkForward_ = Owner().Forward();
  // The vector is not brought back to length 1: a facing of (0, -0.6, 0.8) becomes (0, 0, 0.8),
  // and at Speed 20 the wave covers 16 a second.
  if (mybullet_->isCiyuanbo) atkForward_.y = 0;
}

Vec3 BulletShotC::AimPoint() const { return mybullet_->target->Position() + kUp * (upSpeed * mybullet_->hitScale); }

Vec3 BulletShotC::BeamEnd() const {
  if (!mybullet_ || !mybullet_->target) return Owner().Position();
  return mybullet_->target->Position() + kUp * (0.5f * mybullet_->hitScale);
}

void BulletShotC::FireBeam() {
  DestroyAfter(Owner(), 0.5f);
  const Ref<Object> target = mybullet_->target;
  if (!target) return;
  Owner().LookAt(BeamEnd());
  if (mybullet_->beginTrans) Owner().SetParent(mybullet_->beginTrans);
  ShowEffectOn(LaserBeam, Owner(), kBeamSeconds);
  ShowEffectOn(LaserStart, Owner(), kBeamSeconds);
  if (const Ref<Object> flash = ShowEffect(LaserEnd, {target, BeamEnd()}, kBeamSeconds)) {
    flash->SetLocalScale(flash->LocalScale() * mybullet_->hitScale);
  }
  mybullet_->TryResolveTargetHit();
}

void BulletShotC::Step() {
  if (mybullet_->isLaser) return;
  flyTime_ += Clock::Delta();
  // A display shot has no attacker from the start, so a missing one ends only the others.
  const bool orphaned = !mybullet_->atker && !mybullet_->IsForDisplay();
  if (orphaned || (mybullet_->isCiyuanbo && flyTime_ > kLongestWave)) return Destroy(Ref(Owner()));
  if (homes_) return Home();
  Owner().SetPosition(Owner().Position() + atkForward_ * (Speed * Clock::Delta()));
}

void BulletShotC::Home() {
  const Ref<StatusC> unit = mybullet_->targetStatusC;
  if (!mybullet_->target || (unit && unit->isDead)) return Destroy(Ref(Owner()));
  const Vec3 aim = AimPoint();
  const float step = Speed * Clock::Delta();
  // Measured before the move. At Speed 20 and a step of 0.05 seconds the shot covers 1, so from
  // 0.7 away it arrives now, and MoveTowards puts it on the aim point before the hit shows its
  // effect there.
  const bool arrives = glm::distance(Owner().Position(), aim) <= step;
  Owner().LookAt(aim);
  Owner().SetPosition(MoveTowards(Owner().Position(), aim, step));
  if (!arrives) return;
  mybullet_->TryResolveTargetHit();
  Destroy(Ref(Owner()));
}

void BulletShotC::OnContact(Collider& other) {
  if (other.Owner().Tag() != "Ground" || (mybullet_ && mybullet_->isCiyuanbo)) return;
  ShowEffect(hitEffect, {{}, Owner().Position(), Owner().Rotation()}, 0.4f);
  if (Owner().Layer() == kFallingShotLayer) DestroyAfter(Owner(), 0.5f);
}

}  // namespace ember
