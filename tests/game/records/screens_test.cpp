// What a scenario cannot do to the login screen and the notice board.
#include "engine/base/files.h"
#include "engine/object/key_list.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "tests/game/records/service_fixture.h"
#include "tests/game/support/started_game.h"

namespace ember {
namespace {

template <class Widget>
Ref<Widget> On(std::string_view screen, std::string_view key) {
  return ScreenNamed(screen)->Get<KeyList>()->Find<Widget>(key);
}

TEST(LoginScreen, ASecondPressStartsNothingWhileTheFirstIsUnderWay) {
  StartGame();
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
  WriteFile(DataFolder() / "preferences.db", std::string(5000, 'x'));
  StartGame();
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("CommonPanel"); }));
  EXPECT_EQ(On<Label>("CommonPanel", "ContentText")->Text(), "存档数据无法读取，原数据已保留");
}

TEST(NoticeBoard, ShowsTheTabsThatAreSwitchedOnAndBeginsWithTheFirst) {
  StartGame();
  Tables().TakeTable("GlobalSet",
                     R"([{"ID":1006,"Detail":"一hche二"}, {"ID":1007}, {"ID":1008,"Value1":1,"Detail":"三"}])");
  SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL);
  ASSERT_TRUE(RunUntil([] { return IsScreenShown("GonggaoPanel"); }));
  EXPECT_FALSE(On<Button>("GonggaoPanel", "FanChengMiBtn")->IsRunning());
  EXPECT_TRUE(On<Button>("GonggaoPanel", "QQAddBtn")->IsRunning());
  On<Button>("GonggaoPanel", "QQAddBtn")->Click();
  EXPECT_EQ(On<Label>("GonggaoPanel", "GongGao_Text")->Text(), "三");
  SendEvent(UINotifEnum::OPEN_GONGGAO_PANEL);
  EXPECT_EQ(On<Label>("GonggaoPanel", "GongGao_Text")->Text(), "一\n二");
}

}  // namespace
}  // namespace ember
