/*
 * Builds the functions that the table of passive skills runs, each used both to apply a skill and
 * to remove it. The factories capture a pointer to a field and return a Change; irregular skills
 * have a function of the same signature. Plain additions undo themselves through the sign in
 * Use::Base and Use::Factor. Amounts that depend on values which may change in between go through
 * Kept or Replaced, which return only the difference to what was recorded and must therefore be
 * called once for each use.
 */
#include "game/combat/skills/passive_changes.h"

#include <algorithm>

#include "engine/base/number.h"
#include "game/combat/look/vfx.h"
#include "game/combat/unit/percent.h"

namespace ember::passive {
namespace {

// From::TenthOfBase and From::HundredthOfBase mean nothing for whole numbers and give the plain
// base. With HundredTimesBase a SkillBase of 2 adds 200, and takes 200 away on removal.
int WholeAmount(const Use& use, From from) {
  if (from == From::Factor) return use.Factor();
  return from == From::HundredTimesBase ? 100 * use.Base() : use.Base();
}

// The base, and two for each level of the run's main hero.
int WithHeroLevel(const Use& use) { return use.skill->SkillBase + 2 * Battle().MainHeroLevel(); }

// Made when it is first shown.
void ShowGlow(StatusC& unit, Ref<Object>& glow, std::string_view name, float height, bool shown) {
  if (!glow && shown) glow = ShowEffectOn(GetSkillPerfab(name), unit.Owner(), 0, {0, height, 0});
  if (glow) glow->SetActive(shown);
}

}  // namespace

Change Own(int StatusC::* field, From from) {
  return [=](const Use& use) { use.unit.*field += WholeAmount(use, from); };
}

Change Own(float StatusC::* field) {
  return [=](const Use& use) { use.unit.*field += use.Base(); };
}

Change Attr(int BaseSkillAttribute::* field, From from) {
  return [=](const Use& use) { use.unit.baseSkillAttr.*field += WholeAmount(use, from); };
}

Change Attr(float BaseSkillAttribute::* field, From from) {
  return [=](const Use& use) {
    float& value = use.unit.baseSkillAttr.*field;
    // Anything but TenthOfBase counts as a hundredth: a SkillBase of 15 gives 1.5 or 0.15.
    value += (from == From::TenthOfBase ? 0.1f : 0.01f) * use.Base();
    // The rules ask "above 0", which a rounding error left by two skills must not satisfy.
    if (std::abs(value) < 1e-4f) value = 0;
  };
}

Change BaseValue(float BaseHData::* field) {
  return [=](const Use& use) { use.unit.baseHData.*field += use.Base(); };
}

Change Added(float BaseHData::* field) {
  return [=](const Use& use) { use.unit.buffHData.*field += use.Base(); };
}

Change Troops(int TroopAddAttribute::* field, From from) {
  return [=](const Use& use) { use.unit.leaderAddTroopAttri.*field += WholeAmount(use, from); };
}

Change Element(Elementala element) {
  // The element's number is its index in magicUpList, so the order of the enum and that of the
  // list must agree.
  return [=](const Use& use) { use.unit.magicUpList[static_cast<int>(element)] += use.Base(); };
}

Change OfLevel(std::array<int, 2> BattleScene::* list) {
  return [=](const Use& use) {
    // Any other unit that carries the skill leaves the level's values alone.
    if (use.unit.isHero || use.unit.isBoss) (Battle().*list)[use.unit.isHero ? 0 : 1] += use.Base();
  };
}

Change Flag(bool StatusC::* flag) {
  return [=](const Use& use) { use.unit.*flag = use.applies; };
}

Change TheRow(Rec<Skills> StatusC::* field) {
  return [=](const Use& use) { use.unit.*field = use.applies ? use.skill : nullptr; };
}

Change MagicStrike(effectBuff BaseSkillAttribute::* strike) {
  return [=](const Use& use) {
    effectBuff& magic = use.unit.baseSkillAttr.*strike;
    const Skills& row = *use.skill;
    // Base and factor add up over the skills, while element, chance and buff are those of the row
    // used last. Rows of 10 and 50 percent and of 5 and 20 percent together give 15 and 70
    // percent.
    magic = {.skillBase = magic.skillBase + use.Base(),
             .skillFactor = magic.skillFactor + use.Factor(),
             .magicSys = static_cast<Elementala>(row.MagicSys),
             .hitPercent = row.BuffHitChance,
             .buffId = static_cast<BuffType>(row.BuffID),
             .dur = row.BuffDuration,
             .buffBase1 = row.BuffBase};
    // With both sums back at zero no skill is left, and the last row's element and buff must not
    // linger.
    if (magic.skillBase == 0 && magic.skillFactor == 0) magic = {};
  };
}

Change Inflicts(OrderedMap<BuffType, BuffInfo> StatusC::* buffs) {
  return [=](const Use& use) {
    OrderedMap<BuffType, BuffInfo>& held = use.unit.*buffs;
    const Skills& row = *use.skill;
    const auto type = static_cast<BuffType>(row.BuffID);
    if (!use.applies) {
      // The entry goes by buff type, not by skill. When applying, the first row of a type stays
      // and a later one does not overwrite it.
      held.erase(type);
    } else if (!held.contains(type)) {
      held[type] = {type, row.BuffDuration, row.BuffHitChance, row.BuffBase, row.BuffBase2};
    }
  };
}

void AllCamps(const Use& use) {
  StatusC& unit = use.unit;
  for (int* camp : {&unit.campRenZu, &unit.campSenLin, &unit.campShouZu, &unit.campBingXue, &unit.campDiYu,
                    &unit.campWangLing, &unit.campJiXie}) {
    *camp += use.Base();
  }
}

void Angel(const Use& use) {
  int& charges = use.unit.baseSkillAttr.tianshizhili;
  // Applying sets the count instead of adding to it. Removal stops at zero because the count may
  // have dropped meanwhile: with a Factor of 2 and 1 charge left, 1 - 2 becomes 0.
  charges = use.applies ? use.Factor() : std::max(charges + use.Factor(), 0);
  UnitList& savers = Battle().canFuhuoList;
  const Ref<StatusC> unit = use.unit;
  // Keeps the unit in canFuhuoList exactly while it has charges, and no more than once.
  if (charges == 0) {
    std::erase(savers, unit);
  } else if (std::ranges::find(savers, unit) == savers.end()) {
    savers.push_back(unit);
  }
  ShowGlow(use.unit, use.unit.TianShiZhiLiVfx, "AuraRingLight", 0.1f, charges > 0);
}

// Kept turns negative on removal, so the minus gives the points back. A base of 1000 costs 300 at
// first, and the same 300 return even if the base has changed since.
void Cannon(const Use& use) { use.unit.buffHData.Hp -= use.Kept(PercentOf(use.unit.baseHData.Hp, 30)); }

void DarkPrelude(const Use& use) { use.unit.baseSkillAttr.heixuquId = use.applies ? use.Base() : 0; }

void DualStrike(const Use& use) {
  effectBuff& magic = use.unit.baseSkillAttr.shuangxiu;
  magic.skillBase += use.Base();
  // Only the base counts for this strike; once it is back at zero the element returns to Normal.
  magic.magicSys = magic.skillBase == 0 ? Elementala::Normal : static_cast<Elementala>(use.skill->MagicSys);
}

// Keeps by how much it lifted the unit, so one that flies by nature does not land without it.
void Flight(const Use& use) {
  StatusC& unit = use.unit;
  unit.flyOrLand = std::max(unit.flyOrLand + use.Kept(1 - unit.flyOrLand), 0);
  unit.SetFlyOrLand();
  const float faster = 1 + use.skill->SkillBase / 100.f;
  // Dividing undoes the factor exactly in kind: with a SkillBase of 25 a Move of 4 becomes 5 and
  // then 4 again, where taking 25 percent off 5 would leave 3.75.
  unit.baseHData.Move = use.applies ? unit.baseHData.Move * faster : unit.baseHData.Move / faster;
}

void SiegeMaster(const Use& use) {
  // The table's leader rows let bosses through as well, so they are turned away here.
  if (!use.unit.isHero) return;
  use.unit.baseHData.Atk += use.Base();
  use.unit.leaderAddTroopAttri.atkAdd += use.Base();
}

// Annihilation may have taken the rebirth already.
void Rebirth(const Use& use) {
  int& percent = use.unit.baseSkillAttr.chongsheng;
  percent = std::max(percent + use.Base(), 0);
  ShowGlow(use.unit, use.unit.ChongShengLoopVfx, "FireOrbitSphere", 1.1f, percent > 0);
}

void Sturdy(const Use& use) {
  // The amount is remembered for this skill's ID. A base of 800 and 25 percent add 200; applying
  // again at a base of 1000 adds only the missing 50, and removal takes 250.
  use.unit.buffHData.Hp += use.Kept(PercentOf(use.unit.baseHData.Hp, use.skill->SkillBase));
}

void Toughness(const Use& use) {
  int& renxing = use.unit.baseSkillAttr.renxing;
  renxing = std::min(renxing + use.Base(), 100);
}

void MoreSummons(const Use& use) {
  use.unit.baseSkillAttr.jingshenli[0] += use.Base();
  use.unit.baseSkillAttr.jingshenli[1] += use.Factor();
}

// Skills of one icon share a single amount. After one of 50, another of 80 adds just 30, and a
// removal then takes the whole 80.
void FlatHitPoints(const Use& use) { use.unit.LongTimeBeidongHpAdd += use.Replaced(use.skill->SkillBase); }

void PercentHitPoints(const Use& use) {
  const double percent = use.skill->SkillBase;
  use.unit.LongTimeBeidongHpAdd += use.Replaced(Round(use.unit.baseHData.Hp * percent / 100));
}

void PercentSpellPower(const Use& use) {
  const double percent = use.skill->SkillBase;
  use.unit.LongTimeBeidongApAdd += use.Replaced(Round(use.unit.baseHData.Ap * percent / 100));
}

void AngelsBlessing(const Use& use) {
  // Asked once and used for all three fields, because a second call to Replaced would find the
  // amount recorded already and return 0. With a SkillBase of 10 the amount is 20 at hero level 5;
  // applied again at level 8 it is 26, so 6 are added.
  const int amount = use.Replaced(WithHeroLevel(use));
  use.unit.LongTimeBeidongAtkAdd += amount;
  use.unit.LongTimeBeidongDefAdd += amount;
  use.unit.LongTimeBeidongApAdd += amount;
}

void AncientKnowledge(const Use& use) {
  const int amount = use.Replaced(WithHeroLevel(use));
  use.unit.LongTimeBeidongAtkAdd += amount;
  use.unit.LongTimeBeidongApAdd += amount;
}

// The hero's level may rise before removal. What was added at level 5 is taken away again at level
// 8, not the larger amount of that level.
void BeastSoul(const Use& use) { use.unit.baseHData.Atk += use.Kept(WithHeroLevel(use)); }

}  // namespace ember::passive
