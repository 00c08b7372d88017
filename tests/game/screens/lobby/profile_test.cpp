/*
 * Opens the profile panel from the hall and checks what it makes of the player's follower,
 * portrait and intimacy records, including ids that the tables lack. The fixture enters the hall,
 * then a test writes the records, and the panel is opened after that so that it reads them.
 * Followers are kept as one string of "id+points" entries joined by bars.
 */
#include <gmock/gmock.h>

#include "game/level/runs/migong_manager.h"
#include "game/screens/lobby/profile/portraits.h"
#include "tests/game/screens/lobby/at_the_hub.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

struct Profile : testing::Test {
  Profile() { EnterHall(); }
};

TEST_F(Profile, IntimacyClimbsThroughItsStages) {
  // With no follower chosen the panel shows the first, so the 500 points of follower 2 leave it at
  // 0/50. In the third string the broken entries are passed over and the later entry for follower
  // 1 counts: 120 less the 50 of the first stage is 70 of 100. Past the last stage the panel shows
  // "Max".
  const std::tuple<const char*, const char*, const char*, size_t> cases[] = {{"2+500", "陌生", "0/50", 1},
                                                                             {"1+49", "陌生", "49/50", 1},
                                                                             {"1+9|x||1+120", "了解", "70/100", 2},
                                                                             {"1+600", "亲密", "Max", 5}};
  Player().PlayerBaseData->SuiChong = 0;
  for (const auto& [followers, stage, points, hearts] : cases) {
    Record(OneEventEnums::SuiCongList).EventStr = followers;
    ClickAtOnce("TroopsUniverBtn");
    RunFrames(3);
    EXPECT_EQ(ReadText("suicongstate_Text"), stage) << followers;
    EXPECT_EQ(ReadText("qinmidu_num_Text"), points) << followers;
    EXPECT_EQ(SeenChildren(*WidgetNamed("intimacy/herostraobj")).size(), hearts) << followers;
  }
}

TEST_F(Profile, FollowersWhoAreDueJoinInThePickerAndOneIsChosen) {
  Record(OneEventEnums::SuiCongList).EventStr = "1+0|2+120";
  Player().PlayerBaseData->pveMaxLevel = 31;
  TapWidget("TroopsUniverBtn");
  TapWidget("suicong_qiehuan_Button");
  TapWidget("suicongView_Content[2]/heroClick_Button");
  // The 120 points put follower 2 in the second stage, hence the skill at level 2.
  EXPECT_EQ(ReadText("Skillname_Text"), Tables().GetSkillsLvid(802, 2)->Name + " LV.2");
  TapWidget("suicongList/queding_Button");
  EXPECT_EQ(ReadText("suicong_name_Text"), "绒绒");
  FinishRequests();
  LogInAgain();
  // Follower 3 was due at this progress and joined with 0 points, although the test chose another
  // one.
  EXPECT_EQ(Record(OneEventEnums::SuiCongList).EventStr, "1+0|2+120|3+0");
  EXPECT_EQ(Player().PlayerBaseData->SuiChong, 2);
}

TEST_F(Profile, APortraitThatTheTablesLackShowsAsTheFirst) {
  Player().PlayerBaseData->portrait = 99;
  TapWidget("TroopsUniverBtn");
  TapWidget("king_qiehuan_Button");
  EXPECT_EQ(ReadText("kingList/king_name_Text"), Tables().GetPortrait(1)->Name);
  TapWidget("kingList/close_Button");
  EXPECT_FALSE(CanSee("kingList"));
}

TEST_F(Profile, AFollowerWhomTheTablesLackIsLeftOut) {
  Player().PlayerBaseData->SuiChong = 99;
  TapWidget("TroopsUniverBtn");
  EXPECT_EQ(ReadText("suicong_name_Text"), Tables().GetEntourage(1)->Name);
  // The panel falls back to the first follower, but a run gets no skill from an unknown one.
  EXPECT_EQ(MiGongManager::EntourageSkill(), "");
}

TEST_F(Profile, APortraitThatIsNotPaidStaysLocked) {
  EventLog events({UINotifEnum::OPEN_TIPS_PANEL, UINotifEnum::OPEN_COMMON_PANEL});
  TapWidget("TroopsUniverBtn");
  TapWidget("king_qiehuan_Button");
  // This portrait is a ranking reward and cannot be bought, so the tap must add nothing to the
  // log.
  TapWidget("kingGrid[11]/heroClick_Button");
  EXPECT_EQ(ReadText("kingGrid[11]/lock_Text"), "无尽守护排行榜奖励获得");
  TapWidget("kingGrid[10]/heroClick_Button");
  TapWidget("QUEDINGBtn");
  FinishRequests();
  // The question for portrait 10 comes first, and the refusal for lack of money only after the
  // yes.
  EXPECT_THAT(events.Take(), testing::ElementsAre("OPEN_COMMON_PANEL", "货币不足"));
  EXPECT_FALSE(OwnsPortrait(10));
}

}  // namespace
}  // namespace ember
