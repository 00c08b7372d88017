// What the dialogs do beyond their looks; those are in the scenario answering_the_common_dialogs.
#include <gmock/gmock.h>

#include "engine/object/scene.h"
#include "engine/sound/sound.h"
#include "engine/store/scenes.h"
#include "engine/store/template.h"
#include "game/core/event_bodies.h"
#include "game/core/time_helper.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/scene_system.h"
#include "game/framework/screen_controller.h"
#include "game/framework/ui_tools.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/tables.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::IsEmpty;

// The fixture listens to events itself. It notes only the names passed to Overhear, and since the
// tests call that after SetUp, events of the start never reach the list.
struct Dialogs : testing::Test, EventListener {
  void SetUp() override {
    StartGame({2340, 1080});
    SendEvent(CLOSE_LOGIN_PANEL);
    RunSeconds(2.1f);
  }
  void Overhear(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) Service<IUIModuleSystem>().RegisterEvent(name, *this);
  }
  void NotificationHandler(const UINotification& event) override { heard.push_back(event.Name); }

  // These are views in the order of arrival, so they rely on event names that outlive the event,
  // as the named constants do.
  std::vector<std::string_view> heard;
};

// The first toast starts a time of two seconds that closing it does not stop. The second one opens
// after 1 second, is still there at 1.9 and is gone at 2.1, after little more than one second of
// its own.
TEST_F(Dialogs, AToastEndsWithTheTimeOfTheOneBeforeIt) {
  ShowTips("一");
  RunSeconds(1);
  SendEvent(CLOSE_TIPS_PANEL);
  ShowTips("二");
  RunSeconds(0.9f);
  EXPECT_EQ(ReadText("TipsPanel/Text"), "二");
  RunSeconds(0.2f);
  EXPECT_FALSE(IsScreenShown("TipsPanel"));
}

// The time runs from the first opening and later requests do not renew it: the mask is opened at
// 0, closed at 1, opened again at 19, still shown at 19.9 and gone at 20.1.
TEST_F(Dialogs, TheWaitMaskGoesTwentySecondsAfterAnyRequest) {
  SendEvent(CLOSE_WAIT_PANEL);
  const std::pair<bool, float> requests[] = {{true, 1}, {false, 18}, {true, 0.9f}};
  for (const auto& [open, seconds] : requests) {
    SendEvent(OPEN_WAIT_PANEL, open);
    RunSeconds(seconds);
    EXPECT_EQ(WidgetNamed("LoadingMask")->IsActive(), open);
  }
  RunSeconds(0.2f);
  EXPECT_FALSE(WidgetNamed("LoadingMask")->IsActive());
}

TEST_F(Dialogs, EachButtonOfTheConfirmDialogRunsItsActionOfTheLatestNotice) {
  std::string ran;
  const auto mark = [&](char letter) { return [&ran, letter] { ran += letter; }; };
  for (const char* button : {"QUEDINGBtn", "QUXIAOBtn", "CommonPanel/closeBtn"}) {
    // This notice is replaced before anyone answers it. A ! in the result would mean that one of
    // its actions had survived the second notice.
    ShowNotice({.yes = mark('!'), .no = mark('!'), .Close = mark('!')});
    ShowNotice({.title = "离开", .quxiaotext = "放弃", .yes = mark('y'), .no = mark('n'), .Close = mark('c')});
    RunFrames(2);
    EXPECT_EQ(ReadText("TittleText") + ReadText("QUXIAO_Text"), "离开放弃");
    TapWidget(button);
    EXPECT_FALSE(IsScreenShown("CommonPanel"));
  }
  // One letter per round proves that each button ran its own action once and neither of the
  // others.
  EXPECT_EQ(ran, "ync");
}

TEST_F(Dialogs, AFollowUpQuestionStaysOnlyWhenItIsAskedLater) {
  const auto ask = [] { ShowNotice({.centent = "真的？"}); };
  // The action runs before the dialog closes, so a question asked directly inside it uses the same
  // dialog and is closed along with it.
  ShowNotice({.yes = ask});
  RunFrames(2);
  TapWidget("QUEDINGBtn");
  EXPECT_FALSE(IsScreenShown("CommonPanel"));
  // Even a delay of 0 puts the question off until the click has been dealt with, and the dialog
  // then opens anew and stays.
  ShowNotice({.yes = [=] { TimeHelper::Invoke(ask, 0); }});
  RunFrames(2);
  TapWidget("QUEDINGBtn");
  EXPECT_TRUE(CanSee("\"真的？\""));
}

TEST_F(Dialogs, AButtonClicksWithTheUsualClipItsOwnOrNone) {
  // The main style brings the usual clip and a SignClickSound takes its place, so an empty sound
  // name silences a button that would otherwise click. A button with neither makes no sound.
  AddTemplates(R"(<screen name='T'><row>
    <button name='bare' size='99 99'/>
    <button name='silent' style='main' size='99 99'><SignClickSound soundName=''/></button>
    <button name='own' size='99 99'><SignClickSound soundName='CardPlace'/></button>
    <button name='usual' style='main' size='99 99'/></row></screen>)");
  const Ref<Object> screen = Instantiate("T", {Screens().Root()->TopPanel});
  const Ref<Object> own = screen->FindBelow("own");
  // The button hides itself in its own click, and its clip must be heard nevertheless. It can
  // therefore be pressed only once in this test.
  UIToolsHelper::SetListener(own->Get<Button>(), [=] { own->SetActive(false); });
  RunFrames();
  // A click is over before a whole tap is.
  const auto clipsOf = [](std::string_view button) {
    const Vec2 point = PointToPress(button);
    Feed({EventKind::PointerDown, point});
    Feed({EventKind::PointerUp, point});
    RunFrames(2);
    // Both clips are looked up after every click, so a button that played the usual clip on top of
    // its own would read as usualown.
    return fmt::format("{}{}", HeardVolume("yisell") ? "usual" : "", HeardVolume("CardPlace") ? "own" : "");
  };
  EXPECT_EQ(clipsOf("bare"), "");
  EXPECT_EQ(clipsOf("silent"), "");
  EXPECT_EQ(clipsOf("own"), "own");
  EXPECT_EQ(clipsOf("usual"), "usual");
}

TEST_F(Dialogs, TheBurstLiesUnderThePointerWhileItsScreenIsShown) {
  TapPoint({2000, 130});
  // The object outlives the closing of its screen, which is why its position can still be read
  // after the second tap. That the position has not changed shows that a closed screen ignores the
  // pointer.
  const Ref<Object> burst = WidgetNamed("MouseClick");
  EXPECT_EQ(Vec2(burst->Position()), Vec2(2000, 130));
  SendEvent(CLOSE_EFFECT_PANEL);
  TapPoint({50, 50});
  EXPECT_EQ(Vec2(burst->Position()), Vec2(2000, 130));
}

TEST_F(Dialogs, TheRewardPopupSkipsEmptyPiecesAndRefreshesTheBarsOnOpeningAndClosing) {
  // The event is counted from before the opening, so the count is 1 once the popup is open and 2
  // after it has closed.
  Overhear({UPDATE_MAIN_RES});
  SendEvent(OPEN_AWARD_PANEL, "1:12:50||4:1001:2|");
  RunFrames(2);
  EXPECT_EQ(WidgetNamed("AwardList")->ChildCount(), 2);
  EXPECT_EQ(ReadText("AwardList[1]/numberText"), "50");
  EXPECT_EQ(heard.size(), 1u);
  // A tap this soon after the opening must not close the popup, or a double click would dismiss
  // the reward unseen. After another 0.3 seconds the same tap does.
  TapPoint({30, 500});
  EXPECT_TRUE(IsScreenShown("GetAwardPanel")) << "the second press of a double click";
  RunSeconds(0.3f);
  TapPoint({30, 500});
  EXPECT_FALSE(IsScreenShown("GetAwardPanel"));
  EXPECT_EQ(heard.size(), 2u);
}

TEST_F(Dialogs, TheLevelUpPopupShowsTheFirstPortraitForAnUnknownOne) {
  // No portrait has the ID 9999, so the popup has to fall back to portrait 1. The long name is
  // there for the check of the layout at the end.
  Player().PlayerBaseData = New(PlayerBaseData{.nickName = "七个字的长名字", .portrait = 9999});
  SendEvent(OPEN_LEVELUP_PANEL, LevelUpInfo{5, 7});
  RunFrames(2);
  // The three texts are 5, +2 and 7, read in one go; the middle one is the difference of the two
  // levels.
  EXPECT_EQ(ReadText("oldlevel_level") + ReadText("addlevel_Text") + ReadText("newlevel_Text"), "5+27");
  EXPECT_EQ(ReadText("PlayerName_Text"), "七个字的长名字");
  const Sprite first = Atlases().GetSprite(AtlasType::Hero, Tables().GetPortrait(1)->Icon + "_head");
  EXPECT_TRUE(first && WidgetNamed("playerPortraitImg")->Get<Image>()->GetSprite() == first);
  EXPECT_THAT(UntidyThings(), IsEmpty());
}

TEST_F(Dialogs, TheLoadingBarFillsAndEndsInTheNewScene) {
  AddTemplates("<scene name='MiGong'><object name='Board'/></scene>");
  Overhear({CLOSE_MAIN_PANEL, CLOSE_LOADING_PANEL});
  ChangeScene("MiGong");
  std::vector<std::string> shown;
  for (int frame = 0; frame < 10; ++frame) {
    RunFrames();
    // Only a change of the text is noted, so the list holds the steps of the bar however many
    // frames each of them lasts.
    if (shown.empty() || shown.back() != ReadText("textProcess")) shown.push_back(ReadText("textProcess"));
    EXPECT_THAT(UntidyThings(), IsEmpty());
  }
  EXPECT_THAT(shown, ElementsAre("0%", "50%", "99%", "100%"));
  // Reaching 100% is not yet the end: the bar stays for a moment, and only then are the two
  // closing events sent, in this order.
  EXPECT_THAT(heard, IsEmpty());
  RunSeconds(0.5f);
  EXPECT_THAT(heard, ElementsAre(CLOSE_MAIN_PANEL, CLOSE_LOADING_PANEL));
  EXPECT_TRUE(FindObject("Board") && !FindObject("TitlePicture") && !IsScreenShown("LoadingPanel"));
}

TEST_F(Dialogs, ASceneThatCannotBeLoadedLeadsBackToTheHall) {
  AddTemplates("<scene name='GameHall'><object name='Hall'/></scene>");
  LoadTablesAndPlayer();
  // The hall has to be the open scene first, because the failed change must end there with the
  // name of the current scene unchanged.
  OpenScene("GameHall");
  Overhear({CLOSE_LOADING_PANEL, OPEN_MAIN_PANEL, OPEN_TIPS_PANEL});
  const LogCatcher log;
  ChangeScene("Nowhere");
  ASSERT_TRUE(RunUntil([&] { return !heard.empty(); }));
  // A superset is enough, as an event may be heard more than once on the way back and the order is
  // not fixed here.
  EXPECT_THAT(heard, testing::IsSupersetOf<std::string_view>({CLOSE_LOADING_PANEL, OPEN_MAIN_PANEL, OPEN_TIPS_PANEL}));
  EXPECT_TRUE(log.Has("Nowhere") && FindObject("Hall"));
  EXPECT_EQ(Scenes().CurrentSceneName, "GameHall");
}

TEST_F(Dialogs, AChangeOfSceneTakesThePlaceOfOneThatIsRunning) {
  AddTemplates("<scene name='East'/><scene name='West'/>");
  Overhear({CLOSE_LOADING_PANEL, OPEN_TIPS_PANEL});
  ChangeScene("East");
  // One frame lets the first change get under way, so that the second one really interrupts it.
  RunFrames();
  ChangeScene("West");
  RunSeconds(1);
  EXPECT_EQ(OpenSceneName(), "West");
  // One closing event for two changes and no toast: the change that was replaced ends silently and
  // is not treated as a failure.
  EXPECT_THAT(heard, ElementsAre(CLOSE_LOADING_PANEL));
}

TEST_F(Dialogs, ADestroyedScreenIsMadeAnewByTheNextOpen) {
  ShowTips("一");
  RunFrames(3);
  // This reference does not keep the screen alive. It turns empty once the screen is destroyed,
  // which is checked below to prove that the second toast came from a new object.
  const Ref<Object> first = ScreenNamed("TipsPanel");
  for (const auto& module : Screens().Modules()) {
    if (module->Info().prefabName == "TipsPanel") module->Destroy();
  }
  ShowTips("二");
  RunFrames(3);
  EXPECT_FALSE(first);
  EXPECT_EQ(ReadText("TipsPanel/Text"), "二");
}

}  // namespace
}  // namespace ember
