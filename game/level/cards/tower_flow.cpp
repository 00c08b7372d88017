// The stops on the tower's floor. Each hides the floor, is played in phases, and ends its year on the open floor.
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/player_data_controller.h"

namespace ember {

// The floor is built now, and stays hidden until the hero stands on the board.
void GameManager::InitializeHuanJinMode() {
  // Comes before the tower check, so the buttons are set in the other modes too, where both
  // conditions are normally false.
  RefreshHuanJinActionButtons();
  if (!IsTower()) return;
  ShowHuanJinMap();
  // The first hero of the run decides what the floor is built for. `at` throws when the run has
  // none.
  huanJinMap->InitializeForPlayer(ThisRun().tempHeroDataList.at(0)->heroId);
  HideHuanJinMap();
}

// The mode is asked first, so outside the tower `huanJinMap` is not touched.
bool GameManager::IsHuanJinMapVisible() const { return IsTower() && huanJinMap->Owner().IsActiveInScene(); }

void GameManager::ShowHuanJinMap() {
  huanJinMap->Owner().SetActive(true);
  View().ShowFloorMap(true);
  RefreshHuanJinActionButtons();
}

void GameManager::HideHuanJinMap() {
  huanJinMap->Owner().SetActive(false);
  View().ShowFloorMap(false);
  RefreshHuanJinActionButtons();
}

void GameManager::RefreshHuanJinActionButtons() const {
  // Both answers are worked out from the flags at the moment of the call, so a change of flags
  // shows only after the next refresh.
  View().OfferTowerWays(IsHuanJinEventActive && huanJinEventSelectionCompleted,
                        IsHuanJinEnemyBattleActive && IsInPhase(GamePhase::CardUsage));
}

bool GameManager::CanEnterHuanJinStop() const {
  // One stop at a time. A shop raises IsHuanJinEventActive as well, so these two flags cover all
  // three kinds of stop.
  return IsTower() && !IsHuanJinEventActive && !IsHuanJinEnemyBattleActive && IsInPhase(GamePhase::CardUsage);
}

bool GameManager::EnterHuanJinEvent(int eventPoolId) {
  // All checks come before the first change, so a refused entry leaves map, flags and phase as
  // they were.
  if (!CanEnterHuanJinStop() || eventPoolId <= 0) return false;
  if (Tables().GetRougeEventsByPoolId(eventPoolId).empty()) {
    LogWarning("幻境事件进入失败：RougeEvent 中不存在 PoolId={} 的配置。", eventPoolId);
    return false;
  }
  // Set before the switch, so that TryGetHuanJinEvent already finds the pool when the event phase
  // begins.
  pendingHuanJinEventPoolId = eventPoolId;
  IsHuanJinEventActive = true;
  HideHuanJinMap();
  SwitchPhase(GamePhase::EventPhase);
  return true;
}

bool GameManager::EnterHuanJinShop() {
  if (!CanEnterHuanJinStop()) return false;
  // A shop is an event visit with a second flag, and it leaves by the same steps. It sets no pool,
  // so TryGetHuanJinEvent gives no rows for it.
  IsHuanJinEventActive = IsHuanJinShopActive = true;
  HideHuanJinMap();
  SwitchPhase(GamePhase::Shop);
  return true;
}

bool GameManager::EnterHuanJinEnemyBattle() {
  if (!CanEnterHuanJinStop()) return false;
  // The flag must be up before the map is hidden: hiding refreshes the buttons, and the fight is
  // offered only with this flag. The phase stays CardUsage until StartHuanJinEnemyBattle.
  IsHuanJinEnemyBattleActive = true;
  HideHuanJinMap();
  return true;
}

void GameManager::StartHuanJinEnemyBattle() {
  if (IsHuanJinEnemyBattleActive && IsInPhase(GamePhase::CardUsage)) SwitchPhase(GamePhase::Battle);
}

Rows<RougeEvent> GameManager::TryGetHuanJinEvent() const {
  return pendingHuanJinEventPoolId > 0 ? Tables().GetRougeEventsByPoolId(pendingHuanJinEventPoolId)
                                       : Rows<RougeEvent>();
}

void GameManager::NotifyHuanJinEventSelectionCompleted() {
  if (!IsHuanJinEventActive) return;
  // The visit goes on after the choice. IsHuanJinEventActive stays up, so no other stop can be
  // entered until the year is settled.
  huanJinEventSelectionCompleted = true;
  ResumeNextCardUsage();
  SwitchPhase(GamePhase::CardUsage);
}

void GameManager::NotifyHuanJinShopCompleted() {
  if (IsHuanJinShopActive) NotifyHuanJinEventSelectionCompleted();
}

void GameManager::CompleteHuanJinEventRound() {
  // Reads and clears in one step, so a second call in the same year cannot start another battle
  // phase.
  if (!std::exchange(huanJinEventSelectionCompleted, false)) return;
  IsHuanJinEventRoundSettlementPending = true;
  SwitchPhase(GamePhase::Battle);
}

void GameManager::FinishHuanJinEventRoundSettlement() {
  // Does nothing after a year that was not marked by CompleteHuanJinEventRound.
  if (!std::exchange(IsHuanJinEventRoundSettlementPending, false)) return;
  // Cleared before the map is shown, because showing it refreshes the buttons from these flags.
  IsHuanJinEventActive = IsHuanJinShopActive = false;
  pendingHuanJinEventPoolId = 0;
  ShowHuanJinMap();
}

void GameManager::ResumeHuanJinVisit() {
  // Puts the visit back at the point where the choice is already made, so that
  // CompleteHuanJinEventRound can end it. The phase is not switched here.
  IsHuanJinEventActive = huanJinEventSelectionCompleted = true;
  RefreshHuanJinActionButtons();
}

bool GameManager::CanBeSaved() const {
  // The phase is checked first, so PlaceHero is read only while cards are being played.
  return IsInPhase(GamePhase::CardUsage) && PhaseOf<CardUsagePhase>().PlaceHero && !View().IsChoosingCards();
}

void GameManager::FinishHuanJinEnemyBattle(bool playerWon) {
  // The flag falls first, so the refresh inside ShowHuanJinMap no longer offers the fight, and a
  // repeated call does not resolve the same enemy twice.
  if (!std::exchange(IsHuanJinEnemyBattleActive, false)) return;
  ShowHuanJinMap();
  huanJinMap->ResolveEnemyBattle(playerWon);
}

}  // namespace ember
