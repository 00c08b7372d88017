/*
 * Checks the hub's main screen: which buttons, locks, dots and strips it shows for a given level,
 * record and date, and what its buttons and the tutorial's codes set off. Most tests change the
 * player, the tables or the clock directly and then call ShowHub, ShowHubAtLevel or send an update
 * event, since the screen reads its data anew at those moments. Tests of the buildings instead let
 * time run, because marks and effects come by a timed sequence.
 */
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/particles/particles.h"
#include "engine/time/clock.h"
#include "engine/ui/sight.h"
#include "game/core/build_settings.h"
#include "game/player/guide_marks.h"
#include "game/screens/lobby/hall/game_hall_manager.h"
#include "game/screens/lobby/hub/main_view.h"
#include "tests/game/screens/lobby/at_the_hub.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::IsEmpty;

struct HubTest : testing::Test {
  HubTest() { EnterHall(); }
};

TEST_F(HubTest, TheCampaignLevelDecidesWhatIsOffered) {
  const std::pair<const char*, int> firstLevels[] = {
      {"wanfaBtn", 17}, {"BuduiLibaoBtn", 52}, {"EquipLibaoBtn", 52}, {"pingjiaBtn", 72}};
  // The rating button depends on the build settings as well as on the level.
  TheBuildSettings().storeAddress = "https://store.example";
  for (const auto& [button, level] : firstLevels) {
    ShowHubAtLevel(level - 1);
    EXPECT_FALSE(CanSee(button)) << button;
    ShowHubAtLevel(level);
    EXPECT_TRUE(CanSee(button)) << button;
  }
  // The level is still 72 here; without packs in the shop table both pack buttons have to go all
  // the same.
  Tables().TakeTable("Shop", R"([{"ShopID":606,"Type":7}])");
  ShowHub();
  EXPECT_FALSE(CanSee("EquipLibaoBtn"));
  EXPECT_FALSE(CanSee("BuduiLibaoBtn"));
}

TEST_F(HubTest, ALockedButtonSaysWhenItOpens) {
  EventLog events({OPEN_TIPS_PANEL, OPEN_BAOKU_PANEL, OPEN_WANFA_PANEL});
  // The hour matters for the last case: the arena is unlocked at level 27 but closed at 5:59, so
  // it answers that it is under maintenance.
  SetLocalTime(1, 5, 5, 59);  // a Monday
  const std::tuple<const char*, int, const char*> cases[] = {
      {"baokuBtn", 14, "通关1章4关后解锁"}, {"baokuBtn", 15, "OPEN_BAOKU_PANEL"},
      {"wanfaBtn", 16, "第2章解锁"},        {"wanfaBtn", 17, "OPEN_WANFA_PANEL"},
      {"jingjichangBtn", 26, "第3章解锁"},  {"jingjichangBtn", 27, "竞技场维护中"}};
  for (const auto& [button, level, answer] : cases) {
    ShowHubAtLevel(level);
    ClickAtOnce(button);
    EXPECT_THAT(events.Take(), ElementsAre(answer)) << button << " at " << level;
  }
}

TEST_F(HubTest, EachButtonOpensItsOwnScreenOnce) {
  EventLog events({OPEN_TROOPSUNIVER_PANEL, OPEN_JIUGUAN_PANEL, OPEN_SHENYUAN_PANEL, OPEN_FORMATION_PANEL,
                   OPEN_GUYONGBING_PANEL, OPEN_SET_PANEL, OPEN_CHOUKA_PANEL, OPEN_TASK_PANEL, OPEN_HUODONG_PANEL,
                   OPEN_MAIL_PANEL});
  ShowHub();
  for (const auto& key : Words("TroopsUniverBtn HeroBtn migongBtn ArmsBtn troopsBtn settingBtn skillBtn TaskBtn "
                               "huodongBtn mailBtn"))
    ClickAtOnce(key);
  // Events without an argument are logged by name alone, and the formation's carries its 1. The
  // strict list also proves that no click sent a second event.
  EXPECT_THAT(events.Take(), ElementsAre(OPEN_TROOPSUNIVER_PANEL, OPEN_JIUGUAN_PANEL, OPEN_SHENYUAN_PANEL,
                                         "OPEN_FORMATION_PANEL 1", OPEN_GUYONGBING_PANEL, OPEN_SET_PANEL,
                                         OPEN_CHOUKA_PANEL, OPEN_TASK_PANEL, OPEN_HUODONG_PANEL, OPEN_MAIL_PANEL));
}

// A screen that opens for the first time comes a frame later.
TEST_F(HubTest, TwoFingersOpenOneBuilding) {
  const std::pair<const char*, const char*> buildings[] = {
      {"skillBtn", "ChoukaPanel"}, {"HeroBtn", "JiuGuanPanel"}, {"TaskBtn", "RenwuPanel"}};
  // The number is both the gap between the two releases and the index of the pair: at 1 the
  // HeroBtn is released first, and TaskBtn, released a frame later, must stay without effect.
  for (const int framesApart : {0, 1, 2}) {
    const auto& [first, opens] = buildings[framesApart];
    const auto& [second, staysShut] = buildings[(framesApart + 1) % 3];
    // Both points are taken before any press, while nothing lies over the buttons.
    const Vec2 places[] = {PointToPress(first), PointToPress(second)};
    for (const int finger : {0, 1}) Feed({EventKind::PointerDown, places[finger], finger});
    PlayFrames();
    for (const int finger : {0, 1}) {
      Feed({EventKind::PointerUp, places[finger], finger});
      // With a gap of 0 no frame is played, so both releases fall into the same one.
      PlayFrames(framesApart);
    }
    RunSeconds(1);
    EXPECT_TRUE(IsScreenShown(opens)) << framesApart;
    EXPECT_FALSE(IsScreenShown(staysShut)) << framesApart;
    TapWidget("CloseBtn");
  }
}

TEST_F(HubTest, TheSmithyIsBuiltOnceAtLevel15) {
  // Lets the buildings that need no level finish first, so that 81 and 83 stand in the record
  // before 82.
  RunSeconds(3.1f);
  ShowHubAtLevel(14);
  RunSeconds(4);
  EXPECT_FALSE(HasGuideMark(kSmithyMark));

  ShowHubAtLevel(15);
  // The drop of this level would otherwise lie over the building.
  ClickAtOnce("DropPopPart/CloseBtn");
  // The building takes about 3.1 seconds: after 1.4 the lock is gone but no effect runs yet, after
  // 2.9 the effect plays without a title, and after 3.1 the title has replaced it.
  RunSeconds(1.4f);
  EXPECT_FALSE(CanSee("tiejiangpuJianZaoVfx"));
  EXPECT_FALSE(CanSee("tiejiangpu_Lock"));
  RunSeconds(1.5f);
  EXPECT_TRUE(AnyParticlesAlive(*WidgetNamed("tiejiangpuJianZaoVfx")));
  EXPECT_FALSE(CanSee("tiejiangputitle"));
  RunSeconds(0.2f);
  EXPECT_FALSE(CanSee("tiejiangpuJianZaoVfx"));
  EXPECT_TRUE(CanSee("tiejiangputitle"));
  EXPECT_FALSE(CanSee("SiteSign"));
  EXPECT_TRUE(GameHallManager::Instance->tiejiangpu->IsActive());

  // A second visit with time for another building must not add 82 again.
  ShowHub();
  RunSeconds(4);
  EXPECT_EQ(Record(OneEventEnums::newPlayerGuide).EventStr, "1|81|83|82");
}

TEST_F(HubTest, BuildingGoesOnWithoutHubAndHall) {
  const LogCatcher log;
  // Makes sure that the building is still to come when hub and hall disappear.
  ASSERT_FALSE(HasGuideMark(kCampMark));
  SendEvent(CLOSE_MAIN_PANEL);
  Destroy(Ref(GameHallManager::Instance->Owner()));
  RunSeconds(3.1f);
  EXPECT_EQ(Record(OneEventEnums::newPlayerGuide).EventStr, "1|81|83");
  // IsActive is asked because a closed hub shows nothing, yet its lock has to be updated.
  EXPECT_FALSE(WidgetNamed("troopsBtn_lock")->IsActive());
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(HubTest, TheTutorialIsCalledAndAnswered) {
  EventLog events({SHOW_PLAYERGUIDE_STEP, OPEN_GUYONGBING_PANEL});
  // At level 11 a player with a name is called to step 2 and one without a name to step 1; level
  // 12 calls nothing.
  ShowHubAtLevel(11);
  ShowHubAtLevel(12);
  Player().PlayerBaseData->nickName = "";
  ShowHubAtLevel(11);
  EXPECT_THAT(events.Take(), ElementsAre("SHOW_PLAYERGUIDE_STEP 2", "SHOW_PLAYERGUIDE_STEP 1"));

  // 501 is panel 1 of step 5 and opens the camp's screen. 502 is not for the hub, and a closed hub
  // does not answer 501 either.
  SendEvent(OPEN_MAIN_PLAYERGUIDE, 501);
  SendEvent(OPEN_MAIN_PLAYERGUIDE, 502);
  SendEvent(CLOSE_MAIN_PANEL);
  SendEvent(OPEN_MAIN_PLAYERGUIDE, 501);
  EXPECT_THAT(events.Take(), ElementsAre("OPEN_GUYONGBING_PANEL 1"));
}

TEST_F(HubTest, TheTrainingRewardIsMarkedAfterHalfAnHourUntilThePlayerHasLooked) {
  for (const int seconds : {1799, 1800}) {
    // Half an hour is 1800 seconds, and the mark appears exactly then, not a second earlier.
    Record(OneEventEnums::Xunlianchang).Extend = Player().NowServerTime() - seconds;
    ShowHub();
    EXPECT_EQ(CanSee("XunlianChang_award"), seconds == 1800);
  }
  // The panel is opened and closed without a claim: having looked is enough to clear the mark,
  // though the reward still waits.
  TapWidget("XunlianchangBtn");
  TapWidget("XunlianChangPart/CloseBtn");
  SendEvent(UPDATE_MAIN_TIPS);
  EXPECT_FALSE(CanSee("XunlianChang_award"));
}

TEST_F(HubTest, TheSignInDotComesBackAtMidnight) {
  // The test calendar starts at nine in the morning, so nine hours less is the midnight of the
  // same day.
  const int midnight = static_cast<int>(kTestCalendar) - 9 * 3600;
  const std::tuple<const char*, int, bool, bool> cases[] = {
      {"0", 0, true, true}, {"6", midnight, true, false}, {"6", midnight - 1, true, true}, {"7", 0, false, false}};
  for (const auto& [claims, lastClaim, button, dot] : cases) {
    Record(OneEventEnums::QianDaoTimes) = {OneEventEnums::QianDaoTimes, claims, lastClaim};
    SendEvent(UPDATE_MAIN_TIPS);
    RunFrames();
    EXPECT_EQ(CanSee("SignBtn"), button) << claims;
    EXPECT_EQ(CanSee("SignBtn_tips"), dot) << claims << " " << lastClaim;
  }
}

TEST_F(HubTest, TheFirstDayBeginsAtMidnightAndStays) {
  Player().GetOneEventData().erase(OneEventEnums::ZhucheTime);
  SetLocalTime(3, 1, 2, 30);
  // 2:30 is 9000 seconds after midnight.
  const int midnight = Player().NowServerTime() - 9000;
  ShowHub();
  // Three days later the stored first day must not be written anew.
  SetLocalTime(3, 4);
  ShowHub();
  EXPECT_EQ(Record(OneEventEnums::ZhucheTime).Extend, midnight);
  EXPECT_EQ(Record(OneEventEnums::ZhucheTime).EventStr, "0+0+0+0+0|");
}

TEST_F(HubTest, FestivalButtonsKeepTheirDates) {
  // Both ends belong to the festival: 25 September to 18 October, and 22 January to 25 February.
  // The cases stand on either side of each end.
  const std::tuple<const char*, int, int, bool> cases[] = {{"guoqingBtn", 9, 24, false}, {"guoqingBtn", 9, 25, true},
                                                           {"guoqingBtn", 10, 18, true}, {"guoqingBtn", 10, 19, false},
                                                           {"chunjieBtn", 1, 21, false}, {"chunjieBtn", 1, 22, true},
                                                           {"chunjieBtn", 2, 25, true},  {"chunjieBtn", 2, 26, false}};
  for (const auto& [button, month, day, shown] : cases) {
    SetLocalTime(month, day);
    ShowHub();
    EXPECT_EQ(CanSee(button), shown) << month << "/" << day;
  }
}

TEST_F(HubTest, TheStripsFollowThePlayer) {
  Player().PlayerBaseData->PlayerExp = Tables().GetPlayerExpByLv(5)->Exp / 4;
  Player().PlayerBaseData->pveMaxLevel = 13;
  // The data has changed already, but the strips wait for the update event.
  EXPECT_FALSE(CanSee("MLeaderWanchengGo") || CanSee("TaskBtn_tips"));
  SendEvent(UPDATE_MAIN_RES);
  EXPECT_TRUE(WidgetNamed("TaskBtn_tips")->IsActive());
  EXPECT_FLOAT_EQ(WidgetNamed("playerexp_Image")->Get<Image>()->Fill(), 0.25f);
  EXPECT_TRUE(WidgetNamed("MLeaderWanchengGo")->IsActive());

  // The one goal left asks for tutorial step 4, so it turns to done as soon as mark 4 is added.
  Tables().TakeTable("MissionLeader", R"([{"id":1,"type":0,"uiIndex":4,"showTip":"去看看"}])");
  ShowHub();
  EXPECT_EQ(ReadText("missionleader_Image_Text"), "去看看");
  EXPECT_FALSE(CanSee("MLeaderWanchengGo"));
  AddGuideMark(4);
  ShowHub();
  EXPECT_TRUE(CanSee("MLeaderWanchengGo"));

  // The replaced table has no goal 2, and without a row the whole strip is hidden.
  Record(OneEventEnums::newPlayerGuide).Extend = 2;
  ShowHub();
  EXPECT_FALSE(CanSee("missionleadergo"));
}

// One that failed would keep the refresh from all screens after it.
TEST_F(HubTest, TheScreensRefreshAtEveryGoalAndWithoutThePlayersRecords) {
  // Two more screens are opened, so that their refresh runs with the same event as the hub's.
  SendEvent(OPEN_MAIL_PANEL);
  SendEvent(OPEN_SHENYUAN_PANEL);
  RunFrames(2);
  // goal refers into the record itself, so the increment moves the player on to the next goal
  // until the table has no row for it.
  for (int& goal = Record(OneEventEnums::newPlayerGuide).Extend; Tables().GetMissionLeaderDataByID(goal); ++goal)
    EXPECT_NO_THROW(SendEvent(UPDATE_MAIN_RES)) << goal;
  Player().GetOneEventData() = {};
  EXPECT_NO_THROW(SendEvent(UPDATE_MAIN_RES));
  // Comes last, since the player's data is gone for good in this test.
  Player().PlayerBaseData = nullptr;
  EXPECT_NO_THROW(SendEvent(UPDATE_MAIN_RES));
}

TEST_F(HubTest, TheRatingIsAskedForOnceAndOnlyWhereItLeadsToAStore) {
  const std::tuple<bool, bool, const char*, bool> cases[] = {{false, false, "https://store.example", false},
                                                             {true, true, "https://store.example", false},
                                                             {true, false, "", false},
                                                             {true, false, "https://store.example", true}};
  for (const auto& [store, desktop, address, asks] : cases) {
    TheBuildSettings().isStoreBuild = store;
    TheBuildSettings().isSteam = desktop;
    TheBuildSettings().storeAddress = address;
    ShowHubAtLevel(72);
    ASSERT_EQ(CanSee("pingjiaBtn"), asks);
  }
  EventLog toasts({OPEN_TIPS_PANEL});
  // Closing the panel leaves the button for the second round. Going to the store uses it up, so
  // the order of the two ways matters.
  for (const char* way : {"ClosepingjiaButton", "GotopingjiaButton"}) {
    TapWidget("pingjiaBtn");
    EXPECT_THAT(UntidyThings(), IsEmpty());
    TapWidget(way);
    EXPECT_FALSE(CanSee("pingjiapart"));
  }
  EXPECT_THAT(toasts.Take(), ElementsAre("无法打开商店页面"));
  ShowHub();
  EXPECT_FALSE(CanSee("pingjiaBtn"));
}

TEST_F(HubTest, TheFormationIsResetOnceAndWhenItLacksItsBonds) {
  std::string& formation = Player().GetFormationDatasDict().at(1)->formation;
  const std::pair<const char*, bool> cases[] = {
      {"102+0+0|1001+0+0|601+604+614", true}, {"102+0+0|1001+0+0|601+604+614", false}, {"102+0+0|1001+0+0", true}};
  // The order counts, for the one-time reset is remembered between calls: the first formation is
  // complete and still replaced, the same text is then kept, and the third is replaced because its
  // last part, the bonds, is absent.
  for (const auto& [before, isReset] : cases) {
    formation = before;
    MainView::InitFormation();
    EXPECT_EQ(formation.starts_with("101+0+0|0+0+0|"), isReset) << before;
  }
}

// The hub is first shown before heroes, troops and skill books have arrived.
TEST(Hub, AGoalThatWasReachedIsMarkedAfterARestart) {
  // Another process makes the player, so this one starts with nothing in memory and has to load
  // it. The requests must finish before that process ends.
  ASSERT_TRUE(RunInOwnProcess([] {
    LogInNewPlayer();
    GivePlayer("3:125:1");
    Player().CreateOneEvent(OneEventEnums::newPlayerGuide, 7, "1|81|83");
    FinishRequests();
  }));
  StartGame();
  TapWidget("EnterGame");
  // The hall can exist while the loading screen still covers it, so both are awaited.
  ASSERT_TRUE(RunUntil([] { return GameHallManager::Instance && !IsScreenShown("LoadingPanel"); }));
  EXPECT_EQ(ReadText("missionleader_Image_Text"), "收集3种技能");
  EXPECT_TRUE(CanSee("MLeaderWanchengGo"));
}

struct HubInWidth : testing::TestWithParam<int> {};

TEST_P(HubInWidth, AVeteransHubIsTidyAndItsButtonsLieOnTheirBuildings) {
  EnterHall({GetParam(), 1080});
  // The values strain the layout: a six-character name, a three-digit level and two thousand
  // million gold, close to the limit of a 32-bit int.
  PlayerBaseData& player = *Player().PlayerBaseData;
  player.nickName = "六个字的名字";
  player.money = 2'000'000'000;
  player.PlayerLevel = 100;
  // A last claim at 0 lies long ago, so the training reward's mark is shown as well.
  Record(OneEventEnums::Xunlianchang).Extend = 0;
  // 1 October lies within a festival, which adds its button.
  SetLocalTime(10, 1);
  ShowHubAtLevel(72);
  // Gives the buildings, the smithy among them, time to finish before the layout is judged.
  RunSeconds(4);
  EXPECT_THAT(UntidyThings(), IsEmpty());

  const GameHallManager& hall = *GameHallManager::Instance;
  const std::pair<const char*, Ref<Object>> buildings[] = {{"troopsBtn", hall.guyongbingying},
                                                           {"baokuBtn", hall.tiejiangpu},
                                                           {"XunlianchangBtn", hall.Xunlianchang},
                                                           {"migongBtn", hall.yuanzheng}};
  for (const auto& [button, building] : buildings) {
    const Vec2 foot = Camera::Main()->ToScreen(building->Position());
    // Two points 150 to the left and right, just above the foot, and one 220 above it outline the
    // building; the topmost thing at these points has to be its button.
    for (const Vec2 wall : {Vec2(-150, 20), Vec2(150, 20), Vec2(0, 220)})
      EXPECT_EQ(TopHitAt(foot + wall), WidgetNamed(button)) << button;
  }
}

// Both widths go with a height of 1080, so the wider one checks that buttons and buildings move
// together.
INSTANTIATE_TEST_SUITE_P(Both, HubInWidth, testing::Values(1920, 2340));

}  // namespace
}  // namespace ember
