/*
 * Plays the part of the player when no HUD overrides a question, so that the level's flow never
 * waits for an answer. The answers go straight to the hand or to the phase that asked, and a
 * `finished` callback is run before the call returns. OnCreated makes a view the current one, and
 * View() falls back to a neutral LevelView when there is none.
 */
#include "game/level/level_view.h"

#include "engine/base/immortal.h"
#include "game/data/tables/level_rows.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

Ref<LevelView> current;

}  // namespace

void LevelView::OnCreated() { current = this; }

// The co_return makes this a routine that ends without waiting.
Routine LevelView::FlyBondCard(int) { co_return; }

Routine LevelView::VisitDefenders() { co_return; }

void LevelView::OfferReward(std::string_view cards) { Game().PhaseOf<CardRewardPhase>().Take(ParseHand(cards).at(0)); }

void LevelView::OfferCards(std::string_view cards, int count, std::function<void()> finished) {
  std::vector<Card> offered = ParseHand(cards);
  // Only cuts: of five cards with a count of 2 the first two stay, while a shorter offer is given
  // whole.
  if (std::ssize(offered) > count) offered.resize(count);
  for (const Card card : offered) Game().hand.Add(card);
  finished();
}

void LevelView::AskForCards(int count, std::function<void()> finished) {
  for (int i = 0; i < count; ++i) Game().hand.Discard(0);
  finished();
}

void LevelView::OpenShop() { Game().PhaseOf<ShopPhase>().CompleteBuy = true; }

void LevelView::ShowEvent(const std::vector<Rec<RougeEvent>>& event) {
  std::optional<EventEffects> effects;
  // Row 0 is the story, so the choices begin at 1. The loop stops at the first one that yields
  // effects; if none does, the phase still gets empty effects and can go on.
  for (size_t choice = 1; choice < event.size() && !effects; ++choice) {
    effects = RandomEventManager::TryPrepareSelect(event[choice]->CardValue);
  }
  Game().PhaseOf<EventPhase>().Choose(effects.value_or(EventEffects()));
}

void LevelView::OfferPools(const std::vector<int>& pools, std::function<void(int)> chosen,
                           std::function<void()> finished) {
  chosen(pools.empty() ? 0 : pools.front());
  finished();
}

void LevelView::ShowStartSplash() { Master().StartOpenUI(0); }

LevelView& View() { return current ? *current : Immortal<LevelView>(); }

}  // namespace ember
