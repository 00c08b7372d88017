// Components that give a shot or a skill's effect object its picture, a template of "Prefabs/Look/". Where
// nobody watches they make nothing. A picture NAME may have skins, NAME.WORD; the first word for which there is one
// counts.
#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <string>

#include "engine/draw/camera.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_buff.h"
#include "game/combat/unit/ani_to_event.h"

namespace ember {
namespace {

constexpr std::array<const char*, kElementCount> kElementWords{"plain", "fire",  "water", "earth",
                                                               "wind",  "light", "dark"};

Template FindLook(const std::string& name, std::initializer_list<std::string_view> skins) {
  if (name.empty()) return nullptr;
  const std::string path = "Prefabs/Look/" + name;
  for (const std::string_view skin : skins) {
    if (const Template skinned = FindTemplate((path + ".").append(skin))) return skinned;
  }
  return FindTemplate(path);
}

// `picture` flies with the shot, `hit` shows where it ends, and `slash` is the way of the attacker's blade. Their skins
// are the word of his weapon (`hits` in his figure's text), then "blue" or "red" for his side.
class ShotLook : public Component {
 public:
  static constexpr int kOrder = kShotsOrder - 1;  // a beam hits in its start

  void OnStart() override {
    if (!Battle().showsPictures) return;
    BulletStatusC& shot = *Owner().Get<BulletStatusC>();
    const Ref<Figure> figure = shot.atker ? shot.atker->GetSkeletonAnimator() : Ref<Figure>();
    const std::string weapon = figure && figure->Data() ? figure->Data()->fight.hits : "";
    const char* side = shot.shooterTag == BattleTeam::BlueTeam ? "blue" : "red";
    if (!hit_.empty()) shot.hitEffect = FindLook(hit_, {weapon, side});
    if (const Ref<Object> shown = ShowEffectOn(FindLook(picture_, {weapon, side}), Owner())) {
      shown->SetLocalScale(Vec3(shot.hitScale));
    }
    if (shot.atker && shot.targetStatusC) ShowSlash(FindLook(slash_, {weapon, side}), *shot.atker, *shot.targetStatusC);
  }

  EMBER_FIELDS(picture_, hit_, slash_)

 private:
  // In a crowd only heads and shoulders are seen: a slash lower down would seem to strike the one in front.
  static Vec3 Shoulder(const StatusC& unit) {
    return unit.Position() + kUp * (unit.model ? unit.model->Height() * 0.55f : 0);
  }

  // It cuts towards the target, just before it, and grows with whoever strikes.
  static void ShowSlash(Template picture, const StatusC& attacker, const StatusC& target) {
    const Vec3 from = Shoulder(attacker), to = Shoulder(target);
    const Ref<Object> shown = ShowEffect(picture, {.position = glm::mix(from, to, 0.7f)}, kSlashSeconds);
    if (!shown) return;
    const Vec3 way = Camera::Main()->ToScreen(to) - Camera::Main()->ToScreen(from);
    shown->Get<Particles>()->direction = glm::degrees(std::atan2(way.y + std::abs(way.x) * kLift, way.x));
    shown->SetLocalScale(Vec3(attacker.model ? std::min(attacker.model->Height(), kLargestSlash) : 1));
  }

  static constexpr float kSlashSeconds = 0.3f, kLargestSlash = 1.8f;
  static constexpr float kLift = 0.6f;  // level ones of two who strike each other would make a ring

  std::string picture_, hit_, slash_;
};

// On the ground where the skill acts. Its skin is the word of the skill's element. Pictures are drawn for a reach of
// 1: their child "Area" is enlarged, and their other particles spread and multiply.
class SkillLook : public Component {
 public:
  void OnStart() override {
    if (!Battle().showsPictures) return;
    const SkillBuffC& skill = *Owner().Get<SkillBuffC>();
    const auto element = std::min<size_t>(static_cast<size_t>(skill.magicSys), kElementCount - 1);
    const Template look =
        FindLook(skill.IsForFriends() && !forFriends_.empty() ? forFriends_ : picture_, {kElementWords[element]});
    const Ref<StatusC> only = skill.OnlyTarget();
    const Vec3 place = only ? only->Position() : Owner().Position() * Vec3(1, 0, 1);
    const float reach = std::max(skill.Reach(), kLeastReach);
    if (IsShownAlready(look, place, reach)) return;
    shown_ = {look, place, Clock::Time()};
    if (const Ref<Object> picture = ShowEffect(look, {Owner(), place, kUnturned})) Spread(*picture, reach);
  }

  EMBER_FIELDS(picture_, forFriends_)

 private:
  static constexpr float kLeastReach = 0.7f;
  static constexpr float kSameMoment = 0.3f;

  struct Shown {
    Template look = nullptr;
    Vec3 place{0};
    double time = 0;
  };

  // The soldiers of a troop cast together, and a dozen pictures on top of each other would be a blot.
  static bool IsShownAlready(Template look, Vec3 place, float reach) {
    return std::ranges::any_of(FindComponents<SkillLook>(), [&](Ref<SkillLook> other) {
      const Shown& shown = other->shown_;
      return shown.look == look && Clock::Time() - shown.time < kSameMoment &&
             glm::distance(shown.place, place) < reach;
    });
  }

  static void Spread(const Object& picture, float reach) {
    for (const Ref<Object>& piece : picture.Children()) {
      const Ref<Particles> particles = piece->Get<Particles>();
      if (piece->Name() == "Area") {
        piece->SetLocalScale(Vec3(reach));
      } else if (particles && particles->area != Vec2(0)) {
        particles->area *= reach;
        particles->burst = Round(particles->burst * reach);
        particles->rate *= reach;
      }
    }
  }

  std::string picture_, forFriends_;
  Shown shown_;
};

// Asks the level for a clip, which so outlives a short picture and counts against the limits of a fight's sounds.
class FightSound : public Component {
 public:
  void OnCreated() override { Battle().RequestAttackSound(clip_, 1, 0.05f); }

  EMBER_FIELDS(clip_)

 private:
  std::string clip_;
};

const RegisterComponent<FightSound> kFightSound("FightSound");
const RegisterComponent<ShotLook> kShotLook("ShotLook");
const RegisterComponent<SkillLook> kSkillLook("SkillLook");

}  // namespace
}  // namespace ember
