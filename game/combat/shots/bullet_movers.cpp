/*
 * Moves shots and ends them: one kind waits and then flies straight, another rides along with its
 * attacker, and both go by a timer or at a wall. A third passes the values of a master shot to a
 * child. All of them rely on a BulletStatusC.
 */
#include "game/combat/shots/bullet_movers.h"

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "engine/time/routine.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"

namespace ember {
namespace {

const RegisterComponent<DelayBulletMove> kDelayed("DelayBulletMove");
const RegisterComponent<BulletSetParentC> kAttached("BulletSetParentC");
const RegisterComponent<BulletChildGetDamageC> kChild("BulletChildGetDamageC");

void BreakAtWall(Object& shot, const Collider& touched) {
  if (touched.Owner().Tag() != "Wall") return;
  // Shown before the shot is destroyed, since it takes the shot's place and rotation.
  ShowEffect(shot.Get<BulletStatusC>()->hitEffect, {.position = shot.Position(), .rotation = shot.Rotation()}, 1);
  Destroy(shot);
}

}  // namespace

void DelayBulletMove::OnStart() { StartRoutine(Fly()); }

Routine DelayBulletMove::Fly() {
  co_await Seconds(delay);
  moving_ = true;
  // The lifetime counts from the start of the movement: delay 0.5 and duration 2 make 2.5 seconds
  // in all.
  DestroyAfter(Owner(), duration);
}

void DelayBulletMove::Step() {
  if (moving_)
    Owner().SetPosition(Owner().Position() + Owner().Rotation() * relativeDirection * speed * Clock::Delta());
}

void DelayBulletMove::OnContact(Collider& other) { BreakAtWall(Owner(), other); }

void BulletSetParentC::OnStart() {
  Object& shot = Owner();
  const Ref<StatusC> attacker = shot.Get<BulletStatusC>()->atker;
  if (!attacker) return Destroy(shot);
  if (setRotation) shot.SetAngles(rotationSetTo);
  shot.SetParent(attacker->Owner());
  // Only z moves to the attacker's; x and y stay where the shot was made.
  shot.SetPosition({shot.Position().x, shot.Position().y, attacker->Position().z});
  DestroyAfter(shot, duration);
}

void BulletSetParentC::OnContact(Collider& other) {
  if (!penetrate) BreakAtWall(Owner(), other);
}

// Copies once, so the master's values must be set by then; later changes do not reach the child.
void BulletChildGetDamageC::OnStart() {
  const BulletStatusC& whole = *master->Get<BulletStatusC>();
  BulletStatusC& own = *Owner().Get<BulletStatusC>();
  own.totalDamage = whole.totalDamage;
  own.shooterTag = whole.shooterTag;
  own.atker = whole.atker;
}

}  // namespace ember
