// The hero by hand, his followers, and his experience.
#include "engine/input/event.h"
#include "engine/input/input.h"
#include "engine/object/scene.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/touch_button.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/ai_set.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/hero/hero_exp.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "tests/game/combat/fight_fixture.h"

namespace ember {
namespace {

constexpr const char* kThunder = "116+1";  // aimed at the ground
constexpr const char* kFireball = "131+1";

// ExampleActor is given its parts by the names in its attributes, and the tests look up Soldier,
// SkillMask1, Time and others by name, so a renamed box breaks both. The pointer positions in the
// tests also rely on Stick, Drop and Recall being 200 wide in their corners.
constexpr const char* kControls = R"(
<prefab name="Controls">
  <ExampleActor skillButtons="Skills" inputMove="Stick" skillMarker="SkillMarker" troopMarker="TroopMarker" dirMarker="DirMarker"
                troopsButtons="Troops" troopCanceller="Recall"/>
  <use part="HeroMarkers"/>
  <canvas>
    <box name="Stick" size="200 200" anchor="bottom left" color="000000"><TouchButton aimRadius="100"/></box>
    <box name="Drop" size="200 200" anchor="top left"/>
    <box name="Recall" size="200 200" anchor="top right"/>
    <box name="Troops" anchor="bottom right">
      <box name="FirstGroup"><box><image name="Soldier" size="80 80" color="000000" hits="true"><TouchButton image="Soldier"/></image></box></box>
      <box name="SecondGroup"><box><box><TouchButton/></box></box></box>
    </box>
    <box name="Skills" size="* *">
      <box name="First" size="100 100"><box name="SkillMask1" size="100 100"><box size="100 100" color="000000">
        <TouchButton aimRadius="400" label="Time" mask="Shade" cancelZone="Drop"/>
        <image name="Shade" color="000000"/><text name="Time"/>
      </box></box></box>
      <box name="Second" pos="200 0"><box><box><TouchButton/></box></box></box>
    </box>
  </canvas>
</prefab>)";

// Runs a frame after the event, so the controls have dealt with it before the test goes on.
void Hand(EventKind kind, Key key) {
  Feed({.kind = kind, .key = key});
  RunFrames();
}
void Hand(EventKind kind, Vec2 position) {
  Feed({.kind = kind, .position = position});
  RunFrames();
}
void Press(Key key) { Hand(EventKind::KeyDown, key); }
void Release(Key key) { Hand(EventKind::KeyUp, key); }

// Half of 1920 by 1080. AimAt counts its offsets from here, and the first skill button lies here
// too, so a pointer pressed at this point takes hold of it.
const Vec2 kMiddle(960, 540);

class ByHand : public FightTest, EventListener {
 protected:
  // Gives a hero who casts by the test's input alone. The controls exist before him, because
  // InitPlayerMobile ties his skills to them, and the pointer is brought to the middle last, so
  // that each aim starts from a known point.
  StatusC& SteeredHero(std::string skills = "") {
    AddTemplates(kControls);
    Service<IUIModuleSystem>().RegisterEvent(UINotifEnum::SHOW_GAME_FIGHT_ZI_DONG_BTN, *this);
    scene.exActor = controls = Instantiate("Controls")->Get<ExampleActor>();
    StatusC& hero = Hero(kBlue, At(-14), std::move(skills));
    hero.AutoReleaseSkill = false;
    hero.skillWindow->InitPlayerMobile(controls);
    Hand(EventKind::PointerMove, kMiddle);
    return hero;
  }

  // As on a map where nobody is listed and the hero waits for orders.
  void StartRealTime() {
    RunFrames();
    scene.isGameStart = true;
  }

  // The aim begins at the origin, which the camera looks at.
  static void AimAt(Vec3 place) {
    // The 400 is the aimRadius of the first skill button. An x to the right counts half: At(6, 3)
    // moves the pointer equally far right and up, while At(-2.5f, 4) keeps its proportions.
    Hand(EventKind::PointerMove,
         kMiddle + Vec2(place.x / (place.x > 0 ? 2 : 1), place.z) * (400 / SkillAim::kCastRange));
    RunSeconds(1);
  }

  StatusC& Follower(Vec3 place) {
    // Made with the first follower and shared by the later ones of the same test.
    if (scene.TeamTranList.empty()) {
      scene.TeamTranList.push_back(Object::Make("Group", scene.playerAttackC->armyParentTrans));
    }
    StatusC& unit = Swordsman(kBlue, place);
    // Of these two components just AIfriendC stays enabled; it is the one that follows the hero
    // and takes orders.
    unit.Owner().Get<AIsetC>()->SetEnabled(false);
    unit.Owner().Get<AIfriendC>()->SetEnabled(true);
    unit.Owner().Get<AIfriendC>()->searchEnemyRange = 8;
    return unit;
  }

  Ref<ExampleActor> controls;
  int autoMoveNotices = 0;

 private:
  void NotificationHandler(const UINotification&) override { ++autoMoveNotices; }
};

TEST_F(ByHand, ArrowsTakeOverFromAutoMoveOnceTheFightRuns) {
  StatusC& hero = SteeredHero();
  scene.isPlayerAiMove = true;
  Press(Key::Up);
  RunSeconds(1);
  // The key is already held, but before isGameStart it moves nobody.
  EXPECT_EQ(hero.Position(), At(-14));

  scene.isGameStart = true;
  RunSeconds(1);
  // Speed is 3 in kNearValues, so one second upwards ends near z 3. Steering also turns auto move
  // off, stores that in the preferences and sends a single notice.
  EXPECT_NEAR(hero.Position().z, 3, 0.1);
  EXPECT_EQ(hero.myAniType, AniStatus::move);
  EXPECT_FALSE(scene.isPlayerAiMove);
  EXPECT_EQ(Preferences::GetInt("isPlayerAiMove", 1), 0);
  EXPECT_EQ(autoMoveNotices, 1);

  Release(Key::Up);
  Press(Key::Left);
  // Ten seconds at speed 3 would take him from -14 to -44, so ending at exactly -29 shows that the
  // edge of the field holds him.
  RunSeconds(10);
  Release(Key::Left);
  RunSeconds(0.6f);
  EXPECT_EQ(hero.Position().x, -29);
  EXPECT_EQ(hero.myAniType, AniStatus::idle);
}

TEST_F(ByHand, AMarchingHeroGoesWhereHeIsSteered) {
  StatusC& hero = SteeredHero();
  // Far away and passive, it keeps the right side from being empty, so the fight stays open.
  Dummy(kRed, At(28));
  scene.Begin();
  RunSeconds(1);
  for (const bool autoMove : {false, true}) {
    scene.isPlayerAiMove = autoMove;
    const float from = hero.Position().x;
    Press(Key::Left);
    RunSeconds(2);
    // Two seconds at speed 3 are 6 units to the left, whether auto move was on or off.
    EXPECT_NEAR(hero.Position().x, from - 6, 0.7) << autoMove;
    Release(Key::Left);
    RunSeconds(1);
  }
}

TEST_F(ByHand, TheStickSteersToo) {
  StatusC& hero = SteeredHero();
  StartRealTime();
  Hand(EventKind::PointerDown, Vec2(100, 100));
  Hand(EventKind::PointerMove, Vec2(150, 100));
  RunSeconds(1);
  // The stick is pulled 50 of its aimRadius of 100, which gives half the speed: 1.5 units in a
  // second, from -14 to -12.5.
  EXPECT_NEAR(hero.Position().x, -12.5, 0.1);
}

TEST_F(ByHand, ACastSlowsTheGameLandsWhereItWasAimedAndCoolsDown) {
  StatusC& hero = SteeredHero(kThunder);
  StatusC& aimedAt = Dummy(kRed, At(6, 3));
  StatusC& spared = Dummy(kRed, At(0));
  StartRealTime();
  // Differs from 1, so that the check after the cast can tell whether the earlier speed came back
  // or merely the normal one.
  Clock::SetScale(2);
  Release(Key::Digit2);
  // FindObject passes over hidden objects unless told otherwise, so this means that a hero with
  // one skill shows no second button.
  EXPECT_FALSE(FindObject("Second"));

  Press(Key::Digit1);
  AimAt(At(6, 3));
  // Aiming sets 0.2 outright; it is not a share of the 2 set before.
  EXPECT_EQ(Clock::Scale(), 0.2f);
  EXPECT_TRUE(aimedAt.ChooseRed->IsActive());
  EXPECT_FALSE(spared.ChooseRed->IsActive());
  Release(Key::Digit1);
  EXPECT_EQ(Clock::Scale(), 2);
  EXPECT_FALSE(aimedAt.ChooseRed->IsActive() || FindObject("SkillMarker"));
  const int whole = hero.skillWindow->skill[0].coolDown;
  EXPECT_EQ(hero.skillWindow->skillCdList[0], whole);

  RunSeconds(0.5f);
  EXPECT_GT(Lost(aimedAt), 0);
  EXPECT_EQ(Lost(spared), 0);
  // At scale 2 half a second takes a whole second off the cooldown. For the same reason whole / 2
  // seconds are enough to empty the label further down.
  EXPECT_EQ(FindObject("Time")->Get<Label>()->Text(), std::to_string(whole - 1));
  // During the cooldown the key begins no aim, so the speed must stay at 2.
  Press(Key::Digit1);
  Release(Key::Digit1);
  EXPECT_EQ(Clock::Scale(), 2);
  RunSeconds(whole / 2.f);
  EXPECT_EQ(FindObject("Time")->Get<Label>()->Text(), "");
}

TEST_F(ByHand, TheNextCastCanBeAimedWhileHeStillCasts) {
  SteeredHero(kThunder).shuaixin = 100;  // without a cooldown
  StatusC& aimedAt = Dummy(kRed, At(6, 3));
  StartRealTime();
  Press(Key::Digit1);
  Release(Key::Digit1);
  Hand(EventKind::PointerDown, kMiddle);
  AimAt(At(6, 3));
  // Let go at the pointer's present place, so that the release does not shift the aim.
  Feed({.kind = EventKind::PointerUp, .position = Input::PointerPosition()});
  RunSeconds(1);
  EXPECT_GT(Lost(aimedAt), 0);
}

TEST_F(ByHand, ATapOnTheKeyOfAnotherSkillEndsNoAim) {
  SteeredHero(kThunder);
  const StatusC& enemy = Dummy(kRed, At(0));
  StartRealTime();
  Press(Key::Digit1);
  Press(Key::Digit2);
  Release(Key::Digit2);
  // Skill 0 is still being aimed after the other key is up. The pointer has not left kMiddle, so
  // the cast lands at the origin, on the enemy.
  EXPECT_TRUE(controls->IsManualSkillTargeting(0));
  Release(Key::Digit1);
  RunSeconds(1);
  EXPECT_GT(Lost(enemy), 0);
}

TEST_F(ByHand, WhereAGroupWillGoIsShownWhileHeStillCasts) {
  SteeredHero(kThunder);
  Follower(At(-15));
  StartRealTime();
  Press(Key::Digit1);
  Release(Key::Digit1);
  Hand(EventKind::PointerDown, FindObject("Soldier")->Get<Rect>()->BoxOnCanvas().Center());
  EXPECT_TRUE(FindObject("TroopMarker"));
}

TEST_F(ByHand, TimeIsNotTurnedBackWhileABossFightsNorAfterTheEnd) {
  SteeredHero("569+1");
  StartRealTime();
  // The case that is allowed comes last, because floorsBack adds up over the loop. TimeBackGo
  // subtracts its argument, so a count of 1 stands for a call with -1.
  for (const auto& [boss, isOver] : {std::pair(6204, false), {0, true}, {0, false}}) {
    scene.nowbossid = boss;
    scene.isGameOver = isOver;
    Press(Key::Digit1);
    Release(Key::Digit1);
    RunSeconds(1);
    EXPECT_EQ(scene.floorsBack, boss == 0 && !isOver ? 1 : 0);
  }
}

TEST_F(ByHand, TheFireballGoesToTheUnitUnderTheMarker) {
  SteeredHero(kFireball);
  StatusC& nearer = Dummy(kRed, At(-6, -4));
  StatusC& aimedAt = Dummy(kRed, At(-2, 4));
  StartRealTime();
  Press(Key::Digit1);
  // Half a unit beside aimedAt, which still gets the fireball. From the hero at -14 it is about
  // 12.6 away and the other enemy 8.9, so a choice by distance from him would strike the wrong
  // one.
  AimAt(At(-2.5f, 4));
  Release(Key::Digit1);
  RunSeconds(2);
  EXPECT_GT(Lost(aimedAt), 0);
  EXPECT_EQ(Lost(nearer), 0);
}

TEST_F(ByHand, AStunWhileAimingEndsItWithoutCastOrCooldown) {
  StatusC& hero = SteeredHero(kThunder);
  StatusC& enemy = Dummy(kRed, At(0));
  StartRealTime();
  Press(Key::Digit1);
  hero.ApplyBuff(enemy, BuffType::BuffStun, 1, 0);
  RunFrames();
  EXPECT_EQ(Clock::Scale(), 1);
  // The stun of 1 second runs out while the key is still down, so letting go afterwards must not
  // cast either.
  RunSeconds(2);
  Release(Key::Digit1);
  RunSeconds(1);
  EXPECT_EQ(Lost(enemy), 0);
  EXPECT_EQ(controls->Cooldown(0), 0);
}

TEST_F(ByHand, NothingIsCastOrSentOutWhenTheWindowLosesTheFocus) {
  SteeredHero(kThunder);
  const StatusC& follower = Follower(At(-15));
  StartRealTime();
  // The three ways to begin something: a skill's key, its button, and the key of a group.
  for (const InputEvent& press : {InputEvent{.kind = EventKind::KeyDown, .key = Key::Digit1},
                                  {.kind = EventKind::PointerDown, .position = kMiddle},
                                  {.kind = EventKind::KeyDown, .key = Key::Digit7}}) {
    Feed(press);
    RunFrames();
    // Covers both speeds: 0.2 while a skill is aimed and 0 while a group is placed.
    EXPECT_LT(Clock::Scale(), 1);
    if (press.kind == EventKind::KeyDown) Feed({.kind = EventKind::KeyUp, .key = press.key});  // as a window does
    // No frame runs between the key's release and this call, so the controls meet both at once and
    // must not take the release for a cast.
    ReleaseAllInput();
    RunFrames();
    EXPECT_EQ(Clock::Scale(), 1);
    EXPECT_EQ(controls->Cooldown(0), 0);
    EXPECT_FALSE(follower.Owner().Get<AIfriendC>()->isInControll);
  }
}

TEST_F(ByHand, APausedGameStaysPaused) {
  SteeredHero(kThunder);
  Follower(At(-15));
  StartRealTime();
  Press(Key::Digit1);
  // The aim began at scale 1. Giving that speed back when its key is let go would wake the paused
  // game.
  Clock::SetScale(0);
  for (const Key key : {Key::Digit7, Key::Digit1}) {
    Press(key);
    Release(key);
    EXPECT_EQ(Clock::Scale(), 0);
  }
}

TEST_F(ByHand, ControlsThatAreHiddenGiveTheSpeedBack) {
  SteeredHero(kThunder);
  Follower(At(-15));
  StartRealTime();
  for (const Key key : {Key::Digit1, Key::Digit7}) {
    Press(key);
    EXPECT_LT(Clock::Scale(), 1);
    // The key is let go while the controls are hidden, so hiding them has to give the speed back.
    controls->Owner().SetActive(false);
    Release(key);
    EXPECT_EQ(Clock::Scale(), 1);
    controls->Owner().SetActive(true);
  }
}

TEST_F(ByHand, AWallStopsHimAndHeSlidesAlongItUnlessHeFlies) {
  StatusC& hero = SteeredHero();
  AddTemplates("<prefab name='Wall' layer='11'><Collider form='box' size='1 4 60'/></prefab>");
  Instantiate("Wall", {.position = At(-12)});
  StartRealTime();
  Press(Key::Right);
  RunSeconds(2);
  // The wall is 1 wide, so its near side is at x -12.5, and he stops half a unit before it.
  EXPECT_NEAR(hero.Position().x, -13, 0.1);
  const float z = hero.Position().z;
  // Right is still held, so he pushes diagonally. The upward part of speed 3 is about 2.1, hence
  // more than 1.5 in a second, while x stays put.
  Press(Key::Up);
  RunSeconds(1);
  EXPECT_NEAR(hero.Position().x, -13, 0.1);
  EXPECT_GT(hero.Position().z, z + 1.5);
  hero.isfly = true;
  RunSeconds(1);
  EXPECT_GT(hero.Position().x, -12);
}

TEST_F(ByHand, AGroupIsSentWhereItsButtonIsDragged) {
  SteeredHero();
  StatusC& follower = Follower(At(-15));
  StartRealTime();
  const Vec2 button = FindObject("Soldier")->Get<Rect>()->BoxOnCanvas().Center();
  Hand(EventKind::PointerDown, button);
  EXPECT_EQ(Clock::Scale(), 0);
  // A drag of 75 upwards sends the group 5 units up from the hero at -14.
  Hand(EventKind::PointerMove, button + Vec2(0, 75));
  Hand(EventKind::PointerUp, button + Vec2(0, 75));
  RunSeconds(5);
  EXPECT_LT(PlanarDistance(follower.Position(), At(-14, 5)), 1.1);
}

TEST_F(ByHand, AtACastleUnitsComeFirstOnceABuildingHasFallen) {
  StatusC& hero = SteeredHero();
  StatusC& follower = Follower(At(-14, 1));
  StatusC& wall = Dummy(kRed, At(-13));
  wall.isBuild = true;
  StatusC& guard = Dummy(kRed, At(-9));
  scene.isAtkCastle = true;
  StartRealTime();
  // The wall is nearer to both of them than the guard and is chosen first. Once
  // canAtkInCastleEnemy has gone up, the guard is preferred in spite of the distance.
  for (const StatusC* wanted : {&wall, &guard}) {
    RunFrames(3);
    EXPECT_EQ(hero.myTarget.Get(), wanted);
    EXPECT_EQ(follower.myTarget.Get(), wanted);
    ++scene.canAtkInCastleEnemy;
  }
}

TEST_F(ByHand, OnlyGroupsWithSoldiersHaveAButton) {
  SteeredHero();
  const std::array icons{FindSprite("Fight[foot]")};
  // One icon for two groups leaves the second without a button.
  controls->ShowTroopGroups(icons);
  EXPECT_EQ(FindObject("Soldier")->Get<Image>()->GetSprite(), icons[0]);
  EXPECT_FALSE(FindObject("SecondGroup"));
}

TEST_F(ByHand, OnlyTheKeyThatBeganAPlacingEndsIt) {
  SteeredHero();
  Follower(At(-15));
  StartRealTime();
  Press(Key::Digit7);
  Press(Key::Digit8);
  Release(Key::Digit8);
  // The clock stands still while a group is being placed, so 0 means that the placing begun with
  // the first key goes on.
  EXPECT_EQ(Clock::Scale(), 0);
}

TEST_F(ByHand, AButtonLetGoOverTheCancelZoneCastsNothing) {
  SteeredHero(kThunder);
  StartRealTime();
  const Vec3 home = FindObject("SkillMask1")->Position();
  // Cancelling comes first, because the cast in the second round starts a cooldown. The y axis
  // points up, so (100, 1000) lies inside Drop at the top left.
  for (const bool cancels : {true, false}) {
    const Vec2 end = cancels ? Vec2(100, 1000) : kMiddle;
    // Begins 20 beside the middle but still on the button, so that the drag ending at kMiddle
    // moves the button as well.
    Hand(EventKind::PointerDown, kMiddle + 20.f);
    Hand(EventKind::PointerMove, end);
    EXPECT_TRUE(controls->IsManualSkillTargeting(0));
    EXPECT_NE(FindObject("SkillMask1")->Position(), home);
    EXPECT_EQ(FindObject("SkillMarker")->Get<Drawable>()->color == controls->cannotCastColor, cancels);
    Hand(EventKind::PointerUp, end);
    EXPECT_EQ(Clock::Scale(), 1);
    EXPECT_EQ(FindObject("SkillMask1")->Position(), home);
    EXPECT_EQ(controls->Cooldown(0) == 0, cancels);
    EXPECT_FALSE(FindObject("Drop"));
  }
}

TEST_F(ByHand, PassivesShortenTheCooldown) {
  StatusC& hero = SteeredHero(kThunder);
  StartRealTime();
  scene.zhiYueMoFaList[1] = 1;
  struct Case {
    int seconds, zhihuiyu, mofachilun, shuaixin;
    float expected;
  };
  for (const Case& c :
       {Case{10, 3, 0, 0, 8}, {9, 0, 40, 0, 6}, {1, 0, 40, 0, 1.8f}, {2, 0, 0, 0, 2}, {9, 0, 0, 100, 0}}) {
    hero.skillWindow->skill[0].coolDown = c.seconds;
    hero.baseSkillAttr.zhihuiyu = c.zhihuiyu;
    hero.baseSkillAttr.mofachilun = c.mofachilun;
    hero.shuaixin = c.shuaixin;
    // Otherwise the skill would still be cooling down from the case before, and the press would
    // begin no aim. The passives are set before the activation, which works out the cooldown.
    controls->ResetAllCooldowns();
    controls->OnSkillButtonPressed(0);
    controls->OnActivateSkill(0);
    EXPECT_FLOAT_EQ(controls->Cooldown(0), c.expected);
  }
}

TEST_F(ByHand, WhatHeCastsByHimselfIsNotReadyForTheHandEither) {
  StatusC& hero = SteeredHero(kThunder);
  hero.AutoReleaseSkill = true;
  StatusC& enemy = Dummy(kRed, At(-10));
  StartRealTime();
  // Damage alone could come from a plain strike, so the wait asks for a running cooldown too.
  ASSERT_TRUE(RunUntil([&] { return Lost(enemy) > 0 && hero.skillWindow->skillCdList[0] > 0; }, 5));
  EXPECT_GT(controls->Cooldown(0), 0);
}

TEST_F(ByHand, AFollowerFollowsStrikesIsSentAwayAndRecalled) {
  StatusC& hero = SteeredHero();
  StatusC& follower = Follower(At(-20));
  const auto distanceTo = [&](Vec3 place) { return PlanarDistance(follower.Position(), place); };
  StartRealTime();
  RunSeconds(3);
  EXPECT_LT(distanceTo(hero.Position()), 1.1);
  EXPECT_EQ(follower.myAniType, AniStatus::idle);

  StatusC& enemy = Dummy(kRed, At(-14, 6));
  ASSERT_TRUE(RunUntil([&] { return Lost(enemy) > 0; }));

  Press(Key::Digit7);
  EXPECT_EQ(Clock::Scale(), 0);
  // Sends the follower to At(-9), 5 units to the right of the hero.
  Hand(EventKind::PointerMove, Vec2(1440, 540));
  Release(Key::Digit7);
  EXPECT_EQ(Clock::Scale(), 1);
  const int lost = Lost(enemy);
  RunSeconds(5);
  EXPECT_LT(distanceTo(At(-9)), 1.1);
  // From At(-9) the enemy is about 7.8 away, within the searchEnemyRange of 8, so the unchanged
  // loss shows that the order outweighs an enemy in reach.
  EXPECT_EQ(Lost(enemy), lost);

  EXPECT_FALSE(FindObject("Recall"));
  Press(Key::Digit7);
  // Inside the Recall box at the top right, which appears while a group is being placed. Letting
  // go there calls the follower back, and it kills the enemy before it returns to the hero.
  Hand(EventKind::PointerMove, Vec2(1820, 980));
  EXPECT_TRUE(FindObject("Recall"));
  EXPECT_EQ(FindObject("TroopMarker")->Get<Drawable>()->color, controls->cannotCastColor);
  Release(Key::Digit7);
  EXPECT_TRUE(RunUntil([&] { return enemy.isDead; }, 20));
  RunSeconds(4);
  EXPECT_LT(distanceTo(hero.Position()), 1.1);
}

TEST_F(ByHand, AFollowerStrikesWhoWalksAwayFromIt) {
  // The hero stands still, so the damage is the follower's own.
  Still(SteeredHero());
  Follower(At(-14));
  StatusC& enemy = Dummy(kRed, At(-12));
  enemy.baseHData.Move = 1.5f;
  StartRealTime();
  // Brings the changed Move into the totals before the enemy sets off at half the follower's
  // speed.
  enemy.CalculateStatus();
  enemy.SetDestination(At(9));
  RunSeconds(6);
  // Three times the Atk of kNearValues, so a single blow at the start is not enough.
  EXPECT_GE(Lost(enemy), 300);
}

TEST_F(ByHand, AFollowerWalkingStraightUpKeepsItsFacing) {
  SteeredHero();
  StatusC& follower = Follower(At(-14, -8));
  StartRealTime();
  RunSeconds(1);
  EXPECT_EQ(follower.myAniType, AniStatus::move);
  // The way from z -8 to the hero runs along z alone and gives no left or right to turn to.
  EXPECT_EQ(follower.Forward(), kRight);
}

TEST_F(ByHand, AStunnedFollowerStandsUntilItIsOver) {
  StatusC& hero = SteeredHero();
  StatusC& follower = Follower(At(-24));
  StartRealTime();
  RunSeconds(0.5f);
  ASSERT_EQ(follower.myAniType, AniStatus::move);
  // The dummy at 20 just serves as the source of the stun, which lasts 2 seconds and so outlives
  // the 1.5 checked below.
  follower.ApplyBuff(Dummy(kRed, At(20)), BuffType::BuffStun, 2, 0);
  const Vec3 struckAt = follower.Position();
  RunSeconds(1.5f);
  EXPECT_LT(PlanarDistance(follower.Position(), struckAt), 0.3f);
  EXPECT_EQ(follower.myAniType, AniStatus::idle);
  EXPECT_TRUE(RunUntil([&] { return PlanarDistance(follower.Position(), hero.Position()) < 1.1f; }, 10));
}

TEST_F(ByHand, AFollowerUnderMindControlStrikesItsOwnSide) {
  StatusC& hero = Still(SteeredHero());
  StatusC& follower = Follower(At(-12));
  StatusC& enemy = Dummy(kRed, At(-11));
  follower.ApplyBuff(enemy, BuffType::BuffHeartControl, 5, 0);
  StartRealTime();
  RunSeconds(3);
  // The enemy is 1 away and the hero 2, so it is the changed side and not the distance that
  // decides.
  EXPECT_GT(Lost(hero), 0);
  EXPECT_EQ(Lost(enemy), 0);
}

TEST_F(ByHand, AHeartFloatsAlongAndShoots) {
  StatusC& hero = Still(SteeredHero());
  StatusC& heart = Follower(At(-22));
  heart.Owner().Get<AIfriendC>()->isFuYouZhiXin = true;
  heart.Owner().Get<AIfriendC>()->master = hero.Owner();
  StatusC& enemy = Dummy(kRed, At(-17, 1));
  StartRealTime();
  RunSeconds(3);
  EXPECT_NEAR(heart.Position().x, -17, 0.3);
  // The hero has been made Still, so the damage must come from the heart.
  EXPECT_GT(Lost(enemy), 0);
}

TEST_F(ByHand, ADeadSoldierGivesUpHisPlaceButASummonLeavesTheHero) {
  const Ref<Object> hero = SteeredHero().Owner();
  const Ref<Object> place = Object::Make("Place");
  StatusC& soldier = Follower(At(0));
  StatusC& summon = Follower(At(2));
  soldier.Owner().Get<AIfriendC>()->master = place;
  summon.Owner().Get<AIfriendC>()->master = hero;
  summon.summonType = SummonType::Summon;
  StartRealTime();
  soldier.Death();
  summon.Death();
  RunFrames();
  // A Ref to a destroyed object reads as false. The soldier's master was a place of his own and
  // goes with him; the summon's master is the hero, who must outlive it, as must the group.
  EXPECT_FALSE(place);
  EXPECT_TRUE(hero && scene.TeamTranList[0]);
}

TEST_F(ByHand, ExperienceBringsSeveralLevelsUpToTheCap) {
  StatusC& hero = SteeredHero();
  HeroExp& growth = *hero.Owner().Get<HeroExp>();
  hero.curHp = 1;
  // Level 1 takes 100 and level 2 what the table says, so the extra 1 is left over at level 3.
  // Rising also fills his health again.
  growth.gainEXP(100 + Tables().GetExpLv(2)->Exp + 1);
  EXPECT_EQ(growth.level, 3);
  EXPECT_EQ(growth.exp, 1);
  EXPECT_EQ(Lost(hero), 0);
  // Comes on top of the 1 he already has, so a plain int sum would overflow. At the cap exp stays
  // at maxExp.
  growth.gainEXP(INT_MAX);
  EXPECT_EQ(growth.level, scene.GetHeroMaxLv());
  EXPECT_EQ(growth.exp, growth.maxExp);
}

TEST_F(ByHand, ARingOfStonesKeepsHimOut) {
  StatusC& hero = SteeredHero();
  Instantiate("DiXingStone", {.position = At(-9)});
  StartRealTime();
  Press(Key::Right);
  RunSeconds(2);
  // Two seconds at speed 3 would bring him to -8; the stones around -9 hold him 3.2 units from
  // their centre.
  EXPECT_NEAR(hero.Position().x, -12.2, 0.1);
}

TEST_F(ByHand, AFollowerIsSentToAPlaceOfItsOwn) {
  SteeredHero();
  StatusC& follower = Follower(At(-15));
  StartRealTime();
  RunFrames();
  // Gives the order directly, without key or marker, to a place 6 units from where the follower
  // began.
  follower.Owner().Get<AIfriendC>()->SetAllyInControl(At(-15, 6));
  RunSeconds(4);
  EXPECT_LT(PlanarDistance(follower.Position(), At(-15, 6)), 1.1);
}

TEST_F(ByHand, AFlinchAndADashLastAMoment) {
  StatusC& hero = SteeredHero();
  RunFrames();
  AttackTriggerC& trigger = *hero.Owner().Get<AttackTriggerC>();
  trigger.Flinch(kUp);
  trigger.MeleeDash();
  EXPECT_EQ(hero.myAniType, AniStatus::hurt);
  RunSeconds(0.1f);
  // Both flags are still up after 0.1 seconds and down again by 0.3.
  EXPECT_TRUE(trigger.flinch && trigger.meleefwd);
  RunSeconds(0.2f);
  EXPECT_FALSE(trigger.flinch || trigger.meleefwd);
  controls->ResetPosition();
  // A fixed place, whatever his position was before.
  EXPECT_EQ(hero.Position(), Vec3(0, 1, 0));
}

TEST_F(ByHand, UnitsInRangeAreFoundBySide) {
  StatusC& hero = SteeredHero();
  StatusC& near = Dummy(kRed, At(-11));
  Dummy(kRed, At(-5));
  RunFrames();
  // With true the other side is searched, with false his own, himself included. The enemy at -11
  // is 3 away and within the range of 4, the one at -5 is 9 away and left out.
  EXPECT_THAT(hero.skillWindow->FindInRangeUnit(4, true), testing::ElementsAre(Ref(near)));
  EXPECT_THAT(hero.skillWindow->FindInRangeUnit(4, false), testing::ElementsAre(Ref(hero)));
}

}  // namespace
}  // namespace ember
