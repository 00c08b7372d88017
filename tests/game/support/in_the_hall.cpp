/*
 * Brings a test to the hub in a fixed order: start the game, log in, then run frames until the
 * hall manager exists and LoadingPanel is gone.
 */
#include "tests/game/support/in_the_hall.h"

#include <gtest/gtest.h>

#include "game/screens/lobby/hall/game_hall_manager.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/support/support.h"

namespace ember {
namespace {

void AwaitHall() {
  ASSERT_TRUE(RunUntil([] { return GameHallManager::Instance && !IsScreenShown("LoadingPanel"); }));
}

}  // namespace

void EnterHall(glm::ivec2 window) {
  StartGame(window);
  LogInNewPlayer();
  AwaitHall();
}

void ReturnToHall() {
  StartGame();
  LogInAgain();
  AwaitHall();
}

}  // namespace ember
