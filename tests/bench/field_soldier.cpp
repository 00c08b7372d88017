/*
 * Lets soldiers seek the nearest enemy, walk into range and strike. Enlist must come before the
 * first Step, as it fetches the components that the rest uses. Fight only starts the attack clip;
 * the clip's event comes back through OnMessage and launches a shot, whose contact calls Hurt on
 * the enemy. At zero health a soldier switches itself off, and an event of the death clip later
 * hides it, but the object remains for the field to count.
 */
#include "tests/bench/field_soldier.h"

#include <limits>
#include <utility>

#include "engine/base/random.h"
#include "engine/object/types.h"
#include "engine/space/queries.h"
#include "engine/store/template.h"
#include "engine/time/clock.h"
#include "engine/time/delayed.h"

namespace ember {
namespace {

constexpr struct {
  const char *tag, *fighter, *archer;
  float facing;
} kSides[] = {{"West", "h_spear", "h_bow", 1}, {"East", "u_bones", "u_bow", -1}};

constexpr float kSight = 50;
constexpr float kFighterRange = 1.2f, kArcherRange = 7;
constexpr int kFightingPriority = 20, kWalkingPriority = 50;
constexpr Vec3 kChest{0, 0.5f, 0};

// Flies straight, and hurts the first living enemy that it touches.
class FieldShot : public Component, public ContactListener {
 public:
  void Step() override { Owner().SetPosition(Owner().Position() + velocity * Clock::Delta()); }

  void OnContact(Collider& other) override {
    // Comrades, trees and ground do not carry the enemy's tag, so the shot passes through them.
    // Enlist puts these tags on soldiers, hence the unchecked Get below.
    if (other.Owner().Tag() != enemyTag) return;
    other.Owner().Get<FieldSoldier>()->Hurt(RandomInt(8, 17));
    Destroy(Owner());
  }

  Vec3 velocity{0};
  std::string_view enemyTag;
};

const RegisterComponent<FieldShot> kShot("FieldShot");

}  // namespace

void FieldSoldier::Enlist(int side, bool archer) {
  side_ = side;
  archer_ = archer;
  agent_ = Owner().Get<Agent>();
  figure_ = Owner().Get<Figure>();
  animator_ = Owner().Get<Animator>();
  figure_->SetData(FindFigure(archer ? kSides[side].archer : kSides[side].fighter));
  figure_->scaleX = kSides[side].facing;
  Owner().SetTag(kSides[side].tag);
  Owner().Get<Collider>()->SetSubject(this);
}

void FieldSoldier::Hurt(int damage) {
  health_ -= damage;
  if (health_ > 0) return;
  agent_->SetEnabled(false);
  // With the collider off, searches and shots no longer find the body. The animator stays on to
  // play the death clip.
  Owner().Get<Collider>()->SetEnabled(false);
  animator_->SetTrigger("Die");
  SetEnabled(false);
}

void FieldSoldier::Step() {
  untilSearch_ -= Clock::Delta();
  untilAttack_ -= Clock::Delta();
  if (untilSearch_ <= 0 || (target_ && target_->health_ <= 0)) Search();
  if (target_) Fight();
}

void FieldSoldier::LateStep() { figure_->order = OrderAt(Owner().Position()); }

bool FieldSoldier::OnMessage(std::string_view name) {
  if (name == "AtkNear" && target_) Shoot();
  if (name == "DieTrigger") CallAfter(Owner(), 1, [this] { Owner().SetActive(false); });
  return true;
}

void FieldSoldier::Search() {
  // Shared by all soldiers, so that its memory serves one search after another. `nearest` points
  // into it and must not be kept beyond this call.
  static std::vector<ColliderHit> enemies;
  const Vec3 place = Owner().Position();
  FindOverlaps(place, kSight, {.tag = kSides[1 - side_].tag}, enemies);
  const ColliderHit* nearest = nullptr;
  float least = std::numeric_limits<float>::infinity();
  for (const ColliderHit& enemy : enemies) {
    const float x = enemy.place.x - place.x, z = enemy.place.z - place.z;
    if (x * x + z * z >= least) continue;
    least = x * x + z * z;
    nearest = &enemy;
  }
  target_ = nearest ? nearest->Subject<FieldSoldier>() : nullptr;
  untilSearch_ = nearest ? 1 : 0.1f;
}

void FieldSoldier::Fight() {
  const Vec3 place = Owner().Position(), goal = target_->Owner().Position();
  const bool walking = glm::distance(place, goal) > (archer_ ? kArcherRange : kFighterRange);
  if (std::exchange(walking_, walking) != walking) animator_->SetTrigger(walking ? "ToWalk" : "ToIdle");
  figure_->scaleX = goal.x > place.x ? 1 : -1;
  agent_->priority = walking ? kWalkingPriority : kFightingPriority;
  agent_->SetStopped(!walking);
  if (walking) agent_->SetDestination(goal);
  // The pause also runs down on the march, so a soldier who arrives after it can strike at once.
  if (walking || untilAttack_ > 0) return;
  untilAttack_ = RandomFloat(0.9f, 1.1f);
  animator_->SetTrigger("ToAtk");
}

void FieldSoldier::Shoot() {
  // At 60 frames a second a step is 0.27, less than the shot's own width of 0.3, so it does not
  // leap over a body.
  constexpr float kSpeed = 16;
  const Vec3 place = Owner().Position(), way = target_->Owner().Position() - place;
  const Ref<Object> object = Instantiate(archer_ ? "FieldArrow" : "FieldBlow", {Owner().Parent(), place + kChest});
  const Ref<FieldShot> shot = object->Get<FieldShot>();
  shot->velocity = Direction(way) * kSpeed;
  shot->enemyTag = kSides[1 - side_].tag;
  object->SetRotation(RotationTowards(way));
  // It may fly one unit further than the target stood: from 7 away it lives (7 + 1) / 16 = 0.5 s,
  // and then a miss is cleared up.
  DestroyAfter(*object, (glm::length(way) + 1) / kSpeed);
}

}  // namespace ember
