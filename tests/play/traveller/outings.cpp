#include "tests/play/traveller/outings.h"

#include "game/runui/screens/result/game_over_screen.h"
#include "game/screens/lobby/hub/main_view.h"
#include "game/screens/modes/campaign/campaign_progress.h"
#include "tests/play/eyes.h"
#include "tests/play/level_player.h"
#include "tests/play/traveller/ways.h"

namespace ember::traveller {
namespace {

constexpr float kLongestLevel = 2 * 3600;

// From the press that has started it. Answers whether it was won.
bool PlayLevel() {
  WaitFor("the level", [] { return !PhaseName().empty(); });
  LevelPlayer(PlayStyle::Keen).PlayUntil(HasLevelEnded, kLongestLevel);
  const bool isWon = UIGameOverScreen::Instance->IsWon();
  WaitFor("the result", [&] {
    Settle();
    return CanPress(isWon ? "couniteBtn" : "giveUpObj");
  });
  LookAround(isWon ? "a won level" : "a lost level");
  WaitFor("the way out of the level", [] {
    for (const std::string_view button : {"PassBtn", "couniteBtn", "giveUpObj"}) {
      if (IsInLevel() && CanPress(button)) Press(button);
    }
    Settle();
    return !IsInLevel();
  });
  return isWon;
}

void OpenCampaignLevel(int levelId) {
  PressAndSettle("MainPanel/migongBtn");
  Press(*ObjectOfKey(*Listed("level_Content", ChapterOfLevel(levelId) - 1), "Enter_Button"));
  Press(*ObjectOfKey(*Listed("guanka_Content", PlaceOfLevel(levelId) - 1), "Enter_Button"));
  LookAround("a level's panel");
}

}  // namespace

std::optional<int> PlayCampaignLevel(int levelId) {
  if (!IsInLevel()) {  // else the tutorial has led him there
    OpenCampaignLevel(levelId);
    Press("EnterMigonBtn");
  }
  const bool isWon = PlayLevel();
  GoHome();
  return isWon ? std::optional(CampaignProgress::Of(CampaignDifficulty::Normal).StarsOfLevel(levelId)) : std::nullopt;
}

void SweepCampaignLevel(int levelId) {
  OpenCampaignLevel(levelId);
  while (Player().PlayerBaseData->energy > 0 && CanPress("saodangBtn")) PressAndSettle("saodangBtn");
  GoHome();
}

void PlayOtherModes() {}

}  // namespace ember::traveller
