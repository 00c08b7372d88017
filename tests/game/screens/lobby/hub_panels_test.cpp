/*
 * Plays the panels that open over the hub and compares what they show with what the player holds
 * afterwards. A test first sets tables, records or the clock, then opens a panel by its button,
 * claims something and puts the reward popup away before the next tap. Claims are kept as text or
 * time in the player's one-event records, and the currencies are read from Base. Where a result
 * has to last, the test logs in again before it looks.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/game_day.h"
#include "game/data/tables/table_set.h"
#include "game/framework/screen_controller.h"
#include "game/player/guide_marks.h"
#include "tests/game/screens/lobby/at_the_hub.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int kHour = 3600;

// The gate's effect goes off while a panel or a drop is shown, so it also tells whether the hub
// has noticed the closing.
bool GateShines() { return WidgetNamed("migongvfxgo")->IsActive(); }

// The base is constructed first, so it is already in place while the hall is entered.
struct HubPanels : WithoutWarnings {
  HubPanels() { EnterHall(); }
};

TEST_F(HubPanels, EachRestsTheGateAndOnlyItsButtonClosesIt) {
  const std::pair<const char*, std::string> panels[] = {{"changeHead", "changeheadicon"},
                                                        {"SignBtn", "signPart"},
                                                        {"guoqingBtn", "guoqingPart"},
                                                        {"chunjieBtn", "chunjiePart"},
                                                        {"XunlianchangBtn", "XunlianChangPart"},
                                                        {"RMBBtn", "RMBPart"},
                                                        {"BuduiLibaoBtn", "buduiLibaoPart"},
                                                        {"EquipLibaoBtn", "EquipLibaoPart"},
                                                        {"missionLeaderBtn", "missionLeaderPart"}};
  const Vec2 settings = PointToPress("settingBtn");
  for (const auto& [button, panel] : panels) {
    ClickAtOnce(button);
    // This press lands where the settings button was: it must neither close the panel nor reach
    // the button behind it.
    TapPoint(settings);
    EXPECT_TRUE(CanSee(panel) && !GateShines() && !IsScreenShown("SetPanel")) << panel;
    // No price in money and no word for buying may appear on these panels.
    EXPECT_THAT(ReadText(panel), testing::Not(testing::ContainsRegex("￥|[0-9]元|购买"))) << panel;
    TapWidget(panel + "/CloseBtn");
    EXPECT_TRUE(!CanSee(panel) && GateShines()) << panel;
    // Closing a sign-in panel can itself pay the day's reward, and the popup would lie over the
    // next button.
    PutRewardsAway();
  }
}

TEST_F(HubPanels, ADropIsAnnouncedAndThenShownOnce) {
  // In a reward such as "3:101:1" the parts are kind, id and amount or level; here it is the book
  // of skill 101 at level 1. That entry in level 25 is the drop being announced.
  Tables().TakeTable("Migong", R"([{"MiGongID":24,"BossReward":"0#4:1002:1|1:11:5"},
    {"MiGongID":25,"ChildLevelName":"2-5","BossReward":"0#1:11:5|3:101:1"}])");
  ShowHubAtLevel(24);
  EXPECT_EQ(ReadText("DropTipsPart/TipTxt"), "第2-5关");
  // Level 25 is reached but not yet won, so the drop stays an announcement; at 26 it is shown.
  ShowHubAtLevel(25);
  EXPECT_FALSE(CanSee("DropPopPart"));

  ShowHubAtLevel(26);
  EXPECT_FALSE(WidgetNamed("DropTipsPart")->IsActive());
  EXPECT_EQ(ReadText("DropPopPart/TitleTxt"), "获得技能");
  EXPECT_EQ(ReadText("DropPopPart/DescTxt"), Tables().GetSkillsLvid(101, 1)->Detail);
  EXPECT_THAT(UntidyThings(), IsEmpty());
  // The gate goes dark with some delay after the drop appears, so it is looked at later.
  RunSeconds(0.6f);
  EXPECT_FALSE(GateShines());
  ShowHub();
  EXPECT_TRUE(!CanSee("DropPopPart") && GateShines());
}

TEST_F(HubPanels, TheGateShinesOnWhenADropIsPutAwayAtOnce) {
  ShowHubAtLevel(12);
  TapWidget("DropPopPart/CloseBtn");
  // A delayed darkening that is still pending when the drop is closed must not switch the gate off
  // afterwards.
  RunSeconds(1);
  EXPECT_TRUE(GateShines());
}

TEST_F(HubPanels, ATierIsGivenOnceWithItsTroop) {
  const int gems = Base().crystal, cards = Player().GeBuduiDataById(1001)->buduiNum;
  TapWidget("RMBBtn");
  // The second tap of the pair must add nothing, which the sums of gems and cards below would
  // reveal.
  TapTwice("RMBPart/signgrid[1]/lingqu_Button");
  PutRewardsAway();
  EXPECT_EQ(Record(OneEventEnums::RMBGETData).EventStr, "1|0|0|0|0|0|0");

  Record(OneEventEnums::RMBGETData).EventStr = "1";  // as if there had been one tier only
  TapWidget("RMBPart/signgrid[4]/lingqu_Button");
  PutRewardsAway();
  LogInAgain();
  // Claiming the fourth tier on the short record "1" fills the gap with zeros and leaves the first
  // tier claimed.
  EXPECT_EQ(Record(OneEventEnums::RMBGETData).EventStr, "1|0|0|1");
  // The two tiers pay 30 and 60 gems, 90 together.
  EXPECT_EQ(Base().crystal, gems + 30 + 60);
  EXPECT_EQ(Player().GeBuduiDataById(1001)->buduiNum, cards + 2);
  EXPECT_EQ(Player().GeBuduiDataById(3001)->buduiId, 3001);
  EXPECT_EQ(Player().GeBuduiDataById(3001)->buduiNum, 1);
}

TEST_F(HubPanels, ATierMayHoldASkillBookAndTheTrackLeadsToTheShop) {
  EventLog events({OPEN_SHOP_PANEL});
  // Changed before the panel opens, so that the first tier is paid from the new text: book 125 at
  // level 2.
  Tables().GetRMBAwardDayList().front()->Troop = "3:125:2";
  TapWidget("RMBBtn");
  TapWidget("RMBPart/signgrid[1]/lingqu_Button");
  PutRewardsAway();
  TapWidget("RMBPart/gotoBtn");
  EXPECT_THAT(events.Take(), SizeIs(1));
  // The way to the shop closes the panel by itself, without its close button.
  EXPECT_FALSE(WidgetNamed("RMBPart")->IsActive());
  LogInAgain();
  EXPECT_EQ(Player().GetPlayerSkillBookDataList().at(125)->level, 2);
}

TEST_F(HubPanels, APackStaysAllDayAndIsDrawnAnewWhenTheTableHasLostIt) {
  for (const auto& [button, panel, key] : {std::tuple("BuduiLibaoBtn", "buduiLibaoPart", PreferenceKey::kTroopPackId),
                                           {"EquipLibaoBtn", "EquipLibaoPart", PreferenceKey::kEquipmentPackId}}) {
    // Reads the whole panel as one text, which serves as the identity of the pack.
    const auto look = [&] {
      ClickAtOnce(button);
      RunFrames();
      return ReadText(panel);
    };
    std::set<std::string> packs;
    // Sixteen days give the three packs room to turn up; the check with the lost id relies on
    // having seen them.
    for (int day = 1; day <= 16; ++day) {
      SetLocalTime(3, day, 9);
      const std::string morning = look();
      if (packs.insert(morning).second) EXPECT_THAT(UntidyThings(), IsEmpty()) << morning;
      // An hour later on the same day the pack must be the same.
      SetLocalTime(3, day, 10);
      EXPECT_EQ(look(), morning);
    }
    EXPECT_THAT(packs, SizeIs(3));
    // 799 stands for a pack that is no longer in the table, so a new one has to be drawn from the
    // known three.
    Preferences::SetInt(key, 799);
    EXPECT_TRUE(packs.contains(look()));
    ShowHub();
  }
}

TEST_F(HubPanels, TheFirstPackWaitsForTheFourthLevel) {
  for (const int level : {13, 14}) {
    ShowHubAtLevel(level);
    // The event asks for the pack at both levels, but at 13 the panel must stay closed.
    SendEvent(OPEN_MAIN_SHOUCHONGBTN, 701);
    EXPECT_EQ(WidgetNamed("shouchongPart")->IsActive(), level == 14);
  }
}

TEST_F(HubPanels, EverySeriesGivesEachOfItsDaysOnce) {
  EventLog popups({OPEN_AWARD_PANEL});
  const std::tuple<const char*, std::string, int, size_t> series[] = {
      {"SignBtn", "signPart", OneEventEnums::QianDaoTimes, 7},
      {"guoqingBtn", "guoqingPart", OneEventEnums::GuoQingData, 8},
      {"chunjieBtn", "chunjiePart", OneEventEnums::ChunjieData, 8}};
  const int gold = Base().money;
  // The ninth day lies beyond the longest series, so by then no panel may pay.
  for (size_t day = 1; day <= 9; ++day) {
    for (const auto& [button, panel, record, days] : series) {
      ClickAtOnce(button);
      RunFrames();
      // On day 3 nothing is tapped, to show that closing the panel pays the waiting day too.
      if (day <= days && day != 3) TapTwice(fmt::format("{}/signgrid[{}]/lingqu_Button", panel, day));
      PutRewardsAway();
      TapWidget(panel + "/CloseBtn");
      // On day 3 the popup comes only here, after the close button.
      PutRewardsAway();
      // The comparison counts as 1 or 0: one popup while the series lasts and none after it.
      EXPECT_THAT(popups.Take(), SizeIs(day <= days)) << panel << " on day " << day;
    }
    EXPECT_FALSE(CanSee("SignBtn_tips"));
    EXPECT_EQ(CanSee("SignBtn"), day < 7);
    LetTimePass(kSecondsADay);
  }
  LogInAgain();
  // 13000 gold from the three series together, the untapped day 3 included.
  EXPECT_EQ(Base().money, gold + 2000 + 5000 + 2 * 3000);
  for (const auto& [button, panel, record, days] : series) EXPECT_EQ(Record(record).EventStr, std::to_string(days));
}

TEST_F(HubPanels, OnlyAFestivalTakesTheSameDayOfAnotherMonthForToday) {
  // Both records get one claim on 5 January, and the look comes on 5 February.
  SetLocalTime(1, 5);
  for (const int record : {OneEventEnums::QianDaoTimes, OneEventEnums::ChunjieData})
    Player().CreateOneEvent(record, Player().NowServerTime(), "1");
  SetLocalTime(2, 5);
  ClickAtOnce("SignBtn");
  ClickAtOnce("chunjieBtn");
  // Child counts from 0 while the brackets in a path count from 1, so this is the second day. The
  // sign-in offers it; the festival, which sees the same day number, does not.
  EXPECT_TRUE(WidgetNamed("signPart/signgrid")->Child(1)->FindBelow("lingqu_Button")->IsActive());
  EXPECT_FALSE(WidgetNamed("chunjiePart/signgrid")->Child(1)->FindBelow("lingqu_Button")->IsActive());
}

TEST_F(HubPanels, TheTrainingGroundPaysWhatItShowsAndKeepsTheEnergyPurchases) {
  EventLog popups({OPEN_AWARD_PANEL});
  // The rates are 120 gold, 60 experience and one gem an hour. Two days pay no more than 11 hours,
  // 11 * 120 = 1320. Three hours and the 31 seconds below give 361.03 gold, cut to 361, and 180.5
  // experience, cut to 180.
  constexpr std::pair<int, const char*> kYields[] = {{48 * kHour, "1:11:11|1:12:1320|1:17:660"},
                                                     {3 * kHour, "1:11:3|1:12:361|1:17:180"},
                                                     {kHour / 2, "1:12:61|1:17:30"}};
  for (const auto& [seconds, rewards] : kYields) {
    LetTimePass(seconds);
    RunSeconds(31);  // in which a new day is noticed
    const int gems = Base().crystal, gold = Base().money, experience = Base().ExpGoin;
    // Puts a purchase count of 2 into the text and keeps the time in Extend; the claim must renew
    // the time and leave the count alone.
    Player().CreateOneEvent(OneEventEnums::Xunlianchang, Record(OneEventEnums::Xunlianchang).Extend, "2");
    TapWidget("XunlianchangBtn");
    TapTwice("XunlianChangPart/lingquBtn");
    PutRewardsAway();
    EXPECT_THAT(popups.Take(), ElementsAre(rewards));
    const std::string paid =
        fmt::format("1:11:{}|1:12:{}|1:17:{}", Base().crystal - gems, Base().money - gold, Base().ExpGoin - experience);
    // Half an hour earns no whole gem. The popup leaves such an entry out, so the zero is removed
    // from the paid text before comparing.
    EXPECT_EQ(Replace(paid, "1:11:0|", ""), rewards) << "nothing is shown that is not won";
    EXPECT_EQ(Record(OneEventEnums::Xunlianchang).EventStr, "2");
    EXPECT_TRUE(CanSee("TaskBtn_tips"));
  }
}

TEST_F(HubPanels, TheTrainingGroundNeedsHalfAnHourAndCountsNothingBackwards) {
  EventLog toasts({OPEN_TIPS_PANEL});
  // The negative value puts the last claim an hour into the future, which must count as no time at
  // all. 1799 seconds are one short of half an hour and show 120 * 1799 / 3600 = 59.97, cut to 59
  // gold.
  for (const auto& [seconds, time, gold] : {std::tuple(-kHour, "00:00:00", 0), {1799, "00:29:59", 59}}) {
    Record(OneEventEnums::Xunlianchang).Extend = Player().NowServerTime() - seconds;
    ClickAtOnce("XunlianchangBtn");
    RunFrames();
    TapWidget("Button2");
    EXPECT_THAT(toasts.Take(), ElementsAre(Tables().GetLanguageByKey("NOTimeReady")));
    EXPECT_EQ(ReadText("XunlianChangPart/time_Text"), time);
    EXPECT_EQ(ReadNumber("XunlianChangPart/awardList[2]"), gold);
  }
}

TEST_F(HubPanels, TheTrainingGroundTakesTheNearestRatesAndShowsTheSuzerainsShare) {
  Tables().TakeTable("XunLianChang", R"([{"PveId":11,"Money":10},{"PveId":14,"Money":240},{"PveId":21,"Money":500}])");
  Player()._PlayerPvpData = Player().CrateNewPlayerPvpData();
  Player()._PlayerPvpData->suzerain = New(CaptiveData{.playerPVPInfo = New(PlayerPVPBaseData{.userId = 7})});
  // Level 16 has no row of its own: the rate comes from row 14 below it, and the next rate shown
  // from row 21 above.
  Player().PlayerBaseData->pveMaxLevel = 16;
  Record(OneEventEnums::Xunlianchang).Extend = Player().NowServerTime() - 5400;
  TapWidget("XunlianchangBtn");
  EXPECT_EQ(ReadText("goldTxt1"), "240/小时");
  EXPECT_EQ(ReadText("goldTxt2"), "500/小时");
  // 5400 seconds are 1.5 hours, so 240 * 1.5 = 360 gold, of which the suzerain takes a tenth: 360
  // - 36 = 324.
  EXPECT_EQ(ReadNumber("XunlianChangPart/awardList[2]"), 324);
  EXPECT_TRUE(CanSee("zhanlingzhe"));
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

TEST_F(HubPanels, TheLeaderLeadsToEachKindOfGoal) {
  EventLog events({SHOW_PLAYERGUIDE_STEP, OPEN_HERO_PANEL, OPEN_SHENYUAN_PANEL});
  // Hero 102 is raised above the others' start, and goals 31 and 13 then lead to that hero.
  Player().GetPlayerHeroDataByID(102)->heroLv = 2;
  const std::pair<int, std::vector<std::string>> cases[] = {{1, {"SHOW_PLAYERGUIDE_STEP 2"}},
                                                            {2, {"SHOW_PLAYERGUIDE_STEP 3"}},
                                                            {5, {"OPEN_SHENYUAN_PANEL 1"}},
                                                            {31, {"OPEN_HERO_PANEL 102", "SHOW_PLAYERGUIDE_STEP 4"}},
                                                            {13, {"OPEN_HERO_PANEL 102", "SHOW_PLAYERGUIDE_STEP 7"}}};
  for (const auto& [step, sent] : cases) {
    Record(OneEventEnums::newPlayerGuide).Extend = step;
    ClickAtOnce("missionLeaderBtn");
    ClickAtOnce("missionLeaderPart/gotoButton");
    EXPECT_EQ(events.Take(), sent) << step;
  }
}

TEST_F(HubPanels, EveryGoalHasASpeakerTidyWordsAndAWayToAScreen) {
  // A screen counts when it lies on the UI canvas and is active; modules of other canvas types are
  // ignored.
  const auto isOpen = [](const auto& module) {
    return module->Info().canvasType == UICanvasType::UI && module->IsActive();
  };
  for (const auto& [id, step] : Tables().All().MissionLeaderDict) {
    Record(OneEventEnums::newPlayerGuide).Extend = id;
    Player().PlayerBaseData->pveMaxLevel = step->MissionType == 1 ? 11 : 21;
    TapWidget("missionLeaderBtn");
    EXPECT_NE(ReadText("speakerName"), "") << id;
    EXPECT_THAT(UntidyThings(), IsEmpty()) << id;
    TapWidget("gotoButton");
    // A goal with a uiIndex leads to a tutorial step instead, so no open screen is asked of it.
    EXPECT_TRUE(step->uiIndex != 0 || std::ranges::any_of(Screens().Modules(), isOpen)) << id;
    // Whatever the goal opened has to go, or it would cover the leader's button in the next round.
    for (const auto& module : Screens().Modules()) {
      if (isOpen(module)) module->View().Hide();
    }
    ShowHub();
  }
}

TEST_F(HubPanels, AGoalIsPaidOnceAndKeepsTheMarks) {
  const int points = Base().skillPoint;
  Record(OneEventEnums::newPlayerGuide).Extend = 2;
  // Goal 2 is reached by finishing tutorial step 3, so this mark makes it payable.
  AddGuideMark(3);
  TapWidget("missionLeaderBtn");
  TapTwice("missionLeaderPart/lingquBtn");
  PutRewardsAway();
  LogInAgain();
  EXPECT_EQ(Base().skillPoint, points + 200);
  // Goal number and marks share one record: Extend moves from 2 to 3 while EventStr has to keep
  // its marks.
  EXPECT_EQ(Record(OneEventEnums::newPlayerGuide).Extend, 3);
  EXPECT_TRUE(HasGuideMark(3));
}

TEST_F(HubPanels, APortraitChangesOnlyWhenItIsConfirmed) {
  EventLog toasts({OPEN_TIPS_PANEL});
  // The portrait is also kept in the arena data, which has to exist for the comparison below.
  Player()._PlayerPvpData = Player().CrateNewPlayerPvpData();
  for (const auto& [way, portrait] : {std::pair("changeheadicon/CloseBtn", 1), {"headOkBtn", 2}}) {
    TapWidget("changeHead");
    TapWidget("headList[2]/heroClick_Button");
    // Portrait 11 is a ranking reward and is refused with a toast, so the choice stays on 2.
    TapWidget("headList[11]/heroClick_Button");
    EXPECT_THAT(toasts.Take(), ElementsAre("排行奖励的头像不能购买"));
    TapWidget(way);
    FinishRequests();
    EXPECT_EQ(Base().portrait, portrait);
    EXPECT_EQ(Player()._PlayerPvpData->playerPVPInfo->portraitId, portrait);
  }
}

}  // namespace
}  // namespace ember
