// The effect object of a skill: it heals, harms or buffs one unit, or all of one side around its place. It acts as
// soon as it is set up, and does nothing more once its caster no longer exists.
#pragma once

#include "game/combat/skills/skill_setting.h"
#include "game/combat/unit/status.h"

namespace ember {

class SkillBuffC : public Component {
 public:
  static constexpr int kOrder = kShotsOrder;

  // Both act at once. This one, for auras, deaths and chaos magic, removes its object after `desTime` seconds.
  void SetBuffData(Rec<Skills> skill, StatusC& caster, float desTime);
  // For casts, mines and areas.
  void SetBuffData(const SkillSetting& slot, StatusC& caster, bool neverDestory);
  // Acts once more.
  void DoBuff();
  // The radius within which it touches units; 0 when it acts on one.
  float Reach() const { return aoeRange / 1.42f; }
  bool IsForFriends() const { return mySkills_.impactType == 0; }
  // The one on whom it acts; none for an area.
  Ref<StatusC> OnlyTarget() const;

  EMBER_FIELDS(hitEffect, hitEffectTime, posYUp, dafashiUp, destoryTime)

  Template hitEffect = nullptr;  // on each unit whose hit points it changes
  float hitEffectTime = 1;
  float posYUp = 0;
  float dafashiUp = 1;  // the strength of its buffs
  float destoryTime = 1;

  float aoeRange = 0;
  Elementala magicSys = Elementala::Normal;

 private:
  void Take(const SkillSetting& slot, StatusC& caster);
  void ApplyEffect(StatusC& caster, StatusC& unit);
  void Heal(const StatusC& caster, StatusC& unit) const;
  void Harm(StatusC& caster, StatusC& unit) const;
  void TryBuff(StatusC& caster, StatusC& unit) const;

  SkillSetting mySkills_;
  Ref<StatusC> magicer_;
  int hpChange_ = 0;
  bool isShenFa_ = false;  // the divine punishment, which may paralyse
};

// Makes the template of a row there, and lets it act or rain. An icon without a template of its own acts through the
// plain one; the caller never needs to know.
Ref<Object> CastRowAt(Rec<Skills> skill, StatusC& caster, Vec3 place, float seconds);

}  // namespace ember
