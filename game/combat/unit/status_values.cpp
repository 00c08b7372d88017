// From the layers to the totals. Attack, spell power, speed, range and pace are floats, summed in the order in which
// they are written; defence and hit points are whole numbers.
#include <algorithm>

#include "engine/space/agent.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/percent.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

// Builds a unit's totals from its layers: base values, buffs, equipment, leadership and events.
// Totals runs the steps in a fixed order, in which flat growth and shares of the base come before
// the skill factors and the stored difference comes last, so moving a step changes the numbers.
// CalculateStatus stores the result, carries the share of life over and passes pace and side to
// the agent, while GetPvpTotalHData computes the same without events and stores nothing. Defence
// and hit points are added with ClampedSum.
constexpr float kLeastMove = 1;
constexpr float kLeastFarRange = 3;
constexpr float kLeastAtkCd = 0.25f;

float Equipment(const StatusC& unit, EquipAddType kind) {
  if (!unit.myEquipAddDict) return 0;
  const auto found = unit.myEquipAddDict->find(kind);
  return found == unit.myEquipAddDict->end() ? 0 : found->second;
}

// No bonus makes a close fighter reach farther.
float TotalRange(const StatusC& unit, const BaseHData& events) {
  const float own = unit.baseHData.AtkRange + events.AtkRange;
  // Close fighters leave before any bonus is added; the others never fall below 3.
  if (own <= kRangedAbove) return own;
  return std::max(own + unit.buffHData.AtkRange + unit.LongTimeBeidongAtkRangeAdd + unit.baseHData.Range_P +
                      unit.troopAddAttri.rangeAdd + Equipment(unit, EquipAddType::AtkRange) * 0.01f,
                  kLeastFarRange);
}

float TotalAtkCd(const StatusC& unit, const BaseHData& events) {
  const BaseSkillAttribute& skills = unit.baseSkillAttr;
  // The bonuses add up before they divide: two of 50 percent make a speed of 2 and halve the
  // delay. Slowing works on the other side, so 50 percent of it turns a delay of 1 into 1.5, or
  // 0.75 with those bonuses. The result stays at 0.25 or above.
  float speed = 1 + unit.LongTimeBeidongAtkCdAdd * 0.01f;
  for (const int percent :
       {skills.gongsutisheng, skills.kuangreBuff, skills.jixiangongsuBuff, unit.baseHData.AtkSpeed_P, unit.guangsujian,
        unit.troopAddAttri.bingxuejiahu, events.AtkSpeed_P}) {
    speed += percent * 0.01f;
  }
  speed += Equipment(unit, EquipAddType::AtkCd) * 0.01f;
  const float delay = 1 + skills.canfeiDebuff * 0.01f + skills.downGongsSu * 0.01f;
  return std::max(unit.baseHData.AtkCd * delay / speed, kLeastAtkCd);
}

// Who has equipment gets none of the percents that a leader's equipment gives to his troops.
void SumLayers(const StatusC& unit, const BaseHData& events, BaseHData& total) {
  static const TroopAddAttribute kNothing;
  const BaseHData& base = unit.baseHData;
  const BaseHData& added = unit.buffHData;
  const TroopAddAttribute& led = unit.troopAddAttri;
  // Only the percents are withheld from a unit with equipment; the flat attack and pace in led
  // still count.
  const TroopAddAttribute& all = unit.myEquipAddDict ? kNothing : led;
  const auto worn = [&](EquipAddType kind) { return Round(Equipment(unit, kind)); };

  // The percents are summed and applied once, and the long-lasting bonus stays outside them: 100
  // base and 20 added with 10 and 15 percent make 120 * 125 / 100 = 150, plus
  // LongTimeBeidongAtkAdd.
  total.Atk = (base.Atk + added.Atk + worn(EquipAddType::HeroAtk) + led.atkAdd + led.diyujiahu) *
                  (all.allAtkUp + base.Atk_P + events.Atk_P + 100) / 100 +
              unit.LongTimeBeidongAtkAdd;
  const int defence = ClampedSum(ClampedSum(base.Def, added.Def), worn(EquipAddType::HeroDef));
  total.Def = ClampedSum(unit.LongTimeBeidongDefAdd, PercentOf(defence, all.allDefUp + 100));
  const int hp = ClampedSum(ClampedSum(base.Hp, added.Hp), worn(EquipAddType::HeroHp));
  total.Hp = ClampedSum(unit.LongTimeBeidongHpAdd, PercentOf(hp, all.allHpUp + base.Hp_P + events.Hp_P + 100));
  total.Ap = base.Ap + added.Ap + events.Ap + worn(EquipAddType::HeroAp) + unit.LongTimeBeidongApAdd;
  total.ApDef = base.ApDef + added.ApDef + worn(EquipAddType::ApDef);
  total.Move = std::max(base.Move + added.Move + unit.LongTimeBeidongMoveAdd + led.moveAdd +
                            Equipment(unit, EquipAddType::Move) * 0.01f + base.Move_P,
                        kLeastMove);
  total.AtkRange = TotalRange(unit, events);
  total.AtkCd = TotalAtkCd(unit, events);
}

// Takes its share from the base values alone, so it does not compound with buffs or equipment.
void AddInvestment(const BaseHData& base, float share, BaseHData& total) {
  total.Atk += share * base.Atk;
  total.Def = ClampedSum(total.Def, Round(share * base.Def));
  total.Ap += share * base.Ap;
  total.ApDef += Round(share * base.ApDef);
  total.Hp = ClampedSum(total.Hp, Round(share * base.Hp));
}

void AddLeadership(const StatusC& unit, bool always, BaseHData& total) {
  const BaseHData& base = unit.baseHData;
  const TroopAddAttribute& led = unit.troopAddAttri;
  const int hpPercent = led.shouzujiahu + led.nearHpAdd;
  // With nothing to add the step is left out, since running it would still round attack and spell
  // power to whole numbers; always forces it.
  if (!always && unit.levelUpPower <= 0 && led.GetAddPower() + led.farAtkUp + hpPercent <= 0) return;
  // A levelUpPower of 10 and an added power of 5 give 0.15, which is 30 more spell power on a base
  // of 200.
  const float up = (unit.levelUpPower + led.GetAddPower()) * 0.01f;
  total.Ap = Round(total.Ap + up * base.Ap);
  total.Hp = Round((up + hpPercent * 0.01f) * base.Hp + total.Hp);
  total.Atk = Round(total.Atk + base.Atk * (up + led.farAtkUp * 0.01f));
  total.Def = Round(up * base.Def + total.Def);
}

void AddStoredDifference(const StoredDifference& difference, BaseHData& total) {
  // A stored loss may not bring life below 1 or, further down, attack and spell power below 0.
  total.Hp = std::max(ClampedSum(total.Hp, difference.Hp), 1);
  total.Atk = std::max(total.Atk + difference.Atk, 0.f);
  total.Def = ClampedSum(total.Def, difference.Def);
  total.Ap = std::max(total.Ap + difference.Ap, 0.f);
  total.ApDef = ClampedSum(total.ApDef, difference.ApDef);
  total.AtkCd = std::max(total.AtkCd + difference.AtkCd, kLeastAtkCd);
}

BaseHData Totals(const StatusC& unit, const BaseHData& events, bool calUp) {
  // Starts from the present totals, so fields that no step writes keep their values.
  BaseHData total = unit.totalHData;
  SumLayers(unit, events, total);
  total.Atk += unit.geSongZheAtkAdd;
  if (unit.zhonJinTouRuPer > 0) AddInvestment(unit.baseHData, unit.zhonJinTouRuPer * 0.01f, total);
  // Reads spell power before the growth by kills and the leadership are added: a zhanfa of 20 on
  // 150 gives 30 attack, whatever was gained by kills.
  if (unit.zhanfa > 0) total.Atk += Round(total.Ap * unit.zhanfa / 100);
  total.Ap += unit.killApAdd;
  AddLeadership(unit, calUp, total);

  const BaseSkillAttribute& skills = unit.baseSkillAttr;
  // The factors work on the finished sums: 0.5 on a defence of 80 gives 120.
  if (skills.fashibihu > 0) total.Def = Truncate((skills.fashibihu + 1) * total.Def);
  if (skills.upApFactor > 0) total.Ap = Truncate((skills.upApFactor + 1) * total.Ap);
  if (skills.xuruoDebuff > 0) total.Atk = Truncate((1 - skills.xuruoDebuff) * total.Atk);
  if (unit.storedDifference) AddStoredDifference(*unit.storedDifference, total);
  return total;
}

}  // namespace

void StatusC::CalculateStatus(bool calUp) {
  // The share is taken against the old total, so it must come before the new one is stored; with
  // no total yet, the last share stands.
  if (totalHData.Hp > 0) hpFactor_ = static_cast<float>(curHp) / totalHData.Hp;
  totalHData = Totals(*this, randomEventBuffHData, calUp);
  // At 50 of 100 hit points a new total of 150 leaves 75, so a bonus neither wounds nor fully
  // heals.
  curHp = std::min(Round(hpFactor_ * totalHData.Hp), totalHData.Hp);
  if (myAgent) {
    // An entangled unit gets its pace back only when a later call finds inChanRaoBuffs at 0.
    myAgent->speed = inChanRaoBuffs > 0 ? 0 : totalHData.Move;
    myAgent->party = static_cast<int>(myTeam);
    myAgent->leads = isHero;
    myAgent->keepsToTheRear = baseHData.AtkRange > kRangedAbove;
  }
}

BaseHData StatusC::GetPvpTotalHData() const { return Totals(*this, {}, false); }

// Some passives add to base values, so those are copied while neither unit has any on.
void StatusC::CopyStatus(StatusC& source) {
  const std::array<StatusC*, 2> both = {&source, this};
  for (const StatusC* unit : both) {
    if (unit->skillWindow) unit->skillWindow->RemovePassiveEffects(false);
  }
  baseHData = source.baseHData;
  zhonJinTouRuPer = source.zhonJinTouRuPer;
  myLevel = source.myLevel;
  for (StatusC* unit : both) {
    // Passives go back on after the copying, for the source as well, and only then are both totals
    // rebuilt.
    if (unit->skillWindow) unit->skillWindow->ReapplyPassiveEffects();
    unit->CalculateStatus();
  }
  curHp = totalHData.Hp;
}

void StatusC::SetLvUpData(float upLeader, float upHp, float upAtk, float upDef, float upAp, float upMp) {
  // Fractions are dropped toward zero, so a rise of 2.9 counts as 2 each time it is applied.
  lvUpData = {Truncate(upLeader), Truncate(upHp), Truncate(upAtk), Truncate(upDef), Truncate(upAp), Truncate(upMp)};
}

void StatusC::LevelUpRecover() {
  baseHData.Leader += lvUpData.upLeader;
  baseHData.Hp = ClampedSum(baseHData.Hp, lvUpData.upHp);
  baseHData.Atk += lvUpData.upAtk;
  baseHData.Def = ClampedSum(baseHData.Def, lvUpData.upDef);
  baseHData.Ap += lvUpData.upAp;
  CalculateStatus();
  // CalculateStatus has only kept the old share of life; rising a level fills it up.
  curHp = totalHData.Hp;
  ShowHealthBar(1);
}

bool StatusC::CheckCanUseMagic() const {
  return !(isSheep || silence || stun || mabi || isMeihuo || isKongju || isUseHuiDaoGuoQu);
}

// Units with jixiedanwei refuse skills 301 to 399 and accept the others.
bool StatusC::CheckCanBianShen(int skillId) const { return !jixiedanwei || skillId < 301 || skillId > 399; }

bool StatusC::HasMultiTargetAttack() const {
  return baseSkillAttr.fenlie > 0 || baseSkillAttr.wutoulongAtk > 0 || baseSkillAttr.sanxianAtk > 0;
}

float StatusC::MagicFactor(Elementala element) const {
  const auto index = static_cast<size_t>(element);
  // An entry of 25 gives 1.25; an element outside the list gives 1 and leaves the magic as it is.
  return index < magicUpList.size() ? magicUpList[index] / 100.f + 1 : 1;
}

}  // namespace ember
