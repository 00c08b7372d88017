// The words in which the table of passive skills is written: a change takes an amount from the skill's row to a field,
// or is a function of its own.
#pragma once

#include <functional>
#include <string_view>

#include "game/combat/battle_scene.h"
#include "game/combat/skills/passives.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/unit_rows.h"

namespace ember::passive {

// One row being applied to one unit, or removed.
struct Use {
  StatusC& unit;
  const Rec<Skills>& skill;
  bool applies;
  std::string_view icon;  // of the table, which outlives every row
  KeptAmounts& kept;

  int Sign() const { return applies ? 1 : -1; }
  int Base() const { return Sign() * skill->SkillBase; }
  int Factor() const { return Sign() * skill->SkillFactor; }
  // The amount when it applies, and minus what it was then when it is removed.
  int Kept(int amount) const { return ChangeTo(amount, skill->ID); }
  // The same for all skills of the icon together: applying again replaces the amount.
  int Replaced(int amount) const { return ChangeTo(amount, 0); }

 private:
  int ChangeTo(int amount, int key) const {
    const int wanted = applies ? amount : 0;
    return wanted - std::exchange(kept[{icon, key}], wanted);
  }
};

using Change = std::function<void(const Use&)>;

enum class From { Base, Factor, TenthOfBase, HundredthOfBase, HundredTimesBase };

// Each adds to a field: of the unit, of its passive attributes, of its base or added values, of what it gives its
// troops.
Change Own(int StatusC::* field, From from = From::Base);
Change Own(float StatusC::* field);
Change Attr(int BaseSkillAttribute::* field, From from = From::Base);
Change Attr(float BaseSkillAttribute::* field, From from);
Change BaseValue(float BaseHData::* field);
Change Added(float BaseHData::* field);
Change Troops(int TroopAddAttribute::* field, From from = From::Base);
Change Element(Elementala element);
// Entry 0 for a hero, 1 for a boss.
Change OfLevel(std::array<int, 2> BattleScene::* list);

Change Flag(bool StatusC::* flag);
Change TheRow(Rec<Skills> StatusC::* field);
Change MagicStrike(effectBuff BaseSkillAttribute::* strike);
Change Inflicts(OrderedMap<BuffType, BuffInfo> StatusC::* buffs);

void AllCamps(const Use& use);
void Angel(const Use& use);
void Cannon(const Use& use);
void DarkPrelude(const Use& use);
void DualStrike(const Use& use);
void Flight(const Use& use);
void SiegeMaster(const Use& use);
void Rebirth(const Use& use);
void Sturdy(const Use& use);
void Toughness(const Use& use);
void MoreSummons(const Use& use);

// Those whose amount is kept.
void FlatHitPoints(const Use& use);
void PercentHitPoints(const Use& use);
void PercentSpellPower(const Use& use);
void AngelsBlessing(const Use& use);
void AncientKnowledge(const Use& use);
void BeastSoul(const Use& use);

}  // namespace ember::passive
