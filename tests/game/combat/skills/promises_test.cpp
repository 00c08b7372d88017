// Every row of the skills table does what its text tells the player. The numbers that are expected come from the text,
// never from the row's columns. Every number of a text must stand in a phrase that is tried: here
// those of amounts, in promise.cpp those of chances, times and reach. A text in new words needs a line there.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/object/scene.h"
#include "engine/space/ground.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/tables/table_set.h"
#include "tests/game/combat/skills/promise.h"

namespace ember {
namespace {

using enum BuffType;
using enum Elementala;

// For values that go through float division or addition, where an exact comparison could fail by a
// rounding error.
bool Near(float a, float b) { return std::abs(a - b) <= 0.001f; }
bool IsPassive(const Trial& t) { return t.row->UseKind == 2; }
// What the text adds per level, or 0 if it says nothing of that. The second wording spells its
// number as a word, which a # cannot match.
float PerLevel(const Trial& t) {
  const auto stated = Match(t.row->Detail, "每级再加#点");
  return stated ? stated->numbers[0] : Says(t, "每级再加两点") ? 2 : 0;
}

// The element that the text names doubles, so a wrong one shows.
bool Harms(Trial& t, float amount) {
  // The words below must stand in the order of the elements' places in magicUpList, which are
  // counted from 1 here.
  int element = 1;
  for (const char* word : {"点火系", "点水系", "点土系", "点风系", "点光系", "点暗系"}) {
    if (Says(t, word)) t.holder.magicUpList[element] = 100;
    ++element;
  }
  // A hundred percent more for the named element doubles the damage: 330 becomes 660. A spell of
  // another element would stay at 330 and fail.
  const int expected = Round(amount) * (std::ranges::max(t.holder.magicUpList) > 0 ? 2 : 1);
  // Three ways to set the skill off: by the holder's death, by an attack on the neighbour whose
  // wave has to reach the enemy, or by acting.
  if (Says(t, "阵亡时")) {
    t.holder.Death();
  } else if (Says(t, "剑气")) {
    t.holder.AtkBaseNear(t.neighbour, {});
  } else {
    t.Act();
    // With a passive skill the act is an ordinary blow of 100, and the skill's own damage comes on
    // top of it.
    if (IsPassive(t)) return Lost(t.enemy) == 100 + expected;
  }
  // A mine strikes only when someone is near it, so it is moved next to the enemy.
  if (const Ref<Object> mine = FindObject("DileiObject(Clone)")) {
    mine->SetPosition(t.enemy.Position() + At(0.7f));
  }
  const auto isStruck = [&] { return Lost(t.enemy) > 0; };
  // Waits four seconds for the damage of the first act to arrive, and only then acts again, for
  // skills that work by chance.
  if (!t.WaitFor(isStruck, 40) && !t.ActUntil([&] { return t.WaitFor(isStruck, 40); })) return false;
  const bool isBlast = Says(t, "阵亡时") || Says(t, "踩中时");
  // The loss must be exact, so a second hit in the same moment fails too. A blast has to do as
  // much to the neighbour as to the enemy.
  return Lost(t.enemy) == expected && (!isBlast || Lost(t.neighbour) == expected);
}

// The holder has an Ap of 200, so each percent is worth 2 points: 150 percent and 30 points make
// 330.
bool ByPower(Trial& t, N n) { return Harms(t, 2 * n[0] + n[1]); }

// Starting from 1 leaves room below the full life, so no healing is cut off. An amount of 0
// demands that nothing is healed.
bool Heals(Trial& t, StatusC& unit, float amount) {
  unit.curHp = 1;
  t.Act();
  return unit.curHp == 1 + Round(amount);
}

template <BuffType type>
bool Inflicts(Trial& t, N) {
  // Acts repeatedly, since many effects come only by chance; how often they come is counted in
  // promise.cpp.
  return t.ActUntil([&] { return t.enemy.effects->Has(type); });
}

bool Poisons(Trial& t, N n) {
  if (!Inflicts<BuffPoison>(t, n)) return false;
  // A swamp would go on doing damage of its own, so it is removed before the loss from poison is
  // measured.
  Destroy(FindObject("ZaozediObject(Clone)"));
  const int before = Lost(t.enemy);
  // One bite comes each second, so eleven checks are enough to see the loss grow by exactly one of
  // them.
  return t.WaitFor([&] { return Lost(t.enemy) == before + n[0]; }, 11);
}

// The value is taken by reference and read again after each act, so callers must pass the unit's
// own field; a copy would never change.
template <class T>
bool Becomes(Trial& t, const T& value, float expected) {
  return t.ActUntil([&] { return Near(value, expected); });
}

bool LowersDefence(Trial& t, N n) {
  // With a base of 100, a percentage taken off can be read directly as points.
  t.enemy.baseHData.Def = 100;
  return Becomes(t, t.enemy.totalHData.Def, 100 - n[0]);
}

// Of the friend where the skill is for all around, else of the holder.
const BaseHData& Raised(Trial& t) { return (Says(t, "友军") ? t.comrade : t.holder).totalHData; }
// The expected values of these lines rest on the trial's plain units: attack 100, defence 0, Ap
// 200. A text with 15 points and 2 more per level therefore asks for an attack of 117.
bool Attack(Trial& t, N n) { return Becomes(t, Raised(t).Atk, 100 + n[0] + PerLevel(t)); }
bool Defence(Trial& t, N n) { return Becomes(t, Raised(t).Def, n[0] + PerLevel(t)); }
bool Power(Trial& t, N n) { return Becomes(t, Raised(t).Ap, 200 + n[0] + PerLevel(t)); }
// Faster attacks mean a shorter interval: 25 percent more pace turns 1 into 100 / 125 = 0.8.
bool Pace(Trial& t, N n) { return Becomes(t, Raised(t).AtkCd, 100 / (100 + n[0])); }
// Full life is 100,000, so 1000 times the percentage gives the new amount: 20 percent more makes
// 120,000.
bool HitPointsByPercent(Trial& t, N n) { return t.holder.curHp == 1000 * (100 + n[0]); }
bool HitsHarder(Trial& t, N n) { return t.Strike(t.holder, t.enemy) == 100 + n[0]; }

bool Drains(Trial& t, N n, bool byMagic) {
  // Life starts at 1 so that the gain is not cut off at the maximum. A blow of 100 makes each
  // percent drained one point.
  t.holder.curHp = 1;
  byMagic ? t.Burn(t.holder, t.enemy) : t.Strike(t.holder, t.enemy);
  return t.holder.curHp == 1 + n[0];
}

// A soldier whom the text names gains, and one whom it leaves out does not.
bool Leads(Trial& t, N n) {
  int id = Says(t, "各族最强的三个兵种在") ? 1007 : 1001;
  // Picks the opposite kind of soldier: with id 1007 the outsider is 1001, and with id 1001 it is
  // 1007. An id of 0 means that no outsider is tried.
  int other = Says(t, "各族最强") ? 2008 - id : 0;
  int race = 0;
  for (const char* word : {"人族", "森族", "兽族", "冰族", "魔族", "亡灵", "机械"}) {
    race += 1000;
    // The outsider comes from the next race, and the last race wraps round to the first: race 1000
    // is tested with 1001 against 2001, race 7000 with 7001 against 1001.
    if (Says(t, word)) id = race + 1, other = race % 7000 + 1001;
  }
  for (const Rec<Creature>& troop : Tables().GetTroopsCreatureList()) {
    // A text that names a troop and its higher forms is tried on the form two ranks up, so 1003
    // leads to 1203.
    if (troop->ID % 1000 < 100 && Says(t, "我方" + troop->Name + "及其")) id = troop->ID + 200, other = 2001;
  }
  const BaseHData& led = t.Add(kBlue, At(-3), id).totalHData;
  // Attack and life must both have risen for the soldier led, while the outsider keeps the plain
  // 100.
  return led.Atk == 100 + n[0] && led.Hp == 1000 * (100 + n[0]) &&
         (other == 0 || t.Add(kBlue, At(-4), other).totalHData.Atk == 100);
}

StatusC* Summoned(Trial& t) {
  t.Act();
  const Ref<StatusC> last = t.scene.GetNewestAllys(true).back();
  // If nothing was summoned, the newest ally is an older unit of another kind, and the answer is
  // null.
  return last->summonType == SummonType::Summon ? last.Get() : nullptr;
}

bool SummonsStronger(Trial& t, N n) {
  const StatusC* unit = Summoned(t);
  if (!unit) return false;
  const int own = Tables().GetBaseCreatureDataByID(unit->characterId)->Atk;
  // An Ap of 200 is a fifth of the thousand that the text speaks of: 50 attack and a factor of 2
  // give 50 * 1.4 = 70. A text that names no seconds must also give a summon without a time limit.
  return (Says(t, "秒") || !unit->isSumHasTime) && std::abs(unit->baseHData.Atk - own * (1 + 0.2f * n[0])) <= 1;
}

bool Transforms(Trial& t, N n) {
  // The last digit of the id for a random creature: 2 for the lower troops, 6 for the middle ones
  // and 9 for the rest, so that 1202 or 3202 fit the first.
  const int kind = Says(t, "初级部队") ? 2 : Says(t, "中级部队") ? 6 : 9;
  // Remembered beforehand, because the change is recognised by the model no longer being this one.
  const Ref<AniToEvent> own = t.holder.model;
  if (!t.ActUntil([&] { return t.holder.model != own; })) return false;
  // Some creature of the table must fit in all respects at once: the text, the figure shown and
  // the share of attack added. The share is cut to a whole number, so half of 85 counts as 42.
  return std::ranges::any_of(Tables().All().allBaseCreatureDataDict, [&](const auto& entry) {
    const Creature& creature = *entry.second;
    return (Says(t, "随机") ? creature.ID % 1000 == 200 + kind : Says(t, "化作" + creature.Name)) &&
           t.holder.model->Owner().Name() == creature.Icon + "(Clone)" &&
           t.holder.buffHData.Atk == Truncate(creature.Atk * n[0] / 100);
  });
}

bool Rises(Trial& t, StatusC& unit, float percent) {
  // Twenty checks to get up, and then life has to be the stated share of 100,000 exactly.
  return t.WaitFor([&] { return !unit.isDead; }, 20) && unit.curHp == 1000 * percent;
}

bool ShortensCooldown(Trial& t, float seconds, float percent) {
  SkillWindowC& skills = *t.holder.skillWindow;
  // Learnt so that there is a spell to cast whose cooldown can be read from the first slot.
  skills.AddOrUpdatePlayerSkill("301+1", false);
  t.Act();
  // Seconds come off before the percentage, and the result is cut to a whole number. Callers pass
  // 0 for the part that their text does not name.
  return skills.skillCdList[0] == Truncate((skills.skill[0].coolDown - seconds) * (100 - percent) / 100);
}

bool Resists(Trial& t, BuffType type) {
  t.holder.ApplyBuff(t.enemy, type, 1, 0);
  // Refusal has to show at once, as no frame runs between the attempt and the look.
  return !t.holder.effects->Has(type);
}

// What a second skill, learnt besides, becomes by the one on trial.
void Learn(Trial& t, std::string_view entry) { t.holder.skillWindow->AddOrUpdatePlayerSkill(entry, false); }

// All shots of one attack at one enemy.
bool Shoots(Trial& t, float damage) {
  // The same enemy nine times over, so that all the shots of an attack land on one unit and can be
  // added up.
  const UnitList targets(9, t.enemy);
  t.holder.AtkBaseNear(t.enemy, targets);
  // Waits until the sum is reached and then wants it exact, so a shot too many in the same check
  // fails.
  return t.WaitFor([&] { return Lost(t.enemy) >= damage; }, 15) && Lost(t.enemy) == damage;
}

int IdOfRaised(Trial& t) {
  const auto isRaised = [&] {
    t.Kill();
    return t.scene.allLeftUnits.back()->summonType == SummonType::DeathTroops;
  };
  // Kills until somebody rises, as this happens by chance. Gives 0 if nobody ever does.
  return t.Sometimes(isRaised) ? t.scene.allLeftUnits.back()->characterId : 0;
}

bool FellsTrees(Trial& t, N) {
  AddTemplates("<prefab name='Oak' place='0 0 1.5'><Obstacle/><object tag='Tree'><Collider/></object></prefab>");
  const Ref<Obstacle> tree = Instantiate("Oak")->Get<Obstacle>();
  t.Act();
  // The tree stands 1.5 from the origin. Its obstacle must be switched off by the act, and the
  // holder must also carry the trait.
  return t.holder.daxingdanwei && !tree->IsEnabled();
}

// clang-format off
const Promise kPromises[] = {
    // Harm and healing.
    {"造成#%法强+#点", ByPower}, {"受到#%法强+#点", ByPower}, {"追加#%法强+#点", ByPower}, {"附带#%法强+#点", ByPower},
    {"造成#%攻击+#点", [](Trial& t, N n) { return Harms(t, n[0] + n[1]); }},
    {"造成#%攻击的伤害", [](Trial& t, N n) { return Harms(t, n[0]); }},
    {"比自身攻击还高#%", [](Trial& t, N n) { return t.Strike(t.holder, t.enemy) == 200 + n[0]; }},
    {"恢复#%法强+#点", [](Trial& t, N n) { return Heals(t, t.comrade, 2 * n[0] + n[1]); }},
    {"每秒恢复#%的生命", [](Trial& t, N n) { return Heals(t, t.holder, 1000 * n[0]); }},
    {"在林地作战时，每秒恢复#点", [](Trial& t, N n) {
       // Ordered by the conditions: no healing outside the forest, then the forest is switched on,
       // then the stated points. The assignment in the middle is true and so lets the chain go on.
       return Heals(t, t.holder, 0) && (t.scene.isForest = true) && Heals(t, t.holder, n[0]); }},
    {"吸收#%法强+#点", [](Trial& t, N n) { return Becomes(t, t.holder.huDunHp, 2 * n[0] + n[1]); }},

    // Effects on enemies.
    {"击晕", Inflicts<BuffStun>}, {"砸晕", Inflicts<BuffStun>}, {"震晕", Inflicts<BuffStun>}, {"不能动弹", Inflicts<BuffStun>},
    {"缠住", Inflicts<BuffChanrao>}, {"缠在原地", Inflicts<BuffChanrao>}, {"变成绵羊", Inflicts<BuffBianYang>},
    {"无法施法", Inflicts<BuffSilence>}, {"封住目标的法术", Inflicts<BuffSilence>}, {"麻痹", Inflicts<BuffMaBi>},
    {"魅惑#秒", Inflicts<BuffMeiHuo>}, {"迷得", Inflicts<BuffMeiHuo>}, {"吓退", Inflicts<BuffKongJu>},
    {"倒戈", Inflicts<BuffHeartControl>}, {"防御降低#%", LowersDefence}, {"冲散其#%的防御", LowersDefence},
    {"中毒", Inflicts<BuffPoison>},
    {"每秒损失#点生命", Poisons}, {"每秒再损失#点生命", Poisons},
    {"移速降低#", [](Trial& t, N n) { return Becomes(t, t.enemy.totalHData.Move, 5 - n[0]); }},
    {"攻击降低#%", [](Trial& t, N n) { return t.ActUntil([&] { return std::abs(t.enemy.totalHData.Atk - (100 - n[0])) <= 1; }); }},
    {"攻击间隔延长#%", [](Trial& t, N n) {
       // Some skills slow the one who strikes the holder, others the one who is struck, so the
       // enemy strikes before the holder acts.
       t.Strike(t.enemy, t.holder);
       return Becomes(t, t.enemy.totalHData.AtkCd, 1 + n[0] / 100); }},

    // Values of the holder, or of friends around.
    {"攻击提高#点", Attack}, {"攻击增加#点", Attack}, {"攻击提高#%", [](Trial& t, N n) {
       // A bonus for ranged troops is read from an archer added under the skill, as the holder's
       // own attack need not change.
       return Says(t, "远程部队") ? t.Add(kBlue, At(-3), kArcherId).totalHData.Atk == 100 + n[0] : Attack(t, n); }},
    {"防御提高#点，英雄每级再加#点", Attack},
    {"防御提高#点", Defence}, {"防御各提高#点", [](Trial& t, N n) { return Attack(t, n) && Defence(t, n); }},
    {"法强提高#点", Power}, {"攻击与法强提高#点", Attack}, {"攻击、防御与法强提高#点", Defence},
    {"法强提高基础值的#%", [](Trial& t, N n) { return t.holder.totalHData.Ap == 200 + 2 * n[0]; }},
    {"攻速提高#%", Pace},
    {"生命上限提高#点", [](Trial& t, N n) { return t.holder.curHp == 100'000 + n[0]; }},
    {"生命上限提高基础值的#%", HitPointsByPercent}, {"生命额外增加#%", HitPointsByPercent},
    {"移速提高#", [](Trial& t, N n) {
       return Becomes(t, (Says(t, "部队") ? t.comrade.totalHData : Raised(t)).Move, 5 + n[0]); }},
    {"不受攻击与法术的伤害", [](Trial& t, N) { t.Act(); return t.Strike(t.enemy, t.comrade) + t.Burn(t.enemy, t.comrade) == 0; }},
    {"获得其技能及其#%", Transforms},

    // Its attacks and spells.
    {"造成的物理伤害提高#%", HitsHarder}, {"物理伤害增加#%", HitsHarder},
    {"造成的法术伤害提高#%", [](Trial& t, N n) { return t.Burn(t.holder, t.enemy) == 100 + n[0]; }},
    {"火系法术的伤害提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Fire) - 100 - n[0]) <= 1; }},
    {"水系法术的伤害与护盾提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Water) - 100 - n[0]) <= 1; }},
    {"暴击伤害再提高#%", [](Trial& t, N n) { return t.ActUntil([&] { return Lost(t.enemy) == 200 + n[0]; }); }},
    {"造成#倍伤害", [](Trial& t, N n) { return t.ActUntil([&] { return Lost(t.enemy) == 100 * n[0]; }); }},
    {"两个百分点", [](Trial& t, N) { return Becomes(t, t.holder.baseSkillAttr.critAtkPercent, t.holder.isHero ? 2 : 4); }},
    {"造成#%的溅射伤害", [](Trial& t, N n) { t.Act(); return Lost(t.neighbour) == n[0]; }},
    {"每一击都波及", [](Trial& t, N) { t.Act(); t.Strike(t.holder, t.enemy); return Lost(t.neighbour) > 0; }},
    {"最多弹射#次", [](Trial& t, N n) {
       t.Act();
       // The condition is never met, so this simply lets ten checks pass in which all the bounces
       // can land.
       t.WaitFor([] { return false; }, 10);
       // The first hit and each bounce do 100, shared between the two enemies in whatever way: 3
       // bounces make 400 together.
       return Lost(t.enemy) + Lost(t.neighbour) == 100 * (1 + n[0]); }},
    {"至多#个敌人，各造成#%", [](Trial& t, N n) {
       const UnitList targets(9, t.enemy);
       t.holder.AtkBaseNear(t.enemy, targets);
       // With one enemy filling all the places in the list, 3 targets at 60 percent add up to a
       // loss of 180.
       return t.WaitFor([&] { return Lost(t.enemy) > 0; }, 10) && Lost(t.enemy) == n[0] * n[1]; }},
    {"无视目标#%的防御", [](Trial& t, N n) {
       // A defence of 602 halves a blow. If half of it is ignored, 100 / 1.5 is left, which rounds
       // to 67. It is set in the totals directly, so nothing may recalculate them before the blow.
       t.enemy.totalHData.Def = 602;
       return t.Strike(t.holder, t.enemy) == Round(100 / (2 - n[0] / 100)); }},
    {"比上一次多#点", [](Trial& t, N n) { const int first = t.Strike(t.holder, t.enemy); return t.Strike(t.holder, t.enemy) == first + n[0]; }},
    {"生命不高于#%的敌人造成双倍", [](Trial& t, N n) {
       // Life counts in whole percents. For 30 the enemy starts at 31,050, which is 31 percent, so
       // the first blow is plain; it leaves 30,950, which counts as 30, and the second blow
       // doubles.
       t.enemy.curHp = 1000 * (n[0] + 1) + 50;
       return t.Strike(t.holder, t.enemy) == 100 && t.Strike(t.holder, t.enemy) == 200; }},
    {"不会被闪避", [](Trial& t, N) { t.enemy.baseSkillAttr.gedang = 100; return t.Strike(t.holder, t.enemy) == 100; }},
    {"引来落雷或陨星", [](Trial& t, N) { return t.ActUntil([&] { return Lost(t.neighbour) > 0; }); }},
    {"物理伤害的#%化为", [](Trial& t, N n) { return Drains(t, n, false); }},
    {"按伤害的#%恢复生命", [](Trial& t, N n) { return Drains(t, n, false); }},
    {"法术伤害的#%化为", [](Trial& t, N n) { return Drains(t, n, true); }},
    {"冷却缩短#秒", [](Trial& t, N n) { return ShortensCooldown(t, n[0], 0); }},
    {"冷却时间缩短#%", [](Trial& t, N n) { return ShortensCooldown(t, 0, n[0]); }},

    // What it suffers.
    {"的#%奉还", [](Trial& t, N n) { t.Strike(t.enemy, t.holder); return std::abs(Lost(t.enemy) - n[0]) <= 1; }},
    {"受到的物理伤害降低#%", [](Trial& t, N n) { return t.Strike(t.enemy, t.holder) == 100 - n[0]; }},
    {"受到的法术伤害降低#%", [](Trial& t, N n) { return t.Burn(t.enemy, Says(t, "部队") ? t.comrade : t.holder) == 100 - n[0]; }},
    {"水系与土系法术伤害减半", [](Trial& t, N) { return t.Burn(t.enemy, t.holder, Water) + t.Burn(t.enemy, t.holder, Earth) == 100; }},
    {"受到的火系法术伤害只有三成", [](Trial& t, N) { return t.Burn(t.enemy, t.holder, Fire) == 30; }},
    {"不怕眩晕、魅惑", [](Trial& t, N) { return Resists(t, BuffStun) && Resists(t, BuffMeiHuo) && Resists(t, BuffKongJu); }},
    {"恐惧与缠绕", [](Trial& t, N) { return Resists(t, BuffChanrao); }},
    {"减益的时间缩短#%", [](Trial& t, N n) {
       // The time is stretched so that the shortened one is exactly a second: with 20 percent
       // less, 1.25 seconds become 1. The stun must last through nine checks and end within the
       // next two.
       t.holder.ApplyBuff(t.enemy, BuffStun, 100 / (100 - n[0]), 0);
       return !t.WaitFor([&] { return !t.holder.stun; }, 9) && t.WaitFor([&] { return !t.holder.stun; }, 2); }},
    {"撞倒挡路的树", FellsTrees},

    // Its troops.
    {"攻击、防御和法强提高#%", Leads}, {"基础属性提高#%", Leads},
    {"受到的近战物理伤害降低#%", [](Trial& t, N n) { return t.Strike(t.enemy, t.comrade) == 100 - n[0]; }},
    {"受到的远程物理伤害降低#%", [](Trial& t, N n) { return t.Strike(t.Add(kRed, At(5), kArcherId), t.comrade) == 100 - n[0]; }},
    {"射程增加#", [](Trial& t, N n) { return t.Add(kBlue, At(-3), kArcherId).totalHData.AtkRange == 8 + n[0]; }},
    {"复起的几率再提高#%", [](Trial& t, N n) { return t.Add(kBlue, At(-3), 6001).troopAddAttri.wanglingjiahu == n[0]; }},

    // Deaths and summons.
    {"得到#枚战场金币", [](Trial& t, N n) { return t.Sometimes([&] { t.Kill(); return t.scene.gold > 0; }) && t.scene.gold == n[0]; }},
    {"带着#%的生命重新站起", [](Trial& t, N n) { t.holder.Death(); return Rises(t, t.holder, n[0]); }},
    {"最先倒下的#名友军", [](Trial& t, N n) {
       // Read before the death, as raising the comrade may use up one of them.
       const int charges = t.holder.baseSkillAttr.tianshizhili;
       t.comrade.Death();
       return charges == n[0] && Rises(t, t.comrade, 100); }},
    {"唤回至多#名", [](Trial& t, N n) {
       UnitList fallen;
       // One more falls than the skill can call back, so that the limit itself is tested and not
       // just the calling.
       for (int i = 0; i <= n[0]; ++i) fallen.emplace_back(t.Add(kBlue, At(-3, i)))->Death();
       t.Act();
       return std::ranges::count_if(fallen, [](Ref<StatusC> unit) { return unit->isPendingRevive; }) == n[0]; }},
    {"每千点法强使其属性增加#倍", SummonsStronger},
    {"它有自身#%的属性", [](Trial& t, N n) { const StatusC* image = Summoned(t); return image && image->totalHData.Atk == n[0]; }},
    {"召唤物的属性提高#%", [](Trial& t, N n) {
       t.holder.skillWindow->AddOrUpdatePlayerSkill("901+1", false);
       return std::abs(Summoned(t)->totalHData.Atk - t.holder.skillWindow->skill[0].skillBase * (1 + n[0] / 100)) <= 1; }},
    {"放出#朵浮游的灯花随身作战，各有自身#%", [](Trial& t, N n) {
       // Two units stood on the left before, the holder and the comrade. Each light has its share
       // of an attack of 100, so the percentage is its attack.
       return t.scene.allLeftUnits.size() == 2 + n[0] && t.scene.allLeftUnits.back()->totalHData.Atk == n[1]; }},
    {"灯花继承", [](Trial& t, N) {
       t.holder.baseSkillAttr.chuanTou = 7;
       // The trait is set after the trial began, so a further light has to be summoned to inherit
       // it.
       t.scene.SummonFuYouZhiXin(At(0), t.holder, 1, 50);
       return t.scene.allLeftUnits.back()->baseSkillAttr.chuanTou == 7; }},
    {"每次出征可用#次", [](Trial& t, N n) { return t.holder.skillWindow->skill[0].skillNum == n[0]; }},
    {"与技能等级同数", [](Trial& t, N) { t.Act(); t.Act(); return std::ssize(t.scene.allLeftUnits) == 2 + t.row->Level; }},
    {"退回上一层", [](Trial& t, N) { t.holder.skillWindow->MagicSkill(0); return t.scene.floorsBack == 1; }},

    // Against some kinds of enemies.
    {"对化作羊形的敌人，伤害增加#倍", [](Trial& t, N n) { t.enemy.isSheep = true; return HitsHarder(t, {100 * n[0]}); }},
    {"对召唤物与亡灵，伤害增加#倍", [](Trial& t, N n) {
       // More by n times means the plain damage and n times that on top, 300 for 2. Texts that
       // speak of n times the usual are tried as 100 * n instead.
       t.enemy.summonType = SummonType::Summon;
       return HitsHarder(t, {100 * n[0]}); }},
    {"对首领的伤害是平常的#倍", [](Trial& t, N n) { t.enemy.isBoss = true; return t.Strike(t.holder, t.enemy) == 100 * n[0]; }},
    {"对飞行的敌人，伤害是平常的#倍", [](Trial& t, N n) { t.enemy.isfly = true; return t.Strike(t.holder, t.enemy) == 100 * n[0]; }},
    {"最强的三个兵种，伤害是平常的#倍", [](Trial& t, N n) {
       StatusC& attacker = Says(t, "部队") ? t.comrade : t.holder;
       // Levels 6 and 7 lie on the two sides of the border of the strongest three, so the first
       // blow must be plain and the second multiplied.
       t.enemy.troopLeaderLv = 6;
       const int plain = t.Strike(attacker, t.enemy);
       t.enemy.troopLeaderLv = 7;
       return plain == 100 && t.Strike(attacker, t.enemy) == 100 * n[0]; }},
    {"较弱的六个兵种，伤害是平常的#倍", [](Trial& t, N n) { t.enemy.troopLeaderLv = 6; return t.Strike(t.holder, t.enemy) == 100 * n[0]; }},
    {"对谁的伤害都是平常的#倍", [](Trial& t, N n) { return t.Strike(t.holder, t.enemy) == 100 * n[0]; }},
    {"对建筑的物理伤害是平常的#倍", [](Trial& t, N n) { t.enemy.isBuild = true; return t.Strike(t.holder, t.enemy) == 50 * n[0]; }},

    // Values with a condition.
    {"射程再远#", [](Trial& t, N n) {
       // The base is changed after the skill took effect, so the totals have to be worked out
       // again before the range is read.
       t.holder.baseHData.AtkRange = 8;
       t.holder.CalculateStatus();
       return t.holder.totalHData.AtkRange == 8 + n[0]; }},
    {"移速与射程各添#", [](Trial& t, N n) { return t.holder.totalHData.Move == 5 + n[0]; }},
    {"比平常快#%", [](Trial& t, N n) { return t.holder.isfly && Near(t.holder.totalHData.Move, 5 + n[0] / 20); }},
    {"不受减速与缠绕", [](Trial& t, N) { return Resists(t, BuffDownMove) && Resists(t, BuffChanrao); }},
    {"缠不住", [](Trial& t, N) { return Resists(t, BuffChanrao); }},
    {"基础生命少三成", [](Trial& t, N) { return t.holder.totalHData.Hp == 70'000; }},
    {"攻击加上生命上限的#%", [](Trial& t, N n) { return Becomes(t, t.holder.totalHData.Atk, 100 + 1000 * n[0]); }},
    {"攻击加上法强的#%", [](Trial& t, N n) { return t.holder.totalHData.Atk == 100 + 2 * n[0]; }},
    {"攻击加上自身法强的#%", [](Trial& t, N n) { return Becomes(t, t.comrade.totalHData.Atk, 100 + 2 * n[0]); }},
    {"攻击与防御各涨#%", [](Trial& t, N n) {
       // The base defence is 0, of which any percentage is nothing, so it is raised to 100 before
       // the skill acts.
       t.comrade.baseHData.Def = 100;
       return Becomes(t, t.comrade.totalHData.Atk, 100 + n[0]) && t.comrade.totalHData.Def == 100 + n[0]; }},
    {"友军的基础法强提高#%", [](Trial& t, N n) { return Becomes(t, t.comrade.totalHData.Ap, 200 + 2 * n[0]); }},
    {"法强再增#%", [](Trial& t, N n) { return std::abs(t.holder.totalHData.Ap - 200 - 2 * n[0]) <= 1; }},
    {"基础法强增加#点", Power},
    {"防御再增#%", [](Trial& t, N n) {
       t.holder.baseHData.Def = 100;
       t.holder.CalculateStatus();
       return std::abs(t.holder.totalHData.Def - 100 - n[0]) <= 1; }},
    {"射程缩短#", [](Trial& t, N n) { t.enemy.baseHData.AtkRange = 8; return Becomes(t, t.enemy.totalHData.AtkRange, 8 - n[0]); }},
    {"攻击长#点", [](Trial& t, N n) { t.Kill(); return Near(t.holder.totalHData.Atk, 100 + n[0]); }},
    {"法强长#点", [](Trial& t, N n) { t.Kill(); return Near(t.holder.totalHData.Ap, 200 + n[0]); }},
    {"法强便涨#点", [](Trial& t, N n) { t.Kill(); return Near(t.holder.totalHData.Ap, 200 + n[0]); }},
    {"生命上限长#点", [](Trial& t, N n) { t.Kill(); return t.holder.totalHData.Hp == 100'000 + n[0]; }},

    // Its hits, and those that it takes.
    {"#%的真实伤害", HitsHarder}, {"伤害增强#%", HitsHarder},
    {"随机打向眼前的敌人，各造成#%的伤害", [](Trial& t, N n) { return Shoots(t, 5 * n[0]); }},
    {"每次攻击分作三道", [](Trial& t, N) { return Shoots(t, 300); }},
    {"三道的攻击，再添#道", [](Trial& t, N n) { Learn(t, "517+1"); return Shoots(t, 300 + 100 * n[0]); }},
    {"土系法术的伤害提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Earth) - 100 - n[0]) <= 1; }},
    {"风系法术的伤害提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Wind) - 100 - n[0]) <= 1; }},
    {"光系法术的伤害与治疗提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Light) - 100 - n[0]) <= 1; }},
    {"暗系法术的伤害提高#%", [](Trial& t, N n) { return std::abs(t.Burn(t.holder, t.enemy, Dark) - 100 - n[0]) <= 1; }},
    {"物理攻击便无视防御", [](Trial& t, N) { t.enemy.totalHData.Def = 602; return t.Strike(t.holder, t.enemy) == 100; }},
    {"法术无视魔抗", [](Trial& t, N) { t.enemy.totalHData.ApDef = 100; return t.Burn(t.holder, t.enemy) == 100; }},
    {"尸身向四周炸出#%攻击+#点", [](Trial& t, N n) {
       // The enemy dies from one blow, and the damage of its bursting body is read from the
       // neighbour, who was not struck.
       t.enemy.curHp = 1;
       t.Strike(t.holder, t.enemy);
       return t.WaitFor([&] { return Lost(t.neighbour) > 0; }, 10) && Lost(t.neighbour) == n[0] + n[1]; }},
    {"啃去#%攻击+#点", [](Trial& t, N n) {
       t.Act();
       // A hero's bite does the stated damage, while a troop's bite must kill the enemy outright.
       return t.holder.isHero ? Lost(t.enemy) == n[0] + n[1] : t.enemy.isDead; }},
    {"生命低于#%时，所受伤害减少#%", [](Trial& t, N n) {
       const int before = t.Strike(t.enemy, t.holder);
       // One point under the threshold, 29,999 for 30 percent. The blow before it, at full life,
       // must still do the plain 100.
       t.holder.curHp = 1000 * n[0] - 1;
       return before == 100 && t.Strike(t.enemy, t.holder) == 100 - n[1]; }},
    {"来自远处的物理伤害减少#%", [](Trial& t, N n) { return t.Strike(t.Add(kRed, At(5), kArcherId), t.holder) == 100 - n[0]; }},
    {"亡者，对他的伤害减少#%", [](Trial& t, N n) {
       t.enemy.summonType = SummonType::Summon;
       return t.Strike(t.enemy, t.holder) == 100 - n[0]; }},
    {"所受伤害减半", [](Trial& t, N) { return t.Strike(t.enemy, t.holder) == 50; }},
    {"物理攻击与波及伤害减少#%", [](Trial& t, N n) { return t.Strike(t.enemy, t.comrade) == 100 - n[0]; }},
    {"每秒修复#%", [](Trial& t, N n) { t.holder.jixiedanwei = true; return Heals(t, t.holder, 1000 * n[0]); }},

    // Its troops.
    {"主将与部队的基础攻击各添#点", [](Trial& t, N n) { return t.holder.totalHData.Atk == 100 + n[0] && t.comrade.totalHData.Atk == 100 + n[0]; }},
    {"人族部队有#%几率暴击，威力比寻常暴击多#%", [](Trial& t, N n) {
       // The chance is read from the troop's bonuses rather than counted, and then one critical
       // blow is awaited for its strength: the usual double and the stated percentage.
       return t.comrade.troopAddAttri.renzujiahuP == n[0] &&
              t.Sometimes([&] { return t.Strike(t.comrade, t.enemy) == 200 + n[1]; }); }},
    {"兽族部队的基础生命添#%", [](Trial& t, N n) { return t.Add(kBlue, At(-3), 3001).totalHData.Hp == 1000 * (100 + n[0]); }},
    {"森族部队的物理伤害有#%化作", [](Trial& t, N n) {
       StatusC& soldier = t.Add(kBlue, At(-3), 2001);
       soldier.curHp = 1;
       // The soldier's blow does 100, so the share turned into life can be read as points above
       // the 1 it was left with.
       t.Strike(soldier, t.enemy);
       return soldier.curHp == 1 + n[0]; }},
    {"魔族部队的基础攻击添#点", [](Trial& t, N n) { return t.Add(kBlue, At(-3), 5001).totalHData.Atk == 100 + n[0]; }},
    {"冰族部队出手快#%", [](Trial& t, N n) { return Near(t.Add(kBlue, At(-3), 4001).totalHData.AtkCd, 100 / (100 + n[0])); }},

    // Skills that change another one.
    {"冰域再多停留#秒", [](Trial& t, N n) { Learn(t, "141+1"); return AreaLasts(t, "BingYuObject(Clone)", 10 + n[0]); }},
    {"乱石，停留时间延长#%", [](Trial& t, N n) { Learn(t, "141+1"); return AreaLasts(t, "BingYuObject(Clone)", 10 + n[0] / 10); }},
    {"留在地上的法术，多停留#秒", [](Trial& t, N n) { Learn(t, "141+1"); return AreaLasts(t, "BingYuObject(Clone)", 10 + n[0]); }},
    {"每次灼烧有#%几率使敌人僵住", [](Trial& t, N n) {
       Learn(t, "143+1");
       // Both the stored chance and the paralysis itself are looked at, the latter over as many
       // acts as it takes.
       return t.holder.baseSkillAttr.nvlei == n[0] && t.ActUntil([&] { return t.enemy.effects->Has(BuffMaBi); }); }},
    {"再为对方恢复生命上限的#%", [](Trial& t, N n) {
       Learn(t, "124+1");
       t.comrade.curHp = 1;
       t.Act();
       // One percent of the full life is 1000. The division drops the remainder, so what skill 124
       // heals by itself does not disturb the comparison as long as it stays below that.
       return t.comrade.curHp / 1000 == n[0]; }},
    {"玉碎的伤害提高#%", [](Trial& t, N n) {
       Learn(t, "162+1");
       t.holder.Death();
       // Skill 162 alone does 140 to the enemy at the holder's death. The raised amount is cut to
       // a whole number, not rounded.
       return t.WaitFor([&] { return Lost(t.enemy) > 0; }, 10) && Lost(t.enemy) == Truncate(1.4f * (100 + n[0])); }},
    {"攻击与防御再添#点", [](Trial& t, N n) { Learn(t, "509+1"); return Becomes(t, t.comrade.totalHData.Atk, 119 + n[0]); }},
    {"倒转星盘时多退#层", [](Trial& t, N n) {
       Learn(t, "569+1");
       t.holder.skillWindow->MagicSkill(0);
       // Skill 569 goes back one floor by itself, and the skill on trial adds its number to that.
       return t.scene.floorsBack == 1 + n[0]; }},

    // Summons and the raised dead.
    {"冷却#秒", [](Trial& t, N n) { return t.holder.skillWindow->skill[0].coolDown == n[0]; }},
    {"闪到所攻之敌身旁", [](Trial& t, N) {
       // The enemy is put far enough away that a holder standing beyond 6 after the act must have
       // jumped to it.
       t.enemy.Owner().SetPosition(At(8));
       t.Act();
       return t.holder.Position().x > 6; }},
    {"士兵高#档", [](Trial& t, N n) { return t.holder.dazhaohuanshi == n[0]; }},
    {"帮手舍不得走，停留时间延长#%", [](Trial& t, N n) { Learn(t, "161+1"); return Near(Summoned(t)->maxSumTim, 20 + n[0] / 5); }},
    {"帮手再强#%", [](Trial& t, N n) { Learn(t, "901+1"); return std::abs(Summoned(t)->totalHData.Atk - 50 - n[0] / 2) <= 1; }},
    {"多得自身#%的属性", [](Trial& t, N n) { Learn(t, "901+1"); return Summoned(t)->totalHData.Atk == 50 + n[0]; }},
    {"火雷多#个", [](Trial& t, N n) { Learn(t, "902+1"); t.Act(); return t.scene.allLeftUnits.size() == 3 + n[0]; }},
    {"多来#名帮手", [](Trial& t, N n) { Learn(t, "903+1"); t.Act(); return t.scene.allLeftUnits.size() == 3 + n[0]; }},
    {"士兵高#阶", [](Trial& t, N n) { Learn(t, "904+1"); return Summoned(t)->characterId / 100 % 10 == n[0]; }},
    {"骨龙高#阶", [](Trial& t, N n) { Learn(t, "905+1"); return Summoned(t)->characterId == 6008 + 100 * n[0]; }},
    {"不再是骷髅兵", [](Trial& t, N) {
       // Skill 164 raises the dead, and the skill on trial changes whom it raises. The name of the
       // creature that did rise is then looked for in the text.
       Learn(t, "164+3");
       const Rec<Creature> raised = Tables().GetBaseCreatureDataByID(IdOfRaised(t));
       return raised && Says(t, "而是" + raised->Name); }},
    {"被点到时高一阶", [](Trial& t, N) { Learn(t, "164+3"); Learn(t, "199+1"); return IdOfRaised(t) == 6102; }},

    // What only the level or the player's hand makes use of.
    {"有#%几率不必", [](Trial& t, N n) { return t.holder.shuaixin == n[0]; }},
    {"少弹射#次", [](Trial& t, N n) { return t.scene.tanSheXiShouList[0] == n[0]; }},
    {"技能冷却延长#秒", [](Trial& t, N n) { return t.scene.zhiYueMoFaList[0] == n[0]; }},
    {"每支部队多出#名", [](Trial& t, N n) { return t.holder.baseSkillAttr.tiancishenbing == n[0]; }},
    {"金币多#%", [](Trial& t, N n) { return t.holder.baseSkillAttr.jingjixue == n[0]; }},
    {"多得#枚战场金币", [](Trial& t, N n) { return t.holder.baseSkillAttr.buchaqian == n[0]; }},
};
// clang-format on

// What only leaders have: troops to pass bonuses on to, cooldowns, envoys.
bool IsMeantFor(const Skills& row, bool hero) {
  // Knowledge and thick coats are the card battle's business.
  if (row.ID == kKnowledgeSkill || row.Icon == "JinZhanShengMing") return false;
  // A hero is tried with all the other skills. Other units are held only to skills open to them,
  // or to hero skills that are not passive and do not call the envoy.
  return hero || row.LimitUnit != 1 || (row.UseKind != 2 && row.Icon != "DiYuShiZhe");
}

void ExpectPromisesKept(const Rec<Skills>& row, bool byHero) {
  SCOPED_TRACE(fmt::format("skill {}+{} of a {}: {}", row->ID, row->Level, byHero ? "hero" : "troop", row->Detail));
  if (!IsMeantFor(*row, byHero)) {
    // It must only leave the log clean.
    Trial trial(row, byHero);
    // Nothing is expected of the skill for this unit, but it is still learnt, used and given three
    // checks to run.
    trial.Act();
    trial.WaitFor([] { return false; }, 3);
    return;
  }
  // Phrases are looked for in the untouched text and blanked out in this copy. The blanks are as
  // long as the phrase, so positions found in one stay valid in the other.
  std::string untried = row->Detail;
  for (const std::span<const Promise> promises :
       {std::span<const Promise>(kPromises), PromisesOfChanceTimeAndReach()}) {
    for (const Promise& promise : promises) {
      const auto match = Match(row->Detail, promise.phrase);
      // The same words can stand in both tables or twice in one with different meanings; concerns
      // picks the entries that fit this kind of skill.
      if (!match || (promise.concerns && !promise.concerns(*row))) continue;
      untried.replace(match->start, match->size, match->size, ' ');
      // Each phrase gets a fresh trial, so damage, gold or effects from one cannot falsify the
      // next.
      Trial trial(row, byHero);
      EXPECT_TRUE(promise.isKept(trial, match->numbers)) << promise.phrase;
    }
  }
  EXPECT_NE(untried, row->Detail) << "its text promises nothing that this test knows";
  // Match finds only the first place of a phrase, so a number in a second place with the same
  // words stays in the copy and is reported here.
  EXPECT_EQ(untried.find_first_of("0123456789"), std::string::npos) << "a number is left untried: " << untried;
}

// The table in shares, so that each is quick.
constexpr int kShares = 16;

class EverySkill : public FightTest, public testing::WithParamInterface<int> {};

TEST_P(EverySkill, KeepsThePromisesOfItsText) {
  for (const auto& [id, levels] : Tables().GetSkillIDList()) {
    // The remainder decides the share: skill 601 belongs to share 9, as 601 = 37 * 16 + 9. All
    // levels of a skill stay together.
    if (id % kShares != GetParam()) continue;
    for (const Rec<Skills>& row : levels) {
      ExpectPromisesKept(row, true);
      ExpectPromisesKept(row, false);
    }
  }
}

// Range leaves out its end, so the shares run from 0 to 15 and each remainder is tried exactly
// once.
INSTANTIATE_TEST_SUITE_P(Share, EverySkill, testing::Range(0, kShares));

}  // namespace
}  // namespace ember
