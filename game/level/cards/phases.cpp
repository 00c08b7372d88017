// The phases that open a year.
#include "game/level/cards/phases.h"

#include "engine/draw/world_sprite.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kExpansionSeconds = 3;
constexpr float kBlinkSeconds = 0.5f, kBlinkAlpha = 0.2f;
constexpr float kAfterShopSeconds = 1.2f;
constexpr float kBeforeEventSeconds = 0.5f;
constexpr int kPoolsOffered = 2;

// Fades to the low alpha and back without end, so whoever starts it has to kill the tween, as
// ExpansionPhase::Exit does.
void Blink(Ref<WorldSprite> ground) {
  TweenValue<float>(
      ground->Owner(), kBlinkAlpha, kBlinkSeconds, [=] { return ground->color.a; },
      [=](float alpha) { ground->color.a = alpha; })
      ->SetEase(Ease::InOutSine)
      ->SetLoops(kEndless, Loop::BackAndForth);
}

// Takes the rows by value, because the routine outlives the Enter that starts it and needs its own
// copy after the wait.
Routine OpenEventLater(std::vector<Rec<RougeEvent>> rows) {
  co_await RealSeconds(kBeforeEventSeconds);
  View().ShowEvent(rows);
}

}  // namespace

void CardRewardPhase::Enter() {
  // Take brings this to 0, and the switch follows in the next Update, not inside the call that
  // hands over the card.
  RemainChoseCard = 1;
  Armies().PrepareEnemyFormationForCurrentRound();
  View().OfferReward(manager.CalEveryTurnCard(kCardsOfADeal));
}

void CardRewardPhase::Take(Card card) {
  manager.hand.Add(card);
  --RemainChoseCard;
}

void CardRewardPhase::Update() {
  if (RemainChoseCard <= 0) manager.SwitchPhase(GamePhase::CardUsage);
}

void ExpansionPhase::Enter() {
  RemainTime = kExpansionSeconds;
  View().Announce("扩张地块", "获得一个随机地块", kExpansionSeconds);
  UnLockGrids = Board().GetAdjacentUnlockedGrids(1);
  for (const Ref<MyGrid>& cell : UnLockGrids) {
    // The cells are won on entering; the countdown only gives the player time to see them.
    cell->Win();
    Blink(cell->Owner().Get<WorldSprite>());
  }
}

void ExpansionPhase::Update() {
  if ((RemainTime -= Clock::Delta()) <= 0) manager.SwitchPhase(GamePhase::RewardCard);
}

void ExpansionPhase::Exit() {
  for (const Ref<MyGrid>& cell : UnLockGrids) {
    // The tween has to go first, or it would write over the full alpha set below.
    KillTweensOf(cell->Owner());
    cell->Owner().Get<WorldSprite>()->color.a = 1;
  }
}

void ShopPhase::Enter() {
  // The phase object is used again for later shops, so the delay and the flag are reset here.
  CurDelayTime = kAfterShopSeconds;
  CompleteBuy = false;
  View().OpenShop();
}

void ShopPhase::Update() {
  // The delay starts only once the player has left the shop, since the first condition skips the
  // countdown until then.
  if (!CompleteBuy || (CurDelayTime -= Clock::Delta()) > 0) return;
  // Cleared before acting, so that the tower is told once even if this phase stays current.
  CompleteBuy = false;
  if (manager.IsHuanJinShopActive) return manager.NotifyHuanJinShopCompleted();
  manager.SwitchPhase(GamePhase::CardUsage);
}

void EventPhase::Enter() {
  const std::vector<Rec<RougeEvent>> rows =
      manager.IsHuanJinEventActive ? manager.TryGetHuanJinEvent() : manager.randomEventManager->GetRandomEvent();
  // Without rows there is nothing to choose, so the event counts as chosen and the next Update
  // moves on instead of waiting forever.
  ChooseSelect = rows.empty();
  if (rows.empty()) return LogError("未找到可用的随机事件配置。");
  opening_ = manager.StartRoutine(OpenEventLater(rows));
}

void EventPhase::Update() {
  // Reading the flag also clears it, so one choice is acted on once.
  if (!std::exchange(ChooseSelect, false)) return;
  if (manager.IsHuanJinEventActive) return manager.NotifyHuanJinEventSelectionCompleted();
  manager.SwitchPhase(GamePhase::CardUsage);
}

void EventPhase::Choose(const EventEffects& effects) {
  // Set before the check for effects, so that a choice that does nothing still ends the event.
  ChooseSelect = true;
  if (effects.empty()) return;
  RandomEventManager& events = *manager.randomEventManager;
  // Covers round 1, and in the tower round 0 too. Effects are held back then, as a card gained
  // early would be lost to CardHand::Deal, which replaces the whole hand.
  const bool isBeforeFirstDeal = manager.Round() == 1 || (manager.Round() == 0 && IsTower());
  isBeforeFirstDeal ? events.DeferFirstCardUsageEvents(effects) : events.DoPreparedSelect(effects);
}

// The view lives and dies with the manager, so its callbacks may hold the phase.
void StratagemChoosePhase::Enter() {
  chooseFinished = false;
  // The first callback activates the chosen pool at once; the second only sets a flag, which
  // leaves the switch to Update.
  View().OfferPools(
      manager.pools.GetRemainingStratagemPoolChoices(kPoolsOffered),
      [this](int poolId) { manager.pools.ActivateBattleStratagemPool(poolId); }, [this] { chooseFinished = true; });
}

void StratagemChoosePhase::Update() {
  // The reward comes next, so its cards are already drawn with the chosen pool active.
  if (chooseFinished) manager.SwitchPhase(GamePhase::RewardCard);
}

}  // namespace ember
