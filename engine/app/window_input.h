// Turns the platform's events into the plain ones of engine/input/event.h, and feeds them.
#pragma once

#include <SDL_events.h>

#include <map>

#include "engine/base/geometry.h"

namespace ember {

// A window is measured in points. Where the desktop scales its windows, a point is more than one pixel.
struct WindowSpace {
  Vec2 points;
  Vec2 pixels;

  Vec2 ToCanvas(Vec2 point) const;
  Box ToPoints(const Box& onCanvas) const;
};

class WindowInput {
 public:
  void Take(const SDL_Event& event, const WindowSpace& space);
  // The mouse has left the window, and points at nothing any more.
  void TakeMouseAway() const;

 private:
  void TakeButton(const SDL_MouseButtonEvent& event, const WindowSpace& space) const;
  void TakeFinger(const SDL_TouchFingerEvent& event, const WindowSpace& space);

  std::map<SDL_FingerID, int> fingers_;  // each has the lowest number that was free
};

}  // namespace ember
