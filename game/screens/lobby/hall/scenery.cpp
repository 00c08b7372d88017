// The components that only the templates of hall and hub name. No rule depends on them.
#include <cmath>
#include <numbers>

#include "engine/draw/particles/particles.h"
#include "engine/object/object.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"

namespace ember {
namespace {

// Swings its object to and fro, for ever: clouds, flags, flames. It adds its swing to the object's place, so that a
// widget still follows its anchors.
class Sway : public Component {
 public:
  void OnStart() override {
    restAngles_ = Owner().LocalAngles();
    restScale_ = Owner().LocalScale();
  }

  void Step() override {
    Object& object = Owner();
    const auto swing = static_cast<float>(std::sin(2 * std::numbers::pi * Clock::Time(TimeKindOf(object)) / seconds));
    object.SetLocalPosition(object.LocalPosition() + Vec3(shift * (swing - swing_), 0));
    object.SetLocalAngles(restAngles_ + Vec3(0, 0, turn * swing));
    object.SetLocalScale(restScale_ * Vec3(1.f + grow * swing, 1));
    swing_ = swing;
  }

  EMBER_FIELDS(seconds, shift, turn, grow)

  float seconds = 1;  // there and back
  // At the far end of the swing: in the parent's units, in degrees, and as a share of its size.
  Vec2 shift{0};
  float turn = 0;
  Vec2 grow{0};

 private:
  float swing_ = 0;
  Vec3 restAngles_{0}, restScale_{1};
};

// Its stand-in is shown exactly while its own object is switched off, as a scaffold is until the building stands.
class Replaces : public Component {
 public:
  void OnEnabled() override { Follow(); }
  void OnDisabled() override { Follow(); }

  EMBER_FIELDS(standIn)

  Ref<Object> standIn;

 private:
  void Follow() const {
    if (standIn) standIn->SetActive(!Owner().IsActive());
  }
};

// Gives way under a practice shot, and sheds some straw.
class Dummy : public Component {
 public:
  bool OnMessage(std::string_view name) override {
    if (name != "Struck") return false;
    Kill(recovery_);
    Owner().SetLocalScale({1.07f, 0.9f, 1});
    recovery_ = ScaleTo(Owner(), Vec3(1), 0.3f)->SetEase(Ease::OutBack);
    PlayParticles(Owner());
    return true;
  }

 private:
  Ref<Tween> recovery_;
};

const RegisterComponent<Dummy> kDummy("Dummy");
const RegisterComponent<Sway> kSway("Sway");
const RegisterComponent<Replaces> kReplaces("Replaces");

}  // namespace
}  // namespace ember
