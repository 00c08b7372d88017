// What comes with a hit besides its damage, and what the level is shown and told of it.
#include <algorithm>
#include <set>

#include "engine/draw/floating_texts.h"
#include "engine/object/scene.h"
#include "engine/ui/slider.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/shots/bullet_multiple_spawn.h"
#include "game/combat/skills/skill_buff.h"
#include "game/data/tables/unit_rows.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using enum BuffType;
using testing::ElementsAre;

// The archer and his target stand 3 apart and are whole again for each test, so a test changes
// only the values it is about.
class OnHit : public FightTest {
 protected:
  // One shot, and time enough for it to cross the 3 units and strike.
  void Shoot() {
    archer.AtkBaseNear(target, {});
    RunSeconds(0.3f);
  }
  // One shot for each try, all at once, each at a target of its own. Gives how many of them have the effect.
  int CountAfterShots(StatusC& shooter, BuffType type) {
    UnitList targets;
    // The division is of whole numbers, so this gives six columns of ten, from 2 to 5 across and
    // from -3 to 2.4 in depth.
    for (int i = 0; i < 60; ++i) targets.push_back(Dummy(kRed, At(2 + i / 10 * 0.6f, i % 10 * 0.6f - 3)));
    for (const Ref<StatusC>& unit : targets) shooter.AtkBaseNear(unit, {});
    // Longer than in Shoot, because the furthest of the targets are about twice as far away as the
    // usual one.
    RunSeconds(0.45f);
    const int count = std::ranges::count_if(targets, [&](Ref<StatusC> unit) { return unit->effects->Has(type); });
    // Clears the field once the effects are counted, so that a second call can set up its targets
    // in the same places.
    for (const Ref<StatusC>& unit : targets) unit->SummonTimeOut();
    return count;
  }

  StatusC& archer = Still(Archer(kBlue, At(0)));
  StatusC& target = Dummy(kRed, At(-3));
};

TEST_F(OnHit, AShotInflictsTheEffectsOfItsShooter) {
  archer.myBuffDict[BuffDownAtk] = {.buffDuration = 1, .buffPercent = 100, .buffValue = 30};
  // A chance of 0 must never strike, even when another effect of the same shot does.
  archer.myBuffDict[BuffStun] = {.buffDuration = 1, .buffPercent = 0};
  Shoot();
  EXPECT_EQ(target.totalHData.Atk, 70);
  EXPECT_FALSE(target.stun);
  RunSeconds(1.1f);
  EXPECT_EQ(target.totalHData.Atk, 100);
}

TEST_F(OnHit, ATroopHasAFifthOfAHerosChanceOfHardControl) {
  scene.showsPictures = false;
  StatusC& hero = Still(scene.Make({kHeroId, kBlue, At(0, 1), 1, "", kFarValues}));
  // Both get the same certain chance, and 5 seconds outlast the wait before counting. All 60 of
  // the hero's shots take effect, but of the archer's only a fifth, about 12. The tolerance of 9
  // is nearly three standard deviations.
  archer.myBuffDict[BuffMaBi] = hero.myBuffDict[BuffMaBi] = {.buffDuration = 5, .buffPercent = 100};
  EXPECT_EQ(CountAfterShots(hero, BuffMaBi), 60);
  EXPECT_NEAR(CountAfterShots(archer, BuffMaBi), 12, 9);
}

TEST_F(OnHit, FromAfarTheAmountIsTheChanceToEntangle) {
  StatusC& hero = Still(Hero(kBlue, At(-2, 1)));
  hero.myBuffDict[BuffChanrao] = {.buffDuration = 5, .buffPercent = 100, .buffValue = 0};
  // The long range has to come first, since an entanglement of 5 seconds would still be there in
  // the next round. From afar the chance is the buffValue of 0; near by it is the buffPercent of
  // 100.
  for (const float range : {8.f, 1.5f}) {
    hero.baseHData.AtkRange = range;
    hero.AtkBaseNear(target, {});
    RunSeconds(0.3f);
    EXPECT_EQ(target.effects->Has(BuffChanrao), range < 5);
  }
}

TEST_F(OnHit, ReapersAndLedTroopsInflictOneOfFourControls) {
  // Tries both sources in turn. Each is set back to 0 after its round so that the other is tested
  // alone.
  for (int* chance : {&archer.shougezhe, &archer.troopAddAttri.moji}) {
    std::set<std::vector<BuffType>> seen;
    *chance = 100;
    for (int i = 0; i < 30; ++i) {
      // Puts the target back in its place without the control of the shot before, or two of them
      // would be counted together.
      target.ResetStatus(At(-3), true);
      Shoot();
      std::vector controls = {BuffStun, BuffChanrao, BuffKongJu, BuffMeiHuo};
      std::erase_if(controls, [&](BuffType type) { return !target.effects->Has(type); });
      seen.insert(controls);
    }
    *chance = 0;
    // Equal sets mean two things: no shot brought two controls or none, and each of the four came
    // up at least once. That one is missing after 30 shots has a chance of less than one in a
    // thousand.
    EXPECT_EQ(seen, (decltype(seen){{BuffStun}, {BuffChanrao}, {BuffKongJu}, {BuffMeiHuo}}));
  }
}

TEST_F(OnHit, WhoeverStrikesADisturberAttacksMoreSlowly) {
  // The buffPercent is 0 and yet the striker is slowed, so no chance is drawn here. 50 percent
  // more turns his pause of 1 second into 1.5, while the target keeps its own.
  target.myBeBuffDict[BuffDownGongSu] = {.buffDuration = 3, .buffPercent = 0, .buffValue = 50};
  Shoot();
  EXPECT_FLOAT_EQ(archer.totalHData.AtkCd, 1.5f);
  EXPECT_EQ(target.totalHData.AtkCd, 1);
}

TEST_F(OnHit, AnIceStrikeHurtsAndSlowsAllButBuildingsAndTheResistant) {
  archer.baseSkillAttr.bingjingji = {
      .skillBase = 10, .skillFactor = 20, .hitPercent = 100, .buffId = BuffDownMove, .dur = 1, .buffBase1 = 1};
  // Halves the second of slowness.
  target.baseSkillAttr.renxing = 50;
  Shoot();
  // The shot brings 100, the ice 10 and 20 percent of 100 on top. The slowness takes 1 from a
  // speed of 3.
  EXPECT_EQ(Lost(target), 130);
  EXPECT_EQ(target.totalHData.Move, 2) << "half a second is not cut to none";
  RunSeconds(0.5f);
  EXPECT_EQ(target.totalHData.Move, 3);

  target.totalHData.ApDef = 100;
  Shoot();
  EXPECT_FALSE(target.effects->Has(BuffDownMove));
  // Taken back so that only being a building can keep the slowness away in the last part.
  target.totalHData.ApDef = 0;
  target.isBuild = true;
  Shoot();
  EXPECT_FALSE(target.effects->Has(BuffDownMove));
}

TEST_F(OnHit, ChaosMagicIsRainOrThunderAndHalfAsLikelyForAPlainTroop) {
  scene.showsPictures = false;
  const auto casts = [&](StatusC& attacker) {
    attacker.baseSkillAttr.hundunmofa = 100;
    // Rains and thunders are told apart by the component each one brings. No frame runs between
    // the two counts, so none can end meanwhile, and what an earlier call left behind is
    // subtracted.
    const auto made = [] {
      return std::pair(FindComponents<BulletMultipleSpawnC>().size(), FindComponents<SkillBuffC>().size());
    };
    const auto before = made();
    for (int i = 0; i < 100; ++i) target.HunDunGongJi(attacker);
    return std::pair<int, int>(made().first - before.first, made().second - before.second);
  };
  // A hero casts every time, so the two sorts add up to 100 with about half of each. The plain
  // archer with the same 100 gets about 50 in all.
  const auto [rains, thunders] = casts(Hero(kBlue, At(5)));
  EXPECT_EQ(rains + thunders, 100);
  EXPECT_NEAR(rains, 50, 15);
  const auto [fewerRains, fewerThunders] = casts(archer);
  EXPECT_NEAR(fewerRains + fewerThunders, 50, 15);
}

TEST_F(OnHit, AShotBringsItsChaosMagicDownOnTheTarget) {
  // 200 makes up for the half that a plain troop loses, so every shot casts.
  archer.baseSkillAttr.hundunmofa = 200;
  target.curHp = target.totalHData.Hp = 100'000;
  for (int i = 0; i < 6; ++i) Shoot();
  // Six shots alone bring 600; whatever is above that came from the magic. The many hit points
  // keep the target alive through all of it.
  EXPECT_GT(Lost(target), 600);
  EXPECT_EQ(Lost(archer), 0);
}

TEST_F(OnHit, HellRoadIsCastWhereTheUnitStruckDiesByAnyHand) {
  StatusC& neighbour = Dummy(kRed, At(-4));
  archer.diyuzhilu = New(Skills{.Icon = "DiYuZhiLu", .AOERange = 500, .SkillBase = 40, .ImpactType = 1});
  // The shot only prepares the spell, so the neighbour is still unhurt. The death that sets it off
  // is not the archer's doing, and the neighbour then loses exactly the SkillBase of 40.
  Shoot();
  EXPECT_EQ(Lost(neighbour), 0);
  target.Death();
  RunSeconds(0.5f);
  EXPECT_EQ(Lost(neighbour), 40);
  EXPECT_EQ(Lost(archer), 0);
}

TEST_F(OnHit, ShotProtectionWeakensAWaveForAllBehind) {
  StatusC& behind = Dummy(kRed, At(-6));
  archer.baseSkillAttr.ciYuanBo = 50;
  target.troopAddAttri.jianshefanghu = 20;
  Shoot();
  RunSeconds(0.5f);
  // The protection of 20 cuts the shot from 100 to 80, and the wave is half of that, 40. The
  // target takes both, 120, and the one behind takes the weakened wave though he has no protection
  // himself.
  EXPECT_EQ(Lost(target), 120);
  EXPECT_EQ(Lost(behind), 40);
}

using Shown = OnHit;

Ref<Slider> NewBar() {
  AddTemplates("<prefab name='Bar' as='box'><Slider/></prefab>", "bar.xml");
  return Instantiate("Bar")->Get<Slider>();
}

TEST_F(Shown, TheHealthBarIsSeenOnlyOnTheWoundedLiving) {
  const Ref<Slider> bar = target.myProgress = NewBar();
  target.ReduceHp(250);
  EXPECT_EQ(bar->Value(), 0.75f);
  // Sets the bar alone and leaves the hit points at 750. The heal of 250 therefore fills them up,
  // and a full unit hides its bar.
  target.RefreshHp(0.5f);
  EXPECT_EQ(bar->Value(), 0.5f);
  target.Heal(250);
  EXPECT_FALSE(bar->Owner().IsActive());
  target.ReduceHp(500);
  EXPECT_TRUE(bar->Owner().IsActive());
  target.ReduceHp(500);
  // The unit is at 0 by now, and healing it must not bring the bar back.
  target.HealPercent(50, false);
  EXPECT_FALSE(bar->Owner().IsActive());
}

TEST_F(Shown, ASummonsBarRunsDownAndGoesWithIt) {
  const Ref<Slider> bar = target.summonProgress = NewBar();
  target.LimitLife(2);
  RunSeconds(1.5f);
  // After 1.5 of 2 seconds a quarter of its life is left. At 2.1 the unit is gone, and the bar
  // with it.
  EXPECT_NEAR(bar->Share(), 0.25f, 0.01f);
  RunSeconds(0.6f);
  EXPECT_FALSE(bar);
}

TEST_F(Shown, TheBossBarClosesWhenItsBossIsGoneForGood) {
  scene.Begin();
  scene.shownBoss = target;
  target.wanglingdanwei = true;
  target.troopAddAttri.wanglingjiahu = 90;
  target.ReduceHp(250);
  EXPECT_EQ(scene.bossBar, "750/1000 0.75");
  // Brings the boss to 0, but the bar has to stay because he may rise again. After 1.9 seconds he
  // stands there with all 1000.
  target.ReduceHp(750);
  EXPECT_NE(scene.bossBar, "") << "an undead's rebirth is decided only at its death";
  RunSeconds(1.9f);
  EXPECT_EQ(scene.bossBar, "1000/1000 1");
  target.Death();
  EXPECT_EQ(scene.bossBar, "") << "devoured, without a last hit";
}

TEST_F(Shown, AnAttackAndADeathAskForTheFiguresSounds) {
  archer.DoAtkAni(false);
  archer.DoAtkAni(false);
  target.Death();
  // Two attacks at the same moment ask for their sound only once.
  EXPECT_THAT(scene.sounds, ElementsAre("hit_bow", testing::StartsWith("die_")));
}

TEST_F(Shown, WordsAndNumbersTellWhatAHitDid) {
  const Ref<FloatingTexts> texts = Instantiate("Prefabs/UI/FloatingTexts")->Get<FloatingTexts>();
  const auto hit = [&](StatusC& unit, StatusC& by, bool magic = false) {
    // Waits until the text of the hit before has faded, so what is shown afterwards belongs to
    // this one.
    RunSeconds(texts->lifetime + 0.1f);
    unit.CalDamage(by, magic, 100);
    return texts->Shown().empty() ? "" : texts->Shown().back().text;
  };
  EXPECT_EQ(hit(target, archer), "100");
  EXPECT_EQ(hit(archer, target), "") << "the player's side shows no numbers";
  archer.baseSkillAttr.critAtkPercent = archer.baseSkillAttr.apCritPercent = 100;
  EXPECT_EQ(hit(target, archer), "暴击200");
  EXPECT_EQ(hit(target, archer, true), "法术暴击200");
  target.backMiss = true;
  EXPECT_EQ(hit(target, archer), "MISS");
  // backMiss is still set, so a block is decided ahead of an evasion.
  target.baseSkillAttr.gedang = 100;
  EXPECT_EQ(hit(target, archer), "格挡");
}

TEST_F(Shown, ATrialCountsWhatTheBossLoses) {
  target.isBoss = true;
  // The round without a trial comes first and must leave the count at 0. In the second only the 30
  // of the boss go in, not the 7 of the archer.
  for (const bool isTrial : {false, true}) {
    scene.Run().isBossTrial = isTrial;
    target.ReduceHp(30);
    archer.ReduceHp(7);
    EXPECT_EQ(scene.Run().endBossIndexHurt, isTrial ? 30 : 0);
  }
}

TEST_F(Shown, FallenBuildingsAndThePlayersHeroesAreCounted) {
  target.isBuild = true;
  // A sure rebirth, which a building must not get.
  target.baseSkillAttr.chongsheng = 100;
  for (StatusC* unit : {&target, &archer, &Hero(kBlue, At(5)), &Hero(kRed, At(8))}) unit->Death();
  EXPECT_THAT(scene.ruins, ElementsAre(At(-3)));
  EXPECT_FALSE(target.isPendingRevive);
  // The four deaths are a building and a hero of the enemy, and an archer and a hero of the
  // player. Each hero falls, but only the player's own raises heroDeathCount, and only the enemy's
  // side has a building counted.
  EXPECT_THAT((std::array{scene.canAtkInCastlePlayer, scene.canAtkInCastleEnemy, scene.heroDeathCount}),
              ElementsAre(0, 1, 1));
}

}  // namespace
}  // namespace ember
