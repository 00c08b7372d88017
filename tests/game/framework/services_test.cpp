// Events, delayed calls, sound, atlases and the log file.
#include <gmock/gmock.h>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/time/clock.h"
#include "game/core/events.h"
#include "game/core/logger_manager.h"
#include "game/core/singletons.h"
#include "game/core/time_helper.h"
#include "game/framework/asset_systems.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/game_system.h"
#include "game/framework/scene_system.h"
#include "game/framework/sound_system.h"
#include "tests/game/support/started_game.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Hears one event and hands it to a function. It registers in the constructor's body, when the
// member hear has already been filled, so an event cannot meet an empty function.
struct Listener : EventListener {
  Listener(std::string_view name, std::function<void(const UINotification&)> hear) : hear(std::move(hear)) {
    Service<IUIModuleSystem>().RegisterEvent(name, *this);
  }
  void NotificationHandler(const UINotification& event) override { hear(event); }
  std::function<void(const UINotification&)> hear;
};

TEST(Events, ArriveInOrderAndAnInnerSendEndsFirst) {
  std::vector<std::string> heard;
  std::optional<Listener> late;
  const auto note = [&](const UINotification& e) { heard.push_back(fmt::format("{}{}", e.Name, e.GetParms<int>())); };
  Listener first("A", [&](const UINotification& event) {
    // Sent from inside the handler of A and before A is noted, so B0 must stand ahead of the first
    // A7.
    SendEvent(Event<>("B"));
    note(event);
    // Registers for A while A is being sent. The running send must not reach it, the next one
    // must. The check keeps the second send from replacing it.
    if (!late) late.emplace("A", [&](auto&) { heard.push_back("late"); });
  });
  Listener second("A", note), inner("B", note);
  const LogCatcher log;
  // A second registration of the same listener is reported and adds nothing: below, A7 is heard
  // twice, once from each listener, and not three times. Sending to nobody is no problem and logs
  // nothing.
  Service<IUIModuleSystem>().RegisterEvent("A", second);
  SendEvent(Event<>("nobody"));
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("请检查:A")));

  SendEvent(Event<int>("A"), 7);
  EXPECT_THAT(heard, ElementsAre("B0", "A7", "A7"));
  SendEvent(Event<int>("A"), 8);
  // The newcomer was registered last, so it also hears the event last.
  EXPECT_EQ(heard.back(), "late");
}

// Asks at compile time whether a body of type Given may go with an event declared for Body. A
// wrong pairing is thus refused by the compiler and not first met by a listener.
template <class Body, class Given>
constexpr bool kCanBeSent = requires(Event<Body> event, Given body) { SendEvent(event, body); };
// An int may widen to int64_t, but a float may not become an int, nor a pointer a bool. An event
// without a body takes none.
static_assert(!kCanBeSent<void, int> && !kCanBeSent<bool, const char*> && !kCanBeSent<int, float> &&
              !kCanBeSent<std::string, int> && kCanBeSent<int64_t, int>);

TEST(Events, ZeroIsANumberAndALiteralIsAText) {
  std::any body;
  // The body is kept as it arrived, because any_cast throws unless the type is exact. A literal
  // that travelled as a pointer to characters would fail the last check.
  Listener listener("A", [&](const UINotification& event) { body = event.body; });
  SendEvent(Event<int>("A"), 0);
  EXPECT_EQ(std::any_cast<int>(body), 0);
  SendEvent(Event<std::string>("A"), "text");
  EXPECT_EQ(std::any_cast<std::string>(body), "text");
}

TEST(Events, ABodyOfAnotherTypeEndsTheSendAndReachesTheSender) {
  bool reached = false;
  // Asks for a text where an int was sent. The failure leaves through SendEvent, so the second
  // listener, which comes later in the order, is not reached. With a fitting body the same two
  // listeners work again.
  Listener first("A", [](const UINotification& event) { event.GetParms<std::string>(); });
  Listener second("A", [&](auto&) { reached = true; });
  EXPECT_THROW(SendEvent(Event<int>("A"), 1), Failure);
  EXPECT_FALSE(reached);
  SendEvent(Event<std::string>("A"), "text");
  EXPECT_TRUE(reached);
}

TEST(DelayedCalls, AtMostThreeRunInAFrameAndTheCountIsCarriedOver) {
  int runs = 0;
  // Adds calls that are due at once, plays one frame and returns how many ran in it. The exchange
  // sets the count back for the next frame.
  const auto runsOfNextFrame = [&](int newCalls) {
    for (int i = 0; i < newCalls; ++i) TimeHelper::Invoke([&] { ++runs; }, 0);
    RunFrames();
    return std::exchange(runs, 0);
  };
  // Five are added and three run. The two left over run in the next frame and count towards the
  // following limit of three, so of three new ones only one runs there and two wait for the last
  // frame.
  EXPECT_EQ(runsOfNextFrame(5), 3);
  EXPECT_EQ(runsOfNextFrame(0), 2);
  EXPECT_EQ(runsOfNextFrame(3), 1);
  EXPECT_EQ(runsOfNextFrame(0), 2);
}

TEST(DelayedCalls, FollowNeitherTheTimeScaleNorTheCalendarButCountSuspendedTime) {
  std::string ran;
  TimeHelper::Invoke([&] { ran += 'a'; }, 1.5f);
  TimeHelper::Invoke([&] { ran += 'b'; }, 60);
  // Scaled time stands still and the calendar jumps a day ahead, yet the calls depend on neither.
  // After 1.4 seconds nothing has run, after 1.6 the one due at 1.5 has.
  Clock::SetScale(0);
  Clock::DriveByHand(kTestCalendar + 86'400);
  RunSeconds(1.4f);
  EXPECT_EQ(ran, "");
  RunSeconds(0.2f);
  EXPECT_EQ(ran, "a");
  // Skipped time counts as well: 1.6 seconds and 60 more pass the 60 that the second call waits
  // for.
  Clock::Skip(60);
  RunFrames();
  EXPECT_EQ(ran, "ab");
}

TEST(DelayedCalls, OneThatFailsRunsOnceAndACancelledOneOnlyIfItIsDueAtOnce) {
  const LogCatcher log;
  std::string ran;
  // Cancelling comes too late for a call with no delay, so a still runs. The one with 0.1 seconds
  // is really dropped, and b does not appear even after a second.
  TimeHelper::Break(TimeHelper::Invoke([&] { ran += 'a'; }, 0));
  TimeHelper::Break(TimeHelper::Invoke([&] { ran += 'b'; }, 0.1f));
  // The letter is added while the arguments are evaluated, before Fail ends the call, so c proves
  // that the call was entered.
  TimeHelper::Invoke([&] { Fail("broken {}", ran += 'c'); }, 0);
  TimeHelper::Invoke([&] { ran += 'd'; }, 0);
  RunFrames();
  // The failure ends the calls of this frame, so d waits for a later one. That c appears once at
  // the end shows that the failed call is not tried again.
  EXPECT_EQ(ran, "ac");
  const int key = GameSystemKey::GenerateID();
  EXPECT_EQ(GameSystemKey::GenerateID(), key + 1);
  RunSeconds(1);
  EXPECT_EQ(ran, "acd");
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("broken")));
}

TEST(DelayedCalls, TakeAnArgumentAndRunBeforeTheHooksOfTheFrame) {
  std::string ran;
  // The late hook is added first on purpose: the order in the frame must come from the kind of
  // hook, not from the order of adding. Two frames give a, u, l and then u, l, as the delayed call
  // runs once.
  TimeHelper::LateUpdateEvent().Add([&] { ran += 'l'; });
  TimeHelper::UpdateEvent().Add([&] { ran += 'u'; });
  TimeHelper::Invoke<char>([&](char own) { ran += own; }, 'a', 0);
  RunFrames(2);
  EXPECT_EQ(ran, "aulul");
}

TEST(GameSystem, HandsAKeyToItsMembersInOrder) {
  // Static, because the member functions of a local struct cannot use the local variables of the
  // function around it.
  static std::string ran;
  struct Member : IGameSystem {
    explicit Member(char name) : name(name) {}
    void Register() override {
      keyValues[1] = [this] { ran += name; };
    }
    char name;
  };
  std::vector<std::unique_ptr<IGameSystem>> members;
  for (const char name : {'a', 'b', 'c'}) members.push_back(std::make_unique<Member>(name));
  // Stays valid after the move below: the vector hands over its pointers, while the members
  // themselves remain where they are.
  IGameSystem& second = *members[1];
  const GameSystem system(std::move(members));
  second.UnRegister();
  // No member holds key 2, so it runs nothing. Key 1 runs a and c in the order of the list,
  // without b, which has been unregistered.
  for (const int key : {2, 1}) system.Dispatch(key);
  EXPECT_EQ(ran, "ac");
}

TEST(SingleInstance, ASecondIsReported) {
  struct Lone : SingleInstance<Lone> {};
  const LogCatcher log;
  // Asking twice gives the same object and logs nothing. Only the separately made one below is
  // reported.
  EXPECT_EQ(&Lone::Instance(), &Lone::Instance());
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
  [[maybe_unused]] const Lone second;
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("Removing superfluous")));
}

TEST(AssetCatalogUpdater, OpensTheLoginASecondAfterTheCatalogAndGoes) {
  int opens = 0;
  Listener login(UINotifEnum::OPEN_LOGIN_PANEL, [&](auto&) { ++opens; });
  AddTemplates("<prefab name='Updater'><AssetCatalogUpdater/></prefab>");
  const Ref<Object> updater = Instantiate("Updater");
  // The opening must fall between 0.9 and 1.4 seconds. After it the reference is empty, because
  // the object has removed itself.
  RunSeconds(0.9f);
  EXPECT_EQ(opens, 0);
  RunSeconds(0.5f);
  EXPECT_EQ(opens, 1);
  EXPECT_FALSE(updater);
}

// The first sound with this clip, or null if there is none. The pointer leads into the list of
// sounds, so the tests take what they need at once and do not hold it across frames.
const Sound* Playing(std::string_view clip) {
  const auto found = std::ranges::find_if(Sounds(), [&](const Sound& sound) { return sound.clip->name == clip; });
  return found == Sounds().end() ? nullptr : &*found;
}

TEST(Channels, MusicGoesOnWhileAnEffectCutsOffTheOneBefore) {
  OpenStartScene();
  Audio().Play("bgm_world_map", SoundLayer::BG);
  Audio().Play("Reward_09", SoundLayer::UI);
  Audio().Play("Jiuguan", SoundLayer::Game);
  RunSeconds(0.2f);
  ASSERT_TRUE(Playing("bgm_world_map") && Playing("Reward_09"));
  const SoundId music = Playing("bgm_world_map")->id;
  // Asking for the music that already plays must not start it anew, and the unchanged id shows
  // that it is still the same sound. The new effect replaces only the one on its own layer.
  Audio().Play("bgm_world_map", SoundLayer::BG);
  Audio().Play("ChouSkill", SoundLayer::UI);
  RunFrames(3);
  EXPECT_EQ(Playing("bgm_world_map")->id, music);
  EXPECT_TRUE(Playing("bgm_world_map")->loop);
  EXPECT_TRUE(Playing("ChouSkill") && !Playing("Reward_09"));

  // Layers are flags and can be stopped together. The sound on the Game layer is not named here
  // and goes on.
  Audio().Stop(SoundLayer::UI | SoundLayer::BG);
  EXPECT_TRUE(Playing("Jiuguan") && !Playing("ChouSkill") && !Playing("bgm_world_map"));
  Audio().ContinePlay(SoundLayer::BG);
  EXPECT_TRUE(Playing("bgm_world_map"));
}

TEST(Channels, AClipThatArrivesLateIsKeptButPlaysOnlyIfItIsStillWanted) {
  OpenStartScene();
  Audio().Play("bgm_world_map", SoundLayer::BG);
  // Stopped before any frame has let the clip arrive. Its arrival must not start it afterwards.
  Audio().Stop(SoundLayer::ALL);
  RunFrames(3);
  EXPECT_FALSE(Playing("bgm_world_map"));

  Audio().Play("inbattle", SoundLayer::BG);
  // This clip was kept from the first request, so it plays at once, without a frame in between.
  // The clip asked for just before arrives later and must not push it out.
  Audio().Play("bgm_world_map", SoundLayer::BG);
  EXPECT_TRUE(Playing("bgm_world_map"));
  RunFrames(3);
  EXPECT_TRUE(Playing("bgm_world_map") && !Playing("inbattle"));
}

TEST(Atlases, GiveSpritesOnceTheyHaveArrivedAndLogAMissingOneOnce) {
  // Before the atlases have arrived the answer is an empty sprite, not a failure.
  EXPECT_FALSE(Atlases().GetCampIcon(11));
  ASSERT_TRUE(RunUntil([] { return Atlases().HasLoaded(); }));
  // Taken only after loading has finished. Qualities beyond the range still get a frame: 0 gives
  // img_frame1 and 9 gives img_frame5.
  const std::pair<Sprite, const char*> cases[] = {
      {Atlases().GetCampIcon(18), "Toops_Jixie"},           {Atlases().GetCampIcon(17), "icon_shuxing_06"},
      {Atlases().GetBuduiPinzhiBgSprite(4), "troopsbg_SS"}, {Atlases().GetSkilPinzhiSprite(5), "skill_SS"},
      {Atlases().GetItemRewardBgSprite(0), "img_frame1"},   {Atlases().GetItemRewardBgSprite(9), "img_frame5"}};
  for (const auto& [sprite, name] : cases) EXPECT_TRUE(sprite && sprite == FindSprite("Common", name)) << name;

  const LogCatcher log;
  // Both requests come back empty, but only the first is logged, so a screen that asks in each
  // frame does not flood the log.
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(Atlases().GetSprite(AtlasType::Hero, "nobody"));
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("nobody")));
  // Unloading must also clear the load history, or the atlas would still count as held.
  Atlases().UnloadAllAtlas();
  EXPECT_FALSE(AssetLoadManager::Instance().loadHistory.Contains("Common"));
}

TEST(Assets, EachCompletedLoadLeavesAHandleUntilItsNameIsReleased) {
  int found = 0;
  for (int i = 0; i < 3; ++i) {
    Service<IUILoadAsssetSystem>().LoadSprite("Common", "skill_A", [&](Sprite sprite) { found += sprite != nullptr; });
  }
  RunFrames(2);
  LoadHistory& history = AssetLoadManager::Instance().loadHistory;
  EXPECT_EQ(found, 3);
  // Three loads of one sprite left three handles under one name. Release gives them all back at
  // once and returns how many there were.
  EXPECT_EQ(history.Release("Common[skill_A]"), 3);
  EXPECT_FALSE(history.Contains("Common[skill_A]"));
}

TEST(Scenes, OneBesideTheOpenOneComesAndGoes) {
  AddTemplates("<scene name='Annex'><object name='Well'/></scene>");
  int calls = 0;
  Scenes().LoadScene("Annex", [&] { ++calls; });
  RunFrames(2);
  const Ref<Object> well = Scenes().GetScene("Annex").at(0);
  // Unloading twice adds one call, which with the call of the load makes two. The scene is already
  // gone the second time.
  for (int i = 0; i < 2; ++i) {
    Scenes().UnLoadScene("Annex", [&] { ++calls; });
    RunFrames(2);
  }
  EXPECT_FALSE(well || Scenes().ContainScene("Annex"));
  EXPECT_EQ(calls, 2);
  // A scene that does not exist calls back as well, so whoever waits for it does not wait forever.
  Scenes().LoadScene("Nowhere", [&] { ++calls; });
  RunFrames(2);
  EXPECT_EQ(calls, 3);
}

std::filesystem::path LogFile() { return DataFolder() / "LogSaveFiles/_Log.txt"; }

// The values are written into the tag as attributes, so a test can set fields of the component
// before it comes to life.
Ref<Object> MakeLogger(std::string_view values) {
  AddTemplates(fmt::format("<prefab name='Logger'><LoggerManager {}/></prefab>", values));
  return Instantiate("Logger");
}

TEST(LogFile, TakesWhatHoldsItsTagAndOutlivesItsObject) {
  // The object is gone before the first message, yet the entries below must still reach the file.
  Destroy(MakeLogger(""));
  LogMessage("GameStart");
  LogMessage("Login");
  const std::string text = ReadFile(LogFile()).value();
  EXPECT_THAT(text, HasSubstr("初始化日志文件成功"));
  EXPECT_THAT(text, testing::EndsWith("Log : Login\r\n      \n  \n"));
  EXPECT_THAT(text, Not(HasSubstr("GameStart")));
}

TEST(LogFile, IsReadWholeOrSaysWhyNot) {
  const Ref<LoggerManager> logger = MakeLogger("")->Get<LoggerManager>();
  EXPECT_THAT(logger->ReadLogFile(), HasSubstr("初始化日志文件成功"));
  // With the file gone, reading returns a text with the reason and lets no exception out.
  std::filesystem::remove(LogFile());
  EXPECT_THAT(logger->ReadLogFile(), testing::StartsWith("日志文件读取错误:"));
}

TEST(LogFile, EntriesThatStillWaitAreWrittenOnQuitting) {
  Application::Begin();
  // With maxCount at 50 a single entry is held back, so the file has nothing of it until the end.
  MakeLogger("TAG='' maxCount='50'");
  LogMessage("farewell");
  // Logs while the objects are being destroyed at the end. The last write has to come after that,
  // or these words would be lost.
  struct LastWords : Component {
    void OnDestroyed() override { LogMessage("last words"); }
  };
  Object::Make("Leaver")->Add<LastWords>();
  EXPECT_EQ(ReadFile(LogFile()), "");
  Application::End();
  EXPECT_THAT(ReadFile(LogFile()).value(), AllOf(HasSubstr("farewell"), HasSubstr("last words")));
}

TEST(LogFile, WhileItCannotBeWrittenTheLastThousandEntriesWait) {
  // A directory in the place of the file makes every attempt to write fail. Removing it later
  // clears the way for the next message.
  create_directories(LogFile());
  MakeLogger("TAG=''");
  for (int i = 0; i < 1200; ++i) LogMessage("entry {}.", i);
  remove(LogFile());
  LogMessage("again");
  const std::string text = ReadFile(LogFile()).value();
  // Entries 0 to 1199 and the one called again make 1201. The last thousand are that one and the
  // 999 from 201 to 1199. The full stop ends the number, so no longer one can match.
  EXPECT_THAT(text, testing::StartsWith("Log : entry 201."));
  EXPECT_THAT(text, HasSubstr("again"));
}

TEST(LogFile, TimesHaveFourDigitsOfTheSecond) {
  // The text is in local time, so the zone is fixed to give the same result on any machine. tzset
  // makes the change take effect.
  setenv("TZ", "UTC0", true);
  tzset();
  // The fraction .123456 is cut to 1234. Rounding would give 1235.
  EXPECT_EQ(DebugWrapper::TimeFormat(1'709'622'489.123456), "2024-03-05 07:08:09:1234");
}

}  // namespace
}  // namespace ember
