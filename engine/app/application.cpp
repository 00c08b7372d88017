/*
 * Runs the game from its beginning to its teardown, around one RunState that the static functions
 * read and change. Run turns what RunInWindow throws into an exit code. RunInWindow sets up
 * preferences and window, calls the game's beginning and enters a loop: wait for the frame's time,
 * take events, run the frame, whose drawing phase shows the window. Quitting only sets a flag,
 * which the loop looks at between frames; End then takes things down in a fixed order.
 */
#include "engine/app/application.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/app/window.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/typeface.h"
#include "engine/input/event.h"
#include "engine/object/scene.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

struct RunState {
  bool quitting = false;
  bool paused = false;
  bool calm = false;
  int frameRate = 60;
  Handlers<bool> pauseNotice;
  Handlers<> quitNotice, endNotice;
  std::function<bool()> holdsClosingBack;
  Window* window = nullptr;
};

RunState& TheRun() { return Immortal<RunState>(); }

const FrameWork kDrawing(Phase::Drawing, [] {
  if (TheRun().window) TheRun().window->Show();
});

// Frames begin at even distances. One that comes late is not made up for.
class Pace {
 public:
  // Answers the seconds since the last frame began.
  float AwaitFrame(int framesPerSecond) {
    // At 60 frames a second the next one is due 16,666,666 ns after the last was due, or now if
    // that has passed. due_ starts at the clock's zero, so the first frame does not wait.
    due_ = std::max(due_ + std::chrono::nanoseconds(std::chrono::seconds(1)) / framesPerSecond, Steady::now());
    std::this_thread::sleep_until(due_);
    const Steady::time_point now = Steady::now();
    return std::chrono::duration<float>(now - std::exchange(last_, now)).count();
  }

 private:
  using Steady = std::chrono::steady_clock;
  Steady::time_point last_ = Steady::now();
  Steady::time_point due_;
};

// Xlib ends the process itself when the display is lost, and this is called all the same.
void EndRunInWindow() {
  // The end of RunInWindow and the process's exit both lead here. The exchange lets only the first
  // of them through.
  if (!std::exchange(TheRun().window, nullptr)) return;
  Application::End();
  CloseSoundDevice();
}

void RunUntilQuit(Window& window, const RunOptions& options) {
  Pace pace;
  for (bool first = true; !Application::IsQuitting(); first = false) {
    const float seconds = pace.AwaitFrame(Application::TargetFrameRate());
    window.TakeEvents();
    if (!Application::IsPaused()) RunFrame(options.fixedStep > 0 ? options.fixedStep : seconds);
    // It takes a while, which the first picture does not wait for.
    if (first && !options.mute) OpenSoundDevice();
  }
}

void RunInWindow(const RunOptions& options, const std::function<void()>& begin) {
  if (!AreFontsInstalled()) Fail("缺少中文字体，请先安装：sudo apt install fonts-noto-cjk");
  // The folder is tried here only when there is something to begin as second. Otherwise Begin
  // finds it in use and throws.
  const bool isSecond = options.beginAsSecond && !Preferences::Open();
  if (!isSecond) Application::Begin();
  Window window(options);
  TheRun().window = &window;
  std::atexit(&EndRunInWindow);
  // Declared after the window, so it runs before the window is destroyed, which Remember needs. It
  // also runs when the game's beginning throws.
  const AtExit end([&] {
    if (!isSecond) window.Remember();
    EndRunInWindow();
  });
  isSecond ? options.beginAsSecond() : begin();
  RunUntilQuit(window, options);
}

}  // namespace

int Application::Run(const RunOptions& options, const std::function<void()>& begin) {
  try {
    RunInWindow(options, begin);
    return 0;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}

void Application::Begin() {
  if (!Preferences::Open()) Fail("游戏已经在运行");
  TheRun().quitting = false;
}

void Application::End() {
  TheRun().quitting = true;
  // Handlers still find the objects, and preferences that they set are part of the commit below.
  QuitNotice().Raise("quit notice");
  Preferences::Commit();
  DestroyAllObjects();
  RunPhase(Phase::Freeing);
  Preferences::Close();
  DeliverQueuedLog();
  EndNotice().Raise("end notice");
}

void Application::Quit() { TheRun().quitting = true; }
bool Application::IsQuitting() { return TheRun().quitting; }

void Application::RequestClose() {
  bool isHeld = false;
  // When the game's answer throws, isHeld stays false and the window closes.
  if (TheRun().holdsClosingBack) Guarded("closing", [&] { isHeld = TheRun().holdsClosingBack(); });
  if (!isHeld) Quit();
}

void Application::HoldClosingWhen(std::function<bool()> holdsBack) { TheRun().holdsClosingBack = std::move(holdsBack); }

void Application::SetPaused(bool paused) {
  // Restoring and maximising both ask to resume, so a state that already holds must raise no
  // notice.
  if (std::exchange(TheRun().paused, paused) == paused) return;
  PauseSound(paused);
  PauseNotice().Raise("pause notice", paused);
  if (!paused) return;
  // A key let go while the window is away may send no event, and would seem held afterwards.
  ReleaseAllInput();
  Preferences::Commit();
}

bool Application::IsPaused() { return TheRun().paused; }

Handlers<bool>& Application::PauseNotice() { return TheRun().pauseNotice; }
Handlers<>& Application::QuitNotice() { return TheRun().quitNotice; }
Handlers<>& Application::EndNotice() { return TheRun().endNotice; }

int Application::TargetFrameRate() { return TheRun().frameRate; }
// Pace divides by this, so it must not be 0.
void Application::SetTargetFrameRate(int framesPerSecond) { TheRun().frameRate = std::max(framesPerSecond, 1); }

void Application::SetCalm(bool calm) { TheRun().calm = calm; }
bool Application::IsCalm() { return TheRun().calm; }

void Application::SetWindowSize(glm::ivec2 pixels) {
  const Vec2 canvas = CanvasFor(pixels);
  // The window calls this before each event, so the layout runs again only for a new canvas size.
  if (canvas == CanvasSize()) return;
  SetCanvasSize(canvas);
  RunPhase(Phase::Layout);  // so that the next frame's steps see the new sizes
}

bool Application::OpenLink(const std::string& address) {
  // The desktop would open anything, a program too.
  const bool isWebAddress = address.starts_with("https://") || address.starts_with("http://");
  return isWebAddress && TheRun().window && SDL_OpenURL(address.c_str()) == 0;
}

}  // namespace ember
