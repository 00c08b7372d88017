// Where the tests of the formation, the hero screen and the skill book begin.
#pragma once

#include <gmock/gmock.h>

#include "game/core/events.h"
#include "game/framework/ui_tools.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {

class AsVeteran : public testing::Test {
 protected:
  AsVeteran() {
    StartGame();
    LogInVeteran();
  }

  // The toast, after which another can come.
  static std::string TakeToast() {
    const std::string text = CanSee("TipsPanel") ? ReadText("TipsPanel") : "";
    RunUntil([] { return !IsScreenShown("TipsPanel"); });
    return text;
  }
};

}  // namespace ember
