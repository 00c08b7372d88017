// What lies over the field gives way while a panel is open, and time stands still.
#include "engine/time/routine.h"
#include "engine/ui/canvas.h"
#include "game/combat/battle_scene.h"
#include "game/core/events.h"
#include "game/hud/migong_ui.h"
#include "game/level/cards/game_manager.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

constexpr float kSecondsUntilControls = 0.5f;

void Show(Ref<Object> object, bool shown) {
  if (object) object->SetActive(shown);
}

Routine lateOpenControl(Ref<Canvas> controls) {
  co_await Seconds(kSecondsUntilControls);
  if (controls) controls->SetEnabled(true);
}

}  // namespace

void MiGongManager::ShowOverlays(bool shown) {
  Show(Battle().UIPlaceObj, shown);
  Show(UIPlaceDamage, shown);
}

// A card level has neither minimap nor hero panel nor level line.
void MiGongManager::ShowControls(bool shown) {
  if (mobileControlCanvas) mobileControlCanvas->SetEnabled(shown);
  for (const Ref<Object>& part : {radarUIObj, HealthBarPanel, MiGongUI::Instance->topInfoPanel}) {
    Show(part, shown && IsRealTime());
  }
}

void MiGongManager::StartOpenUI(float waitTime) { StartRoutine(LateStartUI(waitTime)); }

Routine MiGongManager::LateStartUI(float waitTime) {
  co_await Seconds(waitTime);
  if (Battle().isGameOver) co_return;
  SendEvent(UINotifEnum::OPEN_GAME_FIGHT_PANEL);
  ShowOverlays(true);
  ShowControls(true);
  SendEvent(UINotifEnum::OPEN_GAME_SMALL);
  Battle().isGameStart = true;
  const int mode = TempDataSave::Instance->wanfa;
  if (mode == WanFaType::WuJing || mode == WanFaType::JiXieWuJing) {
    MiGongUI::Instance->ShowNowBoshu();
  } else {
    MiGongUI::Instance->ShowLevelName();
  }
}

void MiGongManager::CloseBattleUI() {
  CloseDamageShow();
  ShowControls(false);
  SendEvent(UINotifEnum::CLOSE_GAME_SMALL);
}

void MiGongManager::OpenBattleUI() {
  OpenDamageShow();
  ShowControls(true);
  SendEvent(UINotifEnum::OPEN_GAME_SMALL);
}

void MiGongManager::CloseDamageShow() {
  GameManager::Instance->PauseGame();
  ShowOverlays(false);
}

void MiGongManager::OpenDamageShow() {
  GameManager::Instance->ContinueGame();
  ShowOverlays(true);
}

void MiGongManager::EndCloseUI() {
  Clock::SetScale(1);
  ShowOverlays(false);
  ShowControls(false);
}

void MiGongManager::ShowPlayerUI() {
  Show(radarUIObj, IsRealTime());
  ShowOverlays(true);
  StartRoutine(lateOpenControl(mobileControlCanvas));
}

}  // namespace ember
