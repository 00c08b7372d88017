/*
 * Lets a figure on display attack a practice dummy at slightly uneven intervals. Step only
 * triggers an animation; the shot leaves later, when the "AtkNear" message arrives and the
 * AniToEvent on the same object supplies the shot's template and starting points.
 */
#include "game/combat/unit/ani_to_atk.h"

#include <ranges>

#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/unit/ani_to_event.h"

namespace ember {
namespace {

const RegisterComponent<AniToAtk> kRegistered("AniToAtk");

// In seconds; the draw in ReSetAtkCd stretches it to between 1.17 and 1.43.
constexpr float kPause = 1.3f;

}  // namespace

void AniToAtk::OnStart() {
  ReSetAtkCd();
  myTarget_ = ground ? ground->Get<PracticeGround>()->FindClosetTarget(Owner()) : nullptr;
  if (!myTarget_) return;
  const Vec3 place = Owner().Position();
  if (const auto figure = Owner().Get<Figure>()) figure->scaleX = myTarget_->Position().x < place.x ? -1 : 1;
}

void AniToAtk::ReSetAtkCd() {
  atkTime_ = 0;
  atkCd_ = kPause * dice_.Float(0.9f, 1.1f);
}

void AniToAtk::Step() {
  atkTime_ += Clock::Delta();
  if (atkTime_ <= atkCd_) return;
  ReSetAtkCd();
  if (const auto animator = Owner().Get<Animator>()) animator->SetTrigger(dice_.Int(0, 2) == 0 ? "ToAtk" : "ToIdle");
}

bool AniToAtk::OnMessage(std::string_view name) {
  const Ref<AniToEvent> model = Owner().Get<AniToEvent>();
  if (name != "AtkNear" || !model || !myTarget_) return false;
  if (model->heads < 2) {
    Shoot(model->AttackPoint(), myTarget_, false);
    return true;
  }
  // Fires from the first `heads` points, or fewer if the figure has fewer, and asks for a target
  // for each shot.
  for (const Vec3 head : model->HeadPoints() | std::views::take(model->heads)) {
    Shoot(head, ground->Get<PracticeGround>()->RandTarget(), true);
  }
  return true;
}

void AniToAtk::Shoot(Vec3 from, Ref<Object> target, bool asBeam) {
  if (!target) return;
  // AniToEvent is used unchecked here, so callers must have made sure that the object has one, as
  // OnMessage does.
  const auto shot = MakeShot(Owner().Get<AniToEvent>()->attackPrefab, from, target->Position() - from);
  if (!shot) return;
  shot->Owner().SetLocalScale(Vec3(bulletVfxSize));
  shot->AniDo(target, {}, asBeam, bulletVfxSize);
}

}  // namespace ember
