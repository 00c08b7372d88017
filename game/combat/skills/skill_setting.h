#pragma once

#include <string>

#include "engine/base/rec.h"
#include "engine/draw/sprite.h"
#include "engine/store/template.h"
#include "game/combat/unit/kinds.h"

namespace ember {

struct Skills;

enum class BSpawnType { FromPlayer, AtMouse };

// One slot for an active skill.
struct SkillSetting {
  int skillIndex = -1;  // its own place; -1 while it is empty
  Rec<Skills> row;      // what it was filled from
  int skillId = 0;
  int skillLv = 0;
  std::string skillName;
  std::string skillIcon;
  std::string description;
  Sprite iconSprite = nullptr;  // only where there is a button
  Template skillPrefab = nullptr;
  BSpawnType skillSpawn = BSpawnType::FromPlayer;

  int skillBase = 0;
  int skillFactor = 0;
  int isEffectByWisdom = 0;  // 2: the amount grows with attack, else with spell power
  Elementala MagicSys = Elementala::Normal;
  int magicRange = 0;
  float AOERange = 0;
  int impactType = 0;  // 0: on the caster's side
  int coolDown = 0;
  int skillNum = 0;  // uses left; 0 shows no number

  BuffType buffId = BuffType::None;
  int buffHitChance = 0;
  int buffValue1 = 0;
  int buffValue2 = 0;
  int buffDuration = 0;

  // From the unit's template.
  int manaCost = 0;
  Template castEffect = nullptr;
  std::string soundEffect;
};

// All that the row says, with the template that a cast makes.
SkillSetting SlotOf(const Rec<Skills>& row);

}  // namespace ember
