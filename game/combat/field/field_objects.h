// What skills leave lying on the field: lasting areas, mines and rings of stones. Areas and mines act through the
// SkillBuffC of their object.
#pragma once

#include <vector>

#include "engine/space/collider.h"
#include "game/combat/skills/skill_setting.h"
#include "game/combat/unit/status.h"

namespace ember {

class SkillBuffC;

// An ice field or a swamp: it acts when it is placed, two frames later, and from then on once a second.
class ChiXuAreaControl : public Component {
 public:
  static constexpr int kOrder = kShotsOrder;

  void StartSet(const SkillSetting& skill, StatusC& caster);
  void Step() override;

 private:
  Ref<SkillBuffC> thisBuffC_;
  float tempIndexTime_ = 1;  // since it last acted
};

// A mine is spent by whoever touches it first, and goes off when that is an enemy.
class DiLeiControl : public Component, public ContactListener {
 public:
  void StartSet(const SkillSetting& skill, StatusC& caster);
  void OnContact(Collider& other) override;

  EMBER_FIELDS(hitEffect)

  Template hitEffect = nullptr;  // the explosion

 private:
  SkillSetting thisSkillItem_;
  Ref<StatusC> magicer_;  // none once it is spent
  BattleTeam shooterTag_ = BattleTeam::BlueTeam;
};

// The picture of a ring of stones, which lasts as long as the ring should.
class DiXingStoneTime : public Component {
 public:
  void PaStart(float lifetime);

  EMBER_FIELDS(dixingPa)

  Ref<Object> dixingPa;  // with particles
};

// For the level: each gives what it has placed, which removes itself in time. Mines lie until somebody treads on them.
std::vector<Ref<Object>> PlaceMines(Vec3 around, const SkillSetting& skill, StatusC& caster, int count);
Ref<Object> PlaceSwamp(Vec3 place, const SkillSetting& skill, StatusC& caster);
Ref<Object> PlaceIceField(Vec3 place, const SkillSetting& skill, StatusC& caster);
Ref<Object> PlaceStones(Vec3 place, float lifetime);

}  // namespace ember
