/*
 * Drives the campaign screen of a new player from the list of chapters to the start of a level. A
 * typical test enters the hall, sets progress, energy and gems, opens the panel through an event
 * and then taps widgets and reads their texts, or the player's records. Levels are numbered
 * chapter * 10 + place, and progress names the next level to beat, so 26 means that chapter 2 is
 * passed up to its fifth level. Sweeps and purchases are requests, so their results are read after
 * FinishRequests.
 */
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "game/core/events.h"
#include "game/data/text_forms.h"
#include "game/framework/scene_system.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/records/player_messages.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/record_store.h"
#include "game/screens/modes/campaign/campaign_widgets.h"
#include "game/screens/modes/campaign/star_goals.h"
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
using testing::IsEmpty;

// In the model and in the store.
void SetProgress(int nextLevel, int energy = 6, int gems = 200) {
  // This is a copy, so the numbers reach the store only through the Set at the end; without it the
  // model alone would change.
  auto stored = DataCacheComponent::Get<PlayerBaseInfo>();
  stored.pveMaxLevel = Base().pveMaxLevel = nextLevel;
  stored.Energy = Base().energy = energy;
  stored.Crystal = Base().crystal = gems;
  DataCacheComponent::Set(stored);
}

// With chapter 0 the panel chooses by itself what to show; any other number opens the levels of
// that chapter.
void OpenCampaign(int chapter = 0) { Send(OPEN_SHENYUAN_PANEL, chapter); }
void TapLevel(int place) { TapWidget(fmt::format("guanka_Content[{}]/Enter_Button", place)); }
int CountSeen(const Ref<Object>& parent) { return static_cast<int>(SeenChildren(*parent).size()); }

// Its experience raises a new player's level. Gives the rewards that were shown.
std::string ClosePopupsOfSweep() {
  // The popups follow from the reply, so that comes first. The level-up panel is closed before the
  // rewards, and their text is read while the award panel is still open.
  FinishRequests();
  RunSeconds(0.5f);
  TapWidget("LevelUpPanel/close_Button");
  const std::string rewards = ReadText("AwardList");
  RunSeconds(0.3f);
  TapWidget("GetAwardPanel/maskBtn");
  return rewards;
}

// A sign for each level: its stars, "!" with the seal, ">" for the next to beat, "x" when it is locked.
std::string SeenLevels() {
  // Progress 26 in chapter 2 gives "3!2103!>": three stars with the seal, then 2, 1 and 0 stars,
  // three with the seal again, and the level to beat next.
  std::string signs;
  for (const Ref<Object>& card : WidgetNamed("guanka_Content")->Children()) {
    const auto shows = [&](std::string_view name) { return card->FindBelow(name)->IsActiveInScene(); };
    // A level passed without stars still gives a "0", which tells it apart from a locked one.
    if (shows("straobjlight")) signs += std::to_string(CountSeen(card->FindBelow("straobjlight")));
    for (const auto& [name, sign] : {std::pair{"Pass", '!'}, {"current", '>'}, {"lock", 'x'}}) {
      if (shows(name)) signs += sign;
    }
    // A card shows either its picture or its lock, so both or neither is an error.
    EXPECT_NE(shows("icon"), shows("lock"));
  }
  return signs;
}

TEST(Campaign, GoalsAreDescribed) {
  // Goals are separated by "#", and "*" brings the number: "2*3" ends in "≥3". A number that is
  // absent or unreadable gives the wording without one, and unknown goals such as 77 and 9 are
  // dropped together with their separator.
  const std::pair<const char*, const char*> kCases[] = {
      {"2*3#5*50", "英雄学习技能数量≥3#金币消耗≥50"},
      {"4*1#6", "集齐1个羁绊#使用军事策略"},
      {"1#5*x", "士兵数量达标#金币消耗达标"},
      {"77#3#9", "英雄不死"},
      {"x#", ""},
      {" ", ""},
  };
  for (const auto& [goals, text] : kCases) EXPECT_EQ(GetThreeStarConditionText(goals), text) << goals;
}

TEST(Campaign, AChapterShowsHowFarThePlayerHasCome) {
  EnterHall();
  // Six entries belong to each chapter: the first six add up to 16 stars, the others to 11. At
  // progress 26 chapter 2 shows only 9, because the 2 stored for its sixth level does not count
  // until that level is passed. Chapter 3 has no entries and shows zeros.
  Record(OneEventEnums::ThreeStarPass).EventStr = "3|3|3|3|3|1|3|2|1|0|3|2";
  const struct {
    int progress, chapter, marks;
    const char *levels, *stars;
  } kCases[] = {{11, 1, 0, ">xxxxx", "0 / 18"}, {26, 1, 6, "3!3!3!3!3!1", "16 / 18"}, {26, 2, 5, "3!2103!>", "9 / 18"},
                {26, 3, 0, "xxxxxx", "0 / 18"}, {31, 2, 6, "3!2103!2", "11 / 18"},    {41, 3, 6, "000000", "0 / 18"}};
  for (const auto& [progress, chapter, marks, levels, stars] : kCases) {
    SCOPED_TRACE(fmt::format("chapter {} at {}", chapter, progress));
    SetProgress(progress);
    OpenCampaign(chapter);
    EXPECT_EQ(SeenLevels(), levels);
    EXPECT_EQ(CountSeen(WidgetNamed("jindutongguangrid")), marks);
    EXPECT_EQ(ReadText("levelInfo/starText"), stars);
    // Integer division gives the chapter reached: 26 / 10 = 2, so chapter 3 is grey and chapter 2
    // is not.
    EXPECT_EQ(WidgetNamed("levelInfo/icongray_Image")->Get<Image>()->grey, chapter > progress / 10);
    EXPECT_EQ(WidgetNamed("level_Content")->ChildCount(), 12);
  }
}

TEST(Campaign, APassedLevelOffersItsRepeatRewardAndMarksWhatThreeStarsWon) {
  EnterHall();
  SetProgress(13);
  // Both levels are passed at progress 13, but only the first has three stars, so only there is
  // the prize marked as taken.
  Record(OneEventEnums::ThreeStarPass).EventStr = "3|2";
  OpenCampaign(1);
  TapLevel(1);
  EXPECT_EQ(ReadText("pve_awardList"), "200 50 1");
  EXPECT_TRUE(CanSee("sanxing_awardList[2]/yijingqu"));
  EXPECT_TRUE(CanSee("saodangBtn") && CanSee("EnterMigonBtn"));
  EXPECT_FALSE(CanSee("BianduiBtn"));
  TapWidget("CloseMapInfoBtn");
  TapLevel(2);
  EXPECT_FALSE(CanSee("sanxing_awardList[2]/yijingqu"));
}

TEST(Campaign, TheListOpensAtTheChapterThatWasReachedAndTheMapFollowsTheLevels) {
  EnterHall();
  for (int chapter = 1; chapter <= 12; ++chapter) {
    SetProgress(chapter * 10 + 1);
    // No chapter is named here, so the list itself has to scroll until the card of the reached
    // chapter lies fully within the width.
    OpenCampaign();
    const Box card = WidgetNamed("level_Content")->Child(chapter - 1)->Get<Rect>()->BoxOnCanvas();
    EXPECT_TRUE(card.min.x >= 0 && card.max.x <= 1920) << chapter;
  }
  OpenCampaign(3);
  const Ref<Rect> map = WidgetNamed("bg_guanqia")->Get<Rect>(), levels = WidgetNamed("guanka_Content")->Get<Rect>();
  const Vec2 before = map->AnchoredPosition();
  levels->SetAnchoredPosition({-200, 0});
  PlayFrames();
  // The list must still be well out of place at this moment; otherwise the comparison of the two
  // offsets would hold even for a map that never moves.
  EXPECT_LT(levels->AnchoredPosition().x, -100);
  EXPECT_NEAR(map->AnchoredPosition().x, before.x + levels->AnchoredPosition().x, 0.1f);
  RunSeconds(2);
  // Nobody holds the list, so it springs back, and the map has to return with it.
  EXPECT_NEAR(glm::distance(map->AnchoredPosition(), before), 0, 0.1f);
}

TEST(Campaign, AThirteenthChapterNeedsNoMoreThanItsRows) {
  EnterHall();
  std::vector<std::string> rows;
  for (int chapter = 1; chapter <= 13; ++chapter) {
    // Each row has just an id, a chapter, a difficulty and a level name; for chapter 13 the id
    // becomes 131. As no chapter name is given, the title starts with the space that normally
    // follows it.
    rows.push_back(
        fmt::format(R"({{"MiGongID":{0}1,"ChaptersId":{0},"DiffcultId":1,"ChildLevelName":"{0}-1"}})", chapter));
  }
  Tables().TakeTable("Migong", "[" + Join(rows, ",") + "]");
  SetProgress(131);
  OpenCampaign(13);
  TapLevel(1);
  EXPECT_EQ(ReadText("LevelName_Text"), " 13-1");
  EXPECT_TRUE(CanSee("EnterMigonBtn"));
}

TEST(Campaign, QuickPressesSpendTheLastEnergyOnce) {
  EnterHall();
  SetProgress(12, 1);
  OpenCampaign(1);
  TapLevel(1);
  // The clicks follow each other before any reply arrives. The first has to claim the only energy
  // at once, so the second sweep pays nothing and the third click does not leave the hall: 1200
  // gold is the starting 1000 plus one reward of 200.
  for (const char* button : {"saodangBtn", "saodangBtn", "EnterMigonBtn"}) ClickAtOnce(button);
  EXPECT_EQ(ClosePopupsOfSweep(), "200 50 1");
  EXPECT_EQ(Scenes().CurrentSceneName, "GameHall");
  EXPECT_EQ(ReadText("ShenyuanPanel/GoldText"), "1200");
  EXPECT_EQ(ReadText("energyText"), "0 / 6");
  EXPECT_EQ(Player().missionsOneEvetStrDict()[2002], "2002+1+0");
}

TEST(Campaign, ARefusedSweepShowsAndCountsNothing) {
  EnterHall();
  SetProgress(12);
  OpenCampaign(1);
  TapLevel(1);
  const std::string mission = Player().missionsOneEvetStrDict()[2002];
  // The handler is replaced after the mission entry was noted, so the comparison at the end shows
  // that a sweep is counted only once it is accepted.
  MessageDispatcherComponent::ReplaceHandlers<C2G_GetAwardByConfig>([](const auto&, auto&) { Refuse(kDataError); });
  TapWidget("saodangBtn");
  FinishRequests();
  RunSeconds(0.5f);
  EXPECT_EQ(ReadText("TipsPanel"), kDataError.message);
  EXPECT_FALSE(IsScreenShown("GetAwardPanel") || IsScreenShown("LevelUpPanel"));
  EXPECT_EQ(Player().missionsOneEvetStrDict()[2002], mission);
}

TEST(Campaign, EnergyIsSoldTwiceADay) {
  EnterHall();
  // The same record holds the number of purchases in EventStr and this other value in Extend;
  // buying energy must leave the latter as it was.
  const int lastTraining = Record(OneEventEnums::Xunlianchang).Extend;
  OpenCampaign(1);
  TapLevel(1);
  // Confirms the offer and presses the enter button again before the reply; that second press must
  // not bring up another offer.
  const auto buy = [](int gems, std::string_view offer) {
    SetProgress(11, 0, gems);
    TapWidget("EnterMigonBtn");
    EXPECT_THAT(ReadText("CommonPanel/ContentText"), testing::EndsWith(std::string(offer)));
    ClickAtOnce("QUEDINGBtn");
    ClickAtOnce("EnterMigonBtn");
    FinishRequests();
    PlayFrames(2);
    EXPECT_FALSE(IsScreenShown("CommonPanel"));
  };
  EXPECT_TRUE(IsRed("EnterMigonBtn"));
  // The price is 100 gems, as 250 become 150 below. With 99 the purchase fails and uses up
  // nothing, so the next offer still says that two are left.
  buy(99, "剩余2次");
  EXPECT_EQ(ReadText("TipsPanel"), "货币不足");
  SendEvent(CLOSE_TIPS_PANEL);
  buy(250, "剩余2次");
  EXPECT_EQ(ReadText("energyText"), "3 / 6");
  EXPECT_EQ(ReadText("ShenyuanPanel/GemText"), "150");
  buy(100, "剩余1次");

  // Both purchases are used up, so there is no red mark, and the button answers with a toast
  // instead of an offer.
  SetProgress(11, 0);
  SendEvent(UPDATE_MAIN_RES);
  EXPECT_FALSE(IsRed("EnterMigonBtn"));
  TapWidget("EnterMigonBtn");
  EXPECT_EQ(ReadText("TipsPanel"), "体力不足");
  LogInAgain();
  EXPECT_EQ(Record(OneEventEnums::Xunlianchang).EventStr, "2");
  EXPECT_EQ(Record(OneEventEnums::Xunlianchang).Extend, lastTraining);
}

TEST(Campaign, AnOfferThatStayedOpenOvernightCountsForTheNewDay) {
  EnterHall();
  SetProgress(11, 0);
  // One purchase is already noted for today. The day changes while the offer is open, so the count
  // starts again and confirming leads to "1", not "2".
  Player().CreateOneEvent(OneEventEnums::Xunlianchang, 0, "1");
  OpenCampaign(1);
  TapLevel(1);
  TapWidget("EnterMigonBtn");
  Clock::Skip(24 * 3600);
  RunSeconds(1);
  // What the new day brings is not cut off at the usual limit of 6.
  EXPECT_EQ(ReadText("energyText"), "15 / 6");
  TapWidget("QUEDINGBtn");
  FinishRequests();
  EXPECT_EQ(Record(OneEventEnums::Xunlianchang).EventStr, "1");
}

TEST(Campaign, HardOpensInChapterFiveWithItsOwnProgress) {
  EnterHall();
  SetProgress(50);
  OpenCampaign();
  TapWidget("kunnan_Toggle");
  // At 50 the toggle must not even create the record; its first use at 51 does, with 11 as the
  // next hard level.
  EXPECT_FALSE(Player().GetFindOneEventData(OneEventEnums::PVEKunNan));

  SetProgress(51);
  OpenCampaign();
  EXPECT_FALSE(CanSee("kunnan_lock"));
  TapWidget("kunnan_Toggle");
  EXPECT_EQ(Record(OneEventEnums::PVEKunNan).Extend, 11);
  EXPECT_EQ(Split(Record(OneEventEnums::PVEKunNan).EventStr, '|'), std::vector<std::string>(73, "0"));
  EXPECT_TRUE(CanSee("level_Content[2]/lock"));
  TapWidget("level_Content[1]/Enter_Button");
  EXPECT_EQ(SeenLevels(), ">xxxxx");
  EXPECT_EQ(ReadText("guanka_Content[1]/nandu_Text"), "2");
  TapLevel(1);
  EXPECT_EQ(ReadText("SelectDifLevelPanel/nandu_Text"), "2");

  // Leftovers of another run are planted here, so the checks below show that starting a level
  // overwrites the run and clears the saved level.
  Preferences::SetInt("0MigongId", 14);
  TempDataSave& run = ThisRun();
  run.wanfa = run.migongId = 3;
  ClickAtOnce("EnterMigonBtn");
  EXPECT_EQ(std::tuple(run.wanfa, run.migongId, run.pveNandu), std::tuple(0, 11, 1));
  EXPECT_EQ(Preferences::GetInt("0MigongId"), 0);
}

TEST(Campaign, AHardSweepClearsNoNormalLevelAndAGivenChapterIsShownInNormal) {
  EnterHall();
  SetProgress(51);
  // Hard progress is 61, so level 52 can be swept there although the normal progress of 51 has not
  // passed it.
  Player().CreateOneEvent(OneEventEnums::PVEKunNan, 61, "3");
  OpenCampaign();
  TapWidget("kunnan_Toggle");
  TapWidget("\"鹿鸣泽\"");
  TapLevel(2);
  TapWidget("saodangBtn");
  ClosePopupsOfSweep();
  EXPECT_EQ(Base().pveMaxLevel, 51);
  EXPECT_EQ(Base().money, 1000 + ParseRewardList(RewardGroup(Tables().GetMigongDataById(52)->BossReward, 0))[0].count);

  // The panel was last on hard, where this chapter is passed; the locks show that a chapter given
  // by number switches back to normal.
  OpenCampaign(5);
  EXPECT_EQ(SeenLevels(), ">xxxxx");
  TapWidget("CloseBtn");
  EXPECT_TRUE(WidgetNamed("putong_Toggle")->Get<Toggle>()->IsOn());
  EXPECT_TRUE(WidgetNamed("level_Content")->Child(5)->FindBelow("lock")->IsActive());
}

TEST(Campaign, TheTutorialLeadsToTheFirstLevelWithoutEnergy) {
  EnterHall();
  SetProgress(11, 0);
  // The panel has not been opened yet, and the event has to pass without effect or exception.
  EXPECT_NO_THROW(Send(OPEN_SHENYUAN_PLAYERGUIDE, 202));
  OpenCampaign();
  Send(OPEN_SHENYUAN_PLAYERGUIDE, 202);
  EXPECT_EQ(SeenLevels(), ">xxxxx");
  Send(OPEN_SHENYUAN_PLAYERGUIDE, 203);
  EXPECT_EQ(ReadText("LevelName_Text"), "边村烽火 1-1");

  std::string& formation = Player().GetFormationDatasDict()[kMainFormation]->formation;
  // The reference points into the record itself, so emptying it takes the army away and assigning
  // the kept text brings it back.
  const std::string kept = std::exchange(formation, "");
  Send(OPEN_SHENYUAN_PLAYERGUIDE, 204);
  EXPECT_EQ(ReadText("TipsPanel"), "请先编队");
  EXPECT_FALSE(CanSee("SelectDifLevelPanel"));

  formation = kept;
  // Cleared first, so that 11 can only come from this start, which happens with energy at 0.
  ThisRun().migongId = 0;
  SendEvent(OPEN_SHENYUAN_PLAYERGUIDE, 204);
  EXPECT_EQ(ThisRun().migongId, 11);
  EXPECT_FALSE(IsScreenShown("ShenyuanPanel"));
}

TEST(Campaign, EveryChapterAndLevelFitsItsFrame) {
  for (const int width : {1920, 2340}) {
    // A process for each width starts the game afresh, so nothing laid out for the first width is
    // left for the second.
    EXPECT_TRUE(RunInOwnProcess([&] {
      EnterHall({width, 1080});
      SetProgress(65);
      // Three entries put in 24 times make 72, one for each of the six levels in twelve chapters.
      // With progress 65 the loop meets passed, current and locked levels.
      for (int i = 0; i < 24; ++i) Record(OneEventEnums::ThreeStarPass).EventStr.insert(0, "3|1|2|");
      for (int chapter = 1; chapter <= 12; ++chapter) {
        OpenCampaign(chapter);
        EXPECT_THAT(UntidyThings(), IsEmpty()) << chapter;
        for (int place = 1; place <= 6; ++place) {
          ClickAtOnce(fmt::format("guanka_Content[{}]/Enter_Button", place));
          PlayFrames();
          EXPECT_THAT(UntidyThings(), IsEmpty()) << chapter << "-" << place;
          ClickAtOnce("CloseMapInfoBtn");
        }
      }
    }));
  }
}

}  // namespace
}  // namespace ember
