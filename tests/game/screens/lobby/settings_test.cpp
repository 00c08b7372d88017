/*
 * Works the settings screen through its sliders, fields and buttons, then reads the preferences,
 * the tip panel and the clipboard for the outcome. A volume is a share on the slider but a whole
 * percentage in the preferences, and it is written when the player closes the screen or the
 * application ends. Gift codes go through Redeem(), which types, taps and finishes the request.
 */
#include <gmock/gmock.h>

#include "engine/app/application.h"
#include "engine/input/text_input.h"
#include "engine/store/preferences.h"
#include "engine/ui/slider.h"
#include "game/core/build_settings.h"
#include "game/core/events.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::IsEmpty;

void MoveMusicSlider(float share) { WidgetNamed("Music_Slider_Slider")->Get<Slider>()->Set(share); }

void Redeem(const std::string& code) {
  // The tip of the code before is closed first, so the text read afterwards belongs to this code.
  SendEvent(UINotifEnum::CLOSE_TIPS_PANEL);
  TypeInto("exchange_InputField", code);
  TapWidget("exchangeBtn");
  FinishRequests();
}

TEST(Settings, OpeningAndClosingChangesNoVolume) {
  EnterHall();
  for (int percent = 50; percent < 60; ++percent) {  // 53 and 59 do not survive the way through a float
    Preferences::SetInt("music_on", percent);
    Preferences::SetInt("Effectmusic", percent);
    TapWidget("settingBtn");
    TapWidget("CloseBtn");
    EXPECT_EQ(Preferences::GetInt("music_on"), percent);
    EXPECT_EQ(Preferences::GetInt("Effectmusic"), percent);
  }
}

TEST(Settings, AVolumeIsTruncatedAndNotStoredWhenTheGameClosesTheScreen) {
  EnterHall();
  TapWidget("settingBtn");
  // 0.999 becomes 99 and not 100, as the fraction is cut off.
  MoveMusicSlider(0.999f);
  TapWidget("CloseBtn");
  EXPECT_EQ(Preferences::GetInt("music_on"), 99);
  TapWidget("settingBtn");
  MoveMusicSlider(0.2f);
  // Closing by event skips the storing that CloseBtn does, so the 99 from before stays and the 20
  // is lost.
  SendEvent(UINotifEnum::CLOSE_SET_PANEL);
  EXPECT_EQ(Preferences::GetInt("music_on"), 99);
}

TEST(Settings, AVolumeIsKeptWhenTheWindowIsClosedOverThem) {
  // Application::End() ends the game, so it runs in a process of its own. The value is read back
  // out here, which shows that it reached the stored preferences.
  ASSERT_TRUE(RunInOwnProcess([] {
    EnterHall();
    TapWidget("settingBtn");
    MoveMusicSlider(0.25f);
    Application::End();
  }));
  EXPECT_EQ(Preferences::GetInt("music_on"), 25);
}

TEST(Settings, AGiftCodeCountsOnceInEitherCase) {
  EnterHall();
  TapWidget("settingBtn");
  // One character too few, one too many, and one that has the 8 bytes of a valid code in UTF-8 but
  // just 4 characters. The refused text stays in the field.
  for (const char* code : {"YJM1010", "YJM101000", "礼包01"}) {
    Redeem(code);
    EXPECT_EQ(ReadText("TipsPanel"), "兑换码格式错误") << code;
    EXPECT_EQ(ReadText("exchange_InputField"), code);
  }
  Redeem("yjm10100");
  RunSeconds(0.5f);
  TapWidget("GetAwardPanel/maskBtn");
  // The same code in another case counts as used, and the crystals show a single payment.
  Redeem("Yjm10100");
  EXPECT_EQ(ReadText("TipsPanel"), "YJM10100的兑换码已兑换过");
  EXPECT_EQ(Player().PlayerBaseData->crystal, 300);
}

TEST(Settings, OtherBuildsOfferTheirGroupAndThePrivacyText) {
  TheBuildSettings().secondGroupNumber = "24680";
  EnterHall();
  TheBuildSettings().isStoreBuild = false;
  TapWidget("settingBtn");
  EXPECT_FALSE(CanSee("QQBtn"));
  EXPECT_THAT(UntidyThings(), IsEmpty());
  TapWidget("yinsiBtn");
  EXPECT_TRUE(CanSee("GongGao_Text"));
  EXPECT_THAT(UntidyThings(), IsEmpty());
  TapWidget("yinsipart_close_Button");
  TapWidget("QQBtn2");
  EXPECT_EQ(ClipboardText(), "24680");
  EXPECT_EQ(ReadText("TipsPanel"), "已复制：24680，打开QQ粘贴");
}

}  // namespace
}  // namespace ember
