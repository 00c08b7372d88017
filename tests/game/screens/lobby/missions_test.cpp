/*
 * Plays the missions screen and the first-week panel, and checks that a reward is paid once and
 * that rows, dots and chests follow it. Progress is written straight to Player() or to the event
 * records, so a test does this before it opens the screen, or makes the open screen read it again.
 * Where LogInAgain() precedes a check, the value has to come from what was stored and not from
 * memory. TapTwice() stands where a second payment would show. An EventLog gathers the events it
 * was given, and Take() hands over those since the last call.
 */
#include <gmock/gmock.h>

#include "engine/ui/image.h"
#include "game/core/build_settings.h"
#include "game/data/game_day.h"
#include "game/records/service/record_store.h"
#include "game/screens/lobby/missions/first_week_claims.h"
#include "game/screens/lobby/missions/mission_list.h"
#include "tests/game/screens/lobby/at_the_hub.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::SizeIs;

constexpr std::string_view kFirstRowsButton = "TaskBookListParent[1]/GoToButton_Button";

void CompleteAll(MissionType type) {
  for (const MissionProgress& mission : MissionsOf(type)) Player().ChangTaskOneEvent(mission.id, kMissionComplete);
  FinishRequests();
}

// The reward popup is put away as part of the claim, so the next tap meets the missions screen
// again.
void ClaimFirstRow() {
  TapWidget(kFirstRowsButton);
  PutRewardsAway();
}

// On the open missions screen.
void ClaimChapter(int chapter) {
  Record(OneEventEnums::CommonTask).Extend = chapter;
  for (const MissionProgress& mission : MissionsOf(kChapterMissions))
    Player().ChangTaskOneEvent(mission.id, kMissionClaimed);
  // The records were changed without the screen's knowledge. Leaving the tab and coming back makes
  // it show the chapter as finished before its chest is tapped.
  TapWidget("daily_Toggle");
  TapWidget("renwu_Toggle");
  TapTwice("renwuLevel_WanCheng_Button");
  PutRewardsAway();
}

struct Missions : WithoutWarnings {
  Missions() { EnterHall(); }
};

TEST_F(Missions, AClaimedRowIsPaidOnceGoesToTheEndAndTakesItsDotsAlong) {
  const int gold = Player().PlayerBaseData->money;
  // Progress of 3 towards a goal of 1, which the row shows uncapped as "3/1".
  Player().MissionListStr(kDailyMissions, 10, 3, false);
  TapWidget("TaskBtn");
  ASSERT_TRUE(CanSee("daily_tips") && WidgetNamed("TaskBtn_tips")->IsActive());
  EXPECT_EQ(ReadText("TaskBookListParent[1]/progressBarNum_Text"), "3/1");
  TapTwice(kFirstRowsButton);
  PutRewardsAway();
  EXPECT_FALSE(CanSee("daily_tips") || WidgetNamed("TaskBtn_tips")->IsActive());
  EXPECT_TRUE(IsScreenShown("RenwuPanel"));
  LogInAgain();
  EXPECT_EQ(Player().PlayerBaseData->money, gold + 300);
  // The claimed mission must be last in the list after the login too, so the order does not hang
  // on the open screen.
  EXPECT_EQ(MissionsOf(kDailyMissions).back().id, 2004);
  EXPECT_EQ(MissionsOf(kDailyMissions).back().state, kMissionClaimed);
}

TEST_F(Missions, AGoalThatAnothersRewardCompletesIsShownAtOnce) {
  auto stored = DataCacheComponent::Get<PlayerBaseInfo>();
  stored.PlayerLevel = Player().PlayerBaseData->PlayerLevel = 7;
  // One point short of the next level, so whatever experience the first claim brings lifts the
  // player from 7 to 8. The stored record and the live one get the same values, as the two would
  // otherwise disagree about the level.
  stored.PlayerExp = Player().PlayerBaseData->PlayerExp = Tables().GetPlayerExpByLv(7)->Exp - 1;
  DataCacheComponent::Set(stored);
  Player().PlayerBaseData->pveMaxLevel = 13;
  TapWidget("TaskBtn");
  TapWidget("renwu_Toggle");
  EXPECT_NO_THROW(SeeText("TaskBookListParent[1]", "通关远征1-2"));
  ClaimFirstRow();
  // The mission for level 8 was not complete when the screen opened. The claim completes it, and
  // it must take the first row without a reopening.
  EXPECT_NO_THROW(SeeText("TaskBookListParent[1]", "主公等级达到8级"));
  EXPECT_TRUE(CanSee("Common_tips"));
}

TEST_F(Missions, ATrainingClaimAndATroopsUpgradeCount) {
  constexpr int kTrainingClaims = 10, kTroopUpgrades = 25;
  // Gives the progress of the first mission of that kind. The list must hold one, since the result
  // of find is used directly, and the local copy keeps it alive until done has been read.
  const auto done = [](MissionType type, int subType) {
    const auto missions = MissionsOf(type);
    return std::ranges::find(
               missions, subType,
               [](const MissionProgress& mission) { return Tables().FindMissionData(mission.id)->SubType; })
        ->done;
  };
  // An hour has to pass before the training ground has something to collect.
  LetTimePass(3600);
  ClickAtOnce("XunlianchangBtn");
  ClickAtOnce("XunlianChangPart/lingquBtn");
  PutRewardsAway();
  // One collection counts for the daily mission and for the achievement alike.
  EXPECT_EQ(std::pair(done(kDailyMissions, kTrainingClaims), done(kAchievements, kTrainingClaims)), std::pair(1, 1));

  // Pays for the upgrade below; without it the button could not do its work.
  GivePlayer("1:12:50000|4:1001:50");
  SendEvent(OPEN_FORMATION_PANEL, 1);
  PlayFrames(3);
  TapWidget("fenBingList[1]/HaveHero_UpButton_Button");
  TapWidget("Uptroops_Tuarms/upbtn");
  FinishRequests();
  PlayFrames();
  EXPECT_EQ(done(kDailyMissions, kTroopUpgrades), 1);
}

TEST_F(Missions, TheDailyBarLightsItsMarkersAndOpensItsChestOnceADay) {
  const int tickets = Record(OneEventEnums::RuchangjuanNum).Extend;
  CompleteAll(kDailyMissions);
  TapWidget("TaskBtn");
  for (int claimed = 0; claimed < 8; ++claimed) {
    // Integer division: a marker lights with every second claim, so 5 claims give 5 / 2 = 2
    // markers and a fill of 5 * 0.08 = 0.4.
    EXPECT_EQ(CanSee("jindu1") + CanSee("jindu2") + CanSee("jindu3"), claimed / 2);
    EXPECT_FLOAT_EQ(WidgetNamed("DailyShow_Image")->Get<Image>()->Fill(), claimed * 0.08f);
    TapWidget("Daliy_WanCheng_Button");
    ClaimFirstRow();
  }
  // The log starts after the eight rounds, so it holds what these two taps cause: one tip and no
  // award popup. The ticket count is compared with the start of the test, so it covers the taps on
  // the chest inside the loop as well.
  EventLog events({OPEN_TIPS_PANEL, OPEN_AWARD_PANEL});
  TapTwice("Daliy_WanCheng_Button");
  EXPECT_THAT(events.Take(), ElementsAre("已领取"));
  EXPECT_EQ(Record(OneEventEnums::RuchangjuanNum).Extend, tickets + 2);

  LetTimePass(kSecondsADay);
  // The open screen has to close by itself once the day has changed; 61 is the limit for the wait.
  ASSERT_TRUE(RunUntil([] { return !IsScreenShown("RenwuPanel"); }, 61));
  TapWidget("TaskBtn");
  EXPECT_EQ(ReadText("liveness_Text"), "0");
  EXPECT_EQ(Record(OneEventEnums::DeliayTask).Extend, 0);
  EXPECT_FALSE(HasClaimableMission(kDailyMissions));
}

TEST_F(Missions, AChaptersRewardBringsTheNextChapterUntilNoneIsLeft) {
  const int last = static_cast<int>(Tables().MissionTypeDict(kChapterMissions).size());
  EventLog popups({OPEN_AWARD_PANEL});
  TapWidget("TaskBtn");
  // The first chapter has a successor and the last has none. After the last, the record stands at
  // last + 1, a chapter outside the table, and the screen must show its closing text instead of
  // looking it up.
  for (const int chapter : {1, last}) {
    ClaimChapter(chapter);
    EXPECT_THAT(popups.Take(), ElementsAre(Tables().FindLevelFirstTaskData(kChapterMissions, chapter)->ChapterReward));
    EXPECT_EQ(Record(OneEventEnums::CommonTask).Extend, chapter + 1);
    EXPECT_EQ(CanSee("weidacheng"), chapter != last);
  }
  EXPECT_EQ(Player().GeBuduiDataById(1003)->buduiId, 1003);
  EXPECT_EQ(ReadText("renwuLevelName_Text"), "所有任务已完成");
  EXPECT_TRUE(CanSee("renwuLevel/yilingqu"));
}

TEST_F(Missions, AHeroOrSkillThatCannotBeHadAgainIsPaidAndShownInItsWorth) {
  GivePlayer("2:111:1|3:104:1|3:104:1|3:104:1");
  // A copy, taken after the gifts above, so that the differences below come from the two chapters
  // alone.
  const PlayerBaseData before = Base();
  EventLog popups({OPEN_AWARD_PANEL});
  TapWidget("TaskBtn");
  for (const int chapter : {2, 8}) ClaimChapter(chapter);
  // Both chapters pay in currency what the player already has: 250, 800 and 1800 make 2850
  // crystals, and 20 goes to the skill points.
  EXPECT_THAT(popups.Take(), ElementsAre("1:11:250|1:14:20", "1:11:800|1:11:1800"));
  LogInAgain();
  EXPECT_EQ(Base().crystal, before.crystal + 250 + 800 + 1800);
  EXPECT_EQ(Base().skillPoint, before.skillPoint + 20);
}

TEST_F(Missions, TheDesktopStoresBuildHasNoDailyOnes) {
  // Completed daily missions would light the dot on TaskBtn. They are prepared so that its absence
  // shows that this build ignores them.
  CompleteAll(kDailyMissions);
  TheBuildSettings().isSteam = true;
  TapWidget("TaskBtn");
  EXPECT_FALSE(CanSee("daily_Toggle") || WidgetNamed("TaskBtn_tips")->IsActive());
  EXPECT_TRUE(CanSee("renwuLevel"));

  // The first row is not complete here, so its button leads to the place where the mission is
  // played and closes the missions screen.
  TapWidget(kFirstRowsButton);
  EXPECT_FALSE(IsScreenShown("RenwuPanel"));
  EXPECT_TRUE(IsScreenShown("ShenyuanPanel"));
}

struct FirstWeek : Missions {
  static void Open() {
    SendEvent(OPEN_NEWPLAYER_PANEL);
    RunFrames(3);
  }
  static void NoteAsClaimed(int count) {
    FirstWeekClaims claims = ReadFirstWeek();
    claims.tasks = {9999};  // which the table does not have
    // Five ids for a day, with the day as the hundreds: i = 0 gives 101, i = 4 gives 105, i = 5
    // gives 201, and i = 32 gives 703.
    for (int i = 0; i < count; ++i) claims.tasks.push_back((1 + i / 5) * 100 + 1 + i % 5);
    WriteFirstWeek(claims);
    Open();
  }
};

TEST_F(FirstWeek, ADayOpensAtItsMidnightAndStaysChosenAfterAClaim) {
  Player().PlayerBaseData->pveMaxLevel = 131;
  Open();
  // On the first day a tap on day 7 must change nothing: day 1 stays chosen, and day 7 has no dot
  // although its goal is already met.
  TapWidget("daylist_Content[7]/click_Button");
  EXPECT_TRUE(CanSee("daylist_Content[1]/select") && CanSee("daylist_Content[1]/daily_tips"));
  EXPECT_FALSE(CanSee("daylist_Content[7]/daily_tips"));

  LetTimePass(6 * kSecondsADay);
  Player().PlayerBaseData->pveMaxLevel = 131;
  Open();
  EXPECT_THAT(ReadText("NewPlayerPanel/time_Text"), testing::MatchesRegex("[0-9]+时"));
  const int gems = Player().PlayerBaseData->crystal;
  TapWidget("daylist_Content[7]/click_Button");
  TapTwice(kFirstRowsButton);
  PutRewardsAway();
  EXPECT_TRUE(CanSee("daylist_Content[7]/select") && CanSee("TaskBookListParent[1]/yilingqu"));
  LogInAgain();
  // The five zeros are the chests, none opened, and after the bar come the claimed ids: here the
  // first of day 7.
  EXPECT_EQ(Record(OneEventEnums::ZhucheTime).EventStr, "0+0+0+0+0|701");
  EXPECT_EQ(Player().PlayerBaseData->crystal, gems + 110);
}

TEST_F(FirstWeek, TheLastChestShowsItsHeroUntilItIsEarnedAndThenGivesHerOnce) {
  EventLog popups({OPEN_AWARD_PANEL});
  const int gems = Player().PlayerBaseData->crystal;
  NoteAsClaimed(32);
  // 32 claims at 20 points each. The unknown id 9999 adds nothing, or this would read 660.
  EXPECT_EQ(ReadText("nowhydnum_Text"), "640");
  TapWidget("leijiawarlist[5]/click_Button");
  EXPECT_NO_THROW(SeeText("awardlist", "沙曲"));

  // One more claim makes 660, which is enough for the last chest. The log runs since the start of
  // the test, so its single popup also proves that the look into the closed chest paid nothing.
  NoteAsClaimed(33);
  TapTwice("leijiawarlist[5]/click_Button");
  PutRewardsAway();
  EXPECT_THAT(popups.Take(), SizeIs(1));
  EXPECT_TRUE(CanSee("leijiawarlist[5]/yilingqu"));
  LogInAgain();
  EXPECT_TRUE(Player().GetIPlayerHeroDict().contains(106));
  EXPECT_EQ(Player().PlayerBaseData->crystal, gems + 500);
  EXPECT_TRUE(ReadFirstWeek().chests[4]);
}

}  // namespace
}  // namespace ember
