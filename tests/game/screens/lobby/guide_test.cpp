/*
 * Drives the hub's tutorial overlay by events and taps, and checks what it shows, which events it
 * sends on and which marks it leaves in the player's record. The fixture enters the hall and opens
 * the guide panel; a test then starts a numbered step or a named story, works through its buttons
 * and compares the events logged since the last Take. Finished steps are added to the EventStr of
 * the newPlayerGuide record, so their order there follows the order of play.
 */
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/sound/sound.h"
#include "engine/time/clock.h"
#include "engine/ui/sight.h"
#include "game/core/build_settings.h"
#include "game/player/followers.h"
#include "game/player/guide_marks.h"
#include "game/screens/lobby/guide/story_video.h"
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
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

void ShowStep(int step) {
  SendEvent(SHOW_PLAYERGUIDE_STEP, step);
  RunFrames(2);
}

// The wait covers the story's arrival, before which its button takes no click.
void ShowStory(const std::string& name) {
  SendEvent(SHOW_JUQING_STEP, name);
  RunSeconds(1.1f);
}

// Steps appear below stepGrid and have nothing to do with QuqingPart, so both places have to be
// empty.
bool IsIdle() { return !CanSee("QuqingPart") && SeenChildren(*WidgetNamed("stepGrid")).empty(); }
std::string ButtonOf(int step, int panel) { return fmt::format("stepGrid/step{}_grid/{}_Button", step, panel); }

struct Guide : testing::Test {
  Guide() {
    EnterHall();
    // 81 and 83 stand before the steps in the record, which is compared in order; without the wait
    // they could land between them.
    RunSeconds(3);  // in which the hall's buildings get their marks
    SendEvent(OPEN_PLAYERGUIDE_PANEL);
    RunFrames(2);
  }

  LogCatcher log;
};

TEST(GuideSetting, TheGameIsBuiltWithItsTutorial) { EXPECT_TRUE(TheBuildSettings().isNewGuide); }

TEST_F(Guide, EachPanelSendsItsCodeOnceAlsoWhenNoScreenListens) {
  EventLog events({OPEN_MAIN_PLAYERGUIDE, OPEN_SHENYUAN_PLAYERGUIDE, JIUGUAN_PLAYERGUIDE, OPEN_HERO_PLAYERGUIDE,
                   OPEN_GUYONGBING_PLAYERGUIDE, OPEN_FORMATION_PLAYERGUIDE});
  // One word for each panel, in the order of tapping. Step 7 comes twice: the replay sends its
  // events again but adds no second mark.
  const std::pair<int, const char*> steps[] = {{2, "MAIN SHENYUAN SHENYUAN SHENYUAN"},
                                               {3, "MAIN JIUGUAN HERO HERO HERO"},
                                               {4, "HERO HERO HERO"},
                                               {5, "MAIN GUYONGBING"},
                                               {6, "MAIN FORMATION FORMATION FORMATION"},
                                               {7, "HERO HERO HERO"},
                                               {7, "HERO HERO HERO"}};
  // With the hub closed nothing there answers the MAIN codes, and the step still has to move on.
  SendEvent(CLOSE_MAIN_PANEL);
  for (const auto& [step, receivers] : steps) {
    ShowStep(step);
    int panel = 0;
    for (const std::string& receiver : Words(receivers)) {
      RunSeconds(0.3f);  // a double click does not skip a step
      TapWidget(ButtonOf(step, ++panel));
      // Panel 2 of step 3 gives "JIUGUAN_PLAYERGUIDE 302", as 3 * 100 + 2 = 302. Just the end is
      // compared, because some of the event names begin with OPEN_ and others do not.
      EXPECT_THAT(events.Take(),
                  ElementsAre(testing::EndsWith(fmt::format("{}_PLAYERGUIDE {}", receiver, step * 100 + panel))));
    }
    EXPECT_TRUE(IsIdle()) << step;
  }
  // Pending requests have to end before the new login, so that the record read next is the one
  // that comes back with it.
  FinishRequests();
  LogInAgain();
  EXPECT_EQ(Record(OneEventEnums::newPlayerGuide).EventStr, "1|81|83|2|3|4|5|6|7");
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Guide, OnlyTheOpeningTakesAPressAndActsOnce) {
  EventLog events({OPEN_MAIN_PLAYERGUIDE, OPEN_SET_PANEL});
  // Taken while the hub is still free, since the step covers the button afterwards.
  const Vec2 settings = PointToPress("settingBtn");
  ShowStep(6);
  EXPECT_TRUE(SeenBox(*WidgetNamed(ButtonOf(6, 1))).Contains(PointOfPlace("ArmsBtn")));
  TapPoint(settings);
  TapTwice(ButtonOf(6, 1));
  EXPECT_THAT(events.Take(), ElementsAre("OPEN_MAIN_PLAYERGUIDE 601"));
  // Step 6 has four panels, and pressing the first does not mark it yet.
  EXPECT_FALSE(HasGuideMark(6));
}

TEST_F(Guide, AGoalIsDoneAlsoWithAnEmptyBagOrWithoutAFreeBook) {
  Player().GetPlayerSkillBookDataList() = {};
  // Goals 13 and 31 lead to steps 7 and 4, which both have three panels. The first pair gives the
  // list its element type, to which the bare braces convert.
  for (const auto& [goal, step] : {std::pair(13, 7), {31, 4}}) {
    Record(OneEventEnums::newPlayerGuide).Extend = goal;
    TapWidget("missionLeaderBtn");
    TapWidget("gotoButton");
    for (int panel = 1; panel <= 3; ++panel) TapWidget(ButtonOf(step, panel));
    if (CanSee("CloseSkillXueXiPanel")) TapWidget("CloseSkillXueXiPanel");
    TapWidget("HeroPanel/CloseBtn");
    EXPECT_TRUE(CanSee("MLeaderWanchengGo")) << step;
  }
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Guide, AStepWithoutANodeReplacesTheShownOneAndLeavesTheHubFree) {
  // Left standing on purpose, so that step 9 has something to replace.
  ShowStep(3);
  for (const int step : {9, 85}) {
    ShowStep(step);
    EXPECT_TRUE(IsIdle());
  }
  // PointToPress throws for a button that cannot be pressed, so this asks whether the hub is
  // uncovered.
  EXPECT_NO_THROW(PointToPress("settingBtn"));
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(Guide, AWordBeforeALevelGetsItsButtonAfterASecond) {
  for (int step = 80; step <= 84; ++step) {
    const std::string button = fmt::format("stepGrid/step{}_Button", step);
    ShowStep(step);
    EXPECT_FALSE(CanSee(button));
    RunSeconds(1);
    EXPECT_THAT(UntidyThings(), IsEmpty());
    TapWidget(button);
    EXPECT_TRUE(IsIdle() && HasGuideMark(step));
  }
}

TEST_F(Guide, TheVideoEndsOnceByItselfOrBySkipAndLeavesNoCopy) {
  EventLog events({OPEN_LOGIN_NAME});
  ShowStep(1);
  // The video still runs after 19 seconds and is over by 22, so its end lies between the two.
  RunSeconds(19);
  EXPECT_THAT(events.Take(), IsEmpty());
  RunSeconds(3);
  EXPECT_THAT(events.Take(), SizeIs(1));

  ShowStep(1);
  ClickAtOnce("step1_Skip_Button");
  ClickAtOnce("step1_Skip_Button");
  // Long enough for a video that ran on after the skip to reach its own end and report a second
  // time.
  RunSeconds(22);
  EXPECT_THAT(events.Take(), SizeIs(1));
  EXPECT_TRUE(IsIdle());
  EXPECT_EQ(WidgetNamed("Quqing/RawImage")->ChildCount(), 0);
}

TEST_F(Guide, TheVideosPlayerReportsWhenItIsPreparedAndRunsOnRealTimeUnlessPaused) {
  VideoPlayer& player = *WidgetNamed("Quqing")->GetBelow<VideoPlayer>(Hidden::Include);
  int prepared = 0;
  player.prepared.Add([&] { ++prepared; });
  player.Prepare();
  RunFrames(2);
  EXPECT_EQ(prepared, 1);

  // With the game clock stopped, the story can move on by real time alone.
  Clock::SetScale(0);
  ShowStep(1);
  RunSeconds(10);
  player.Pause();
  // Without the pause 10 + 15 seconds would be past the end; the words must still be those of
  // second 10.
  RunSeconds(15);
  EXPECT_THAT(ReadText("Quqing/RawImage"), HasSubstr("边村"));
  player.Play();
  RunSeconds(2);
  EXPECT_THAT(ReadText("Quqing/RawImage"), HasSubstr("从前"));
  EXPECT_EQ(WidgetNamed("Quqing/RawImage")->ChildCount(), 1);
}

TEST_F(Guide, AVideoWithoutItsClipOrItsPlayerEndsAtOnce) {
  EventLog events({OPEN_LOGIN_NAME});
  const auto video = WidgetNamed("Quqing")->Get<XinShouStoryVideoUi>();
  // The damages add up, so their order matters: the clip is reached through the player, and the
  // player through the component destroyed last.
  const std::function<void()> damages[] = {[&] { video->videoPlayer->clip = "Lost"; },
                                           [&] { video->videoPlayer = nullptr; }, [&] { Destroy(video); }};
  for (const auto& damage : damages) {
    damage();
    ShowStep(1);
    EXPECT_TRUE(IsIdle());
    EXPECT_THAT(events.Take(), SizeIs(1));
  }
  EXPECT_THAT(log.Problems(), testing::IsSupersetOf({HasSubstr("Lost"), HasSubstr("缺失"), HasSubstr("未找到")}));
}

TEST_F(Guide, EveryClosingStoryHasThreeTidyPagesAndBringsItsFollowerOnce) {
  EventLog events({SHOW_GAME_FIGHT_GET_SUICONG});
  // Thirteen stories bring eight followers: chapter 1 brings number 2, and its repeat brings
  // nothing. Number 1 stands in the record without an event.
  for (const int chapter : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 1}) {
    ShowStory(fmt::format("{}_6_end", chapter));
    EXPECT_THAT(Sounds(), IsEmpty()) << "the music stops";
    for (int page = 1; page <= 3; ++page) {
      EXPECT_TRUE(CanSee(fmt::format("QuqingGO/step{}", page))) << chapter;
      EXPECT_THAT(UntidyThings(), IsEmpty()) << chapter;
      TapWidget("juqingClese_Button");
    }
    EXPECT_TRUE(IsIdle());
  }
  EXPECT_THAT(events.Take(), SizeIs(8));
  EXPECT_EQ(Record(OneEventEnums::SuiCongList).EventStr, "1+0|2+0|3+0|4+0|5+0|6+0|7+0|8+0|9+0");
}

TEST_F(Guide, AClosingStoryEndsWhenItIsSkippedLostOrCannotBeShown) {
  // Sent without the wait of ShowStory, so that the clicks come too early.
  SendEvent(SHOW_JUQING_STEP, std::string("1_6_end"));
  for (int i = 0; i < 3; ++i) ClickAtOnce("juqingClese_Button");  // it has not arrived yet
  EXPECT_TRUE(!IsIdle() && OwnsFollower(2)) << "who quits now has the follower";
  TapWidget("juqing_Skip_Button");
  EXPECT_TRUE(IsIdle());

  // Level 25 is 2-5. With 31 as its next level it closes the chapter, so its story brings follower
  // 3, and one tap ends it instead of three.
  Tables().GetMigongDataById(25)->NextLevel = 31;
  ShowStory("2_5_end");
  TapWidget("juqingClese_Button");
  EXPECT_TRUE(IsIdle() && OwnsFollower(3));

  // The follower must come even when no panel is open to tell the story.
  SendEvent(CLOSE_PLAYERGUIDE_PANEL);
  SendEvent(SHOW_JUQING_STEP, std::string("3_6_end"));
  EXPECT_TRUE(OwnsFollower(4));
}

TEST_F(Guide, TheFirstLevelsOpeningStoryLeadsToItsWordOnce) {
  EventLog events({SHOW_PLAYERGUIDE_STEP});
  for (int i = 0; i < 2; ++i) {
    ShowStory("1_1_start");
    TapWidget("juqing_Skip_Button");
    // Set by hand, so that the second round finds the mark and sends no further step.
    SetGuideMark(80);
  }
  EXPECT_THAT(events.Take(), ElementsAre("SHOW_PLAYERGUIDE_STEP 80"));
}

}  // namespace
}  // namespace ember
