// The desktop's window: it shows the canvas, and turns what happens to it into input events and into the
// application's pause, resume and quit.
#pragma once

#include <SDL.h>

#include <memory>
#include <optional>

#include "engine/app/application.h"
#include "engine/app/window_input.h"
#include "engine/draw/renderer.h"

namespace ember {

class Window {
 public:
  // Throws a line for the player when there is no display.
  explicit Window(const RunOptions& options);

  // Handles what has happened. While the application is paused it first waits a little for something to happen.
  void TakeEvents();
  // Shows the frame, if it differs from the one that is shown.
  void Show();
  // The next one will be as this is now.
  void Remember() const;

 private:
  struct Desktop {
    Desktop();
    Desktop(const Desktop&) = delete;
    ~Desktop();
  };

  void Take(const SDL_Event& event);
  void TakeWindowEvent(const SDL_WindowEvent& event);
  void ToggleFullScreen();
  void FollowTextInput();
  WindowSpace Space() const;

  Desktop desktop_;
  std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window_;
  Renderer renderer_;
  bool beganInFullScreen_ = false;  // and has had no size of its own yet
  int quietFrames_ = 0;             // since the last event
  WindowInput input_;
  std::optional<Box> textCursor_;  // as the input method knows it, in the window's points
};

}  // namespace ember
