// The `CardValue` of an event's choice says what may happen:
//
//   0                          nothing
//   1*-15#3*1*0*1*0.2          a group of effects, each a type and its numbers
//   0*50*50|2*1|2*-1           weights, and a group for each; two of them make a wheel, whose first is the win
//
//   1*n            gold                     4*1&2*m   the next enemies are elites, m times as strong
//   2*n, 2*1*id    gain or lose cards       5*id*m    the next boss
//   3*years*side*buff*share                 6*n       pick n of three cards, or discard -n
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

enum EventEffectType { kGoldEffect = 1, kCardsEffect, kBuffEffect, kElitesEffect, kBossEffect, kSelectionEffect };

using EventEffects = std::vector<std::string>;

struct RouletteOutcome {
  EventEffects effects;
  bool isWin = false;
};

bool IsRouletteEvent(std::string_view value);
// Both draw. A broken value is logged and gives none.
std::optional<EventEffects> TryResolveSelectEvents(std::string_view value);
std::optional<RouletteOutcome> TrySpinRoulette(std::string_view value);

// Gains do not help to pay.
int GoldCostOf(const EventEffects& effects);
bool IsRemoveCardEvent(std::string_view effect);
bool IsType6Event(std::string_view effect);
bool HasEventCardSelection(const EventEffects& effects);

}  // namespace ember
