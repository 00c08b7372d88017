// What a scenario cannot do: press twice in one frame, damage the save, fill the disk.
#include <sys/resource.h>

#include <csignal>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/object/key_list.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "game/core/build_settings.h"
#include "tests/game/records/service_fixture.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"

namespace ember {
namespace {

// Goes through the screen's KeyList instead of TapWidget, so a test can act on the widget itself,
// for example call Click twice in a row.
template <class Widget>
Ref<Widget> On(std::string_view screen, std::string_view key) {
  return ScreenNamed(screen)->Get<KeyList>()->Find<Widget>(key);
}

// Waits for the notice, compares its text and presses the button. One notice may follow another at
// once, so the last check accepts either a closed panel or a changed text. A failed ASSERT leaves
// only this helper; the calling test goes on.
void ReadAndDismissNotice(std::string_view text, std::string_view button = "QUEDINGBtn") {
  ASSERT_TRUE(RunUntil([] { return CanSee("CommonPanel/ContentText"); }));
  RunSeconds(0.5f);
  SeeText("CommonPanel/ContentText", text);
  // The text is kept as it was read, because the expected one may hold a `*` and would not equal
  // it.
  const std::string shown = ReadText("CommonPanel/ContentText");
  TapWidget(button);
  EXPECT_FALSE(IsScreenShown("CommonPanel") && ReadText("CommonPanel/ContentText") == shown);
}

// While it lives, no file of this process takes another byte.
class FullDisk {
 public:
  FullDisk() {
    // A write beyond the limit raises SIGXFSZ, which by default ends the process. Ignored, it lets
    // the write fail with an error that the game can report.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    // Only the soft limit drops to 0. The hard one stays, since an ordinary process could not
    // raise it again in the destructor.
    const rlimit none{0, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_{};
};

// Both clicks come before FinishRequests, so the second one meets the request of the first still
// open. The name and the login step each have to open their follow-up exactly once.
TEST(LoginScreen, ASecondPressStartsNothingWhileTheFirstIsUnderWay) {
  StartGame();
  // The first call starts the listening, so it has to come before the presses that are counted.
  Heard();
  On<InputField>("LoginPanel", "InputUserName")->Set("\u3000A b c d ");
  for (const char* button : {"EnterGame", "NameOKBtn"}) {
    On<Button>("LoginPanel", button)->Click();
    On<Button>("LoginPanel", button)->Click();
    FinishRequests();
  }
  EXPECT_EQ(std::ranges::count(Heard(), "OPEN_LOGIN_NAME"), 1);
  EXPECT_EQ(std::ranges::count(Heard(), "OPEN_MAIN_PANEL"), 1);
  EXPECT_EQ(Stored<PlayerBaseInfo>().NickName, "Abcd");
}

TEST(LoginScreen, TellsOfASaveFileThatWasSetAside) {
  // The unreadable file has to be in place before StartGame, as the notice is expected without any
  // press.
  WriteFile(DataFolder() / "preferences.db", std::string(5000, 'x'));
  StartGame();
  ReadAndDismissNotice("存档已损坏*preferences.damaged-1.db");
  TapWidget("EnterGame");
  EXPECT_TRUE(CanSee("InputUserName"));
}

TEST(LoginScreen, ANameOfWhichNothingIsSeenIsEmpty) {
  StartGame();
  TapWidget("EnterGame");
  for (const char* name : {"\u00a0\u2003", "\u200b", "\u3164 \u2062"}) {
    // Closes the toast of the name before. Otherwise the wait below would be met by the old toast
    // and prove nothing about this name.
    SendEvent(UINotifEnum::CLOSE_TIPS_PANEL);
    On<InputField>("LoginPanel", "InputUserName")->Set(name);
    TapWidget("NameOKBtn");
    ASSERT_TRUE(RunUntil([] { return IsScreenShown("TipsPanel"); }));
    EXPECT_EQ(ReadText("TipsPanel"), "昵称不能为空");
  }
}

TEST(LoginScreen, OffersANewBeginningToWhoeverCannotLogIn) {
  ASSERT_TRUE(RunInOwnProcess(&LogInNewPlayer));
  // The text is well-formed, but its list holds a null where a formation belongs, so the login
  // fails on the content and not on the syntax.
  Preferences::SetText("PlayerFormationInfo", R"({"FormationList":[null]})");
  StartGame();
  TapWidget("EnterGame");
  ReadAndDismissNotice("*重新开始？");
  ReadAndDismissNotice("原存档已另存为*preferences.damaged-1.db*");
  TapWidget("EnterGame");
  EXPECT_TRUE(CanSee("InputUserName"));
  // The old save has to survive under its new name with its content, not just be replaced by an
  // empty one.
  EXPECT_THAT(*ReadFile(DataFolder() / "preferences.damaged-1.db"), testing::HasSubstr("阿烬"));
}

TEST(LoginScreen, AsksForNoNameWhileTheSaveIsOutOfReach) {
  // A folder under the name of the save file makes reading fail without any damaged content. The
  // game must then neither set a file aside nor ask for a name, as that would begin a new save.
  std::filesystem::create_directories(DataFolder() / "preferences.db");
  StartGame();
  ReadAndDismissNotice("无法读取存档*");
  TapWidget("EnterGame");
  ReadAndDismissNotice("无法读取存档*");
  EXPECT_FALSE(CanSee("InputUserName"));
}

TEST(Hall, LeavesTheQuestionToAChannelThatHasAnExitDialog) {
  EnterHall();
  // With this flag the button quits at once; the game shows no question of its own first.
  TheBuildSettings().channelHasExitDialog = true;
  TapWidget("settingBtn");
  RunSeconds(0.5f);
  On<Button>("SetPanel", "tuichuBtn")->Click();
  EXPECT_TRUE(Application::IsQuitting());
}

TEST(Hall, WarnsOnceWhenTheWindowIsClosedOnUnsavedProgress) {
  EnterHall();
  // The disk fills up only after the hall is entered, and stays full to the end of the test, so
  // the second close also happens with unsaved progress.
  const FullDisk full;
  GivePlayer("1:12:5");
  ReadAndDismissNotice("存档无法写入*");
  Application::RequestClose();
  RunFrames(3);
  EXPECT_FALSE(Application::IsQuitting());
  SeeText("ContentText", "*进度没有保存*");
  // The first request was held back for the warning. The second goes through although still
  // nothing could be written, so a full disk cannot keep the player in the game.
  Application::RequestClose();
  EXPECT_TRUE(Application::IsQuitting());
}

TEST(LoginScreen, OffersANewBeginningAlsoForAFamilyThatTheLoginDoesNotNeed) {
  ASSERT_TRUE(RunInOwnProcess(&LogInNewPlayer));
  Preferences::SetText("PlayerHeroInfo", "{");
  StartGame();
  TapWidget("EnterGame");
  // This notice leaves a choice. Refusing it with QUXIAOBtn leads to the offer of a new beginning,
  // which is a second notice in the same panel.
  ReadAndDismissNotice("*一部分数据无法读取*", "QUXIAOBtn");
  ReadAndDismissNotice("*重新开始？");
  ReadAndDismissNotice("原存档已另存为*");
  TapWidget("EnterGame");
  EXPECT_TRUE(CanSee("InputUserName"));
}

TEST(Hall, TellsOfAFamilyThatWasFoundDamagedBehindTheLoadingScreen) {
  ASSERT_TRUE(RunInOwnProcess(&LogInNewPlayer));
  Preferences::SetText("PlayerItemInfo", "{");
  StartGame();
  TapWidget("EnterGame");
  RunSeconds(0.5f);
  TapWidget("QUEDINGBtn");  // he goes on without it
  // The notice counts only once the hall stands free; while LoadingPanel is shown it could not be
  // read.
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("MainPanel") && !IsScreenShown("LoadingPanel"); }));
  ReadAndDismissNotice("存档数据无法读取，原数据已保留");
}

TEST(Hall, TellsOfEachFullDiskOnceAndWritesEverythingWhenThereIsRoomAgain) {
  ASSERT_TRUE(RunInOwnProcess([] {
    EnterHall();
    for (int times = 0; times < 2; ++times) {
      // The optional lets the limit be lifted in the middle of the round, which a plain local
      // could not do.
      std::optional<FullDisk> full(std::in_place);
      GivePlayer("1:12:5");
      ReadAndDismissNotice("存档无法写入：磁盘已满");
      // A second gift on the same full disk must not bring a second notice, which is checked once
      // the seconds below have passed.
      GivePlayer("1:12:5");
      RunSeconds(3);
      full.reset();
      EXPECT_FALSE(IsScreenShown("CommonPanel"));
      // Gives the delayed write time to succeed before the next round fills the disk again and
      // expects a fresh notice.
      RunSeconds(1.5f);
    }
  }));
  // Two rounds with two gifts of 5 each make 20 on top of the 1000 a new player has, so nothing
  // given while the disk was full is lost.
  EXPECT_EQ(Stored<PlayerBaseInfo>().Money, 1020);
}

TEST(NoticeBoard, ShowsTheTabsThatAreSwitchedOnAndBeginsWithTheFirst) {
  StartGame();
  // Of the three rows only 1008 has a Value1, and only its button is running. Row 1006 supplies
  // the text of the first tab, where "hche" has to come out as a line break.
  Tables().TakeTable("GlobalSet",
                     R"([{"ID":1006,"Detail":"一hche二"}, {"ID":1007}, {"ID":1008,"Value1":1,"Detail":"三"}])");
  SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL);
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("GonggaoPanel"); }));
  EXPECT_FALSE(On<Button>("GonggaoPanel", "FanChengMiBtn")->IsRunning());
  EXPECT_TRUE(On<Button>("GonggaoPanel", "QQAddBtn")->IsRunning());
  On<Button>("GonggaoPanel", "QQAddBtn")->Click();
  EXPECT_EQ(On<Label>("GonggaoPanel", "GongGao_Text")->Text(), "三");
  // Opening again has to return to the first tab, although the other one was chosen last.
  SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL);
  EXPECT_EQ(On<Label>("GonggaoPanel", "GongGao_Text")->Text(), "一\n二");
}

}  // namespace
}  // namespace ember
