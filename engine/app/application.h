// One run of the program, in a window or headless, and what the game may ask of it.
#pragma once

#include <functional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/base/handlers.h"

namespace ember {

struct RunOptions {
  std::string title;
  std::string icon;  // a sprite's address
  // In any case, or only until the player leaves a window.
  bool fullScreen = false, fullScreenAtFirst = false;
  bool software = false;  // draw without the graphics card
  bool mute = false;
  float fixedStep = 0;  // seconds that each frame counts for, so that a run repeats exactly; 0: the real time
  std::function<void()> beginAsSecond;  // in place of the game, when another one uses the data folder
};

class Application {
 public:
  // Opens preferences and window, calls `begin`, and runs frames until the game or the player quits. Gives the
  // process's exit code; what keeps it from starting is told in one line.
  static int Run(const RunOptions& options, const std::function<void()>& begin);

  // A run without window and sound: Begin, then RunFrame (engine/time/frame.h) until IsQuitting, then End.
  // Opens the preferences; throws when another game uses the data folder.
  static void Begin();
  // The quit notice; then the preferences are committed, all objects destroyed and the log delivered.
  static void End();

  // The frame goes on to its end, and no other follows.
  static void Quit();
  static bool IsQuitting();
  // The player closes the window. That quits, unless the game holds it back, say to ask him first.
  static void RequestClose();
  static void HoldClosingWhen(std::function<bool()> holdsBack);

  // As when the window is minimised and comes back. Pausing commits the preferences.
  static void SetPaused(bool paused);
  static bool IsPaused();

  // True for pause, false for resume.
  static Handlers<bool>& PauseNotice();
  static Handlers<>& QuitNotice();
  // After all objects are gone, for whoever writes the log.
  static Handlers<>& EndNotice();

  // 60 until it is set.
  static int TargetFrameRate();
  static void SetTargetFrameRate(int framesPerSecond);

  // While the scene is only a backdrop and the player's hands rest, the software renderer draws every second frame.
  static void SetCalm(bool calm);
  static bool IsCalm();

  // The canvas and all that lies on it follow at once. The window tells its size itself; a headless run may.
  static void SetWindowSize(glm::ivec2 pixels);

  // An http or https address, in the player's browser. False when that fails, as it does headless.
  static bool OpenLink(const std::string& address);
};

}  // namespace ember
