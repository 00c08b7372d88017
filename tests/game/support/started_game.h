// The game as it starts, without a window. For what a player does with it, write a scenario (docs/scenarios.md).
#pragma once

#include <string_view>

#include "engine/object/object.h"
#include "game/core/event_names.h"

namespace ember {

// Opens the scene "Start" in a window of this size, with the tutorial off. The second then runs until the first screens
// stand.
void OpenStartScene(glm::ivec2 window = {1920, 1080});
void StartGame(glm::ivec2 window = {1920, 1080});

// The root of a screen by its template's name; none before its first open.
Ref<Object> ScreenNamed(std::string_view prefabName);
bool IsScreenShown(std::string_view prefabName);

// Sends it, and lets the frames pass in which a screen opens.
void Send(Event<int> event, int number);
// Presses a button, also a hidden one, without letting a frame pass: so no reply comes.
void ClickAtOnce(std::string_view name);

}  // namespace ember
