// The phase in which the player plays his cards, from the deal to the small hand that ends it.
#include <utility>

#include "engine/time/clock.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

// The phase can end once the hand holds no more than this.
constexpr int kCardsThatMayStay = 2;
// Measured by RealRound, not by Round, which may be one ahead.
constexpr int kFirstYearOfSelling = 2;
constexpr float BossWarnTime = 2;
constexpr float kCartComesSeconds = 0.2f, kCartGoesSeconds = 0.5f;

}  // namespace

void CardUsagePhase::Enter() {
  Audio().Play("building", SoundLayer::BG);
  if (!IsTower()) Armies().RefreshEnemyPreview();
  // Must come before OpenYear, which sets it again in a boss year.
  BossLevel = false;

  // Coming back from an event must not open the year again, or round 0 or 1 would deal a second
  // time. RemainUseCard then keeps the value it had.
  if (!manager.ConsumeHuanJinEventCardUsageResume()) {
    OpenYear();
  } else if (manager.Round() == 1) {
    manager.randomEventManager->ExecuteDeferredFirstCardUsageEvents();
  }
  ShowRoundTipIfNeeded();
  SetSellAreaVisible(true);
}

void CardUsagePhase::OpenYear() {
  if (manager.Round() == 0 && manager.HasPvpAttackerFormation) {
    // An existing formation needs no hero card, so the hero counts as placed. Otherwise Update
    // waits for PlaceHero, since the single hero card is already within the two that may stay.
    PlaceHero = true;
  } else if (manager.Round() == 0) {
    manager.hand.Deal(CardText({CardType::Hero, ThisRun().tempHeroDataList.at(0)->heroId}));
  } else if (manager.Round() == 1) {
    manager.hand.Deal(manager.CalEveryTurnCard(kCardsOfADeal));
    GrantWhatWaitedForTheDeal();
  }
  // The kind is looked up by the real year, as Round has moved past it by now. In a boss year the
  // limit is 0, so the whole hand must be played.
  const bool isBossYear = manager.Round() >= 2 && manager.KindOfYear(manager.RealRound()) == kBossYear;
  RemainUseCard = isBossYear ? 0 : kCardsThatMayStay;
  if (isBossYear) ShowBossWarning(true);
}

void CardUsagePhase::GrantWhatWaitedForTheDeal() {
  manager.skillGroupManager->ExecuteDeferredInitialSkillGroupRewards();
  manager.randomEventManager->ExecuteDeferredFirstCardUsageEvents();
}

void CardUsagePhase::TryDealHuanJinInitialCardsAfterHeroPlaced() {
  // The flag is set only in a tower, and the exchange makes each later call return at once.
  if (!IsTower() || std::exchange(hasDealtHuanJinInitialCards, true)) return;
  manager.calendar.EndCardPhase();  // the first deal comes in the same phase
  for (const Card card : ParseHand(manager.CalEveryTurnCard(kCardsOfADeal))) manager.hand.Add(card);
  GrantWhatWaitedForTheDeal();
  manager.ShowHuanJinMap();
}

void CardUsagePhase::Update() {
  if (IsTower()) return;
  // The countdown runs only while the warning is shown.
  if (BossLevel && (RemainWarnTime -= Clock::Delta()) <= 0) ShowBossWarning(false);
  if (manager.hand.Count() > RemainUseCard || !PlaceHero || manager.skillGroupManager->IsCardOnItsWay()) return;
  // NextPhase is evaluated before the switch, so it sees the round that Exit has not yet counted
  // up.
  manager.SwitchPhase(NextPhase());
}

// A first year may have a shop or an expansion, which comes between two card phases.
GamePhase CardUsagePhase::NextPhase() {
  // Round 0 leads into a second card phase; Exit has raised the round to 1 by then, so OpenYear
  // makes the first deal.
  if (manager.Round() == 0) return GamePhase::CardUsage;
  if (manager.Round() > 1) return GamePhase::Battle;
  manager.CurLevelType = manager.KindOfYear(1);
  const bool expands = manager.CurLevelType == kExpansionYear;
  if (!expands && manager.CurLevelType != kShopYear) return GamePhase::Battle;
  LogMessage("{}", expands ? "扩张地块！" : "打开商店！");
  return expands ? GamePhase::Expansion : GamePhase::Shop;
}

void CardUsagePhase::Exit() {
  if (IsTower()) Master().KeepRun();
  SetSellAreaVisible(false);
  // An event only interrupts the phase, so it is counted when the phase is left for good.
  if (!manager.IsHuanJinEventActive) manager.calendar.EndCardPhase();
}

void CardUsagePhase::ShowBossWarning(bool shown) {
  BossLevel = shown;
  RemainWarnTime = BossWarnTime;
  View().ShowBossWarning(shown);
  // What follows belongs to the end of the warning: the enemies are refreshed and the cart is
  // shown.
  if (shown) return;
  Armies().RefreshEnemyPreview();
  SetSellAreaVisible(true);
}

void CardUsagePhase::ShowRoundTipIfNeeded() {
  const int kind = manager.KindOfYear(manager.RealRound());
  const bool isTipYear = kind >= kFirstTipYear && kind <= kLastTipYear;
  const Rec<Migongzhanshi> row = isTipYear ? Tables().GetMigongZhanShiDataById(kind) : nullptr;
  View().ShowYearTip(row ? row->Explain : "");
}

void CardUsagePhase::SetSellAreaVisible(bool visible) {
  // Asking for the cart in year 0 or 1 hides it instead.
  if (visible && manager.RealRound() >= kFirstYearOfSelling) {
    manager.sellPlace->Show(kCartComesSeconds);
  } else {
    manager.sellPlace->Hide(kCartGoesSeconds);
  }
}

}  // namespace ember
