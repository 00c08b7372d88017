/*
 * Holds the table of timed effects, one row per kind, and the small functions its rows point to.
 * StatusEffects finds a row through `RuleOf`, asks `refuses`, and when the effect takes hold adds
 * what `amounts` returns before it calls `begin`. The functions under `amounts` only work values
 * out and leave the unit alone, because the record keeps their result and later subtracts exactly
 * that. A field that `begin` changes by itself, such as `huDunHp`, is put back by `undo` or
 * `restoreLook`.
 */
#include "game/combat/effects/effect_rules.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/number.h"
#include "game/combat/effects/foreign_shape.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/unit/percent.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

using enum BuffType;
using enum EffectRule::Anchor;
using enum EffectRule::Again;
using Unit = const StatusC&;
using Order = const EffectOrder&;
using Amounts = EffectAmounts;

// Who is immune.

bool IsBodiless(Unit unit) { return unit.isBuild || unit.feishenwu || unit.jixiedanwei; }

// A caster with `tulongzhe` gets through before anything else is asked, even against a building or
// with `alsoImmune` set. Otherwise the caster's `mochuan` is taken off the unit's `ApDef`, and 100
// or more resists: 120 against 30 leaves 90, which is too little, while the same 120 is enough
// when there is no caster. `alsoImmune` carries what a single row adds, as BuffKongJu does for a
// unit with `isMeihuo`.
bool ResistsControl(Unit unit, Order order, bool alsoImmune) {
  const StatusC* caster = order.caster.Get();
  if (caster && caster->tulongzhe) return false;
  const int resistance = unit.totalHData.ApDef - (caster ? caster->baseSkillAttr.mochuan : 0);
  return alsoImmune || IsBodiless(unit) || unit.jingshenmainyi || unit.wanglingdanwei || resistance >= 100;
}

bool IsProtected(Unit unit, Order order) { return ResistsControl(unit, order, false); }

// Amounts.

float ShareOf(float value, int percent) { return value * percent / 100; }

// Brings the speed down to 2 and never raises it: a total of 5 gives -3, a total of 1.5 gives 0.
// It starts from `totalHData`, so that effects already running are counted in.
Amounts DownToWalkingPace(Unit unit, Order) { return {.Move = -std::max(unit.totalHData.Move - 2, 0.f)}; }

// Worked out once, when the effect takes hold: a caster with 250 `Ap` and an amount of 20 give 50.
// Later changes of the caster do not reach the unit, and without a caster it is 0.
Amounts AttackFromCastersPower(Unit, Order order) {
  return {.Atk = static_cast<float>(order.caster ? Round(ShareOf(order.caster->totalHData.Ap, order.amount)) : 0)};
}

// What some kinds do besides.

void WalkToCaster(StatusC& unit, EffectRecord& record) {
  // A single order, to where the caster stands at this moment; the unit is not sent again if the
  // caster moves on.
  if (record.order.caster) unit.SetDestination(record.order.caster->Position());
}

// Sends the unit once to a point 4 behind it: at z 10 and facing along z, it goes to z 6.
void Flee(StatusC& unit, EffectRecord&) { unit.SetDestination(unit.Position() - 4.f * unit.Forward()); }

void TellAmount(StatusC& unit, EffectRecord& record) {
  ShowFloatingText(unit.Position(), fmt::format("+{}", record.order.amount), kFloatingYellow, 1.2f);
}

// Runs when the shield first takes hold, and adds to points that are there already. A further
// shield while this one runs goes through `TopUp` in StatusEffects instead, and shows no text.
void RaiseShield(StatusC& unit, EffectRecord& record) {
  unit.huDunHp = ClampedSum(unit.huDunHp, record.order.amount);
  ShowFloatingText(unit.Position(), fmt::format("护盾{}", record.order.amount), kFloatingGreen);
}

// The timer has already moved on when this runs, so a unit of size 1 grows to 1.1 at the first
// check and to 1.1 * 1.2 = 1.32 at the second. There it stops, being past 1.2.
void Grow(StatusC& unit, const EffectRecord& record) {
  const Vec3 scale = unit.Owner().LocalScale();
  if (scale.x < 1.2f) unit.Owner().SetLocalScale(scale * (1 + record.timer));
}

// Answers true while the unit is still larger than it was. From 1.32 back to an own size of 1 it
// passes 1.22, 1.12 and 1.02, and answers false at 0.92; `restoreLook` then sets the exact scale.
bool Shrink(StatusC& unit, EffectRecord& record) {
  // It keeps its full size for the first moment.
  const float size = unit.Owner().LocalScale().x - (record.timer > 0 ? 0.1f : 0);
  unit.Owner().SetLocalScale(Vec3(size));
  return size > record.ownScale.x;
}

// clang-format off
constexpr EffectRule kRules[] = {
    // Control.
    {.type = BuffWuDi, .flag = &StatusC::wudi},
    {.type = BuffStun, .flag = &StatusC::stun, .refuses = IsProtected, .immunityText = 0.2f},
    {.type = BuffMaBi, .flag = &StatusC::mabi, .anchor = Feet, .refuses = IsProtected},
    {.type = BuffSilence, .flag = &StatusC::silence, .refuses = [](Unit u, Order) { return u.isBuild; }},
    {.type = BuffHeartControl, .flag = &StatusC::isHeartControl,
     .refuses = [](Unit u, Order o) { return ResistsControl(u, o, u.isBoss || u.isKongju); }},
    {.type = BuffMeiHuo, .flag = &StatusC::isMeihuo,
     .refuses = [](Unit u, Order o) { return ResistsControl(u, o, u.isKongju); }, .immunityText = 0.2f,
     .amounts = DownToWalkingPace, .begin = WalkToCaster},
    {.type = BuffKongJu, .flag = &StatusC::isKongju,
     .refuses = [](Unit u, Order o) { return ResistsControl(u, o, u.isMeihuo); }, .immunityText = 0.2f,
     .amounts = DownToWalkingPace, .begin = Flee},
    {.type = BuffChanrao, .anchor = Feet, .again = Ignore,
     .refuses = [](Unit u, Order) { return u.xingzhe > 0 || IsBodiless(u); }, .immunityText = 0.f,
     .begin = [](StatusC& u, EffectRecord&) { u.inChanRaoBuffs = 1; },
     .isSpent = [](Unit u) { return u.xingzhe > 0; },
     .undo = [](StatusC& u, EffectRecord&) { u.inChanRaoBuffs = 0; }},
    {.type = BuffDownMove, .again = NewDuration,
     .refuses = [](Unit u, Order) { return u.xingzhe != 0; }, .immunityText = 0.f,
     .amounts = [](Unit, Order o) { return Amounts{.Move = -float(o.amount)}; },
     .isSpent = [](Unit u) { return u.xingzhe != 0; }},

    // Values, by points.
    {.type = BuffAddAtkDef, .amounts = [](Unit, Order o) { return Amounts{.Atk = float(o.amount), .Def = o.amount}; },
     .begin = TellAmount},
    {.type = BuffUpDef, .amounts = [](Unit, Order o) { return Amounts{.Def = o.amount}; }},
    {.type = BuffUpMove, .amounts = [](Unit, Order o) { return Amounts{.Move = float(o.amount)}; }},
    {.type = BuffDownAtkRange, .amounts = [](Unit, Order o) { return Amounts{.AtkRange = -float(o.amount)}; }},

    // Values, by percents.
    {.type = BuffUpAp, .amounts = [](Unit u, Order o) { return Amounts{.Ap = float(Round(ShareOf(u.baseHData.Ap, o.amount)))}; }},
    {.type = BuffUpAtk, .amounts = [](Unit u, Order o) { return Amounts{.Atk = ShareOf(u.baseHData.Atk, o.amount)}; }},
    {.type = BuffDownAtk, .amounts = [](Unit u, Order o) { return Amounts{.Atk = -ShareOf(u.baseHData.Atk, o.amount)}; }},
    {.type = BuffDownDef, .amounts = [](Unit u, Order o) { return Amounts{.Def = -PercentOf(u.baseHData.Def, o.amount)}; }},
    {.type = BuffUpHeroApAtk, .amounts = AttackFromCastersPower},
    {.type = BuffUpHpAtk,
     .amounts = [](Unit u, Order o) { return Amounts{.Atk = float(Truncate(u.totalHData.Hp * 0.01f * o.amount))}; }},
    {.type = BuffXinLinZhiHuo, .anchor = Body, .amounts = [](Unit u, Order o) {
       // `amount` is the percent of base attack and `amount2` that of base defence: with 200
       // attack, an `amount` of 10 adds 20.
       return Amounts{.Atk = ShareOf(u.baseHData.Atk, o.amount), .Def = PercentOf(u.baseHData.Def, o.amount2)}; }},
    {.type = BuffUpKuangRe, .amounts = [](Unit, Order o) { return Amounts{.kuangreBuff = o.amount}; }},
    {.type = BuffUpJiXianGongSu, .amounts = [](Unit, Order o) { return Amounts{.jixiangongsuBuff = o.amount}; }},
    {.type = BuffDownAtkCd, .amounts = [](Unit, Order o) { return Amounts{.canfeiDebuff = o.amount}; }},
    {.type = BuffDownGongSu, .amounts = [](Unit, Order o) { return Amounts{.downGongsSu = o.amount}; }},
    {.type = BuffDownAtkPer, .amounts = [](Unit, Order o) { return Amounts{.xuruoDebuff = o.amount * 0.01f}; }},

    // Hit points.
    {.type = BuffPoison, .checkEvery = 1, .act = [](StatusC& u, const EffectRecord& r) { u.ReduceHp(r.order.amount); }},
    {.type = BuffHuDun, .anchor = Body, .again = TopUp, .begin = RaiseShield,
     .isSpent = [](Unit u) { return u.huDunHp <= 0; },
     .undo = [](StatusC& u, EffectRecord&) { u.huDunHp = 0; }},

    // Shape.
    {.type = BuffBig, .anchor = Body,
     .amounts = [](Unit, Order o) { return Amounts{.Atk = float(o.amount), .aoeAtkPercent = 50}; },
     .begin = [](StatusC& u, EffectRecord& r) { r.ownScale = u.Owner().LocalScale(); },
     .act = Grow, .fade = Shrink,
     .restoreLook = [](StatusC& u, EffectRecord& r) { u.Owner().SetLocalScale(r.ownScale); }},
    {.type = BuffBianYang, .flag = &StatusC::isSheep, .anchor = Feet, .delay = 0.2f, .displaces = BuffBianShen,
     .begin = BecomeSheep, .undo = TakeOwnFlight,
     .fade = [](StatusC& u, EffectRecord&) { return u.isDead; }, .restoreLook = WearOwnFigure},
    {.type = BuffBianShen, .anchor = Feet, .again = Replace, .delay = 0.2f,
     .refuses = LacksCreature, .displaces = BuffBianYang,
     .amounts = CreatureAmounts, .begin = BecomeCreature, .undo = StopBeingCreature, .restoreLook = WearOwnFigure},
};
// clang-format on

}  // namespace

// The pointer leads into the constant table, so a record can keep it for as long as it lives. The
// first row of a type counts; a second one for the same type would not be found.
const EffectRule* RuleOf(BuffType type) {
  const auto rule = std::ranges::find(kRules, type, &EffectRule::type);
  return rule == std::end(kRules) ? nullptr : rule;
}

}  // namespace ember
