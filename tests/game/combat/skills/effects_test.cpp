/*
 * Puts timed effects on a fight unit, steps the game by tenths of a second and checks what the
 * unit has gained, lost or got back. The fixture holds one caster and one unit with uneven values;
 * tests that need untouched units make more with the same maker. A snapshot taken before an effect
 * is compared with one taken after its end, so whatever the effect leaves behind shows as a
 * difference. The remaining tests follow single kinds of effect: their amounts, who refuses them,
 * how their time is counted, and how figure, skills and death play together with them.
 */
#include <cmath>

#include "engine/base/text.h"
#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/figure.h"
#include "engine/space/agent.h"
#include "engine/store/json.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/data/tables/all_config_controller.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

using enum BuffType;

constexpr int kBoneDragon = 6208;  // flies, and has skills
constexpr int kHumanGuard = 1209;  // has an aura, a passive and an active skill
// Uneven numbers keep points, percentages and rounding apart: 20 points on 97 give 117, while 20
// percent give 116.4.
constexpr BaseHData kOddValues{.Atk = 97, .Def = 53, .Ap = 61, .Hp = 1234, .Move = 3.3f, .AtkRange = 8};

// One frame of a tenth of a second makes one check of the effects, so counts of checks in these
// tests read as tenths of a second.
void RunChecks(int count) {
  for (int i = 0; i < count; ++i) RunFrame(0.1f);
}

// All that an effect may touch, with floats to a thousandth.
struct Snapshot {
  // Rounding happens in the copies, so taking a snapshot leaves the unit alone. Hidden figures are
  // counted too: a unit whose own figure is put away under a lent one counts two.
  explicit Snapshot(const StatusC& unit)
      : values(unit),
        traits(unit),
        conditions(unit),
        scale(unit.Owner().LocalScale()),
        flies(unit.isfly),
        model(unit.model),
        shot(unit.attackPrefab),
        figures(unit.Owner().GetAllBelow<AniToEvent>(Hidden::Include).size()),
        showsFigure(unit.model->Owner().IsActive()),
        pictures(unit.uiPos->ChildCount()),
        speed(std::round(unit.myAgent->speed * 1000)),
        skills(unit.skillWindow->mySkillDict.size() + unit.skillWindow->NewStudySkills.size()),
        slot(unit.skillWindow->skill[0].skillId) {
    // Lost life does not come back when an effect ends, so it must not count as a difference;
    // tests look at it through Lost instead.
    values.curHp = 0;
    // The rounded floats stay multiplied by a thousand, 116.4 being kept as 116400, so they can be
    // compared with another snapshot but not with plain values.
    for (BaseHData* layer : {&values.buffHData, &values.totalHData}) {
      for (float* value : {&layer->Atk, &layer->Ap, &layer->Move, &layer->AtkRange, &layer->AtkCd}) {
        *value = std::round(*value * 1000);
      }
    }
  }
  // The default compares each field declared below, so a field added there takes part in all the
  // before and after checks without further work.
  bool operator==(const Snapshot&) const = default;

  UnitValues values;
  UnitTraits traits;
  UnitConditions conditions;
  Vec3 scale;
  bool flies;
  Ref<AniToEvent> model;
  Template shot;
  size_t figures;
  bool showsFigure;
  int pictures;
  float speed;
  // Only how many skills there are, not which. One skill swapped for another shows here only
  // through the first slot or the values.
  size_t skills;
  int slot;
};

class Effects : public FightTest {
 protected:
  // The members below are initialised before this body runs, so caster and unit are already made
  // when the game is marked as started.
  Effects() { scene.isGameStart = true; }
  StatusC& Subject() { return Still(scene.Make({kArcherId, kRed, At(3), 1, "", kOddValues})); }
  void Apply(StatusC& to, BuffType type, float seconds, int amount = 20, int amount2 = 30) {
    to.ApplyBuff(caster, type, seconds, amount, amount2);
  }
  // Gives 0 if the effect is not there to begin with, and 200 if it has not ended within twenty
  // seconds.
  int ChecksUntilEnd(BuffType type) {
    int checks = 0;
    for (; unit.effects->Has(type) && checks < 200; ++checks) RunChecks(1);
    return checks;
  }
  // The name is given only if a single figure is found and it is the one the unit holds as its
  // model. Otherwise the text returned matches no figure, and the failing check prints it.
  std::string FigureOf(const StatusC& shown) {
    const auto figures = shown.Owner().GetAllBelow<AniToEvent>();
    return figures.size() == 1 && figures[0] == shown.model ? figures[0]->Owner().Name() : "not one figure";
  }

  StatusC& caster = Dummy(kBlue, At(-3));
  StatusC& unit = Subject();
};

struct Ending {
  const char* name;
  void (*end)(StatusC& unit);
};

// The last four run no frame, so after them the effect has to be undone at once. Waiting 25 checks
// outlasts the 1.4 seconds that the test below gives.
const Ending kEndings[] = {
    {"Time", [](StatusC&) { RunChecks(25); }},
    {"Death",
     [](StatusC& unit) {
       unit.Death();
       RunChecks(12);
     }},
    {"Hiding", [](StatusC& unit) { unit.Owner().SetActive(false); }},
    {"Reset", [](StatusC& unit) { unit.ResetStatus(At(3), false); }},
    {"Clearing", [](StatusC& unit) { unit.ClearAllTemporaryBuffs(); }},
    {"Stopping", [](StatusC& unit) { unit.StopTimed(); }},
};

class EveryEffect : public Effects, public testing::WithParamInterface<Ending> {};

// Each effect gets a subject of its own. The ASSERT leaves the whole loop, so if one effect does
// not take hold, the later ones go untried for that ending.
TEST_P(EveryEffect, LeavesTheUnitAsItWas) {
  for (int number = 2; number < kBuffTypeCount; ++number) {
    const auto type = static_cast<BuffType>(number);
    if (type == BuffFuhuo) continue;
    SCOPED_TRACE(NameOf(type));
    StatusC& subject = Subject();
    const Snapshot before(subject);
    // For the transformation the amount is the id of the creature, so the plain 2 given to the
    // others would not do.
    Apply(subject, type, 1.4f, type == BuffBianShen ? kBoneDragon : 2);
    // Poison first bites after a full second, so it needs ten checks before there is anything to
    // see.
    RunChecks(type == BuffPoison ? 10 : 3);
    ASSERT_TRUE(subject.effects->Has(type));
    // Poison shows only as lost life, which the snapshot leaves out, hence the second half of the
    // condition.
    EXPECT_TRUE(Snapshot(subject) != before || Lost(subject) > 0);

    // What the amounts were worked out from changes meanwhile.
    subject.baseHData.Atk *= 2;
    // An undo that worked its amount out afresh would be caught here: 2 percent of 97 is 1.94, but
    // of the doubled 194 it is 3.88.
    subject.baseHData.Def *= 2;
    GetParam().end(subject);
    subject.baseHData.Atk /= 2;
    subject.baseHData.Def /= 2;
    // The totals must be worked out again from the restored base before they can equal those of
    // the first snapshot.
    subject.CalculateStatus();
    EXPECT_TRUE(Snapshot(subject) == before);
    EXPECT_FALSE(subject.effects->IsEnabled());
    Destroy(Ref(subject.Owner()));
  }
}

INSTANTIATE_TEST_SUITE_P(EndedBy, EveryEffect, testing::ValuesIn(kEndings),
                         [](const auto& info) { return info.param.name; });

TEST_F(Effects, ChangeTheTotalsByTheirAmounts) {
  struct Case {
    BuffType type;
    float BaseHData::* value;
    float total;
    // A row that names no defence thereby demands that the effect leaves it at 53.
    int Def = 53;
  };
  // Amounts are 20 and 30. Whole values take the cut share: 20 percent of 1234 is 246.8, so attack
  // becomes 97 + 246 = 343, and defence falls by 10 of 10.6 to 43. Taking 20 from the pace or the
  // range stops at 1 and 3.
  const Case cases[] = {
      {BuffAddAtkDef, &BaseHData::Atk, 117, 73},
      {BuffUpDef, &BaseHData::Atk, 97, 73},
      {BuffDownDef, &BaseHData::Atk, 97, 43},
      {BuffXinLinZhiHuo, &BaseHData::Atk, 116.4f, 68},
      {BuffUpAtk, &BaseHData::Atk, 116.4f},
      {BuffDownAtk, &BaseHData::Atk, 77.6f},
      {BuffUpHeroApAtk, &BaseHData::Atk, 117},
      {BuffUpHpAtk, &BaseHData::Atk, 343},
      {BuffDownAtkPer, &BaseHData::Atk, 77},
      {BuffBig, &BaseHData::Atk, 117},
      {BuffUpAp, &BaseHData::Ap, 73},
      {BuffUpMove, &BaseHData::Move, 23.3f},
      {BuffDownMove, &BaseHData::Move, 1},
      {BuffKongJu, &BaseHData::Move, 2},
      {BuffMeiHuo, &BaseHData::Move, 2},
      {BuffDownAtkRange, &BaseHData::AtkRange, 3},
      {BuffUpKuangRe, &BaseHData::AtkCd, 1 / 1.2f},
      {BuffUpJiXianGongSu, &BaseHData::AtkCd, 1 / 1.2f},
      {BuffDownAtkCd, &BaseHData::AtkCd, 1.2f},
      {BuffDownGongSu, &BaseHData::AtkCd, 1.2f},
  };
  for (const Case& c : cases) {
    Apply(unit, c.type, 5);
    Apply(unit, c.type, 5, 90, 90);  // never stacks
    EXPECT_NEAR(unit.totalHData.*c.value, c.total, 0.001) << NameOf(c.type);
    EXPECT_EQ(unit.totalHData.Def, c.Def) << NameOf(c.type);
    unit.effects->UndoAll();
  }
}

TEST_F(Effects, ControlIsRefusedByThoseWhoAreImmune) {
  struct Case {
    const char* who;
    // Takes the caster as well, because some refusals hang on a trait of the one who casts.
    void (*make)(StatusC& unit, StatusC& caster);
    std::vector<BuffType> refused;
  };
  const std::vector mental{BuffStun, BuffMaBi, BuffHeartControl, BuffMeiHuo, BuffKongJu};
  // Each list must keep the order of the loop below, since the vectors are compared element by
  // element. The plain soldier refuses nothing, which shows that the other refusals come from the
  // trait set.
  const Case cases[] = {
      {"soldier", [](StatusC&, StatusC&) {}, {}},
      {"undead", [](StatusC& u, StatusC&) { u.wanglingdanwei = true; }, mental},
      {"boss", [](StatusC& u, StatusC&) { u.isBoss = true; }, {BuffHeartControl}},
      {"machine",
       [](StatusC& u, StatusC&) { u.jixiedanwei = true; },
       {BuffStun, BuffMaBi, BuffHeartControl, BuffMeiHuo, BuffKongJu, BuffChanrao}},
      {"wall before a dragon slayer",
       [](StatusC& u, StatusC& c) { u.isBuild = c.tulongzhe = true; },
       {BuffSilence, BuffChanrao}},
      {"resistant", [](StatusC& u, StatusC&) { u.baseHData.ApDef = 100; }, mental},
      {"pierced", [](StatusC& u, StatusC& c) { u.baseHData.ApDef = 100, c.baseSkillAttr.mochuan = 1; }, {}},
      {"wanderer", [](StatusC& u, StatusC&) { u.xingzhe = 1; }, {BuffChanrao, BuffDownMove}},
      {"feared", [](StatusC& u, StatusC&) { u.isKongju = true; }, {BuffHeartControl, BuffMeiHuo}},
      {"charmed", [](StatusC& u, StatusC&) { u.isMeihuo = true; }, {BuffKongJu}},
  };
  for (const Case& c : cases) {
    StatusC& subject = Subject();
    StatusC& by = Dummy(kBlue, At(-5));
    std::vector<BuffType> refused;
    for (const BuffType type :
         {BuffStun, BuffMaBi, BuffHeartControl, BuffMeiHuo, BuffKongJu, BuffSilence, BuffChanrao, BuffDownMove}) {
      // Set anew for each type, because undoing the previous effect may clear a flag that was set
      // by hand, such as isKongju.
      c.make(subject, by);
      // Carries a changed base value, such as the ApDef of 100, into the totals before the effect
      // is tried.
      subject.CalculateStatus();
      subject.ApplyBuff(by, type, 2, 1);
      if (!subject.effects->Has(type)) refused.push_back(type);
      subject.effects->UndoAll();
    }
    EXPECT_EQ(refused, c.refused) << c.who;
  }
}

TEST_F(Effects, TimeIsCountedInTenthsAndStandsStillInAPause) {
  for (const auto& [seconds, checks] : {std::pair{0.f, 0}, {1, 10}, {2, 20}, {3, 31}, {5, 51}}) {
    Apply(unit, BuffStun, seconds);
    EXPECT_EQ(ChecksUntilEnd(BuffStun), checks) << seconds;
  }
  Apply(unit, BuffStun, 1);
  // If checks made in the pause counted, the stun of one second would be over after ten of these
  // twenty.
  Clock::SetScale(0);
  RunChecks(20);
  Clock::SetScale(1);
  RunFrames(59);
  EXPECT_TRUE(unit.stun);
  RunFrames();
  EXPECT_FALSE(unit.stun);
}

TEST_F(Effects, AppliedAgainEachKindKeepsItsOwnRule) {
  // After 20 of 31 checks each is applied again for one second. The stun starts over with its
  // longer time, 31; the slowing takes the new second, 10; the entangling ignores the newcomer and
  // runs out its remaining 11.
  for (const auto& [type, checks] : {std::pair{BuffStun, 31}, {BuffDownMove, 10}, {BuffChanrao, 11}}) {
    Apply(unit, type, 3, 1);
    RunChecks(20);
    Apply(unit, type, 1, 2);
    EXPECT_EQ(ChecksUntilEnd(type), checks) << NameOf(type);
  }
}

TEST_F(Effects, AShieldIsToppedUpAndEndsWhenUsedUp) {
  Apply(unit, BuffHuDun, 9, 100, 0);
  unit.ReduceHp(30);
  Apply(unit, BuffHuDun, 9, 50, 0);
  // 100 less 30 leaves 70, and the second shield adds its 50 to that.
  EXPECT_EQ(unit.huDunHp, 120);
  unit.ReduceHp(120);
  EXPECT_EQ(ChecksUntilEnd(BuffHuDun), 1);
}

TEST_F(Effects, PoisonMeltsTheShieldOfTheInvulnerableAndThenKills) {
  Apply(unit, BuffWuDi, 20);
  Apply(unit, BuffHuDun, 20, 25, 0);
  Apply(unit, BuffPoison, 3, 10);
  RunChecks(20);
  EXPECT_EQ(unit.huDunHp, 5);
  EXPECT_EQ(Lost(unit), 0);
  // Four bites of ten make forty: the shield took 25, and the other 15 reach the unit although it
  // is invulnerable.
  RunChecks(30);
  EXPECT_EQ(Lost(unit), 15);

  Apply(unit, BuffPoison, 3, 5000);
  Apply(unit, BuffHeartControl, 3);
  RunChecks(11);
  EXPECT_TRUE(unit.isDead);
  // The invulnerability had many seconds left and the control about two, so it is death that
  // clears the conditions.
  EXPECT_TRUE(UnitConditions(unit) == UnitConditions{});
}

TEST_F(Effects, TheCharmedWalkToTheCasterTheFearedAwayAndTheEntangledNowhere) {
  RunFrames();
  Apply(unit, BuffMeiHuo, 1);
  RunChecks(10);
  const float charmed = unit.Position().x;
  // Charm sets the pace to 2, so one second leads from 3 to about 1, towards the caster at -3.
  EXPECT_NEAR(charmed, 1, 0.5);
  Apply(unit, BuffKongJu, 1);
  RunChecks(10);
  EXPECT_GT(unit.Position().x, charmed + 0.8f);
  Apply(unit, BuffChanrao, 1);
  EXPECT_EQ(unit.myAgent->speed, 0);
}

TEST_F(Effects, AGiantGrowsInTwoStepsAndShrinksInTenths) {
  Apply(unit, BuffBig, 0.35f);
  // Growth multiplies by 1.1 and then by 1.2, which makes 1.32. After the time is up each check
  // takes off a tenth, and the last step from 1.02 stops at 1 instead of 0.92.
  for (const float size : {1.1f, 1.32f, 1.32f, 1.32f, 1.22f, 1.12f, 1.02f, 1.f}) {
    RunChecks(1);
    EXPECT_NEAR(unit.Owner().LocalScale().x, size, 0.001);
  }
  // A new growth begins from its own size.
  Apply(unit, BuffBig, 0.35f);
  // Five checks end in the middle of the shrinking, at 1.22. The next growth has to put the size
  // back to 1 first, or it would build on that.
  RunChecks(5);
  Apply(unit, BuffBig, 0.35f);
  EXPECT_EQ(unit.Owner().LocalScale(), Vec3(1));
  EXPECT_EQ(unit.baseSkillAttr.aoeAtkPercent, 50);
}

TEST_F(Effects, ATransformationLendsFigureSkillsValuesAndFlight) {
  const Rec<Creature> dragon = Tables().GetBaseCreatureDataByID(kBoneDragon);
  const Snapshot before(unit);
  Apply(unit, BuffBianShen, 9, kBoneDragon, 50);
  RunChecks(2);
  EXPECT_THAT(FigureOf(unit), testing::HasSubstr(dragon->Icon));
  EXPECT_LT(unit.GetSkeletonAnimator()->scaleX, 0);
  EXPECT_TRUE(unit.isfly && unit.wanglingdanwei);
  // The last amount is the percentage of the creature's attack that is added, here half of it.
  EXPECT_EQ(unit.totalHData.Atk, 97 + dragon->Atk / 2);
  EXPECT_FLOAT_EQ(unit.totalHData.AtkRange, dragon->Range * 0.01f);

  // The next one takes its place, and its aura is undone with it.
  scene.allLeftUnits[0]->myCamp = CampTeam::Renzu;
  Apply(unit, BuffBianShen, 2, kHumanGuard, 0);
  RunChecks(1);
  // After one check the dragon is wholly undone, while the guard has not yet taken hold.
  EXPECT_TRUE(Snapshot(unit) == before);
  RunChecks(15);
  EXPECT_GT(unit.baseSkillAttr.critAtkPercent, 0);
  EXPECT_GT(unit.skillWindow->skill[0].skillId, 0);
  RunChecks(10);
  EXPECT_TRUE(Snapshot(unit) == before);
}

TEST_F(Effects, ATransformationTakesItsSkillsOutOfEveryBondAndLeavesWhatWasLearntMeanwhile) {
  std::vector<SkillGroup> bonds{{.ID = 1, .DoSkill = 601, .SkillNum = 2, .SkillChild = "101+102"},
                                {.ID = 2, .DoSkill = 602, .SkillNum = 2, .SkillChild = "101+103"}};
  Tables().TakeTable("SkillGroup", WriteJson(bonds));
  // With 103 learnt beforehand, the lent 101 completes the second bond. Undoing must leave 103
  // alone in that bond, no bond in use, and the factor of 111, learnt during the transformation,
  // in force.
  Tables().GetBaseCreatureDataByID(kBoneDragon)->Skill = "101+1";
  SkillWindowC& book = *unit.skillWindow;
  book.AddOrUpdatePlayerSkill("103+1", false);
  Apply(unit, BuffBianShen, 9, kBoneDragon);
  RunChecks(3);
  book.AddOrUpdatePlayerSkill("111+1", false);
  unit.effects->UndoAll();
  EXPECT_THAT(book.fetterShowDict.at(2), testing::ElementsAre(103));
  EXPECT_THAT(book.oldUseFetterList, testing::IsEmpty());
  EXPECT_EQ(unit.baseSkillAttr.critAtkPercent, Tables().GetSkillsLvid(111, 1)->SkillFactor);
}

TEST_F(Effects, AUnitWearsOneForeignFigureAtATime) {
  const Snapshot before(unit);
  for (const auto& [first, second] : {std::pair{BuffBianShen, BuffBianYang}, {BuffBianYang, BuffBianShen}}) {
    // Nine seconds would outlast the rest of the round, so the first effect can only have gone
    // because the second took its place.
    Apply(unit, first, 9, kBoneDragon);
    RunChecks(3);
    Apply(unit, second, 1, kBoneDragon);
    RunChecks(3);
    EXPECT_FALSE(unit.effects->Has(first));
    EXPECT_EQ(unit.isfly, second == BuffBianShen);
    EXPECT_EQ(Contains(FigureOf(unit), "Sheep"), second == BuffBianYang);
    // The unit's own hidden figure and the one lent now; a third would be left over from the first
    // effect.
    EXPECT_EQ(Snapshot(unit).figures, 2u);
    RunChecks(10);
    EXPECT_TRUE(Snapshot(unit) == before);
  }
}

TEST_F(Effects, ASheepDiesAsASheepAndACreatureAsItself) {
  Apply(unit, BuffBianYang, 9);
  StatusC& other = Subject();
  const std::string own = FigureOf(other);
  Apply(other, BuffBianShen, 9, kBoneDragon);
  RunChecks(3);
  unit.Death();
  other.Death();
  RunChecks(3);
  EXPECT_THAT(FigureOf(unit), testing::HasSubstr("Sheep"));
  EXPECT_EQ(FigureOf(other), own);
  EXPECT_EQ(other.animator->CurrentClip(), unit.animator->CurrentClip());
  EXPECT_EQ(other.myAniType, AniStatus::die);
}

TEST_F(Effects, ALentRebirthIsUsedUpOrTakenOffByTheReset) {
  Tables().GetBaseCreatureDataByID(kBoneDragon)->Skill = "538+1";
  StatusC& other = Subject();
  for (StatusC* each : {&unit, &other}) Apply(*each, BuffBianShen, 9, kBoneDragon);
  RunChecks(3);
  unit.Death();
  other.Death();
  RunChecks(5);
  // Five checks after death the rebirth is still to come. This unit is reset before it, while the
  // other one is left to rise by itself.
  FightScene::ResetAfterFight(other);
  RunChecks(15);
  EXPECT_FALSE(unit.isDead);
  EXPECT_GT(unit.curHp, 500);
  for (StatusC* each : {&unit, &other}) {
    // Would bring the rebirth back if the lent skill were still in the book.
    each->skillWindow->ReapplyPassiveEffects();
    EXPECT_EQ(each->baseSkillAttr.chongsheng, 0);
    EXPECT_TRUE(each->skillWindow->mySkillDict.empty());
  }
}

TEST_F(Effects, NoTransformationWithoutARowOrForOneWhoDiesFirst) {
  expectsProblems = true;
  const Ref<AniToEvent> own = unit.model;
  Apply(unit, BuffBianShen, 9, 4711);
  EXPECT_TRUE(log.Has("4711"));
  Apply(unit, BuffBianShen, 9, kBoneDragon);
  unit.Death();
  // Looks after each check, so a figure that changed only for a moment would show as well.
  for (int i = 0; i < 5; ++i) {
    RunChecks(1);
    EXPECT_EQ(unit.model, own);
  }
  // The one problem is the missing row 4711; the transformation cut short by death must log
  // nothing.
  EXPECT_EQ(log.Problems().size(), 1u);
}

}  // namespace
}  // namespace ember
