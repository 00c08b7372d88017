// Who goes where and strikes whom, and what the shots do.
#include <algorithm>
#include <numeric>

#include "engine/base/random.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/scene.h"
#include "engine/space/agent.h"
#include "engine/time/frame.h"
#include "game/combat/ai/ai_set.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/unit/unit_search.h"
#include "game/data/tables/unit_rows.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using testing::ElementsAre;

// The helpers cover the usual course of a case: place units, begin the fight or order one attack
// by hand, let time run, then compare losses. A loss is counted from full health, 1000 for a
// dummy, so it includes whatever a case takes away beforehand by setting curHp.
class ShortFight : public FightTest {
 protected:
  // Answers whether either side has won within the given time; a fight that is still open by then
  // gives false.
  bool RunToEnd(float seconds) {
    return RunUntil([&] { return scene.Result() != FightScene::Winner::Open; }, seconds);
  }
  // Those of the enemy, on the line x = 4.
  UnitList Row(std::initializer_list<float> zs) {
    UnitList units;
    for (const float z : zs) units.push_back(Dummy(kRed, At(4, z)));
    return units;
  }
  // Keeps the order of the given units, so that an expected list can be read position by position
  // against the row that was placed.
  static std::vector<int> Losses(const UnitList& units) {
    std::vector<int> losses;
    for (const Ref<StatusC>& unit : units) losses.push_back(Lost(*unit));
    return losses;
  }
  // One attack, and time for all its shots to land.
  static void Strike(StatusC& attacker, const UnitList& targets) {
    // The first unit is both the main target and part of the list, so the list must not be empty.
    attacker.AtkBaseNear(targets.front(), targets);
    RunSeconds(1.5f);
  }
};

TEST_F(ShortFight, TwoSwordsmenMarchMeetAndOneIsLeftStanding) {
  StatusC& left = Swordsman(kBlue, At(-10));
  StatusC& right = Swordsman(kRed, At(10));
  // With blows of 100 he falls at the fifth, while the other one, at full health, survives as
  // many.
  right.curHp = 500;
  RunSeconds(0.5f);
  EXPECT_EQ(left.Position(), At(-10)) << "nobody moves before the start";
  scene.Begin();
  RunSeconds(2);
  // Both have covered 6 in 2 seconds, a pace of 3 per second, and are still 8 apart, too far to
  // strike.
  EXPECT_NEAR(left.Position().x, -4, 0.3);
  EXPECT_NEAR(right.Position().x, 4, 0.3);
  EXPECT_FALSE(left.myTarget) << "close fighters march blind";
  // A negative scale mirrors the figure, so the one on the right looks to the left, at his enemy.
  EXPECT_EQ(right.GetSkeletonAnimator()->scaleX, -1);

  ASSERT_TRUE(RunToEnd(10));
  // Four or five blows are both right: it depends on whether the loser's last blow still lands
  // before he falls.
  EXPECT_NEAR(Lost(left), 450, 50);
  const Vec3 place = left.Position();
  // Time for the fallen one to be taken off the field and for the winner to come to rest. His
  // place was noted before, to show that he does not march on after the victory.
  RunSeconds(1.2f);
  EXPECT_FALSE(right.Owner().IsActive());
  EXPECT_EQ(left.GetSkeletonAnimator()->CurrentAnimation(), "idle");
  EXPECT_LT(glm::distance(place, left.Position()), 0.05f);
}

TEST_F(ShortFight, TheArcherShootsFirstAndEachArrowHitsOnlyItsTarget) {
  StatusC& archer = Archer(kBlue, At(-10));
  StatusC& swordsman = Swordsman(kRed, At(10));
  scene.Begin();
  // Stops at the first arrow that lands, which must find the swordsman still more than 5 away and
  // the archer unhurt.
  ASSERT_TRUE(RunUntil([&] { return Lost(swordsman) > 0; }));
  EXPECT_EQ(Lost(swordsman), 100);
  EXPECT_EQ(Lost(archer), 0);
  EXPECT_GT(PlanarDistance(archer.Position(), swordsman.Position()), 5);

  // Both have to stand before the midpoint is worked out, or the third unit would not be in the
  // line of flight, and shots of the archer's own would spoil the count.
  Still(archer).Halt();
  Still(swordsman).Halt();
  StatusC& between = Dummy(kRed, glm::mix(archer.Position(), swordsman.Position(), 0.5f));
  Strike(archer, {swordsman});
  // The swordsman has 100 from the first arrow and 100 from this one; the unit in the middle of
  // the flight path is passed without harm.
  EXPECT_THAT(Losses({between, swordsman}), ElementsAre(0, 200));
}

TEST_F(ShortFight, WhoHasFoughtBeforeStrikesAsSoonAsHisFreshEnemy) {
  StatusC& veteran = Swordsman(kBlue, At(-3));
  StatusC& enemy = Swordsman(kRed, At(3));
  // Only this one goes through the reset, so a delay left over from it would let the fresh enemy
  // strike first.
  FightScene::ResetAfterFight(veteran);
  scene.Begin();
  ASSERT_TRUE(RunUntil([&] { return Lost(veteran) > 0; }, 4));
  // A small allowance for blows that do not fall in the very same frame.
  RunSeconds(0.1f);
  EXPECT_EQ(Lost(enemy), 100);
}

TEST_F(ShortFight, ABlowLandsOnWhoeverIsWithinReachAtItsHitMoment) {
  for (const bool asHero : {false, true}) {
    // Out of reach of every blow, it keeps the enemy side alive when the nearer ones die, and it
    // would show a blow that lands on somebody too far away.
    StatusC& farAway = Dummy(kRed, At(20));
    StatusC& target = Dummy(kRed, At(1.4f));
    StatusC& unit = asHero ? Hero(kBlue, At(0)) : Swordsman(kBlue, At(0));
    // The change is made after the attack has begun but before its hit moment, so the result shows
    // whom the blow finds at the hit and not whom it was aimed at.
    const auto afterABlow = [&](auto change) {
      EXPECT_TRUE(RunUntil([&] { return unit.myAniType == AniStatus::atk; }, 2));
      change();
      RunSeconds(0.3f);
      return std::pair(Lost(target), Lost(farAway));
    };
    scene.Begin();
    // From 1.4 to 2.2 is a step back that does not save him: the blow still takes its 100.
    EXPECT_EQ(afterABlow([&] { target.myAgent->Warp(At(2.2f)); }), std::pair(100, 0)) << "he has just stepped back";
    // On the other side of the unit, but near enough to be struck once the first target is dead.
    StatusC& other = Dummy(kRed, unit.Position() - At(1.2f));
    EXPECT_EQ(afterABlow([&] { target.Death(); }).second, 0);
    EXPECT_EQ(Lost(other), 100);
    // Nobody is within reach any more, and the blow must not jump to the distant one.
    EXPECT_EQ(afterABlow([&] { other.Death(); }).second, 0);
    // Clears the field, so that the pass with the hero does not meet units of the pass with the
    // swordsman.
    for (const Ref<StatusC>& each : scene.ListedUnits()) each->SummonTimeOut();
  }
}

TEST_F(ShortFight, ASwordsmanAndAFlyerStrikeEachOther) {
  StatusC& swordsman = Swordsman(kBlue, At(-3));
  StatusC& flyer = scene.Make({kFlyerId, kRed, At(3), 1, "", kNearValues});
  scene.Begin();
  EXPECT_TRUE(flyer.isfly);
  EXPECT_TRUE(RunUntil([&] { return Lost(swordsman) > 0 && Lost(flyer) > 0; }, 4));
}

TEST_F(ShortFight, MarchersWhoMissedEachOtherTurnRound) {
  // The lanes are 8 apart, so the two walk past each other after about a second. Harm within 6
  // seconds is possible only if they come back.
  StatusC& left = Swordsman(kBlue, At(-3, 4));
  Swordsman(kRed, At(3, -4));
  scene.Begin();
  EXPECT_TRUE(RunUntil([&] { return Lost(left) > 0; }, 6));
}

TEST_F(ShortFight, TheHeroTakesTheNearestInRangeElseTheOldestInReach) {
  StatusC& hero = Hero(kBlue, At(0));
  UnitList ten;
  // They stand from x = 8 down to x = 2.6, so the first one made is also the farthest. Choosing it
  // shows that age decides, not distance, while nobody is in range.
  for (int i = 0; i < 10; ++i) ten.push_back(Dummy(kRed, At(8 - i * 0.6f, 3)));
  RunFrames();
  scene.StartFight();
  RunFrames(2);
  EXPECT_EQ(hero.myTarget, ten[0]);

  // Now two are in range, at 1.4 on the right and at 1 on the left. The nearer one is struck
  // first, though it is the younger, and the hero has to turn for it.
  ten[4]->myAgent->Warp(hero.Position() + At(1.4f));
  ten[7]->myAgent->Warp(hero.Position() + At(-1));
  ASSERT_TRUE(RunUntil([&] { return Lost(*ten[7]) > 0; }, 1));
  EXPECT_EQ(hero.Forward(), -kRight);

  ten[7]->myAgent->Warp(At(-9));
  EXPECT_TRUE(RunUntil([&] { return Lost(*ten[4]) > 0; }, 1.5f));
  // Still the single blow from before: once out of range it is left alone, and the one at 1.4
  // takes its place.
  EXPECT_EQ(Lost(*ten[7]), 100);
}

TEST_F(ShortFight, AfterAStunTheTroopStrikesAtOnceAndTheHeroWaits) {
  StatusC& troop = Swordsman(kBlue, At(0, 5));
  StatusC& hero = Hero(kBlue, At(0));
  const UnitList struck = {Dummy(kRed, At(1, 5)), Dummy(kRed, At(1))};
  scene.Begin();
  // Both have a target at a distance of 1 from the start, so whatever delays the first blow
  // afterwards comes from the stun and not from walking.
  troop.stun = hero.stun = true;
  RunSeconds(1);
  EXPECT_THAT(Losses(struck), ElementsAre(0, 0));
  EXPECT_LT(glm::distance(troop.Position(), At(0, 5)), 0.05f) << "the stunned do not march on";
  troop.stun = hero.stun = false;
  RunSeconds(0.6f);
  // After 0.6 seconds the troop has struck and the hero has not; his first blow falls between 0.6
  // and 1.5 seconds after the stun.
  EXPECT_THAT(Losses(struck), ElementsAre(100, 0));
  RunSeconds(0.9f);
  EXPECT_EQ(Lost(*struck[1]), 100);
}

TEST_F(ShortFight, AHeroWalksOnAfterBeingASheep) {
  StatusC& hero = Hero(kBlue, At(-10));
  StatusC& enemy = Dummy(kRed, At(0));
  scene.Begin();
  // The spell ends after half a second, early in a walk of 10, so the hero reaches the enemy only
  // if he takes up the walk again.
  hero.ApplyBuff(enemy, BuffType::BuffBianYang, 0.5f, 0);
  EXPECT_TRUE(RunUntil([&] { return Lost(enemy) > 0; }, 6));
}

TEST_F(ShortFight, AControlledMindInACrowdTurnsOnItsOwnAndTheyOnIt) {
  StatusC& turned = Swordsman(kBlue, At(0));
  const UnitList comrades = {Swordsman(kBlue, At(-1)), Swordsman(kBlue, At(-0.8f, 0.8f)),
                             Swordsman(kBlue, At(-0.8f, -0.8f))};
  const UnitList enemies = {Swordsman(kRed, At(1)), Swordsman(kRed, At(1, 0.6f))};
  for (const Ref<StatusC>& enemy : enemies) enemy->ApplyBuff(turned, BuffType::BuffChanrao, 9, 0);
  scene.Begin();
  // The control lasts 0.8 seconds and the losses are read at 0.7, while it still holds and after
  // one round of blows.
  turned.ApplyBuff(*enemies[0], BuffType::BuffHeartControl, 0.8f, 0);
  RunSeconds(0.7f);
  EXPECT_EQ(Lost(turned), 300) << "its three comrades, and no enemy";
  EXPECT_THAT(Losses(comrades), ElementsAre(100, 0, 0));
  EXPECT_THAT(Losses(enemies), ElementsAre(0, 0));
  EXPECT_EQ(turned.Owner().Tag(), "BlueTeam");
  // Blue swordsmen have done 400 of harm by now, 300 to the turned one and 100 to a comrade, and
  // none of it is counted.
  EXPECT_EQ((scene.Scores()[{kBlue, kSwordsmanId}].dealt), 0) << "the meter counts no harm to one's own";

  ASSERT_TRUE(RunUntil([&] { return !turned.isHeartControl; }, 0.3f));
  // Each comrade must have dropped the turned one and chosen an enemy; a unit without a target
  // would not pass here either.
  for (const Ref<StatusC>& unit : scene.allLeftUnits) EXPECT_EQ(unit->myTarget->myTeam, kRed);
  EXPECT_TRUE(RunUntil([&] { return Lost(turned) > 300; }, 0.6f)) << "now the enemies strike it";
}

TEST_F(ShortFight, AControlledMindStillMarchesWithItsOwnTeam) {
  StatusC& turned = Swordsman(kBlue, At(0));
  StatusC& enemy = Dummy(kRed, At(0, 5));
  scene.Begin();
  turned.ApplyBuff(enemy, BuffType::BuffHeartControl, 9, 0);
  RunSeconds(3);
  // The enemy stands at x = 0, so the goal is 0 + 5. The control outlasts the 3 seconds, which
  // shows that the march goes towards the old team's goal.
  EXPECT_NEAR(turned.Position().x, 5, 0.5f) << "the march ends 5 past the last enemy";
}

TEST_F(ShortFight, AMarchGoesOnlyAsFarAsItsWayIsOpen) {
  scene.SetWall(true);
  StatusC& unit = Swordsman(kBlue, At(-25));
  Dummy(kRed, At(30, 10));
  scene.Begin();
  EXPECT_NEAR(unit.Owner().Get<AIsetC>()->areaBattleDestination.x, -5, 0.1f) << "the first share on this side";

  // The same unit starts again with the way open, and the wall comes back after a second, when it
  // is still far on its own side. It then has to give up the goal it was marching to and stop at
  // -5.
  scene.SetWall(false);
  scene.Begin();
  RunSeconds(1);
  scene.SetWall(true);
  RunSeconds(8);
  EXPECT_NEAR(unit.Position().x, -5, 0.3f) << "a way that was shut is planned anew";
}

TEST_F(ShortFight, AnArenaDefenderLogsHisWayOnceAFight) {
  Hero(kRed, At(10)).isPvpDefend = true;
  Dummy(kBlue, At(-20));
  std::vector<std::string> lines;
  // Subscribed before the fight begins, so that the first line is not missed. The list is declared
  // earlier and so outlives the listener that writes to it.
  const LogSubscription listener([&](const LogEntry& entry) { lines.push_back(entry.text); });
  scene.Begin();
  RunSeconds(0.5f);
  // The whole log is compared, so a message repeated in a later frame, or any other one, makes
  // this fail.
  EXPECT_THAT(lines, ElementsAre("MoveToAreaBattleDestination1", "MoveToAreaBattleDestination2", "SetDestination"));
}

TEST_F(ShortFight, AChaseThatLeadsTooFarEndsWithTheWalkHome) {
  StatusC& guard = Swordsman(kRed, At(5));
  StatusC& runner = Dummy(kBlue, At(-5));
  RunFrames();
  // Sets the flag by hand instead of calling Begin, so the guard chases without the preparations
  // of a card battle.
  scene.isGameStart = true;
  RunSeconds(1);
  EXPECT_LT(guard.Position().x, 3) << "outside a card battle nobody needs a list or a march";

  // A loss of 990, which must be gone as soon as the guard turns back, before he is home.
  guard.curHp = 10;
  runner.myAgent->Warp(At(-100));
  ASSERT_TRUE(RunUntil([&] { return guard.backMiss; }, 3.5f));
  EXPECT_EQ(Lost(guard), 0);
  ASSERT_TRUE(RunUntil([&] { return !guard.backMiss; }, 2));
  EXPECT_NEAR(guard.Position().x, 5, 1);
}

TEST_F(ShortFight, AWalkHomeThatCannotArriveEndsToo) {
  StatusC& guard = Swordsman(kRed, At(5));
  StatusC& runner = Dummy(kBlue, At(-20));
  RunFrames();
  scene.isGameStart = true;
  // He has to be beyond the place of the wall before it is raised, so that it cuts him off from
  // his home at x = 5.
  ASSERT_TRUE(RunUntil([&] { return guard.Position().x < -4; }));
  scene.SetWall(true);
  runner.myAgent->Warp(At(-100));
  ASSERT_TRUE(RunUntil([&] { return guard.backMiss; }, 3.5f));
  // He cannot get home, so it must be a time limit that ends the walk; the wait allows just over
  // 20 seconds.
  EXPECT_TRUE(RunUntil([&] { return !guard.backMiss; }, 20.1f));
}

TEST_F(ShortFight, SplitThreeLineAndManyHeadsStrikeSeveralAtOnce) {
  // Builds a new shooter and a new row for each kind of attack and removes them afterwards, so
  // that the cases do not add up. The hero starts at 3 instead of 0 because he has to be close to
  // the row at x = 4.
  const auto attack = [&](auto give, bool asHero = false) {
    StatusC& shooter = asHero ? Hero(kBlue, At(3)) : Archer(kBlue, At(0));
    const UnitList row = Row({-1, 0, 1, 2});
    give(shooter.baseSkillAttr);
    scene.Begin();
    RunSeconds(0.8f);
    // Read before the units are removed, since the row cannot be asked afterwards.
    const std::vector<int> losses = Losses(row);
    for (const Ref<StatusC>& unit : scene.ListedUnits()) unit->SummonTimeOut();
    return losses;
  };
  const auto sum = [](const std::vector<int>& losses) { return std::accumulate(losses.begin(), losses.end(), 0); };
  for (const bool asHero : {false, true}) {
    // The main target takes 60 like the other two instead of a full 100, and the fourth in the row
    // is beyond the count of 3.
    EXPECT_THAT(attack([](auto& has) { has.fenlie = 60, has.fenlieCount = 3; }, asHero), ElementsAre(60, 60, 60, 0));
  }
  using testing::AllOf, testing::Each, testing::Lt, testing::ResultOf;
  // Who takes which shot is left open here. The sum is fixed, and no unit may have taken all of
  // it: 400 in the first case, and 5 times 30 in the second.
  EXPECT_THAT(attack([](auto& has) { has.sanxianAtk = has.sanshe = 1; }), AllOf(ResultOf(sum, 400), Each(Lt(400))));
  EXPECT_THAT(attack([](auto& has) { has.wutoulongAtk = 30; }), AllOf(ResultOf(sum, 150), Each(Lt(150))));
}

TEST_F(ShortFight, SplashAndBlastStrikeNeighboursButNeverFriends) {
  StatusC& archer = Still(Archer(kBlue, At(0)));
  StatusC& comrade = Dummy(kBlue, At(4, -0.6f));
  const UnitList row = Row({0, 0.6f, 1.4f, 3});
  for (const Ref<StatusC>& unit : scene.ListedUnits()) unit->myAgent->SetEnabled(false);  // or they would make room
  archer.baseSkillAttr.aoeAtkPercent = 40;
  archer.baseSkillAttr.huoqiugongji = {.skillBase = 5, .skillFactor = 10};
  Strike(archer, {row[0]});
  // The hit is 100, the splash 40 percent of it, and the blast 5 + 10 percent of 100 = 15. The
  // target takes 100 + 15, the one at 0.6 takes 40 + 15, the one at 1.4 is reached by the splash
  // alone, and the one at 3 by neither.
  EXPECT_THAT(Losses(row), ElementsAre(115, 55, 40, 0));
  EXPECT_EQ(Lost(comrade), 0);
}

TEST_F(ShortFight, ABeamHitsAtOnceAndSplashesAtItsFarEnd) {
  StatusC& mage = Still(Archer(kBlue, At(0)));
  // The second stands 1 beyond the target, the third 1 beside the mage, so the losses tell at
  // which end of the beam the splash is.
  const UnitList struck = {Dummy(kRed, At(6)), Dummy(kRed, At(7)), Dummy(kRed, At(0, 1))};
  mage.attackPrefab = FindTemplate("Prefabs/Attack/beam");
  mage.baseSkillAttr.aoeAtkPercent = 50;
  mage.AtkBaseNear(struck[0], {});
  RunFrames();
  EXPECT_THAT(Losses(struck), ElementsAre(100, 50, 0));
  RunSeconds(0.6f);
  EXPECT_FALSE(FindComponent<BulletStatusC>());
}

TEST_F(ShortFight, BouncesGoOnUntilTheyAreAbsorbedAndTheirMagicFades) {
  StatusC& archer = Still(Archer(kBlue, At(0)));
  StatusC& comrade = Dummy(kBlue, At(4, 1));
  const UnitList pair = Row({0, 2});
  archer.tanshegongji = 3;
  archer.baseSkillAttr.leiming = {.skillBase = 10};
  // One factor for each bounce: the first keeps its full 100, the second has nothing left. This
  // ends the chain although 3 bounces are allowed.
  scene.tanSheXiShouList = {1, 0};
  Strike(archer, {pair[0]});
  // The arrow does 100 + 10 of magic, and after the bounce 100 + 8, the magic having faded to 80
  // percent. The comrade between the two is passed over.
  EXPECT_THAT(Losses(pair), ElementsAre(110, 108));
  EXPECT_EQ(Lost(comrade), 0);
}

TEST_F(ShortFight, AWavePassesThroughEveryEnemyInItsWayOnce) {
  StatusC& attacker = Dummy(kBlue, At(0));
  const UnitList line = {Dummy(kRed, At(1)), Dummy(kBlue, At(3)), Dummy(kRed, At(5)), Dummy(kRed, At(5, 3))};
  attacker.baseSkillAttr.ciYuanBo = 30;
  Strike(attacker, {line[0]});
  // The first takes the attack and the wave, 100 + 30, and the one at 5 the wave once. The friend
  // in the lane and the enemy 3 beside it take nothing.
  EXPECT_THAT(Losses(line), ElementsAre(130, 0, 30, 0));
}

TEST_F(ShortFight, ChainLightningStrikesThreeEachWeaker) {
  StatusC& caster = Dummy(kBlue, At(0));
  // Each link has only one way to go on: the first victim dies.
  const UnitList row = Row({0, 4, 8, 12});
  row[0]->curHp = 200;
  const auto bolt = MakeShot(GetSkillPerfab("Liansuoshandian"), caster.AttackPoint(), kRight);
  bolt->MagicSetting(0, New(Skills{.SkillFactor = 100, .SkillBase = 100}), caster, {}, row[0], bolt->liansuoshandian,
                     100);
  RunSeconds(2);
  // The first link does 100 + 100 percent of 100 = 200, just enough to kill; each further one does
  // 60 percent of the one before, 120 and then 72. The fourth unit is near enough but beyond the
  // three links.
  EXPECT_THAT(Losses(row), ElementsAre(1000, 120, 72, 0));
}

TEST_F(ShortFight, AKnockBackGoesAwayFromTheAttacker) {
  for (const float side : {-1.f, 1.f}) {
    // Each pass has its own lane, at z = -8 and z = 8, since the units of the first pass stay on
    // the field.
    StatusC& attacker = Swordsman(kBlue, At(side, side * 8));
    StatusC& target = Dummy(kRed, At(0, side * 8));
    attacker.baseSkillAttr.qibingchangqiang = 100;
    scene.Begin();
    ASSERT_TRUE(RunUntil([&] { return target.flinch; }, 1));
    // A second blow would push the target again and spoil the distances.
    Still(attacker);
    const float from = target.Position().x;
    RunSeconds(0.15f);
    EXPECT_NEAR(target.Position().x, from - side * 1.5f, 0.2f);
    RunSeconds(0.25f);
    // The whole push is 3, away from the attacker: with him at x = -1 the target ends 3 further
    // right. Half of it is done after 0.15 seconds.
    EXPECT_NEAR(target.Position().x, from - side * 3, 0.05f);
    EXPECT_FALSE(target.flinch);
  }
}

TEST_F(ShortFight, AWebHoldsAMarcherAndSpoilsItsAttack) {
  StatusC& unit = Swordsman(kBlue, At(0));
  StatusC& enemy = Dummy(kRed, At(20));
  scene.Begin();
  unit.FlinchZhuWang();
  // Stretches his reach to the enemy at 20, so that only the web can be the reason why the attack
  // does no harm.
  unit.totalHData.AtkRange = 20;
  unit.AtkBaseNear(enemy, {});
  RunSeconds(0.45f);
  EXPECT_LT(unit.Position().x, 0.1f);
  RunSeconds(1.5f);
  EXPECT_GT(unit.Position().x, 3);
  EXPECT_EQ(Lost(enemy), 0);
}

TEST_F(ShortFight, ATowerAndACompanionHeartShoot) {
  StatusC& tower = scene.Make({kTowerId, kBlue, At(0, 10), 1, "", kFarValues});
  tower.isBuild = true;
  StatusC& hero = Still(Hero(kBlue, At(0, -10)));
  StatusC& heart =
      scene.Make({.creatureId = kArcherId, .place = At(-8, -10), .skills = "", .values = kFarValues, .listed = false});
  heart.isOutGameUnit = true;
  heart.Owner().Get<AIsetC>()->isFuYouZhiXin = true;
  heart.Owner().Get<AIsetC>()->master = hero.Owner();
  const UnitList struck = {Dummy(kRed, At(6, 10)), Dummy(kRed, At(4, -10))};
  scene.Begin();
  RunSeconds(2.2f);
  EXPECT_THAT(Losses(struck), testing::Each(testing::Ge(100)));
  EXPECT_EQ(tower.Position(), At(0, 10));
  // It started at -8 and comes to rest 3 to the left of its master, who is held at x = 0.
  EXPECT_NEAR(heart.Position().x, -3, 0.01);
}

TEST_F(ShortFight, CloseFightersPassBuildingsByUntilOneHasFallen) {
  StatusC& swordsman = Swordsman(kRed, At(0));
  StatusC& building = Dummy(kBlue, At(-4));
  StatusC& soldier = Dummy(kBlue, At(-12));
  building.isBuild = true;
  const auto chosen = [&] {
    swordsman.Owner().Get<AIsetC>()->FindClosestEnemy();
    return swordsman.myTarget.Get();
  };
  // The building is at 4 and the soldier at 12, yet the building is passed by.
  EXPECT_EQ(chosen(), &soldier);
  scene.canAtkInCastlePlayer = 1;
  EXPECT_EQ(chosen(), &building);
  // At 7 the soldier is preferred again although the building is nearer, so the building wins only
  // while the soldier is farther off, as he was at 12.
  soldier.Owner().SetPosition(At(-7));
  EXPECT_EQ(chosen(), &soldier);
}

TEST_F(ShortFight, AShotVanishesWithItsSummonerOrItsTargetButNotWithADeadShooter) {
  const UnitList archers = {Still(Archer(kBlue, At(-5))), Still(Archer(kBlue, At(-5, 2))),
                            Still(Archer(kBlue, At(-5, 4)))};
  const UnitList row = Row({0, 2, 4});
  // Three arrows start together over a distance of 9, far enough for all that follows to happen
  // while they are in flight.
  for (size_t i = 0; i < row.size(); ++i) archers[i]->AtkBaseNear(row[i], {});
  archers[0]->LimitLife(0.1f);
  archers[1]->Death();
  row[2]->Death();
  RunSeconds(0.2f);
  EXPECT_FALSE(archers[0]);
  // The one left belongs to the dead shooter. The other two have gone with the summoner whose time
  // ran out and with the target that died.
  EXPECT_EQ(FindComponents<BulletStatusC>().size(), 1u);
  RunSeconds(1);
  EXPECT_THAT(Losses({row[0], row[1]}), ElementsAre(0, 100));
}

TEST_F(ShortFight, ArmiesOnTwoIslandsAreBroughtTogether) {
  scene.SetWall(true);
  for (const float z : {-1.f, 0.f, 1.f}) {
    Swordsman(kBlue, At(-10, z));
    Swordsman(kRed, At(10, z));
  }
  scene.Begin();
  RunSeconds(19.5f);
  // Up to here the wall has kept them apart. Unless they are then brought together, the fight
  // cannot be decided.
  EXPECT_THAT(Losses(scene.ListedUnits()), testing::Each(0));
  EXPECT_TRUE(RunToEnd(40));
}

TEST_F(ShortFight, EvenTheUntouchableAreWornDownInTheEnd) {
  scene.showsPictures = false;
  StatusC& left = Dummy(kBlue, At(-1));
  Dummy(kRed, At(1)).curHp = 500;
  scene.Begin();
  // This makes 302.5 seconds in steps of 0.1, in which neither of the two has struck the other.
  for (int i = 0; i < 3025; ++i) RunFrame(0.1f);
  EXPECT_EQ(Lost(left), 30);
  EXPECT_TRUE(RunToEnd(10));
  // The sums fit a harm to both sides that grows by 10 each time: 10 + 20 = 30 above, and 550
  // after ten times. After nine it is 450, which the enemy with 500 survives.
  EXPECT_EQ(Lost(left), 550);
}

TEST_F(ShortFight, TheGridFindsWhatLookingAtEverybodyFinds) {
  UnitList all;
  for (int i = 0; i < 60; ++i) {
    // Drawn in a statement of its own, because the order in which arguments are evaluated is not
    // fixed and the same seed should give the same field.
    const float x = RandomFloat(-12, 12);
    all.push_back(Dummy(kRed, At(x, RandomFloat(-6, 6))));
  }
  for (int i = 0; i < 300; ++i) {
    const float x = RandomFloat(-40, 40);
    const Vec3 from = At(x, RandomFloat(-15, 15));
    const float reach = RandomFloat(0, 30);
    const auto distance = [&](Ref<StatusC> unit) { return PlanarDistance(from, unit->Position()); };
    UnitList within;
    std::ranges::copy_if(all, std::back_inserter(within), [&](auto unit) { return distance(unit) <= reach; });
    // Compares the order too: the units come in the order in which they were made, and one exactly
    // at the border counts as within.
    ASSERT_EQ(UnitsWithin(kRed, from, reach), within);
    // The smallest of an empty list is undefined, hence the separate case; with nobody in reach
    // the search must give null.
    ASSERT_EQ(NearestUnit(kRed, from, reach), within.empty() ? nullptr : std::ranges::min(within, {}, distance));
  }
}

}  // namespace
}  // namespace ember
