// What each kind of timed effect does: one row of a table (effect_rules.cpp), which StatusEffects carries out.
#pragma once

#include <optional>

#include "game/combat/effects/effect_record.h"
#include "game/combat/unit/unit_fields.h"

namespace ember {

struct EffectRule {
  // Where its picture hangs.
  enum class Anchor { OverHead, Feet, Body };
  // What applying it again does to the one that runs.
  enum class Again { Restart, Ignore, NewDuration, TopUp, Replace };
  using Action = void (*)(StatusC& unit, EffectRecord& record);
  using Question = bool (*)(StatusC& unit, EffectRecord& record);

  BuffType type = BuffType::None;
  bool UnitConditions::* flag = nullptr;
  Anchor anchor = Anchor::OverHead;
  Again again = Again::Restart;
  float delay = 0;  // until it takes hold
  double checkEvery = 0.1;

  bool (*refuses)(const StatusC& unit, const EffectOrder& order) = nullptr;
  std::optional<float> immunityText;  // a refusal shows "免疫", this far into its rise
  BuffType displaces = BuffType::None;

  // Taking hold, in this order. The amounts are kept, and given back without more ado.
  EffectAmounts (*amounts)(const StatusC& unit, const EffectOrder& order) = nullptr;
  Action begin = nullptr;
  // At each check of a living unit: `act` first, and `isSpent` ends it before its time.
  void (*act)(StatusC& unit, const EffectRecord& record) = nullptr;
  bool (*isSpent)(const StatusC& unit) = nullptr;
  Action undo = nullptr;
  // After the undo and at each further check, for as long as it answers true; then `restoreLook`.
  Question fade = nullptr;
  Action restoreLook = nullptr;
};

// Null for a type that leaves no record.
const EffectRule* RuleOf(BuffType type);

}  // namespace ember
