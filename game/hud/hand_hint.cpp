/*
 * Works out anew in each step which notes fit the card phase, and keeps no state between steps.
 */
#include "game/hud/hand_hint.h"

#include <string>

#include "engine/object/types.h"
#include "engine/ui/label.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/phases.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"

namespace ember {
namespace {

const RegisterComponent<HandHint> kRegistered("HandHint");

}  // namespace

void HandHint::Step() {
  const Ref<GameManager> manager = GameManager::Instance;
  const bool playsCards = manager && manager->IsInPhase(GamePhase::CardUsage);
  const CardUsagePhase* phase = playsCards ? &manager->PhaseOf<CardUsagePhase>() : nullptr;
  const bool isDue = phase && phase->PlaceHero && !phase->BossLevel && !IsTower();
  // With 7 cards in hand and RemainUseCard at 5, 2 are still to play. At or below that limit the
  // result is not positive and the note goes.
  const int toPlay = isDue ? manager->hand.Count() - phase->RemainUseCard : 0;
  heroNote->SetActive(phase && !phase->PlaceHero);
  cardsNote->SetActive(toPlay > 0);
  orSell->SetActive(phase && IsCartOpen());
  if (toPlay > 0) count->SetText(std::to_string(toPlay));
}

}  // namespace ember
