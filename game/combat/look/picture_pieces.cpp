// Pieces of pictures that need more than a sprite or particles. No rule reads them.
#include <cmath>

#include "engine/draw/camera.h"
#include "engine/draw/world_line.h"
#include "engine/draw/world_sprite.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/shots/bullet_shot.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/unit/ani_to_event.h"

namespace ember {
namespace {

constexpr float kSoldierHeight = 1.41f;

// Puts a picture that is drawn for a soldier at the feet of the unit that carries it, and makes it as tall as that one.
class UnitSized : public Component {
 public:
  void LateStep() override {
    const Ref<StatusC> unit = Owner().GetAbove<StatusC>();
    if (!unit || !unit->model) return;
    Owner().SetPosition(unit->Position());
    Owner().SetLocalScale(unit->model->Height() / kSoldierHeight / unit->Owner().Scale());
  }
};

// The sign of a timed effect, over the unit's head and its bar. Those of one unit stand side by side.
class HeadMark : public WorldSprite {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override {
    const Ref<StatusC> unit = Owner().GetAbove<StatusC>();
    if (!unit || !unit->model) return;
    const Vec2 head = Camera::Main()->ToScreen(unit->Position() + kUp * unit->model->Height());
    const float fromMiddle = Owner().SiblingIndex() - (Owner().Parent()->ChildCount() - 1) / 2.f;
    const float scale = unit->isHero || unit->isBoss ? 1 : kOnSoldiers;
    const Vec2 right = plane.x * scale;
    WorldSprite::Draw(paint, {head + right * (fromMiddle * size.x * 0.85f), right, plane.y * scale}, alpha);
  }

 private:
  static constexpr float kOnSoldiers = 0.65f;  // in a row, each sign lies on the soldier behind
};

// Several of one sprite, which circle round their object's place.
class Circling : public WorldSprite {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override {
    for (int i = 0; i < count_; ++i) {
      const auto angle = static_cast<float>(std::fmod(Clock::Time() / seconds_, 1) + 1.0 * i / count_) * kWholeTurn;
      WorldSprite::Draw(paint, {plane(radius_ * Vec2(std::cos(angle), std::sin(angle))), plane.x, plane.y}, alpha);
    }
  }

  void Fields(auto& v) {
    WorldSprite::Fields(v);
    EMBER_VISIT(v, count_, radius_, seconds_);
  }

 private:
  static constexpr float kWholeTurn = glm::radians(360.f);

  int count_ = 3;
  Vec2 radius_{0.3f, 0.1f};
  float seconds_ = 1;  // a round
};

// From the shot above it to where its beam ends.
class BeamLine : public WorldLine {
 public:
  Vec3 End() const override {
    const Ref<BulletShotC> shot = Owner().GetAbove<BulletShotC>();
    return shot ? shot->BeamEnd() : WorldLine::End();
  }
};

// Back to where it was first seen.
class TrailLine : public WorldLine {
 public:
  void OnCreated() override { start_ = Owner().Position(); }
  Vec3 End() const override { return start_; }

 private:
  Vec3 start_{0};
};

// Shots fly straight. This lifts the picture of one into an arc, and turns it along that.
class Lob : public Component {
 public:
  void OnCreated() override { start_ = Owner().Position(); }

  void LateStep() override {
    const Ref<BulletStatusC> shot = Owner().GetAbove<BulletStatusC>();
    if (!shot || !shot->target) return;
    const Object& flying = shot->Owner();
    const float flown = PlanarDistance(start_, flying.Position());
    const float whole = flown + PlanarDistance(flying.Position(), shot->target->Position()) + 0.01f;
    const float share = flown / whole;
    Owner().SetPosition(flying.Position() + kUp * (slope_ * flown * (1 - share)));
    Owner().SetRotation(RotationTowards(flying.Forward() + kUp * (slope_ * (1 - 2 * share))));
  }

  EMBER_FIELDS(slope_)

 private:
  float slope_ = 0.7f;  // at which it sets off
  Vec3 start_{0};
};

const RegisterComponent<UnitSized> kUnitSized("UnitSized");
const RegisterComponent<HeadMark> kHeadMark("HeadMark");
const RegisterComponent<Circling> kCircling("Circling");
const RegisterComponent<BeamLine> kBeamLine("BeamLine");
const RegisterComponent<TrailLine> kTrailLine("TrailLine");
const RegisterComponent<Lob> kLob("Lob");

}  // namespace
}  // namespace ember
