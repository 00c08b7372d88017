// The start of the game, the singletons, and the states through which a screen goes.
#include "game/framework/start.h"

#include <gmock/gmock.h>

#include "engine/app/application.h"
#include "engine/base/build.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/paint.h"
#include "engine/store/preferences.h"
#include "engine/store/template.h"
#include "engine/time/frame.h"
#include "engine/ui/label.h"
#include "game/core/build_settings.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen_controller.h"
#include "game/framework/sound_system.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(Start, TakesFrameRateAndVolumesFromThePreferences) {
  // Stored before the scene is opened, since the start reads them then.
  Preferences::SetInt("Zhenlv", 1);
  Preferences::SetInt("music_on", 50);
  Preferences::SetInt("Effectmusic", 40);
  OpenStartScene();
  Audio().Play("bgm_world_map", SoundLayer::BG);
  RunFrames(2);
  EXPECT_EQ(Application::TargetFrameRate(), 120);
  EXPECT_NEAR(HeardVolume("bgm_world_map").value(), 0.2f, 1e-4f);
}

TEST(Start, OpensTheFirstScreensAfterASecondAndNotWhileALoadIsRunning) {
  OpenStartScene();
  RunSeconds(0.9f);
  EXPECT_FALSE(ScreenNamed("EffectPanel"));
  bool loading = true;
  // Posts itself again and starts another load each time, so some load is running whenever the
  // start looks. It refers to local variables, so the chain has to end before the test does.
  const std::function<void()> loadAgain = [&] {
    if (!loading) return;
    Post(loadAgain);
    Atlases().Init();
  };
  loadAgain();
  // Now 1.4 seconds have passed, more than the second that the screens wait, and still nothing may
  // open while the loads go on.
  RunSeconds(0.5f);
  EXPECT_FALSE(ScreenNamed("EffectPanel"));
  // Ends the chain at its next turn. A few frames later the waiting screens open without a further
  // delay of a second.
  loading = false;
  RunFrames(4);
  EXPECT_TRUE(IsScreenShown("EffectPanel"));
}

TEST(Start, TheTitleIsNotPaintedBehindTheLoginScreensOwn) {
  StartGame();
  RunFrames(2);
  Paint paint;
  PaintFrame(paint);
  const Sprite title = FindSprite("Kit", "title");
  // A quad shows the title if it uses the same page and its source overlaps that of the sprite.
  // Comparing the page alone would also count other pictures on it.
  const auto showsTitle = [&](const Quad& quad) {
    return quad.page == title->page && !quad.source.Within(title->source).IsEmpty();
  };
  // Exactly one: none would mean that the title is missing, two that one is painted behind the
  // other.
  EXPECT_EQ(std::ranges::count_if(paint.Quads(), showsTitle), 1);
}

TEST(Start, RemembersTheHighestVersion) {
  // A stored 0.0 is lower and gives way to the present version, while 99.0 is higher and stays. A
  // text that is no version is left as it is.
  const std::pair<std::string, std::string> cases[] = {
      {"", VersionText()}, {"0.0", VersionText()}, {"99.0", "99.0"}, {"junk", "junk"}};
  for (const auto& [stored, kept] : cases) {
    // A fresh process for each case, so that the game starts anew with just the stored text under
    // test.
    EXPECT_TRUE(RunInOwnProcess([&] {
      Preferences::SetText("versionStr", stored);
      StartGame();
      EXPECT_EQ(Preferences::GetText("versionStr"), kept);
    }));
  }
}

TEST(Start, LogsTheTimeSpentInTheBackground) {
  StartGame();
  // The clock of the player runs before the pause, so there is a time to measure against. The 90
  // seconds skipped between pausing and resuming are the ones the log must name.
  Player().StartClock(1000);
  const LogCatcher log;
  Application::SetPaused(true);
  Clock::Skip(90);
  Application::SetPaused(false);
  EXPECT_TRUE(log.Has("切换到后台时间: 90"));
}

TEST(Start, TheVersionLineComesWithThePlayer) {
  StartGame();
  const Ref<Label> line = FindObject("VersionLine")->Get<Label>();
  EXPECT_EQ(line->Text(), "");
  Preferences::SetText("serverid", "3");
  // The line is filled only once there is player data, and it takes a frame to notice. Server,
  // name and version are then joined with bars.
  Player().PlayerBaseData = New(PlayerBaseData{.nickName = "云岚"});
  RunFrames();
  EXPECT_EQ(line->Text(), "3|云岚|" + VersionText());
}

TEST(Start, WidgetsFollowTheBuildAndThePlayer) {
  LoadTablesAndPlayer();
  // The box others starts inactive and store active, so in either build at least one of the two
  // has to be switched by its widget. In the end exactly one of them is active.
  AddTemplates(R"(<screen name='T'><SteamClose obj='others'/><GetPlayerName nametext='who'/>
    <box name='store'><SteamOpen/></box><box name='others' active='false'/><text name='who'/></screen>)");
  const Ref<Object> screen = Instantiate("T");
  RunFrames();
  EXPECT_EQ(screen->Child("store")->IsActive(), IsSteam());
  EXPECT_NE(screen->Child("others")->IsActive(), IsSteam());
  EXPECT_EQ(screen->Child("who")->Get<Label>()->Text(), Player().PlayerBaseData->nickName);
}

TEST(Singletons, EveryFurtherMainRemovesItselfAndTheFirstStays) {
  StartGame();
  const Ref<Main> first = Main::Instance;
  const LogCatcher log;
  // Add gives back an empty reference, because the new component has already removed itself.
  // Trying twice shows that the first stays in place after an earlier refusal too.
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(Object::Make("Another")->Add<Main>());
  EXPECT_TRUE(first && Main::Instance == first);
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("superfluous Main"), HasSubstr("superfluous Main")));
}

struct Keeper : SingletonOne<Keeper> {};

TEST(Singletons, OneOfAScenePushesOutASecondAndIsFollowedByTheNextScenes) {
  const Ref<Keeper> first = Object::Make("First")->Add<Keeper>();
  const Ref<Object> second = Object::Make("Second");
  second->Add<Keeper>();
  // Here the whole object of the second goes, not just its component.
  EXPECT_TRUE(!second && Keeper::Instance == first);
  // The instance belongs to its scene. When that has been cleared, the next one made must be
  // accepted and not taken for a second.
  DestroySceneObjects();
  const Ref<Keeper> next = Object::Make("Next")->Add<Keeper>();
  EXPECT_TRUE(next && Keeper::Instance == next);
}

// The field is filled by its name: Note asks for a label under the key Note in the template.
struct NotePanelView {
  Ref<Label> Note;

  EMBER_FIELDS(Note)
};

// Counts how often the view is filled, so the tests can tell a real opening from a request that
// was dropped or merged.
struct NoteView : BaseUIView<NotePanelView> {
  void OnShow() override { ++shows; }
  int shows = 0;
};

// Two of the game's screens, with views and templates of the test's own.
struct ScreenStates : testing::Test {
  void SetUp() override {
    for (const char* name : {"SetPanel", "MailPanel"}) {
      // Registered and stored before the start scene opens below, so that the modules made there
      // use the view and the templates of the test.
      RegisterScreen<BaseUIModule<NoteView>>{name};
      Store(name, "<UIView/><text key='Note'/>");
    }
    OpenStartScene();
    for (const auto& each : Screens().Modules()) {
      // The cast holds because SetPanel was registered above with exactly this module type.
      if (each->Info().prefabName == "SetPanel") module = static_cast<BaseUIModule<NoteView>*>(each.get());
    }
  }

  // Storing a name again replaces its template, which lets a test change a screen between two
  // openings.
  static void Store(std::string_view name, std::string_view content) {
    AddTemplates(fmt::format("<screen name='{}'>{}</screen>", name, content));
  }

  BaseUIModule<NoteView>* module = nullptr;
};

TEST_F(ScreenStates, OpensBeforeTheTemplateHasArrivedShowItOnceWithTheLastCallback) {
  std::string called;
  // Open, close and open again, all before a frame has passed. The requests must merge into one
  // object that is shown once, and only the callback of the last opening is called.
  module->InstanceOrReuse([&] { called += 'a'; });
  SendEvent(CLOSE_SET_PANEL);
  module->InstanceOrReuse([&] { called += 'b'; });
  RunFrames(2);
  EXPECT_TRUE(module->IsActive());
  EXPECT_EQ(module->selfView.shows, 1);
  EXPECT_EQ(called, "b");
  EXPECT_EQ(Screens().Root()->UIPanel->ChildCount(), 1);
  EXPECT_EQ(ScreenNamed("SetPanel")->Get<Rect>()->BoxOnCanvas(), (Box{Vec2(0), CanvasSize()}));
}

TEST_F(ScreenStates, ReopeningFillsTheSameObjectAgainInFront) {
  SendEvent(OPEN_SET_PANEL);
  SendEvent(OPEN_MAIL_PANEL);
  RunFrames(2);
  const Ref<Object> screen = ScreenNamed("SetPanel");
  // The mail screen was opened later and lies in front. Opening the settings again moves them from
  // place 0 to 1 at once, with no frame needed.
  EXPECT_EQ(screen->SiblingIndex(), 0);
  SendEvent(OPEN_SET_PANEL);
  EXPECT_EQ(screen->SiblingIndex(), 1);
  SendEvent(CLOSE_SET_PANEL);
  EXPECT_TRUE(!screen->IsActive() && IsScreenShown("MailPanel"));
  SendEvent(OPEN_SET_PANEL);
  EXPECT_TRUE(screen->IsActive());
  // Filled three times, also by the second opening, which came while the screen was still open.
  EXPECT_EQ(module->selfView.shows, 3);
}

TEST_F(ScreenStates, ATemplateThatCannotBeMadeIsTriedAgainAndAMissingKeyIsNamed) {
  const LogCatcher log;
  Store("SetPanel", "");
  SendEvent(OPEN_SET_PANEL);
  RunFrames(2);
  // The failed attempt must not leave the module waiting for its template, or the next opening
  // would do nothing.
  EXPECT_FALSE(module->IsActive());
  // The key exists, but on an image, while the view wants a label. That is logged as a missing
  // key, and the screen opens all the same.
  Store("SetPanel", "<UIView/><image key='Note'/>");
  SendEvent(OPEN_SET_PANEL);
  RunFrames(2);
  EXPECT_TRUE(module->IsActive());
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("SetPanel cannot be made"), HasSubstr("lacks the key Note")));
}

}  // namespace
}  // namespace ember
