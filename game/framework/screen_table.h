// Every screen of the game: its template, its layer and the events that it hears.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "game/core/event_names.h"

namespace ember {

enum class UICanvasType { BG, UI, Top, Notice };

struct ScreenInfo {
  std::string_view prefabName;
  UICanvasType canvasType;
  std::vector<EventName> events;  // the first opens it, the first that begins with "CLOSE_" closes it
};

// In the order in which they hear an event that several of them listen to.
std::span<const ScreenInfo> AllScreens();

}  // namespace ember
