// Where tests of the lobby's screens begin.
#pragma once

#include "engine/base/geometry.h"

namespace ember {

// Starts the game in a window of this size, and brings a new player (new_player.h) to the hub.
void EnterHall(glm::ivec2 window = {1920, 1080});
// The same for the player who is stored.
void ReturnToHall();

}  // namespace ember
