// A veteran in the hall, and the words of scenarios for tests that also look at records. A warning that a test has not
// taken from the log fails it.
#pragma once

#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/eyes.h"
#include "tests/play/words.h"
#include "tests/support/support.h"
#include "tests/support/without_warnings.h"

namespace ember {

class InTheModes : public WithoutWarnings {
 protected:
  InTheModes() {
    StartGame();
    LogInVeteran();
    TakeArmy("101@50 102@50 1001@7 2001@7 6001@7");
  }

  // Lines are joined by ";". After each, all requests are answered.
  void Play(std::string_view lines) {
    for (const std::string& line : Split(lines, ';')) {
      SCOPED_TRACE(line);
      PlayWord(play_, Words(line));
      FinishRequests();
      RunFrames();
    }
  }
  void SeeToast(std::string_view text) { Play(fmt::format("until TipsPanel \"{}\"; until gone TipsPanel", text)); }
  void CloseRewards() { Play("wait 1; tap GetAwardPanel/maskBtn"); }
  void AwaitLevel() { Play("until LoadingPanel; until gone LoadingPanel"); }

 private:
  Playthrough play_{.game = Playthrough::Game::Running};
};

}  // namespace ember
