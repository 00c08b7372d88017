// Chests and pickups, the rarer ways of shots, and the pictures of a fight.
#include "engine/draw/floating_texts.h"
#include "engine/object/scene.h"
#include "engine/sound/sound.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "game/combat/look/vfx.h"
#include "game/combat/pickups/add_item.h"
#include "game/combat/pickups/chest_reward.h"
#include "game/combat/pickups/drop_item.h"
#include "game/combat/shots/bullet_billboard.h"
#include "game/combat/shots/bullet_status.h"
#include "game/framework/atlas_controller.h"
#include "tests/game/combat/army.h"
#include "tests/game/combat/fight_fixture.h"
#include "tests/game/combat/fight_view.h"
#include "tests/game/support/tables.h"

namespace ember {
namespace {

using testing::AllOf;
using testing::AnyOf;
using testing::Ge;
using testing::Le;

// The hero begins at -5, out of reach of a chest at 0 or further right, so a test decides when one
// opens, either by moving him or by calling CleanOpenChest itself.
class Chests : public FightTest {
 protected:
  // The hero is a member with an initializer, so he is made before this body runs, that is, before
  // the tables and the player are loaded. The atlases are waited for before the prefab and the
  // canvas are made.
  Chests() {
    LoadTablesAndPlayer();
    RunUntil([] { return Atlases().HasLoaded(); });
    Instantiate("Prefabs/UI/FloatingTexts");
    // What a chest throws hangs below this canvas, so its children are the rewards still on their
    // way.
    scene.UIPlaceObj = MakeCanvas("Floating", 0);
  }

  // The rewards are set once the prefab is built but before another frame runs, so the chest has
  // its own string by the time somebody can open it.
  static ChestReward& Chest(Vec3 place, std::string rewards) {
    ChestReward& chest = *Instantiate("Prefabs/Event/TreasureBox", {.position = place})->Get<ChestReward>();
    chest.rewardStr = std::move(rewards);
    return chest;
  }

  StatusC& hero = Still(Hero(kBlue, At(-5)));
};

TEST_F(Chests, OpenOnceAndOnlyForTheHero) {
  ChestReward& chest = Chest(At(0), "1:0:10");
  // A unit of the hero's own side stands right on the chest and must not open it.
  Dummy(kBlue, At(0));
  RunFrames(3);
  EXPECT_FALSE(chest.isOpen);

  hero.Owner().SetPosition(At(-1));
  RunFrames(3);
  const int thrown = scene.UIPlaceObj->ChildCount();
  EXPECT_THAT(thrown, AnyOf(3, 4));
  hero.Owner().SetPosition(At(-8));
  // The chest is open already, so this second call must throw nothing. Otherwise the gold below
  // would come to more than 10 for each reward counted before it.
  chest.CleanOpenChest(hero.Owner());
  RunSeconds(3);
  EXPECT_EQ(scene.gold, 10 * thrown);
  EXPECT_EQ(scene.UIPlaceObj->ChildCount(), 0);
  EXPECT_FALSE(FindComponent<AddItemC>());
}

TEST_F(Chests, PayOutEveryKindAtTheEndOfALevel) {
  // This adds 200 percent to coins and crystals. 30 coins become 90, and the bounds of 72 and 108
  // lie 20 percent to either side. The factors 3 and 4 are the fewest and the most rewards one
  // chest throws.
  hero.baseSkillAttr.jingjixue = 200;
  for (const char* rewards : {"1:12:30", "1:11:2", "1:4:1", "1:1:1", "", "0"}) {
    Chest(At(10), rewards).CleanOpenChest(hero.Owner());
  }
  RunSeconds(1);
  AddItemC::TakeAll();  // as the win does, while they still fade
  EXPECT_THAT(scene.Run().outCoin, AllOf(Ge(3 * 72), Le(4 * 108)));
  EXPECT_THAT(scene.Run().outCrystal, AllOf(Ge(3 * 3), Le(4 * 6)));
  EXPECT_THAT(scene.Run().outTroopRewardList.size(), AnyOf(3, 4));
  EXPECT_THAT(scene.Run().outEquipDataList.size(), AnyOf(3, 4));
}

TEST_F(Chests, EquipmentWaitsOnTheGroundWhileTheBagIsFull) {
  // Leaves exactly one free place, since what was won in this run and what the player owns already
  // count together against the limit.
  scene.Run().outEquipDataList.resize(kBagLimit - 1 - Player().ReturePlayerItemList().size());
  const size_t before = scene.Run().outEquipDataList.size();
  Chest(At(10), "1:1:1").CleanOpenChest(hero.Owner());
  RunSeconds(1);
  EXPECT_EQ(scene.Run().outEquipDataList.size(), before + 1);
  EXPECT_EQ(FloatingTexts::Main()->Shown().back().text, "装备已满");

  // Takes the hero far away for three seconds. What found no place must still lie there
  // afterwards: the 3 or 4 thrown less the one that went in.
  hero.Owner().SetPosition(At(-15));
  RunSeconds(3);
  const auto lying = FindComponents<AddItemC>();
  ASSERT_THAT(lying.size(), AnyOf(2, 3));
  scene.Run().outEquipDataList.clear();
  // The factor of 0 takes out the height, so the hero stands on the ground below the reward. With
  // the list emptied there is room again, and coming near is enough to pick it up.
  hero.Owner().SetPosition(lying[0]->Owner().Position() * Vec3(1, 0, 1));
  RunFrames(3);
  EXPECT_FALSE(scene.Run().outEquipDataList.empty());
}

// The weights are 1, 0 and 2. With one share more for the first they are 2, 0 and 2, so half of
// 4000 draws, 2000, fall to it; without that share it would be about 1333. The tolerance of 150 is
// more than four standard deviations.
TEST(RewardDraw, GivesTheFirstEntryOneShareMore) {
  std::array<int, 3> drawn{};
  // The amounts 0, 1 and 2 are chosen to serve as the index of the entry drawn.
  for (int i = 0; i < 4000; ++i) ++drawn[CalResultReward("1:12:0|0:12:1|2:12:2")->amount];
  EXPECT_NEAR(drawn[0], 2000, 150);
  EXPECT_EQ(drawn[1], 0);
  EXPECT_ANY_THROW(CalResultReward("1:12"));
}

class Shots : public FightTest {
 protected:
  // Builds a shot that passes through units, with the given components added, and sends it to the
  // right from above the origin. The Ref it returns turns false once the shot is gone, which is
  // how the tests see its end.
  Ref<BulletStatusC> Shoot(const std::string& components) {
    AddTemplates(
        "<prefab name='Odd' layer='Shot'><BulletStatusC canThrough='true'/><Collider trigger='true' body='true'/>" +
        components + "</prefab>");
    const Ref<BulletStatusC> shot = MakeShot(FindTemplate("Odd"), At(0) + kUp, kRight);
    shot->Setting(attacker, {});
    return shot;
  }

  StatusC& attacker = Dummy(kRed, At(-1, 1));
};

TEST_F(Shots, ADelayedOneWaitsFliesAndBreaksAtAWall) {
  StatusC& before = Dummy(kBlue, At(4));
  StatusC& behind = Dummy(kBlue, At(10));
  AddTemplates("<prefab name='Dam' tag='Wall' layer='Wall' place='7 1 0'><Collider form='box'/></prefab>");
  Instantiate("Dam");
  const Ref<BulletStatusC> shot = Shoot("<DelayBulletMove/>");
  // The shot still has to be at its start after 0.9 seconds. In the 0.6 that follow it sets off,
  // goes through the unit at 4 and ends at the wall at 7, so the unit at 10 is spared.
  RunSeconds(0.9f);
  EXPECT_EQ(shot->Owner().Position().x, 0);
  RunSeconds(0.6f);
  EXPECT_FALSE(shot);
  EXPECT_GT(Lost(before), 0);
  EXPECT_EQ(Lost(behind), 0);
}

TEST_F(Shots, ATiedOneGoesAlongAndItsChildStrikesForTheAttacker) {
  StatusC& enemy = Dummy(kBlue, At(5, 1));
  // Only the outer shot is given an attacker by Setting. The child has to get him through its
  // master, which is its parent, or its strike would have nobody behind it.
  const Ref<BulletStatusC> shot = Shoot(
      "<BulletSetParentC/><object layer='Shot' place='0 0 3'><BulletStatusC canThrough='true'/>"
      "<BulletChildGetDamageC master='..'/><Collider trigger='true' body='true'/></object>");
  RunFrames(2);
  // The child sits 3 ahead of the shot. The attacker's step of 2 to the right has to take both
  // along to bring it to the enemy at 5.
  attacker.Owner().SetPosition(At(1, 1));
  RunFrames(2);
  EXPECT_EQ(Lost(enemy), 100);
  RunSeconds(1);
  EXPECT_FALSE(shot);
}

// The numbers fit sixteen cells in rows of four, each shown for three frames. After 16 frames five
// cells are done and the sixth shows, the second of the second row, with its corner at a quarter
// both ways. The last cell ends with frame 48.
TEST_F(Shots, ASheetPlaysRowByRowAndThenHides) {
  AddTemplates(
      "<prefab name='Sheet'><BulletBillboard animMode='SpriteSheet' sheetTexture='fx_glow' playMode='Once' "
      "frameRate='21'/></prefab>");
  const Ref<Object> sheet = Instantiate("Sheet");
  RunFrames(16);
  EXPECT_EQ(sheet->Get<BulletBillboard>()->Frame().min, Vec2(0.25f, 0.25f));
  RunFrames(31);
  EXPECT_TRUE(sheet->IsActive());
  RunFrames();
  EXPECT_FALSE(sheet->IsActive());
}

using Pictures = FightTest;

TEST_F(Pictures, EveryTimedEffectHasOneAndAllOfThemBuild) {
  for (int type = 1; type < kBuffTypeCount; ++type) {
    if (static_cast<BuffType>(type) == BuffType::BuffFuhuo) continue;  // leaves no record to show
    // A buff type added to the enum without a picture of its own fails here, and the message gives
    // its number.
    EXPECT_TRUE(GetSkillPerfab(NameOf(static_cast<BuffType>(type)))) << type;
  }
  for (const Template source : AllTemplates()) {
    if (PathOf(source).starts_with("Prefabs/")) CheckTemplate(source);
  }
}

TEST_F(Pictures, ANewTextEndsThoseThatItWouldCoverAndFadesOnGameTime) {
  FloatingTexts& texts = *Instantiate("Prefabs/UI/FloatingTexts")->Get<FloatingTexts>();
  texts.Add({"covered", At(0)});
  texts.Add({"beside", At(3)});
  // Lies only 0.2 from the first text and so ends it, while the one at 3 is far enough away to
  // stay.
  texts.Add({"new", At(0.2f)});
  ASSERT_EQ(texts.Shown().size(), 2);
  EXPECT_EQ(texts.Shown().front().text, "beside");
  // At half speed, 1.5 lifetimes of running are 0.75 of game time, so both texts still show. One
  // lifetime more makes it 1.25, and they are gone.
  Clock::SetScale(0.5f);
  RunSeconds(1.5f * texts.lifetime);
  EXPECT_EQ(texts.Shown().size(), 2);
  RunSeconds(texts.lifetime);
  EXPECT_TRUE(texts.Shown().empty());
}

TEST_F(Pictures, ASmallTextGivesWayToALargeOne) {
  FloatingTexts& texts = *Instantiate("Prefabs/UI/FloatingTexts")->Get<FloatingTexts>();
  texts.Add({.text = "large", .scale = 1.5f});
  // The newer text loses here, unlike in the test above, because the one already there is larger.
  texts.Add({.text = "small"});
  ASSERT_EQ(texts.Shown().size(), 1);
  EXPECT_EQ(texts.Shown().front().text, "large");
}

TEST_F(Pictures, TextsThatBeginOnEachOtherDoNotBothStay) {
  FloatingTexts& texts = *Instantiate("Prefabs/UI/FloatingTexts")->Get<FloatingTexts>();
  // The two differ only in where they would go from the same start. That they would part later
  // must not save both.
  texts.Add({"left", At(0), {-2, 0}});
  texts.Add({"right", At(0), {2, 0}});
  EXPECT_EQ(texts.Shown().size(), 1);
}

TEST_F(Pictures, AWatchedFightIsHeard) {
  Hero(kBlue, At(0), "116+1");
  Dummy(kRed, At(1));
  DressField();
  scene.Begin();
  EXPECT_TRUE(RunUntil([] { return HeardVolume("hit_blade").has_value(); }));
  EXPECT_TRUE(RunUntil([] { return HeardVolume("cast_thunder").has_value(); }));
}

// Plays the same fight twice, first unseen and then with everything shown. The reports must match
// to the letter, so a picture that alters anything the fight depends on shows up as a difference.
TEST_F(Pictures, DoNotChangeTheFight) {
  const auto report = [](bool isSeen) {
    FightScene& field = BeginFight("1001*4,1002*3,101,102", "5004*3,6001*4,103,104", 3, isSeen);
    if (isSeen) DressField();
    return FightReport(field, FightToEnd(field, 20));
  };
  const std::string unseen = report(false);
  EXPECT_EQ(report(true), unseen);
}

TEST_F(FightTest, ADropThrowsWhatMustBeGivenAndGoes) {
  AddTemplates(
      "<prefab name='Drop'><DropItemC itemDropSetting='Prefabs/Event/Pickup:100 Prefabs/Event/Pickup:-1'/></prefab>");
  const Ref<DropItemC> drop = Instantiate("Drop")->Get<DropItemC>();
  // Of the two entries in the setting just one throws something, and the 5 does not multiply it.
  // The amount is kept as text, so its leading zeros reach the popup.
  drop->StartReward("1:0:007", 5, true);
  ASSERT_EQ(FindComponents<AddItemC>().size(), 1);
  EXPECT_EQ(FindComponent<AddItemC>()->textPopup, "+007");
  RunSeconds(2.1f);
  EXPECT_FALSE(drop);
}

}  // namespace
}  // namespace ember
