// One timed effect on one unit, with all that it has really changed: undoing gives back what is kept here, and never
// works an amount out anew.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"
#include "game/combat/unit/kinds.h"

namespace ember {

class AniToEvent;
class StatusC;
struct EffectRule;

// With time and amounts as StatusC::ApplyBuff has worked them out. For a transformation `amount` is the creature's id
// and `amount2` the percent of its values that is added; for a shield `amount` is its points.
struct EffectOrder {
  BuffType type = BuffType::None;
  Ref<StatusC> caster;
  float duration = 0;
  int amount = 0;
  int amount2 = 0;
  Template picture = nullptr;  // none: the template that is named like the type
};

// What an effect adds to the unit's `buffHData` and `baseSkillAttr`.
struct EffectAmounts {
  float Atk = 0;
  int Def = 0;
  float Ap = 0, Move = 0, AtkRange = 0;
  int kuangreBuff = 0, jixiangongsuBuff = 0, canfeiDebuff = 0, downGongsSu = 0, aoeAtkPercent = 0;
  float xuruoDebuff = 0;
};

// What a unit was before it became a sheep or another creature.
struct OwnShape {
  Ref<AniToEvent> figure;
  Ref<AniToEvent> foreignFigure;
  bool isDracula = false;
  int flyOrLand = 0;
  float atkRange = 0;
  std::vector<std::string> addedSkills;
};

struct EffectRecord {
  // Some kinds take hold after a moment, and some are still seen for a while after they were undone.
  enum class Phase { Coming, Holding, Fading };

  const EffectRule* rule = nullptr;
  EffectOrder order;
  Phase phase = Phase::Coming;
  float timer = 0;
  double untilCheck = 0;
  Ref<Object> picture;
  std::optional<EffectOrder> successor;  // takes its place at the next check

  EffectAmounts added;
  Vec3 ownScale{1};
  OwnShape own;
};

}  // namespace ember
