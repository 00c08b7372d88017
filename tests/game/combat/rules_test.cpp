// The arithmetic of one unit: its totals, and what a hit or a heal does to it.
#include <functional>

#include "engine/draw/figure/figure.h"
#include "engine/draw/floating_texts.h"
#include "engine/space/agent.h"
#include "game/combat/effects/status_effects.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using Values = FightTest;
using Hits = FightTest;

TEST_F(Values, LayersAndLeaderBonusesAddUp) {
  StatusC& unit = Dummy(kBlue, At(0));
  unit.baseHData.Def = 33;
  unit.buffHData.Atk = 20;
  unit.randomEventBuffHData.Atk_P = 40;
  unit.troopAddAttri = {.atkAdd = 5, .allHpUp = 10, .allAtkUp = 10, .allDefUp = 10};
  unit.LongTimeBeidongAtkAdd = 7;
  unit.CalculateStatus();
  // Percents from different sources are added before they multiply: (100 + 20 + 5) * 1.5 = 187.5,
  // and the passive 7 comes on top without them. For defence 33 * 1.1 = 36.3 ends as 36.
  EXPECT_EQ(unit.totalHData.Atk, 194.5f);
  EXPECT_EQ(unit.totalHData.Def, 36);
  EXPECT_EQ(unit.totalHData.Hp, 1100);

  // Percents of leadership and investment count on base values only, and then everything is whole.
  unit.troopAddAttri.campAdd = 20;
  unit.troopAddAttri.nearHpAdd = 5;
  unit.zhonJinTouRuPer = 10;
  unit.zhanfa = 50;
  unit.CalculateStatus();
  EXPECT_EQ(unit.totalHData.Atk, 280);  // 194.5 + 10 + 55 + 20
  // The 1100 from before plus 10, 20 and 5 percent of the base of 1000, not of the 1100. Ap gets
  // 10 and 20 percent in the same way, since the 5 is for hit points alone.
  EXPECT_EQ(unit.totalHData.Hp, 1450);
  EXPECT_EQ(unit.totalHData.Ap, 130);
}

TEST_F(Values, EquipmentCountsInPlaceOfALeadersPercents) {
  StatusC& hero = Hero(kBlue, At(0));
  hero.troopAddAttri.allHpUp = 50;
  hero.myEquipAddDict = {{EquipAddType::HeroHp, 100.5f}, {EquipAddType::Move, 50}, {EquipAddType::AtkCd, 25}};
  hero.CalculateStatus();
  // The leader's 50 percent would have given 1500 or more. Only the equipment counts, and the half
  // point of its 100.5 is lost.
  EXPECT_EQ(hero.totalHData.Hp, 1100);
  EXPECT_FLOAT_EQ(hero.totalHData.Move, 3.5f);
  // The total has to reach the agent too, as a speed changed only in the totals would not change
  // how he walks.
  EXPECT_FLOAT_EQ(hero.myAgent->speed, 3.5f);
  // 25 percent more speed divides the pause: 1 / 1.25 = 0.8, not 0.75.
  EXPECT_FLOAT_EQ(hero.totalHData.AtkCd, 0.8f);
}

TEST_F(Values, RangeSpeedAndPaceHaveLimits) {
  StatusC& near = Dummy(kBlue, At(0));
  StatusC& far = Archer(kBlue, At(2));
  for (StatusC* unit : {&near, &far}) {
    // Values far beyond every limit, so what comes out is the limit itself. Fighters from afar
    // keep a longer least range than those near by.
    unit->buffHData.AtkRange = unit->buffHData.Move = -20;
    unit->baseSkillAttr.kuangreBuff = 900;
    unit->CalculateStatus();
  }
  EXPECT_EQ(near.totalHData.AtkRange, 1.5f);
  EXPECT_EQ(far.totalHData.AtkRange, 3);
  EXPECT_EQ(near.totalHData.Move, 1);
  EXPECT_EQ(near.totalHData.AtkCd, 0.25f);
}

TEST_F(Values, TheShareOfHitPointsSurvivesAChangeAndALevelHeals) {
  StatusC& unit = Dummy(kBlue, At(0));
  unit.curHp = 500;
  unit.randomEventBuffHData.Hp_P = 50;
  unit.CalculateStatus();
  // Half of 1000 becomes half of 1500. The totals for PvP leave the event's 50 percent out and
  // stay at 1000.
  EXPECT_EQ(unit.curHp, 750);
  EXPECT_EQ(unit.GetPvpTotalHData().Hp, 1000);

  unit.SetLvUpData(1, 100.9f, 7.9f, 0, 0, 0);
  unit.LevelUpRecover();
  // The fractions of the gains are dropped: (1000 + 100) * 1.5 = 1650, and the attack rises by 7.
  // The level also fills the hit points up to the new total.
  EXPECT_EQ(unit.curHp, 1650);
  EXPECT_EQ(unit.totalHData.Atk, 107);
}

// One row of a table: the exact loss expected, and what to change on the two units before the hit.
// The name is printed when the row fails.
struct HitCase {
  const char* what;
  int lost;
  std::function<void(StatusC& attacker, StatusC& target)> prepare;
};

// The many hit points keep a large hit from being cut short by death. They are set before prepare,
// which may lower them again, and the loss is measured from what prepare left.
void ExpectLoss(const HitCase& one, StatusC& attacker, StatusC& target, const std::function<void()>& hit) {
  target.totalHData.Hp = target.curHp = 100'000;
  one.prepare(attacker, target);
  const int before = target.curHp;
  hit();
  EXPECT_EQ(before - target.curHp, one.lost) << one.what;
}

TEST_F(Hits, APhysicalHitOf1000) {
  // Defence leaves 602 / (602 + Def) of the hit, so 602 halves it. At 20000 that would be 29, but
  // the cap leaves 70. Penetration of 10 makes it 18000 and lifts the cap: 602 / 18602 gives 32.
  // For the reaper 30'900 of 100'000 is 30.9 percent, which still counts as 30.
  const HitCase cases[] = {
      {"plain", 1000, [](auto&, auto&) {}},
      {"defence halves at 602", 500, [](auto&, auto& t) { t.totalHData.Def = 602; }},
      {"defence is capped", 70, [](auto&, auto& t) { t.totalHData.Def = 20000; }},
      {"penetration lifts the cap", 32,
       [](auto& a, auto& t) { t.totalHData.Def = 20000, a.baseSkillAttr.chuanTou = 10; }},
      {"demons ignore defence", 1000, [](auto& a, auto& t) { t.totalHData.Def = 602, a.emobudui = true; }},
      {"true damage passes defence", 530,
       [](auto& a, auto& t) { t.totalHData.Def = 602, a.baseSkillAttr.zhenshang = 30; }},
      {"soul strike", 3000,
       [](auto& a, auto&) { a.baseSkillAttr.linghundaji = 2, a.baseSkillAttr.linghundajiP = 100; }},
      {"299 doubles", 2000,
       [](auto& a, auto&) { a.baseSkillAttr.critAtkPercent = 99, a.baseSkillAttr.critAtkHurt = 299; }},
      {"both strikes multiply", 6000,
       [](auto& a, auto&) {
         // The usual critical strike doubles and the 300 triples, so the two together give six
         // times the hit.
         a.baseSkillAttr.critAtkPercent = a.baseSkillAttr.huixinPercent = 99, a.baseSkillAttr.huixinHurt = 300;
       }},
      {"19 tenths add nothing", 1000, [](auto& a, auto& t) { a.baseSkillAttr.chuanci = 19, t.isfly = true; }},
      {"20 tenths double", 2000, [](auto& a, auto& t) { a.baseSkillAttr.chuanci = 20, t.isfly = true; }},
      {"but only against flyers", 1000, [](auto& a, auto&) { a.baseSkillAttr.chuanci = 20; }},
      {"the reaper", 2000, [](auto& a, auto& t) { a.baseSkillAttr.sishenliandao = 30, t.curHp = 30'900; }},
      {"bonuses against kinds add up", 5500,
       [](auto& a, auto& t) {
         // The whole set of values is replaced, so whatever is not named here goes back to its
         // default.
         a.baseSkillAttr = {.shanghaiUp = 50, .yongzhe = 20, .wujuqiangzhe = 30, .nvwang = 90, .shenggongji = 1};
         t.isBoss = true, t.troopLeaderLv = 7, t.myCamp = CampTeam::Wangling;
       }},
      {"less from summons, and less when weak", 480,
       [](auto& a, auto& t) {
         // The two reductions multiply: 1000 * 0.8 * 0.6 = 480. The target is one point below 40
         // percent of its hit points, which counts as weak.
         a.summonType = SummonType::Summon, t.yilingkexing = 20, t.yiruoshengqiang = 40, t.curHp = 39'999;
       }},
      {"resistance is capped", 200, [](auto&, auto& t) { t.baseSkillAttr.wukang = 95; }},
      {"far protection is no use near", 900,
       [](auto&, auto& t) { t.baseSkillAttr.longjiashu = 50, t.troopAddAttri.nearDamageDown = 10; }},
      {"a building takes half", 1500, [](auto& a, auto& t) { t.isBuild = true, a.baseSkillAttr.gongchengshu = 30; }},
      {"blocked", 0, [](auto&, auto& t) { t.baseSkillAttr.gedang = 100; }},
      {"an assassin is not", 1000,
       [](auto& a, auto& t) { t.baseSkillAttr.gedang = t.baseSkillAttr.wukang = 100, a.cikexintiao = 1; }},
      {"invulnerable", 0, [](auto&, auto& t) { t.wudi = true; }},
      {"at least 1", 1, [](auto&, auto& t) { t.troopAddAttri.nearDamageDown = 100; }},
      {"no overflow", 100'000,
       [](auto& a, auto&) { a.baseSkillAttr.damageUp = a.baseSkillAttr.feifanyiji = 2'000'000'000; }},
  };
  for (const HitCase& one : cases) {
    // New units for each row, so nothing that a row before has set is left on them. The hit is a
    // direct call and no frame runs, so the units of earlier rows cannot join in.
    StatusC& attacker = Dummy(kBlue, At(0));
    StatusC& target = Dummy(kRed, At(1));
    ExpectLoss(one, attacker, target, [&] { target.CalDamage(attacker, false, 1000); });
  }
}

TEST_F(Hits, AFireSpellOf1000) {
  // Resistance counts in percent, less the penetration: 40 - 10 takes 30 percent and leaves 700.
  // Mastery and element multiply, 1.25 * 1.5 = 1.875, but mastery and equipment add up to 35
  // percent; multiplied they would give 1375 and not 1350.
  const HitCase cases[] = {
      {"defence does not count", 1000, [](auto&, auto& t) { t.totalHData.Def = 602; }},
      {"resistance less penetration", 700,
       [](auto& a, auto& t) { t.totalHData.ApDef = 40, a.baseSkillAttr.mochuan = 10; }},
      {"immune", 0, [](auto&, auto& t) { t.totalHData.ApDef = 120; }},
      {"a dragon slayer ignores it", 1000, [](auto& a, auto& t) { t.totalHData.ApDef = 120, a.tulongzhe = true; }},
      {"hell does not burn", 300, [](auto&, auto& t) { t.diyudanwei = true; }},
      {"ice does", 1000, [](auto&, auto& t) { t.bingxuedanwei = true; }},
      {"mastery and element", 1875, [](auto& a, auto&) { a.baseSkillAttr.dafashi = 25, a.magicUpList[1] = 50; }},
      {"mastery and equipment", 1350,
       [](auto& a, auto&) { a.baseSkillAttr.dafashi = 25, a.baseSkillAttr.magicDamageUp = 10; }},
      {"critical", 2000, [](auto& a, auto&) { a.baseSkillAttr.apCritPercent = 99; }},
      {"cannot be blocked", 1000, [](auto&, auto& t) { t.baseSkillAttr.gedang = 100; }},
      {"foreseen", 0, [](auto&, auto& t) { t.baseSkillAttr.yuzhiweilai = 100; }},
  };
  for (const HitCase& one : cases) {
    StatusC& user = Dummy(kBlue, At(0));
    StatusC& target = Dummy(kRed, At(1));
    ExpectLoss(one, user, target, [&] { target.CalDamage(user, true, 1000, 0, 0, Elementala::Fire); });
  }
}

TEST_F(Hits, DodgingStopsAtThreeInFour) {
  StatusC& attacker = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  target.baseSkillAttr.dodge = 500;
  // Each hit that lands takes 1, so the loss is the number of hits not dodged. A quarter of 800 is
  // 200, and without the limit it would be 0. The tolerance of 45 is more than three standard
  // deviations.
  for (int i = 0; i < 800; ++i) target.CalDamage(attacker, false, 1);
  EXPECT_NEAR(Lost(target), 200, 45);
}

TEST_F(Hits, TheFirstStrikeCountsOnceAndStacksEndAtForty) {
  StatusC& attacker = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  attacker.baseSkillAttr.feifanyiji = 5;
  attacker.baseSkillAttr.diejiagongji = 1;
  std::vector<int> dealt;
  for (int i = 0; i < 41; ++i) {
    // Filled up again each time, since the 41 hits together take more than 1000.
    target.curHp = 1000;
    dealt.push_back(target.OnDamage(attacker, 10, 0, 0));
  }
  // Hit number n gets n on top of its 10, up to 40. The second brings 12, the 40th 50 and the 41st
  // still 50. The first is also multiplied by 5: 50 + 1 = 51.
  EXPECT_EQ((std::array{dealt[0], dealt[1], dealt[39], dealt[40]}), (std::array{51, 12, 50, 50}));
}

TEST_F(Hits, TheShieldGoesFirstAndTheMeterCountsWhatWasThere) {
  StatusC& attacker = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  target.huDunHp = 30;
  target.CalDamage(attacker, false, 50);
  EXPECT_EQ(Lost(target), 20);
  EXPECT_EQ(target.huDunHp, 0);
  target.CalDamage(attacker, false, 5000);
  // The shield's 30, the 20 that passed it and the 980 that were left make 1030. Of the 5000 only
  // what the target still had is counted.
  EXPECT_EQ((scene.Scores()[{kBlue, kSwordsmanId}].dealt), 1030);
  EXPECT_EQ((scene.Scores()[{kRed, kSwordsmanId}].taken), 1030);
}

TEST_F(Hits, LifeIsStolenAndDamageReflected) {
  StatusC& attacker = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  attacker.curHp = 500;
  attacker.baseSkillAttr.xixue = 20;
  target.baseSkillAttr.fanshang = 50;
  target.CalDamage(attacker, false, 100);
  // 20 percent of the 100 come back and 50 percent are reflected: 500 + 20 - 50 = 470.
  EXPECT_EQ(attacker.curHp, 470);

  target.backMiss = true;
  target.CalDamage(attacker, false, 100);
  EXPECT_EQ(attacker.curHp, 471) << "an evaded hit still heals 1";

  target.backMiss = false;
  // A machine has no life to steal and the invulnerable attacker takes no reflection, so neither
  // side of the sum moves.
  target.jixiedanwei = attacker.wudi = true;
  target.CalDamage(attacker, false, 100);
  EXPECT_EQ(attacker.curHp, 471);
}

TEST_F(Hits, SplashProtectionCanTakeAllOfIt) {
  StatusC& attacker = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  target.troopAddAttri.jianshefanghu = 30;
  // The protection is subtracted from the percent of the splash: 30 - 30 leaves nothing. A splash
  // of 150 counts as 100 at most, so 70 are left of it.
  target.CalDamage(attacker, false, 100, 30);
  EXPECT_EQ(Lost(target), 0);
  target.CalDamage(attacker, false, 100, 150);
  EXPECT_EQ(Lost(target), 70);
}

TEST_F(Hits, CasterAndToughnessDecideHowLongABuffLasts) {
  // Each is given for 2 seconds. The caster's 3 make 5 of them for the two helpful ones, but
  // invulnerability ends at 3. Toughness of 80 leaves a fifth of the stun, 0.4, and the caster
  // adds nothing to it.
  const std::pair<BuffType, float> cases[] = {
      {BuffType::BuffWuDi, 3}, {BuffType::BuffUpAtk, 5}, {BuffType::BuffDownAtkCd, 5}, {BuffType::BuffStun, 0.4f}};
  StatusC& caster = Dummy(kBlue, At(0));
  StatusC& target = Dummy(kRed, At(1));
  caster.baseSkillAttr.magicAddTime = 3;
  target.baseSkillAttr.renxing = 80;
  for (const auto& [type, seconds] : cases) {
    target.ApplyBuff(caster, type, 2, 10);
    // Looks shortly before the end and a quarter of a second after it. The stun must be there at
    // 0.25 seconds and gone at 0.65.
    RunSeconds(seconds - 0.15f);
    EXPECT_TRUE(target.effects->Has(type)) << NameOf(type);
    RunSeconds(0.4f);
    EXPECT_FALSE(target.effects->Has(type)) << NameOf(type);
  }
}

TEST_F(Values, AUnitRegeneratesEachSecondByItsOwnGiftElseByItsLeaders) {
  StatusC& unit = Dummy(kBlue, At(0));
  unit.curHp = 500;
  unit.troopAddAttri.hpRecover = 7;
  RunSeconds(2.1f);
  EXPECT_EQ(unit.curHp, 514);
  // From here its own 3 count in place of the leader's 7 and not besides them, so one second more
  // gives 517 and not 524.
  unit.baseSkillAttr.hpRecover = 3;
  RunSeconds(1);
  EXPECT_EQ(unit.curHp, 517);
}

TEST_F(Values, AHaleUnitRegeneratesWithoutANumber) {
  const Ref<FloatingTexts> texts = Instantiate("Prefabs/UI/FloatingTexts")->Get<FloatingTexts>();
  Dummy(kBlue, At(0)).troopAddAttri.hpRecover = 7;
  // Long enough for one round of regeneration, which has nothing to add to a full unit.
  RunSeconds(1.1f);
  EXPECT_TRUE(texts->Shown().empty());
}

TEST_F(Values, WhoStandsNearerIsDrawnLater) {
  StatusC& unit = Dummy(kBlue, At(0, 1.234f));
  RunFrames();
  // Both orders fit 1003 less 1000 times the depth, with the depth taken to hundredths: 1.234
  // counts as 1.23 and gives -227, and -1 gives 2003. The nearer unit gets the higher order and so
  // covers those behind it.
  EXPECT_EQ(unit.GetSkeletonAnimator()->order, -227);
  unit.Owner().SetPosition(At(0, -1));
  RunFrames();
  EXPECT_EQ(unit.GetSkeletonAnimator()->order, 2003);
}

}  // namespace
}  // namespace ember
