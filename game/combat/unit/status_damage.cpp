// A hit on its way from the attacker's number to the hit points: evasion, the attacker's bonuses, the target's
// protections, defence or resistance, strikes, shield. Whole numbers are cut after every step, so the order matters.
#include <algorithm>

#include "game/combat/battle_scene.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/percent.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

// Resolves physical hits, magic hits, life steal and healing, with the struck unit as the object
// and the attacker as argument. CalDamage sends magic to OnMagicDamage and the rest to
// TakePhysicalHit, which prepares normal and true damage for OnDamage. Both ways end in ReduceHp,
// which empties the shield before the hit points and calls Death at zero. The target may therefore
// die in the middle of a hit, so later steps ask isDead again. The free functions only compute;
// the members change shield, hit points and the marks of earlier hits.
constexpr int kMostDodge = 75;
// At least a fifth of a hit passes this protection.
constexpr int kMostWukang = 80;
// At this cap about 7 % of a hit still gets through: 602 / 8602.
constexpr int kMostDefence = 8000;
constexpr int kMostStacks = 40;
constexpr int kHighestLowTier = 6;

// The wide product keeps large hit points from overflowing, and the lower bound of 1 prevents a
// division by zero. The result is cut: 199 of 1000 gives 19.
int HpPercent(const StatusC& unit) { return ClampToInt(int64_t{unit.curHp} * 100 / std::max(unit.totalHData.Hp, 1)); }

bool CanBeDrained(const StatusC& unit) { return !unit.jixiedanwei && !unit.feishenwu && !unit.isBuild; }

// Strikes hit at a roll of at most their chance.
bool Strikes(int percent) { return percent > 0 && PercentRoll() <= percent; }

// What the attacker has against this kind of target. Tenths count in whole times only: 25 doubles, 19 adds nothing.
int UpBothDamage(int damage, const StatusC& attacker, const StatusC& target) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  const bool highTier = target.troopLeaderLv > kHighestLowTier;
  const bool undead = target.myCamp == CampTeam::Wangling;
  const std::pair<int, bool> inTenths[] = {
      {has.chuanci, target.isfly},  {has.yongzhe, target.isBoss},
      {has.wujuqiangzhe, highTier}, {attacker.troopAddAttri.kezhijingying, highTier},
      {has.nvwang, !highTier},      {has.shengzhehuigui, !(undead && target.summonType == SummonType::DeathTroops)},
  };
  // Bonuses are added to each other, not multiplied: 30 against flyers and 20 against bosses give
  // a flying boss 1 + 2 + 1 = 4 times the damage.
  float factor = 1;
  for (const auto& [tenths, applies] : inTenths) {
    if (tenths > 0 && applies) factor += tenths / 10 - 1;
  }
  // Counts whole times, not tenths: 3 raises a factor of 1 to 4.
  if (has.xianfachaodu > 0 && target.isSheep) factor += has.xianfachaodu;
  if (has.shenggongji > 0 && (undead || target.summonType == SummonType::Summon)) factor += has.shenggongji;
  if (has.sishenliandao > 0 && HpPercent(target) <= has.sishenliandao) factor += 1;
  if (has.shanghaiUp > 0) factor += has.shanghaiUp / 100.f;
  return Truncate(factor * damage);
}

int UpPhysicalDamage(int damage, const StatusC& attacker, const StatusC& target) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  // Here tenths do count in fractions: 25 turns 100 into 250.
  if (has.gongchengshu > 0 && target.isBuild) damage = ClampToInt(int64_t{damage} * has.gongchengshu / 10);
  if (has.damageUp > 0) damage = PercentOf(damage, has.damageUp + 100);
  if (attacker.totalHData.AtkRange > kRangedAbove) {
    damage = LessPercent(damage, target.baseSkillAttr.longjiashu);
    damage = LessPercent(damage, target.troopAddAttri.farDamageDown);
  } else {
    damage = LessPercent(damage, target.troopAddAttri.nearDamageDown);
  }
  if (attacker.cikexintiao == 0) damage = LessPercent(damage, std::min(target.baseSkillAttr.wukang, kMostWukang));
  // A split shot takes its own percent and returns, so the percent for several heads is not
  // applied on top.
  if (has.fenlie > 0) return PercentOf(damage, has.fenlie);
  return has.wutoulongAtk > 0 ? PercentOf(damage, has.wutoulongAtk) : damage;
}

int ReduceBothDamage(int damage, const StatusC& attacker, const StatusC& target) {
  if (target.isBuild) damage /= 2;
  if (attacker.summonType == SummonType::Summon || attacker.summonType == SummonType::DeathTroops) {
    damage = LessPercent(damage, target.yilingkexing);
  }
  // One number is both threshold and reduction: with 30, a unit below 30 % of its hit points takes
  // 30 % less, and at exactly 30 % it takes the full damage.
  return HpPercent(target) < target.yiruoshengqiang ? LessPercent(damage, target.yiruoshengqiang) : damage;
}

int AfterElement(int damage, Elementala element, const StatusC& target) {
  // Very small fire hits are cut to 0 here: 3 becomes 0.9 and then 0, which OnMagicDamage treats
  // as immunity.
  if (element == Elementala::Fire && target.diyudanwei) return Truncate(damage * 0.3f);
  const bool coldOrEarth = element == Elementala::Water || element == Elementala::Earth;
  return coldOrEarth && target.bingxuedanwei ? damage / 2 : damage;
}

// Penetration works on the whole defence, and so lifts its cap.
int AfterDefence(int damage, const StatusC& attacker, const StatusC& target) {
  if (attacker.emobudui) return damage;
  const int penetration = std::min(attacker.baseSkillAttr.chuanTou, 100);
  const float defence =
      penetration > 0 ? LessPercent(target.totalHData.Def, penetration) : std::min(target.totalHData.Def, kMostDefence);
  // With 1806 defence, 1806 / 2408 is 0.75, so 25 of 100 damage remain.
  return Round((1 - defence / (defence + kDefenceForHalf)) * damage);
}

int AfterResistance(int damage, const StatusC& user, const StatusC& target) {
  if (user.tulongzhe) return damage;
  // Penetration and resistance are set off against each other: 20 against 50 lets 70 % through,
  // while 50 against 20 gives 130 %. The floor stops high resistance from making the damage
  // negative.
  damage = std::max(PercentOf(damage, 100 + user.baseSkillAttr.mochuan - target.totalHData.ApDef), 0);
  return LessPercent(damage, target.troopAddAttri.magicDamageDown);
}

// What no defence lessens.
int TrueDamage(const StatusC& attacker, const StatusC& target) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  int64_t sum = has.zhenshang;
  // Reckoned from full hit points, not from what is left: 5 percent of 2000 adds 100 even to a
  // nearly dead target.
  if (has.linghundaji > 0 && Chance(has.linghundajiP)) sum += Round(has.linghundaji * target.totalHData.Hp / 100);
  if (has.hundungongji > 0) sum += Round(has.hundungongji * attacker.totalHData.Atk);
  return ClampToInt(sum);
}

}  // namespace

void StatusC::ShowFloating(std::string_view text, Color color, float age) const {
  ShowFloatingText(Position(), text, color, 1.2f, age);
}

void StatusC::CalDamage(StatusC& attacker, bool isApDamage, int totalDamage, int aoePercent, int skillIndex,
                        Elementala magicSys) {
  if (aoePercent > 0) {
    // The cap comes before the protection: 120 against a protection of 30 leaves 70. If nothing is
    // left, the hit ends without any side effect.
    aoePercent = std::min(aoePercent, 100) - troopAddAttri.jianshefanghu;
    if (aoePercent <= 0) return;
  }
  if (isApDamage) {
    AtkBuff(attacker);
    OnMagicDamage(totalDamage, magicSys, attacker, false);
  } else {
    TakePhysicalHit(attacker, totalDamage, aoePercent);
  }
  // Whoever kills a curse doll by a skill may cast that skill again at once. The game has no such doll yet.
  if (skillIndex > 0 && isDead && Owner().Name() == "Damozhou(Clone)" && Battle().exActor) {
    Battle().exActor->FreeMagicCd(skillIndex);
  }
}

void StatusC::TakePhysicalHit(StatusC& attacker, int totalDamage, int aoePercent) {
  const bool sure = attacker.cikexintiao != 0;
  // Accuracy is subtracted before the cap applies: 100 dodge less 20 is 80, and so counts as 75.
  if (!sure && Chance(std::min(baseSkillAttr.dodge - attacker.baseSkillAttr.mingzhong, kMostDodge))) {
    return ShowFloating("闪避", kFloatingGrey, 0.2f);
  }
  if (!sure && Chance(baseSkillAttr.gedang)) return ShowFloating("格挡", kFloatingGrey, 0.2f);

  // Dodged and blocked hits never come this far, but one that OnDamage finds evaded has already
  // been through here.
  AtkBuff(attacker);
  const int trueDamage = TrueDamage(attacker, *this);
  const int damage = UpPhysicalDamage(UpBothDamage(totalDamage, attacker, *this), attacker, *this);
  FlichTarget(attacker);
  const int dealt = OnDamage(attacker, damage, aoePercent, trueDamage);

  // OnDamage may just have killed the target.
  if (!isDead && Chance(attacker.troopAddAttri.moji)) ApplyShouGeZheBuff(attacker);
  if (!sure && baseSkillAttr.fanshang > 0 && !attacker.isDead && !attacker.wudi && !attacker.isOutGameUnit) {
    // Goes straight to the hit points, past evasion and defence. As it is no hit of its own, two
    // reflecting units cannot throw damage back and forth without end.
    attacker.ReduceHp(std::max(Truncate(dealt * 0.01f * baseSkillAttr.fanshang), 0));
  }
  if (const BuffInfo* answer = myBeBuffDict.Find(BuffType::BuffDownGongSu)) {
    attacker.ApplyBuff(attacker, BuffType::BuffDownGongSu, answer->buffDuration, answer->buffValue, answer->buffValue2);
  }
  const int steal = attacker.stratagemXiXuePer + attacker.baseSkillAttr.xixue + attacker.troopAddAttri.senlinjiahu;
  if (CanBeDrained(*this)) attacker.StealLife(dealt, steal);
}

bool StatusC::Evades(bool isAoe) {
  // The second roll is made for areas only. Chances of 20 and 50 together evade 60 % of them,
  // since 0.8 * 0.5 = 0.4 get through.
  if (!Chance(baseSkillAttr.yuzhiweilai) && !backMiss && !(isAoe && Chance(baseSkillAttr.zhinengfenxi))) return false;
  ShowFloating("MISS", kFloatingGrey, 0.2f);
  return true;
}

int StatusC::OnDamage(StatusC& attacker, int damage, int aoePercent, int realDamage) {
  if (Evades(aoePercent > 0)) return 0;
  damage = ReduceBothDamage(damage, attacker, *this);
  if (isDead || wudi) return damage;

  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  damage = AfterDefence(damage, attacker, *this);
  // The list belongs to the target and holds attackers' ids, so each attacker gets the factor once
  // per target for as long as its id stays there.
  if (has.feifanyiji > 0 && std::ranges::count(feifanAtkList, attacker.onlyId) == 0) {
    feifanAtkList.push_back(attacker.onlyId);
    damage = ClampedProduct(damage, has.feifanyiji);
  }
  // Added after defence and the first-hit factor, which leave it alone, but before the splash
  // percent, which does cut it.
  damage = ClampedSum(damage, realDamage);
  if (aoePercent > 0) damage = PercentOf(damage, aoePercent);

  std::string_view strike;
  damage = AfterStrikes(attacker, std::max(damage, 1), strike);
  if (has.diejiagongji > 0) {
    // A new attacker's count starts at 0. With 10 per stack, its third hit adds 30, and from the
    // fortieth on it adds 400. The bonus follows the strikes, so they do not multiply it.
    int& stacks = diejiaDict[attacker.onlyId];
    stacks = std::min(stacks + 1, kMostStacks);
    const int bonus = ClampedProduct(has.diejiagongji, stacks);
    ShowFloating("叠加" + std::to_string(bonus), kFloatingYellow, 0);
    damage = ClampedSum(damage, bonus);
  }
  if (!strike.empty()) ShowFloating(std::string(strike) + std::to_string(damage), kFloatingYellow, 0);
  // Statistics get what was really lost, while the return value keeps the whole damage, including
  // any excess over the remaining hit points.
  RecordDamageStatistics(attacker, ReduceHp(damage, !strike.empty()), DamageType::PhysicalDamage);
  return damage;
}

// Heart strike and critical hit. Each multiplies by whole hundreds only: 299 doubles.
int StatusC::AfterStrikes(const StatusC& attacker, int damage, std::string_view& shownAs) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  if (Strikes(has.huixinPercent)) {
    damage = ClampedProduct(damage, std::max(has.huixinHurt, 0) / 100);
    shownAs = "会心";
  }
  // Both strikes can fall on one hit: 300 and 200 make it six times as strong, and the text keeps
  // the name of the first.
  if (damage > 0 && Strikes(has.critAtkPercent + attacker.troopAddAttri.renzujiahuP)) {
    damage = ClampedProduct(damage, std::max(has.critAtkHurt + attacker.troopAddAttri.renzujiahu, 0) / 100);
    if (shownAs.empty()) shownAs = "暴击";
  }
  return damage;
}

void StatusC::OnMagicDamage(int amount, Elementala magicSys, StatusC& user, bool isAoe) {
  const BaseSkillAttribute& has = user.baseSkillAttr;
  int damage = UpBothDamage(amount, user, *this);
  const int percentMore = has.dafashi + has.magicDamageUp;
  if (percentMore > 0) damage = Round((percentMore / 100.f + 1) * damage);
  damage = AfterElement(damage, magicSys, *this);
  if (damage == 0) return ShowFloating("火免", kFloatingGrey, 0.2f);
  if (isAoe) damage = LessPercent(damage, troopAddAttri.jianshefanghu);
  // Evasion is rolled first, so an invulnerable unit can still show a miss.
  if (Evades(isAoe) || isDead || wudi) return;

  damage = AfterResistance(ReduceBothDamage(damage, user, *this), user, *this);
  damage = Truncate(user.MagicFactor(magicSys) * damage);
  const bool critical = Strikes(has.apCritPercent);
  if (critical) {
    damage = ClampedProduct(damage, 2);
    ShowFloating("法术暴击" + std::to_string(damage), kFloatingYellow, 0.2f);
  }
  if (damage <= 0) return;
  if (CanBeDrained(*this)) user.FaShuXiXueHp(damage);
  // Must precede ReduceHp, which may run Death at once.
  MarkForGrowth(user);
  RecordDamageStatistics(user, ReduceHp(damage, critical), DamageType::MagicDamage);
}

int StatusC::ReduceHp(int amount, bool showBaoji) {
  BattleScene& battle = Battle();
  amount = std::max(amount, 0);
  // Worked out before anything is taken: a hit of 100 on 30 shield and 50 hit points counts as 80.
  const int taken = std::min(amount, ClampedSum(std::max(curHp, 0), std::max(huDunHp, 0)));
  if (taken > 0) {
    battle.RecordBearDamage(*this, taken);
    battle.NoteHarm();
  }
  // A strike has already shown its own text with the number.
  if (myTeam == BattleTeam::RedTeam && !showBaoji) ShowFloatingNumber(Position(), amount, kFloatingRed);
  if (isBoss && battle.Run().isBossTrial) {
    battle.Run().endBossIndexHurt = ClampedSum(battle.Run().endBossIndexHurt, amount);
  }

  const int absorbed = std::clamp(huDunHp, 0, amount);
  huDunHp -= absorbed;
  curHp = std::max(curHp - (amount - absorbed), 0);
  UpdateHpShow();
  if (curHp == 0) Death();
  return taken;
}

void StatusC::RecordDamageStatistics(StatusC& attacker, int damage, DamageType kind) {
  // Compares the original sides, not FightSide, so blows that a mind-controlled unit deals to its
  // own team are not counted.
  if (damage > 0 && attacker.myTeam != myTeam) Battle().RecordDamage(attacker, damage, kind);
}

void StatusC::StealLife(int dealt, int percent) {
  // Gives at least 1 point: 5 % of 10 would otherwise be cut to nothing.
  if (percent > 0) Heal(std::max(PercentOf(dealt, percent), 1));
}

void StatusC::FaShuXiXueHp(int dealt) {
  if (baseSkillAttr.fashuxixue > 0) HealAndTell(std::max(PercentOf(dealt, baseSkillAttr.fashuxixue), 1));
}

// Shows the amount twice: here, and lower down as any healing does.
void StatusC::HealAndTell(int hp) {
  ShowFloatingNumber(Position() + kUp * 0.75f, hp, kFloatingGreen);
  Heal(hp);
}

void StatusC::Heal(int hp) {
  if (hp <= 0 || isDead) return;
  ShowFloatingNumber(Position(), hp, kFloatingGreen);
  curHp = std::min(ClampedSum(curHp, hp), totalHData.Hp);
  UpdateHpShow();
}

void StatusC::HealPercent(float hpPercent, bool showHealText) {
  const int before = curHp;
  curHp = std::min(ClampedSum(curHp, Round(totalHData.Hp * hpPercent / 100)), totalHData.Hp);
  // Shows only what was gained: 10 % for a unit at 950 of 1000 shows 50, whereas Heal shows the
  // full amount.
  if (showHealText && curHp > before) ShowFloatingNumber(Position(), curHp - before, kFloatingGreen);
  UpdateHpShow();
}

}  // namespace ember
