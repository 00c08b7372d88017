// The one way in for buffs and debuffs: a table says how long each kind lasts and whether the caster's strength counts.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "game/combat/battle_scene.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

// Turns a request for a timed effect into the final figures with which the target's effects
// component starts it. ApplyBuff finds the kind's rule, works the amount out from the caster's
// attributes and strength, then passes kind, caster, duration and amounts to Start. Clearing goes
// the other way: the component undoes its effects, and ClearAllTemporaryBuffs then also resets
// what the unit itself keeps.
enum class Lasts { Shortened, Lengthened, HalfLengthened };  // by the target's toughness, by the caster
enum class Amount { Plain, Scaled };

struct BuffRule {
  BuffType type;
  Lasts lasts;
  Amount amount = Amount::Plain;
};

using enum BuffType;
// A kind without a row starts no effect. The shield stays Plain because ShieldPoints has already
// multiplied by strength, and Scaled would count it twice.
constexpr BuffRule kBuffRules[] = {
    {BuffWuDi, Lasts::HalfLengthened},
    {BuffAddAtkDef, Lasts::HalfLengthened, Amount::Scaled},
    {BuffStun, Lasts::Shortened},
    {BuffSilence, Lasts::Shortened},
    {BuffDownMove, Lasts::Shortened},
    {BuffPoison, Lasts::Shortened, Amount::Scaled},
    {BuffDownAtkRange, Lasts::Shortened},
    {BuffDownAtk, Lasts::Shortened},
    {BuffChanrao, Lasts::Shortened},
    {BuffDownDef, Lasts::Shortened, Amount::Scaled},
    {BuffKongJu, Lasts::Shortened},
    {BuffMeiHuo, Lasts::Shortened},
    {BuffBianYang, Lasts::Shortened},
    {BuffMaBi, Lasts::Shortened},
    {BuffHeartControl, Lasts::Shortened},
    {BuffUpDef, Lasts::Lengthened, Amount::Scaled},
    {BuffUpAp, Lasts::Lengthened, Amount::Scaled},
    {BuffUpMove, Lasts::Lengthened},
    {BuffUpAtk, Lasts::Lengthened, Amount::Scaled},
    {BuffUpHeroApAtk, Lasts::Lengthened, Amount::Scaled},
    {BuffUpKuangRe, Lasts::Lengthened},
    {BuffBianShen, Lasts::Lengthened},
    {BuffUpJiXianGongSu, Lasts::Lengthened},
    {BuffUpHpAtk, Lasts::Lengthened, Amount::Scaled},
    {BuffDownAtkCd, Lasts::Lengthened},
    {BuffDownAtkPer, Lasts::Lengthened},
    {BuffBig, Lasts::Lengthened, Amount::Scaled},
    {BuffXinLinZhiHuo, Lasts::Lengthened},
    {BuffHuDun, Lasts::Lengthened},
    {BuffDownGongSu, Lasts::Lengthened},
};

float Duration(Lasts lasts, float seconds, const StatusC& caster, const StatusC& target) {
  if (lasts == Lasts::Shortened) return (100 - target.baseSkillAttr.renxing) * seconds / 100;
  // Both operands are whole numbers, so half of 5 extra seconds is 2.
  return caster.baseSkillAttr.magicAddTime / (lasts == Lasts::HalfLengthened ? 2 : 1) + seconds;
}

// With 200 spell power, 50 percent of it, an amount of 30, a water bonus of 50 and strength 1, the
// shield is (100 + 30) * 1.5 = 195.
int ShieldPoints(const StatusC& caster, int amount, int percentOfAp, double strength) {
  const double water = caster.magicUpList[static_cast<int>(Elementala::Water)] / 100.0 + 1;
  return Truncate((double{caster.totalHData.Ap} * percentOfAp * 0.01 + amount) * water * strength);
}

// An amount below 10 names a kind of troop, in its highest tier, of one of the six races.
int CreatureToBecome(int amount) { return amount >= 10 ? amount : amount + 1000 * RandomInt(1, 7) + 200; }

}  // namespace

void StatusC::ApplyBuff(StatusC& caster, BuffType type, float dur, int amount, int amount2, float strength) {
  if (isDead) return;
  // Stands before the lookup because this kind has no row and would be dropped there.
  if (type == BuffFuhuo && amount > 0) Battle().ReviveDeadBattleTroops(myTeam, amount);
  const auto rule = std::ranges::find(kBuffRules, type, &BuffRule::type);
  if (rule == std::end(kBuffRules) || !effects) return;

  // Added before scaling, so strength multiplies it too: (10 + 5) * 1.5 is cut to 22.
  if (type == BuffAddAtkDef) amount += caster.baseSkillAttr.shengqianghua;
  if (type == BuffBianShen) amount = CreatureToBecome(amount);
  if (type == BuffHuDun) amount = ShieldPoints(caster, amount, amount2, strength);
  if (rule->amount == Amount::Scaled) amount = Truncate(amount * strength);
  effects->Start({type, caster, Duration(rule->lasts, dur, caster, *this), amount, amount2});
}

void StatusC::ClearAllTemporaryBuffs() {
  if (effects) effects->UndoAll();
  if (uiPos) DestroyChildren(*uiPos);
  myBuffDict.clear();
  myBeBuffDict.clear();
  // Assigns to this base part alone; the other bases keep their values.
  static_cast<UnitConditions&>(*this) = {};
  huDunHp = 0;
  // Comes last, so that the totals are worked out from the cleared state.
  CalculateStatus();
}

void StatusC::StopTimed() {
  Owner().StopRoutines();
  if (effects) effects->UndoAll();
}

}  // namespace ember
