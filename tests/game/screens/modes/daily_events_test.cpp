/*
 * Tests the daily events: which level each button starts, when an attempt is spent and when
 * attempts return, and what keeps an event closed. The parameterized test plays every listed event
 * from the hall to its end and back, while the others set the game's clock or fill the bag and
 * read toasts and red marks. Attempts are kept as one text with a number per event, which tests
 * read and overwrite directly.
 */
#include "game/data/game_day.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/screens/modes/events/daily_attempts.h"
#include "tests/game/screens/modes/in_the_modes.h"
#include "tests/game/support/peer.h"

namespace ember {
namespace {

struct DailyEvents : InTheModes {
  static void SetClock(int month, int day, int hour = 9, int minute = 0) {
    // The arguments are local time in the game's zone, so the zone's offset is taken off to get
    // UTC.
    Player().StartClock(UtcSeconds({2026, month, day, hour, minute}) - kGameZone);
  }
};

struct EventCase {
  const char* name;
  int levelId, mode;
  const char* attemptsAfter;
};
struct EachEvent : DailyEvents, testing::WithParamInterface<EventCase> {};

TEST_P(EachEvent, StartsItsLevelAndSpendsItsAttemptAtTheEnd) {
  const auto [name, levelId, mode, attemptsAfter] = GetParam();
  Play(fmt::format("tap huodongBtn; state nanduSubBtn locked; tap nanduIncBtn; tap {}_Button", name));
  AwaitLevel();
  const TempDataSave& run = ThisRun();
  EXPECT_EQ(run.migongId, levelId);
  EXPECT_EQ(run.wanfa, mode);
  EXPECT_EQ(run.wanfaTroopId, mode == WanFaType::OnlyTroop ? 6008 : 0);
  // All attempts are still there while the level runs; the spending waits for its end.
  EXPECT_EQ(Record(OneEventEnums::HuodongData).EventStr, "2|2|2|2|2|2");
  // The machines' level is ended by a defeat, and its attempt has to be spent all the same.
  Play(mode == WanFaType::JiXieWuJing ? "end lost" : "end won");
  Play("home; see HuodongPanel \"1/2\"; see nandu_Text \"普通\"");
  EXPECT_EQ(Record(OneEventEnums::HuodongData).EventStr, attemptsAfter);
}

INSTANTIATE_TEST_SUITE_P(DailyEvents, EachEvent,
                         testing::Values(EventCase{"nianshou", 902, 7, "2|1|2|2|2|2"},
                                         EventCase{"xueguai", 931, 8, "1|2|2|2|2|2"},
                                         EventCase{"shilaimu", 941, 10, "2|2|2|1|2|2"},
                                         EventCase{"jixie", 801, 9, "2|2|1|2|2|2"}),
                         [](const auto& info) { return info.param.name; });

TEST_F(DailyEvents, AttemptsComeBackOnAnotherDayOfTheMonth) {
  // The renewal goes by the day of the month: from 3 May to 3 June the number stays 3, so the used
  // attempts stay used, and on 4 June they return from the first hour.
  SetClock(5, 3);
  RenewDailyAttempts();
  Record(OneEventEnums::HuodongData).EventStr = "2|0|2|2|2|2";
  SetClock(6, 3);
  Play("tap huodongBtn; see nianshoutiaozhannum \"0/2\"; tap nianshou_Button");
  SeeToast("今天挑战次数已用尽");
  EXPECT_FALSE(IsRed("nianshou_Button"));
  SetClock(6, 4, 0);
  Play("send UPDATE_MAIN_RES; see nianshoutiaozhannum \"2/2\"");
  EXPECT_TRUE(IsRed("nianshou_Button"));
}

TEST_F(DailyEvents, TheTroopFollowsTheDayOfTheMonth) {
  for (const auto& [day, troop] : {std::pair(1, 2008), {7, 1009}, {31, 5009}}) {
    SetClock(1, day, 0);
    EXPECT_EQ(TroopOfTheDay(), troop);
  }
}

TEST_F(DailyEvents, TheMachinesRestOnTuesdayUntilSix) {
  // 6 January 2026 is a Tuesday; one minute before six the event is still closed.
  SetClock(1, 6, 5, 59);
  Play("tap huodongBtn; tap jixie_Button");
  SeeToast("机械狂潮维护中");
  EXPECT_FALSE(IsRed("jixie_Button"));
  SetClock(1, 6, 6);
  Play("tap jixie_Button; gone HuodongPanel");
}

TEST_F(DailyEvents, WhoPaysInEquipmentOnlyNeedsRoomInTheBag) {
  // Thirty copies of one item fill the bag. That stops the event that pays in equipment, while the
  // other one still starts.
  Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(30, Player().ReturePlayerItemList()[0]));
  Play("tap huodongBtn; tap shilaimu_Button");
  SeeToast("背包格已满");
  EXPECT_FALSE(IsRed("shilaimu_Button"));
  Play("tap xueguai_Button; gone HuodongPanel");
}

TEST_F(DailyEvents, TheRankingShowsMedalsNumbersAndWhoIsNotRanked) {
  SwitchOnPeer();
  Play("tap huodongBtn; peer refuses \"稍后再试\"; tap paihangbBtn_Button; gone phbpart; gone LoadingMask");
  SeeToast("稍后再试");
  EXPECT_THAT(TakeProblems(), testing::SizeIs(1));
  // Row 1 is the player's own, so rank 2 stands in row 3, and rank 4 in row 5, where a plain
  // number takes the place of the medal.
  Play("tap paihangbBtn_Button; see HeroRankListParent[1] \"未上榜\"; see HeroRankListParent[1]/HeroRank_Text 0");
  Play("see HeroRankListParent[3]/paimingGo \"2\"; see HeroRankListParent[5]/HeroRankNum_Text 4; tidy");
  Play("tap award_Button; gone unpaid");
}

}  // namespace
}  // namespace ember
