// The unit factory by itself: values, what leaders give, and who comes in the middle of a fight.
#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using namespace testing;

class Factory : public FightTest {
 protected:
  // A new record outside the tables, so a test may change its growth without touching other units.
  static Rec<Creature> Kind(int hp, int attack, int defence) {
    const Rec<Creature> kind = New(Creature());
    kind->ID = 2107;
    kind->HP = hp;
    kind->Atk = attack;
    kind->Def = defence;
    return kind;
  }

  SpawnPlayerC& factory = *scene.spawnPlayerC;
  UnitManager& keeper = *scene.unitManager;
};

TEST_F(Factory, GrownValuesAreRoundedAndThoseOfMonstersTruncated) {
  const Rec<Creature> kind = Kind(1000, 100, 1);
  kind->UpHP = 0.5f;
  StatusC& unit = Dummy(kRed, At(0));
  const BaseHData& base = unit.baseHData;
  // Growth counts from level 1 and halves go to the even number. Level 4 gives 1000 + 3 * 0.5 =
  // 1001.5, which becomes 1002, while level 2 gives 1000.5, which becomes 1000.
  for (const auto [level, hp] : {std::pair{0, 1000}, {2, 1000}, {4, 1002}}) {
    factory.JustSetCeBaseData(unit, kind, level, 1);
    EXPECT_EQ(base.Hp, hp) << level;
  }

  scene.Run().migongId = 11;
  Tables().GetMigongDataById(11)->DiffXiShu = 40;
  // The 40 of the level cuts the attack from 100 to 40 but leaves the hit points alone, which the
  // last argument doubles to 2000.
  factory.JustSetMoBaseData(unit, kind, false, 1, 2);
  EXPECT_THAT(std::tuple(base.Hp, base.Atk, base.Def, base.Ap, unit.troopLeaderLv), FieldsAre(2000, 40, 1, 0, 7));
  // 0.999 of 100 is 99.9. Rounding would give 100, so 99 proves that the value is cut off.
  factory.JustSetMoBaseData(unit, kind, true, 0.999f, 1);
  EXPECT_EQ(base.Atk, 99) << "a summon has no share of the level";

  BaseHData hero;
  SpawnPlayerC::CalBaseData(hero, kind, New(PlayerHeroData{.heroRank = 3, .heroLv = 1}), 1);
  EXPECT_EQ(hero.Atk, 130);
  // The record is not reset between the two calls. 141 is the 130 of the first hero and 11 more
  // from the second, who counts with a weight of 0.2.
  SpawnPlayerC::CalBaseData(hero, Kind(0, 50, 0), New(PlayerHeroData{.heroRank = 6, .heroLv = 1, .atkup = 3}), 0.2f);
  EXPECT_EQ(hero.Atk, 141);
}

TEST_F(Factory, EquipmentAddsToTheHeroAndToWhatHeGives) {
  using enum EquipAddType;
  StatusC& hero = Hero(kBlue, At(0));
  // 95 is above the limit and ends as 80. The halves again go to the even number: 2.5 gives 2 and
  // 3.5 counts as 4 in the 204.
  hero.myEquipAddDict = EquipValues{{RenXing, 95}, {Dodge, 2.5f}, {CirtHurt, 3.5f}, {TroopsHp, 10}};
  SpawnPlayerC::EquipAddPower(hero);
  const BaseSkillAttribute& own = hero.baseSkillAttr;
  EXPECT_THAT(std::tuple(own.renxing, own.dodge, own.critAtkHurt), FieldsAre(80, 2, 204));
  // The soldier is made after the hero has put on his equipment and gets ten percent on his 1000.
  EXPECT_EQ(Dummy(kBlue, At(1)).totalHData.Hp, 1100);
}

TEST_F(Factory, ASoldierTakesWhatFitsHimAndOnABoardTheBestOfIt) {
  StatusC &hero = Hero(kBlue, At(0)), &other = Hero(kBlue, At(1)), &soldier = Dummy(kBlue, At(2));
  hero.leaderAddTroopAttri = {.troopIdDict = {{1003, 9}},
                              .tuanzhanlaojiang = 1,
                              .jingyingzhanshu = 2,
                              .farAtkUp = 15,
                              .nearHpAdd = 10,
                              .allHpUp = 10,
                              .senlinjiahu = 3,
                              .renzujiahu = 4};
  hero.campSenLin = 12;
  hero.baseHData.Atk_P = 5;
  // At a range of 5 he still counts as a near fighter: he takes nearHpAdd and not farAtkUp.
  soldier.baseHData.AtkRange = 5;
  SpawnPlayerC::TroopAddAttriDo(hero, soldier);
  EXPECT_EQ(soldier.troopAddAttri,
            (TroopAddAttribute{.tuanzhanlaojiang = 1, .nearHpAdd = 10, .allHpUp = 10, .renzujiahu = 4}));
  // Reads the 5 and sets it back to 0 in one step, because the second half expects this field to
  // stay untouched.
  EXPECT_EQ(std::exchange(soldier.baseHData.Atk_P, 0), 5);

  // The new id 1203 is served by the entry for 1003, and the new camp swaps renzujiahu for
  // senlinjiahu and brings campAdd.
  soldier.characterId = 1203;
  soldier.troopLeaderLv = 7;
  soldier.myCamp = CampTeam::Senlin;
  soldier.troopAddAttri = {};
  // Two leaders offer 10 and 20. The result is 20, the better one, and not their sum.
  other.leaderAddTroopAttri.allHpUp = 20;
  SpawnPlayerC::TakeBestOfLeaders({hero, other}, soldier);
  EXPECT_EQ(soldier.troopAddAttri,
            (TroopAddAttribute{.troopIdAdd = 9, .campAdd = 12, .jingyingzhanshu = 2, .allHpUp = 20, .senlinjiahu = 3}));
  EXPECT_EQ(soldier.baseHData.Atk_P, 0) << "there it is the smithy's";
}

TEST_F(Factory, ImagesHeartsAndDarkSoldiersTakeAfterTheirMaker) {
  StatusC& hero = Still(Hero(kBlue, At(0)));
  Dummy(kRed, At(25));
  scene.Begin();
  hero.baseHData.Def = 3;
  hero.baseSkillAttr = {.critAtkPercent = 30, .xixue = 20, .xinzhijicheng = 1};
  // Asked anew each time, since each summon appends to the list.
  const auto last = [&] { return keeper.battleSummons.back(); };
  const auto values = [&] {
    const BaseHData& base = last()->baseHData;
    return std::tuple(last()->curHp, base.Atk, base.Def, last()->baseSkillAttr.critAtkPercent,
                      last()->baseSkillAttr.xixue);
  };

  // Half of the hero's 1000, 100 and 3. The defence of 1.5 is cut to 1.
  factory.SummonHuanXiang(At(1), hero, 1, 50, 5);
  EXPECT_THAT(values(), FieldsAre(500, 50, 1, 30, 20));
  // This one is stronger than its maker at 160 percent, and the defence of 4.8 is cut to 4. It
  // also stands on the enemy's side.
  factory.SummonPkHuanXiang(At(20));
  EXPECT_THAT(values(), FieldsAre(1600, 160, 4, 30, 20));
  EXPECT_TRUE(last()->isMirrorPk && last()->myTeam == kRed);
  // Two are called with a list of two hit points, so the last one has the second value, 80.
  factory.SummonHeiZhiJun(hero, At(1), 6001, 2, 2, {120, 80});
  EXPECT_EQ(last()->curHp, 80);
  // The heart takes the critical chance of its maker but not his xixue.
  factory.SummonFuYouZhiXin(At(1), hero, 1, 35);
  EXPECT_THAT(values(), FieldsAre(100, 35, 0, 30, 0));

  const Ref<StatusC> heart = last();
  hero.Death();
  RunSeconds(0.15f);
  EXPECT_FALSE(heart);
}

TEST_F(Factory, WhoeverIsCalledFightsForHisMakerAndGoesWithTheBattle) {
  const std::function<void(StatusC&)> calls[] = {
      [&](StatusC& maker) { factory.SummonCreature(maker, At(0), 1001, 1, 1, 30); },
      [&](StatusC& maker) { factory.SummonHuanXiang(At(0), maker, 1, 50, 30); },
      [&](StatusC& maker) { factory.SummonFuYouZhiXin(At(0), maker, 1, 50); },
      [&](StatusC& maker) { factory.SummonHeiZhiJun(maker, At(0), 6001, 1, 1, {}); },
  };
  // Both heroes stand still and at the same distance from the place of the summon. Harm can
  // therefore come just from the one who is called, and his choice of victim shows his side.
  StatusC &blue = Still(Hero(kBlue, At(-2))), &red = Still(Hero(kRed, At(2)));
  for (const auto& call : calls) {
    for (const auto [maker, foe] : {std::pair{&blue, &red}, {&red, &blue}}) {
      for (StatusC* hero : {maker, foe}) {
        // The same two heroes serve for eight fights, so wounds and the registration of the last
        // one must be renewed first.
        FightScene::ResetAfterFight(*hero);
        keeper.RegisterBattleUnit(*hero, hero == &blue);
      }
      scene.Begin();
      call(*maker);
      const Ref<StatusC> called = keeper.battleSummons.at(0);
      SCOPED_TRACE(called->Owner().Name() + (maker == &blue ? " of the player" : " of the enemy"));
      EXPECT_TRUE(RunUntil([&] { return Lost(*foe) > 0; }, 6));
      EXPECT_EQ(Lost(*maker), 0);
      keeper.ClearBattleInfo();
      EXPECT_FALSE(called);
    }
  }
}

TEST_F(Factory, AKillCountsOnceAndNeverForASummonOrADefender) {
  Dummy(kBlue, At(-20));
  // The skill 538 lets its owner rise once. His first death therefore does not count yet, and his
  // second is final.
  StatusC &monster = Dummy(kRed, At(0)), &reborn = Dummy(kRed, At(2), "538+1"), &boss = Dummy(kRed, At(4));
  StatusC& defender = Dummy(kRed, At(6));
  boss.isBoss = defender.isPvpDefend = true;
  scene.Begin();
  factory.SummonCreature(boss, At(8), 1001, 1, 1, 0).front()->Death();
  for (StatusC* unit : {&monster, &reborn, &boss, &defender}) unit->Death();
  RunSeconds(2);
  // The monster is the one common kill and the boss the one boss kill. The summon, the defender
  // and the one who rises are left out.
  EXPECT_THAT(std::pair(factory.shaGuaiNum, factory.shaBossNum), Pair(1, 1));
  EXPECT_EQ(reborn.curHp, 600);
  EXPECT_THAT(scene.allRightUnits, ElementsAre(ember::Ref(reborn)));
  reborn.Death();
  RunSeconds(2);
  EXPECT_EQ(factory.shaGuaiNum, 2);
  EXPECT_TRUE(reborn.isDead);
}

TEST_F(Factory, HealingAndBoughtPowerReachHeroAndSquads) {
  StatusC &hero = Hero(kBlue, At(0)), &soldier = Dummy(kBlue, At(1)), &bought = Dummy(kBlue, At(2));
  bought.summonType = SummonType::BuyTroops;
  hero.curHp = 200;
  soldier.curHp = 900;
  factory.RecoverTroops();
  // The hero gains 600 from 200, while the soldier would pass his 1000 and stops there.
  EXPECT_THAT(std::pair(hero.curHp, soldier.curHp), Pair(800, 1000));
  factory.RecoverHero();
  EXPECT_EQ(Lost(hero), 0);

  factory.HeroUpPower(10);
  factory.TroopUpPower(20);
  // The bought squad stays at 1000 for now. It takes the 20 of the troops in RefreshLevelUpPower,
  // which also fills it from 500 to the new 1200.
  EXPECT_THAT((std::array{hero.totalHData.Hp, soldier.totalHData.Hp, bought.totalHData.Hp}),
              ElementsAre(1100, 1200, 1000));
  bought.curHp = 500;
  factory.RefreshLevelUpPower(100);
  EXPECT_EQ(bought.curHp, 1200);
}

}  // namespace
}  // namespace ember
