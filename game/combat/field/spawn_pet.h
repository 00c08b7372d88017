// On the template of a summoning skill: asks the level for what the skill's icon names, and removes its own object.
#pragma once

#include "engine/object/object.h"
#include "game/combat/skills/skill_setting.h"

namespace ember {

class StatusC;

class SpawnPetC : public Component {
 public:
  // At the object's place, or at the caster's where nobody can stand there.
  void InitSpawn(const SkillSetting& skill, StatusC& caster);
};

}  // namespace ember
