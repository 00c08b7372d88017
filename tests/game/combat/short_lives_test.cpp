// Dying, what the killer gains, coming back, and being made ready for the next fight; and figures outside a fight.
#include "engine/draw/figure/figure.h"

#include "engine/object/scene.h"
#include "engine/space/agent.h"
#include "engine/ui/rect.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_atk.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/runs/temp_data_save.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

// Each case starts in a running fight with one blue unit at -20 and the red killer at 20. They
// keep both sides alive, so that the fight stays open while others die between them. The killer is
// a member with an initializer and so is on the field before the constructor's body begins the
// fight.
class Life : public FightTest {
 protected:
  Life() {
    Dummy(kBlue, At(-20));
    scene.Begin();
  }
  // Answers whether it is back after the time that a rebirth takes.
  bool KillAndWait(StatusC& unit) {
    // Far more than any unit here can bear, so one call is enough to kill. A rebirth takes between
    // 1.7 and 1.9 seconds, so the answer is settled after this wait.
    unit.CalDamage(killer, false, 1'000'000);
    EXPECT_TRUE(unit.isDead);
    RunSeconds(1.9f);
    return !unit.isDead;
  }
  // The first level of the skill with this icon.
  static std::string SkillWith(std::string_view icon) {
    // The result has the form in which units are given their skills, an id followed by "+1". An
    // unknown icon ends in Fail, which must not return, since there is no answer to give.
    for (const auto& [id, rows] : Tables().GetSkillIDList()) {
      if (rows.front()->Icon == icon) return fmt::format("{}+1", id);
    }
    Fail("no skill has the icon {}", icon);
  }

  StatusC& killer = Dummy(kRed, At(20));
};

TEST_F(Life, RebirthBringsAUnitBackStandingOnce) {
  StatusC& unit = Dummy(kBlue, At(3));
  unit.baseSkillAttr.chongsheng = 40;
  unit.Death();
  RunSeconds(1.7f);
  EXPECT_FALSE(unit.Owner().IsActive());
  // The one left is the unit from the constructor; the dead one is off the list until it is back.
  EXPECT_EQ(scene.allLeftUnits.size(), 1u);
  RunSeconds(0.2f);
  // 40 percent of 1000.
  EXPECT_EQ(unit.curHp, 400);
  EXPECT_EQ(unit.Position(), At(3));
  EXPECT_EQ(unit.GetSkeletonAnimator()->CurrentAnimation(), "idle");
  EXPECT_EQ(scene.allLeftUnits.size(), 2u);
  EXPECT_FALSE(KillAndWait(unit));
}

TEST_F(Life, AnAngelSavesAsManyFriendsAsItHasCharges) {
  StatusC& angel = Dummy(kBlue, At(0));
  angel.baseSkillAttr.tianshizhili = 1;
  scene.canFuhuoList.push_back(angel);
  StatusC& summon = Dummy(kBlue, At(2));
  summon.summonType = SummonType::Summon;
  StatusC& soldier = Dummy(kBlue, At(4));
  // Neither a summoned friend nor an enemy may use up the single charge; the soldier, who comes
  // after them, would otherwise stay dead.
  EXPECT_FALSE(KillAndWait(summon));
  EXPECT_FALSE(KillAndWait(Dummy(kRed, At(6))));
  EXPECT_TRUE(KillAndWait(soldier));
  EXPECT_EQ(Lost(soldier), 0);
  // The charge is spent, so the same soldier is not saved a second time.
  EXPECT_FALSE(KillAndWait(soldier));
}

TEST_F(Life, AnAngelThatIsNotInTheFightSavesNobody) {
  StatusC& pooled = scene.Make({.creatureId = kSwordsmanId, .skills = "", .listed = false});
  pooled.baseSkillAttr.tianshizhili = 1;
  // It has a charge and is on the list of those who can save, but is not listed in the scene, and
  // this alone must rule it out.
  scene.canFuhuoList.push_back(pooled);
  scene.SetUpFight();
  EXPECT_FALSE(KillAndWait(Dummy(kBlue, At(4))));
}

TEST_F(Life, AnUndeadRisesOnlyOnce) {
  StatusC& unit = Dummy(kBlue, At(0));
  unit.wanglingdanwei = true;
  unit.troopAddAttri.wanglingjiahu = 90;
  EXPECT_TRUE(KillAndWait(unit));
  EXPECT_FALSE(KillAndWait(unit));
}

TEST_F(Life, ReviveMagicRaisesTroopsButNothingHelpsTheAnnihilated) {
  StatusC& priest = Dummy(kBlue, At(0));
  StatusC& fallen = Dummy(kBlue, At(2));
  // Killed before the priest has a charge and before the killer can annihilate, so it stays dead
  // now but can still be raised by the magic below.
  EXPECT_FALSE(KillAndWait(fallen));

  StatusC& annihilated = Dummy(kBlue, At(4));
  // Every way back at once, its own rebirth, the undead's and the angel's, to show that
  // annihilation overrules them all.
  annihilated.baseSkillAttr.chongsheng = annihilated.troopAddAttri.wanglingjiahu = 100;
  annihilated.wanglingdanwei = true;
  priest.baseSkillAttr.tianshizhili = killer.baseSkillAttr.minmie = 1;
  scene.canFuhuoList.push_back(priest);
  EXPECT_FALSE(KillAndWait(annihilated));

  priest.ApplyBuff(priest, BuffType::BuffFuhuo, 0, 5);
  RunSeconds(1.9f);
  EXPECT_EQ(fallen.curHp, 1000);
  EXPECT_TRUE(fallen.CanBeTarget());
  EXPECT_TRUE(annihilated.isDead);
}

TEST_F(Life, TheKillerGainsOnceHoweverOftenTheCorpseIsStruck) {
  StatusC& hero = Still(Hero(kBlue, At(0)));
  hero.baseSkillAttr.nueduoshu = 1;
  hero.baseSkillAttr.shoumingkongzhi = 25;
  hero.skillWindow->onHitMarks = {.plunder = 7, .plunderChance = 100, .geSongZhe = 1.5f, .moFaJin = 0.5f};
  StatusC& victim = Dummy(kRed, At(1));
  // One real kill, then blows and deaths for a corpse. If each of them counted, the gold would be
  // 21 instead of 7.
  for (int i = 0; i < 3; ++i) {
    victim.CalDamage(hero, false, 5000);
    victim.Death();
    RunSeconds(0.2f);
  }
  EXPECT_EQ(scene.gold, 7);
  // 100 + 1.5, and below 100 + 0.5 and 1000 + 25: each gain is added exactly once.
  EXPECT_EQ(hero.totalHData.Atk, 101.5f);
  EXPECT_EQ(hero.totalHData.Ap, 100.5f);
  EXPECT_EQ(hero.curHp, 1025);
  EXPECT_EQ(scene.Run().geSongZheAdd, 1.5f);

  FightScene::ResetAfterFight(hero);
  EXPECT_EQ(hero.totalHData.Hp, 1025) << "what life control gave is his for the run";
}

TEST_F(Life, DarkArtsRaiseSoldiersUpToALimit) {
  StatusC& raiser = Dummy(kBlue, At(0));
  raiser.baseSkillAttr.heizhishu = 100;
  // Nine are killed and seven counted, so the limit and not the number of corpses decides.
  for (int i = 0; i < 9; ++i) Dummy(kRed, At(1, i)).CalDamage(raiser, false, 5000);
  RunSeconds(0.1f);
  EXPECT_EQ(scene.GetAllDeathNum(), 7);
}

TEST_F(Life, TheRunIsLostWithTheLastEscortedAlly) {
  const UnitList allies = {Dummy(kBlue, At(0)), Dummy(kBlue, At(2))};
  // Has to match the number of allies placed, as the run is lost when the last of them dies.
  scene.AllyCount = 2;
  for (const Ref<StatusC>& ally : allies) {
    // Checked before each death, so it also shows that losing the first ally does not end the run.
    // At the end the blue unit at -20 still lives, and the fight is lost all the same.
    EXPECT_EQ(scene.Result(), FightScene::Winner::Open);
    ally->isAlly = true;
    ally->Death();
  }
  EXPECT_EQ(scene.Result(), FightScene::Winner::Right);
}

TEST_F(Life, AResetLeavesNothingOfTheLastFight) {
  StatusC& unit = Dummy(kBlue, At(3), "538+1");
  // A copy of the values, taken before the fight changes any of them.
  const UnitValues before = unit;
  // The skill must really add something, or the comparison below would not notice a passive that
  // is lost or counted twice.
  ASSERT_GT(before.baseSkillAttr.chongsheng, 0);
  killer.baseSkillAttr.minmie = killer.baseSkillAttr.shoumingkongzhi = 1;
  unit.ApplyBuff(killer, BuffType::BuffDownAtkCd, 9, 50);
  unit.myAgent->Warp(At(9));
  unit.Face(-1);
  unit.CalDamage(killer, false, 5000);

  FightScene::ResetAfterFight(unit);
  // The copy was taken with the passives in effect, so they have to be applied again before the
  // two can be equal.
  unit.skillWindow->ReapplyPassiveEffects();
  // Leaves time for anything still pending from the death or the buff to show itself.
  RunSeconds(1.2f);
  EXPECT_TRUE(UnitValues(unit) == before);
  EXPECT_TRUE(unit.CanBeTarget());
  EXPECT_FALSE(unit.toBeMinMie || unit.toShouMingAtker);
  EXPECT_EQ(unit.Position(), At(3));
  EXPECT_EQ(unit.Forward(), kRight);
  EXPECT_FALSE(unit.myAgent->IsEnabled()) << "on the board nobody pushes";
}

TEST_F(Life, NothingThatAFightHasLeftOnTheFieldHarmsAUnitOnTheBoard) {
  StatusC& unit = Dummy(kBlue, At(3));
  StatusC& enemy =
      Dummy(kRed, At(20), SkillWith("BingYu") + "|" + SkillWith("Yunshitianjiang") + "|" + SkillWith("Dilei"));
  scene.Begin();
  // Away from its place on the board, at which the spells and the stone are aimed. The reset puts
  // it back there, right among them.
  unit.myAgent->Warp(At(-9));
  enemy.skillWindow->skillSpawnPos = At(3);
  for (int slot = 0; slot < 3; ++slot) enemy.skillWindow->MagicSkill(slot);
  scene.SummonStone(At(3), 9);
  RunSeconds(0.5f);
  // From 20 to -9 is a distance of 29, so the shot can be fired and is on its way when the fight
  // ends.
  enemy.totalHData.AtkRange = 30;
  enemy.AtkBaseNear(unit, {});

  scene.EndFight();
  FightScene::ResetAfterFight(unit);
  RunSeconds(4);
  EXPECT_EQ(Lost(unit), 0);
  EXPECT_FALSE(FindObject("DileiObject(Clone)") || FindObject("DiXingStone(Clone)"));
}

TEST_F(Life, ACopyHasWhatPassivesAddToBaseValuesExactlyOnce) {
  StatusC& source = Dummy(kBlue, At(0), SkillWith("Jiansheng"));
  StatusC& copy = Dummy(kBlue, At(2), SkillWith("Jiansheng"));
  source.SetLvUpData(0, 0, 50, 0, 0, 0);
  source.LevelUpRecover();
  const float attack = source.totalHData.Atk;
  // The base is 100 + 50 from the level data; anything above that comes from the passive.
  ASSERT_GT(attack, 150);
  FightScene::ResetAfterFight(source);
  copy.CopyStatus(source);
  EXPECT_EQ(copy.totalHData.Atk, attack);
  EXPECT_EQ(source.totalHData.Atk, attack);
  copy.skillWindow->RemovePassiveEffects(false);
  // If the copy had taken over the passive as part of its base, removing it once would leave more
  // than 150.
  EXPECT_EQ(copy.baseHData.Atk, 150);
}

using Figures = FightTest;

// A clip without its hit moment, or with a late one, makes a unit that fights and never does damage.
TEST_F(Figures, EveryCreatureLandsOneHitAtTheFastestPace) {
  scene.showsPictures = false;
  std::vector<Rec<Creature>> creatures = Tables().GetHeroDataList();
  for (const Rec<Creature>& troop : Tables().GetTroopsCreatureList()) creatures.push_back(troop);
  std::vector<std::pair<Ref<StatusC>, Ref<StatusC>>> pairs;
  for (const Rec<Creature>& creature : creatures) {
    EXPECT_GE(creature->Range, 120) << creature->Name;
    // A grid of 15 to a row, 4 apart, with rows 2 apart: the unit with index 16 stands at (-25,
    // -28). Each has its own dummy at a distance of 1.
    const Vec3 place = At(pairs.size() % 15 * 4.f - 29, pairs.size() / 15 * 2.f - 30);
    StatusC& unit = scene.Make({creature->ID, kBlue, place, 1, "", kNearValues});
    pairs.emplace_back(unit, Dummy(kRed, place + At(1)));
    // No fight has begun that would choose a target, so it is given by hand.
    unit.Owner().Get<Marcher>()->followTarget = pairs.back().second;
    unit.DoAtkAni(false);
  }
  RunSeconds(0.225f);
  // By now each attack clip must be over, or it would not fit into the fastest pace.
  for (const auto& [unit, target] : pairs) EXPECT_EQ(unit->myAniType, AniStatus::idle) << unit->iconStr;
  RunSeconds(1);
  // Exactly 100: a missing hit moment would give 0 and a doubled one 200.
  for (const auto& [unit, target] : pairs) EXPECT_EQ(Lost(*target), 100) << unit->iconStr;
}

TEST_F(Figures, PathsAndPlainNamesAreAnsweredFromTheFigures) {
  const Ref<Object> archer = Instantiate(TempDataSave::GetTroopPerfab("h_bow_Lv1", "11"));
  EXPECT_EQ(archer->Get<AniToEvent>()->attackPrefab, FindTemplate("Prefabs/Attack/arrow"));
  EXPECT_FALSE(archer->Get<Rect>());
  EXPECT_TRUE(Instantiate("yunlan")->Get<Rect>());
  // The same name is known as a plain name but not as a path.
  EXPECT_FALSE(FindTemplate("Prefabs/Skill/yunlan"));
  EXPECT_FALSE(TempDataSave::GetHeroPerfab("nobody"));
  // With an unknown name the creature's id decides, so this is the archer's figure with its arrow.
  const Ref<Object> standIn = Instantiate(TempDataSave::GetUnitPrefab("nobody", kArcherId));
  EXPECT_EQ(standIn->Get<AniToEvent>()->attackPrefab, FindTemplate("Prefabs/Attack/arrow"));
}

TEST_F(Figures, OneOnDisplayShootsAtTheNearestDummyAndHarmsNobody) {
  StatusC& bystander = Dummy(kRed, At(-3));
  const Ref<Object> figure = Instantiate(TempDataSave::GetUnitPrefab("h_bow_Lv0", kArcherId));
  const Ref<GameHallManager> hall = Object::Make("Hall")->Add<GameHallManager>();
  // The hall serves here only as the holder of the target list.
  hall->SetEnabled(false);
  hall->targetTranList = {Dummy(kRed, At(5)).Owner(), bystander.Owner()};
  figure->Add<AniToAtk>()->ground = hall->Owner();
  ASSERT_TRUE(RunUntil([] { return bool(FindComponent<BulletStatusC>()); }, 20));
  // The nearer dummy is at -3, so the figure has to turn to the left.
  EXPECT_EQ(figure->Get<Figure>()->scaleX, -1);
  EXPECT_EQ(FindComponent<BulletStatusC>()->target, Ref(bystander.Owner()));
  // The shot reaches its target and is gone, without taking any health.
  RunSeconds(0.4f);
  EXPECT_FALSE(FindComponent<BulletStatusC>());
  EXPECT_EQ(Lost(bystander), 0);
}

TEST_F(Figures, OneOnTheRigStrikesToBothSidesAndMarksItsHits) {
  AddTemplates("<prefab name='Mark'/><prefab name='Rig'><Ceshi_atk objCube='Mark'/></prefab>");
  const Ref<Object> rig = Instantiate("Rig");
  // Made as a child of the rig, which turns it by the sign of its local scale: negative after 25
  // frames, positive again after 46.
  const Ref<Object> figure = Instantiate(TempDataSave::GetUnitPrefab("h_bow_Lv0", kArcherId), {rig});
  RunFrames(25);
  EXPECT_LT(figure->LocalScale().x, 0);
  RunFrames(21);
  EXPECT_GT(figure->LocalScale().x, 0);
  EXPECT_TRUE(RunUntil([] { return bool(FindObject("Mark(Clone)")); }, 5));
}

}  // namespace
}  // namespace ember
