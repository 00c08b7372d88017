// The phases that open a year.
#include "game/level/cards/phases.h"

#include "engine/draw/world_sprite.h"
#include "engine/ui/canvas.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/comon_tip.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/event_panel.h"
#include "game/hud/event_tip.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/shop_ui.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/level_parts.h"
#include "game/level/cards/random_events.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kExpansionSeconds = 3;
constexpr float kBlinkSeconds = 0.5f, kBlinkAlpha = 0.2f;
constexpr float kAfterShopSeconds = 1.2f;
constexpr float kBeforeEventSeconds = 0.5f;
constexpr int kPoolsOffered = 2;

Routine OpenEventLater(std::vector<Rec<RougeEvent>> rows) {
  co_await RealSeconds(kBeforeEventSeconds);
  Hud().eventPanel->ShowEvent(rows);
}

}  // namespace

void CardRewardPhase::Enter() {
  RemainChoseCard = 1;
  Armies().PrepareEnemyFormationForCurrentRound();
  Hud().enemyPreview->Hide();
  Hud().turnCardUI->ShowBattleRewardCard(manager.CalEveryTurnCard(kCardsOfADeal));
  Hand().DisableUseCard();
  ShowHand(false);
  TopBar().SetYearProgressVisible(false);
  Tips().ShowAllTroopLevelTip();
}

void CardRewardPhase::Update() {
  if (RemainChoseCard <= 0) manager.SwitchPhase(GamePhase::CardUsage);
}

void CardRewardPhase::Exit() {
  Hand().UpdateLayout();
  ShowHand(true);
  TopBar().SetYearProgressVisible(true);
}

void ExpansionPhase::Enter() {
  RemainTime = kExpansionSeconds;
  Tips().eventTip->ShowEventTip("扩张地块", "获得一个随机地块", kExpansionSeconds);
  UnLockGrids = Board().GetAdjacentUnlockedGrids(1);
  for (const Ref<MyGrid>& cell : UnLockGrids) {
    cell->Win();
    const Ref<Drawable> ground = cell->Owner().Get<WorldSprite>();
    FadeTo(ground, kBlinkAlpha, kBlinkSeconds)->SetEase(Ease::InOutSine)->SetLoops(kEndless, Loop::BackAndForth);
  }
  ShowHand(false);
}

void ExpansionPhase::Update() {
  if ((RemainTime -= Clock::Delta()) <= 0) manager.SwitchPhase(GamePhase::RewardCard);
}

void ExpansionPhase::Exit() {
  for (const Ref<MyGrid>& cell : UnLockGrids) {
    KillTweensOf(cell->Owner());
    cell->Owner().Get<WorldSprite>()->color.a = 1;
  }
  ShowHand(true);
}

void ShopPhase::Enter() {
  CurDelayTime = kAfterShopSeconds;
  CompleteBuy = false;
  Hud().shopUi->Show();
}

void ShopPhase::Update() {
  if (!CompleteBuy || (CurDelayTime -= Clock::Delta()) > 0) return;
  CompleteBuy = false;
  if (manager.IsHuanJinShopActive) return manager.NotifyHuanJinShopCompleted();
  manager.SwitchPhase(GamePhase::CardUsage);
}

void EventPhase::Enter() {
  const std::vector<Rec<RougeEvent>> rows =
      manager.IsHuanJinEventActive ? manager.TryGetHuanJinEvent() : manager.randomEventManager->GetRandomEvent();
  ChooseSelect = rows.empty();
  if (rows.empty()) return LogError("未找到可用的随机事件配置。");
  opening_ = manager.StartRoutine(OpenEventLater(rows));
}

void EventPhase::Update() {
  if (!std::exchange(ChooseSelect, false)) return;
  if (manager.IsHuanJinEventActive) return manager.NotifyHuanJinEventSelectionCompleted();
  manager.SwitchPhase(GamePhase::CardUsage);
}

// The panel lives and dies with the manager, so its callbacks may hold the phase.
void StratagemChoosePhase::Enter() {
  chooseFinished = false;
  Hud().stratagemChoosePanel->ShowBattleStratagemChoices(
      manager.pools.GetRemainingStratagemPoolChoices(kPoolsOffered),
      [this](int poolId) { manager.pools.ActivateBattleStratagemPool(poolId); }, [this] { chooseFinished = true; });
}

void StratagemChoosePhase::Update() {
  if (chooseFinished) manager.SwitchPhase(GamePhase::RewardCard);
}

void StratagemChoosePhase::Exit() { Hud().stratagemChoosePanel->Owner().SetActive(false); }

}  // namespace ember
