/*
 * Starts the application without a visible window, as a rule on SDL's offscreen driver, and checks
 * from within its frames how it starts, pauses, resizes and quits. A test puts what it does in
 * each frame into `eachFrame` and calls RunUnseen, which comes back once the application has
 * ended. Work that ends the process or changes its environment runs in a process of its own, whose
 * findings return through a file, a stored preference or the success of that process. The last
 * test starts no application and hands its events straight to WindowInput.
 */
#include "engine/app/application.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include <csignal>

#include "engine/app/window_input.h"
#include "engine/base/files.h"
#include "engine/draw/canvas_size.h"
#include "engine/input/input.h"
#include "engine/input/text_input.h"
#include "engine/object/object.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;

std::function<void(int frame)> eachFrame;
const FrameWork kEachFrame(Phase::LateSteps, [] {
  // Calling an empty std::function throws, so frames run while none is set pass by.
  if (eachFrame) eachFrame(Clock::Frame());
});

// The exit code, and what the player was told.
std::string RunUnseen(const char* driver = "offscreen", bool fullScreenAtFirst = false) {
  // A null driver leaves the environment as the test has set it.
  if (driver) setenv("SDL_VIDEODRIVER", driver, true);
  testing::internal::CaptureStderr();
  const int code = Application::Run(
      {.title = "test", .fullScreenAtFirst = fullScreenAtFirst, .software = true, .mute = true}, [] {});
  // A clean end reads "0 " with nothing after the blank, so comparing with that also checks that
  // nothing was written to stderr.
  return fmt::format("{} {}", code, testing::internal::GetCapturedStderr());
}

// Puts the event into SDL's queue, where the application finds it as if the desktop had sent it.
void PushWindowEvent(SDL_WindowEventID what) {
  SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = static_cast<Uint8>(what)}};
  SDL_PushEvent(&event);
}

// How the window begins, in a process of its own, which then does this to it.
std::string SeeWindow(void (*change)(SDL_Window* window)) {
  // A file, because variables set in the other process do not reach this one.
  const std::filesystem::path seen = DataFolder() / "seen";
  EXPECT_TRUE(RunInOwnProcess([&] {
    eachFrame = [&](int frame) {
      SDL_Window* const window = SDL_GetWindowFromID(1);
      // The change is made in frame 1 and the quit comes in frame 3, which leaves a frame between
      // them for the change to take effect.
      if (frame == 3) return Application::Quit();
      if (frame != 1) return;
      glm::ivec2 size;
      SDL_GetWindowSize(window, &size.x, &size.y);
      const bool full = (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0;
      // Noted before `change` runs, so the answer is how the window began and not what was made of
      // it.
      WriteFile(seen, full ? "full screen" : fmt::format("{} by {}", size.x, size.y));
      change(window);
    };
    EXPECT_EQ(RunUnseen("offscreen", true), "0 ");
  }));
  return ReadFile(seen).value_or("");
}

void PressFullScreenKey(SDL_Window*) {
  SDL_Event event{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_F11}}};
  SDL_PushEvent(&event);
}

struct Farewell : Component {
  // `said` must be set before the object goes, as it is called unchecked.
  void OnDestroyed() override { said(); }
  std::function<void()> said;
};

TEST(Application, ASignalQuitsInOrderAndLosesNothing) {
  std::vector<std::string> order;
  Application::QuitNotice().Add([&] {
    order.push_back("notice");
    Preferences::SetInt("at notice", 1);
  });
  Object::Make("Last")->Add<Farewell>()->said = [&] {
    // Expects "destroyed", so what the quit notice stored must have been written before the
    // objects are destroyed.
    order.push_back(Preferences::HasUnwrittenChanges() ? "too early" : "destroyed");
    Preferences::SetInt("at destroy", 1);
  };
  Application::EndNotice().Add([&] { order.push_back("end"); });
  // Raises the signal in each frame until the application stops. Should it not react, frame 9
  // quits, and the check of the frame number fails instead of the test hanging.
  eachFrame = [](int frame) { frame < 9 ? void(std::raise(SIGHUP)) : Application::Quit(); };
  EXPECT_EQ(RunUnseen(), "0 ");
  EXPECT_LT(Clock::Frame(), 9);
  EXPECT_THAT(order, ElementsAre("notice", "destroyed", "end"));
  EXPECT_TRUE(Preferences::Has("at notice") && Preferences::Has("at destroy"));
}

// As Xlib does when the display is lost.
TEST(Application, ALibraryThatEndsTheProcessLosesNothing) {
  EXPECT_TRUE(RunInOwnProcess([] {
    Application::QuitNotice().Add([] { Preferences::SetInt("at notice", 1); });
    // The exit comes in the middle of a frame, so RunUnseen never returns there. The preference is
    // then looked up in the parent process, which can know it only from what was written out.
    eachFrame = [](int) { std::exit(0); };
    RunUnseen();
  }));
  EXPECT_TRUE(Preferences::Has("at notice"));
}

TEST(Application, NoFrameRunsWhileTheWindowIsMinimised) {
  std::vector<std::string> notices;
  // Holds back the usual commits, so that only the pause can have written the gold.
  Preferences::HoldCommitsWhile([] { return true; });
  Application::PauseNotice().Add([&](bool paused) {
    notices.push_back(fmt::format("{} in frame {}, {}", paused, Clock::Frame(), Preferences::HasUnwrittenChanges()));
    if (!paused) return Application::Quit();
    // No frame runs during the pause, so a timer has to bring the window back. Its callback
    // returns 0, which keeps it from firing again.
    SDL_AddTimer(100, [](Uint32, void*) { return PushWindowEvent(SDL_WINDOWEVENT_RESTORED), 0u; }, nullptr);
  });
  eachFrame = [](int frame) {
    // Without this a frame after the return would minimise the window once more.
    if (frame > 1) return;
    Preferences::SetInt("gold", 5);
    PushWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
  };
  EXPECT_EQ(RunUnseen(), "0 ");
  // The same frame number in both notices shows that none ran between them. The gold is still
  // unwritten when the pause is announced and written by the time it ends.
  EXPECT_THAT(notices, ElementsAre("true in frame 1, true", "false in frame 1, false"));
}

TEST(Application, TheFirstStartIsFullScreenAndTheWindowComesBackAsItWasLeft) {
  // Each start finds what the last one left: full screen at first, then a window after the key,
  // which is resized to 800 by 500; that size is seen next, and the key pressed there makes the
  // fourth start full screen again.
  EXPECT_EQ(SeeWindow(&PressFullScreenKey), "full screen");
  SeeWindow([](SDL_Window* window) { SDL_SetWindowSize(window, 800, 500); });
  EXPECT_EQ(SeeWindow(&PressFullScreenKey), "800 by 500");
  EXPECT_EQ(SeeWindow([](SDL_Window*) {}), "full screen");
}

TEST(Application, TheDesktopsTextInputIsOnOnlyWhileAskedFor) {
  std::vector<bool> active;
  eachFrame = [&](int frame) {
    // Read before anything is changed, so each value shows what the frame before asked for: off in
    // frame 1, on in frame 2 after the beginning, off in frame 3 after the end.
    active.push_back(SDL_IsTextInputActive());
    frame == 1 ? BeginTextInput({{10, 10}, {12, 40}}) : EndTextInput();
    if (frame == 3) Application::Quit();
  };
  RunUnseen();
  EXPECT_THAT(active, ElementsAre(false, true, false));
}

TEST(Application, SaysInOneLineWhatKeepsItFromStarting) {
  eachFrame = [](int) { Application::Quit(); };
  EXPECT_TRUE(RunInOwnProcess([] {
    setenv("FONTCONFIG_FILE", (TestData() / "no_fonts.conf").c_str(), true);
    EXPECT_THAT(RunUnseen(), testing::StartsWith("1 缺少中文字体"));
  }));
  EXPECT_TRUE(RunInOwnProcess([] {
    // With no driver named, no X display and a Wayland socket that does not exist, SDL finds no
    // desktop. RunUnseen gets null so that it does not name the offscreen driver again.
    for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY"}) unsetenv(name);
    setenv("WAYLAND_DISPLAY", "/nowhere", true);
    // The pattern lets through a single line break, at the very end, and so exactly one line.
    EXPECT_THAT(RunUnseen(nullptr), testing::MatchesRegex("1 没有找到图形界面[^\n]*\n"));
  }));
}

TEST(Application, TheCanvasFollowsTheWindow) {
  std::vector<float> widths;
  eachFrame = [&](int frame) {
    constexpr glm::ivec2 kSizes[] = {{1600, 900}, {1800, 700}, {1000, 500}, {700, 800}};
    // Each frame reads the width that the resize of the frame before led to, so the fifth frame
    // reads the last of the four and quits.
    if (frame > 1) widths.push_back(CanvasSize().x);
    if (frame > std::ssize(kSizes)) return Application::Quit();
    SDL_SetWindowSize(SDL_GetWindowFromID(1), kSizes[frame - 1].x, kSizes[frame - 1].y);
  };
  EXPECT_EQ(RunUnseen(), "0 ");
  // The canvas is 1080 high and its width follows the window within limits: 1000 by 500 gives
  // 2160, while 1800 by 700 would give 2777 and stops at 2340, and 700 by 800 would give 945 and
  // stays at 1920.
  EXPECT_THAT(widths, ElementsAre(1920, 2340, 2160, 1920));
}

TEST(Application, ThePointerHitsWhatItPointsAtOnAScaledDesktop) {
  // Two pixels to a point. The canvas takes 1920 by 1080 of the 1920 by 1480 pixels, which leaves
  // 200 above and 200 below, and its y runs upwards.
  const WindowSpace space{.points = {960, 740}, .pixels = {1920, 1480}};
  WindowInput input;
  input.Take({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 240, .y = 100}}, space);
  input.Take({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 987654321012, .x = 0.25f, .y = 0.5f}}, space);
  RunFrames();
  // The mouse counts from the middle of its point: 240.5 and 100.5 become the pixels 481 and 201,
  // and 201 less the 200 above is 1 from the top, so y is 1079.
  EXPECT_EQ(Input::PointerPosition(), Vec2(481, 1079));
  ASSERT_EQ(Input::Touches().size(), 1u);
  // SDL's finger ids can be huge; the game sees small numbers from 0.
  EXPECT_EQ(Input::Touches()[0].finger, 0);
  // A touch comes as a share of the window: a quarter of 1920 is 480, and half of 1480 is 740,
  // less 200 is 540 from the top and as much from the bottom.
  EXPECT_EQ(Input::Touches()[0].position, Vec2(480, 540));
  // The way back, for a box: its lower edge, y 0, lies 1280 pixels down, which is 640 points, and
  // y 40 lies at 620, so top and bottom change places.
  EXPECT_EQ(space.ToPoints({{100, 0}, {104, 40}}), (Box{{50, 620}, {52, 640}}));
}

}  // namespace
}  // namespace ember
