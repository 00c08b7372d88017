// What lies over the field gives way while a panel is open, and time stands still.
#include "engine/time/routine.h"
#include "game/combat/battle_scene.h"
#include "game/core/events.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"

namespace ember {
namespace {

void Show(Ref<Object> object, bool shown) {
  // An overlay that does not exist is passed over, so callers need not check for it.
  if (object) object->SetActive(shown);
}

}  // namespace

void MiGongManager::ShowOverlays(bool shown) {
  Show(Battle().UIPlaceObj, shown);
  Show(UIPlaceDamage, shown);
}

void MiGongManager::StartOpenUI(float waitTime) { StartRoutine(LateStartUI(waitTime)); }

Routine MiGongManager::LateStartUI(float waitTime) {
  co_await Seconds(waitTime);
  // The battle may end during the wait. Then no panel is opened and isGameStart is not set.
  if (Battle().isGameOver) co_return;
  SendEvent(UINotifEnum::OPEN_GAME_FIGHT_PANEL);
  ShowOverlays(true);
  View().ShowControls(true);
  SendEvent(UINotifEnum::OPEN_GAME_SMALL);
  Battle().isGameStart = true;
  // SpawnEndLess shows the wave number only once isGameStart is set, so a wave that came during
  // the wait is announced here.
  Rules().hasWaves ? View().ShowNowBoshu() : View().ShowLevelName();
}

void MiGongManager::CloseBattleUI() {
  // This also pauses the game, so each call needs an OpenBattleUI to let time run on.
  CloseDamageShow();
  View().ShowControls(false);
  SendEvent(UINotifEnum::CLOSE_GAME_SMALL);
}

void MiGongManager::OpenBattleUI() {
  OpenDamageShow();
  View().ShowControls(true);
  SendEvent(UINotifEnum::OPEN_GAME_SMALL);
}

void MiGongManager::CloseDamageShow() {
  Game().PauseGame();
  ShowOverlays(false);
}

void MiGongManager::OpenDamageShow() {
  Game().ContinueGame();
  ShowOverlays(true);
}

void MiGongManager::EndCloseUI() {
  // The time scale is set directly, so the clock runs at normal speed whatever scale was left
  // behind.
  Clock::SetScale(1);
  ShowOverlays(false);
  View().ShowControls(false);
}

void MiGongManager::ShowPlayerUI() {
  ShowOverlays(true);
  View().ShowPlayerUI();
}

}  // namespace ember
