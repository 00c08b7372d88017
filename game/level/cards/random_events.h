// Draws the event of a year, carries out what the player has chosen (event_choice.h), and keeps the buffs that events
// have given to either side.
#pragma once

#include <climits>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/object.h"
#include "engine/time/routine.h"
#include "game/level/cards/event_choice.h"

namespace ember {

class StatusC;
struct RougeEvent;

struct RandomEventBuff {
  static constexpr int kPermanent = INT_MAX;
  int expireRound = 0;  // the first year in which it no longer acts
  bool isEnemy = false;
  int buffType = 0;   // 1 life, 2 attack, 3 attack speed, 4 range, 5 magic
  float percent = 0;  // a share: 0.2 for 20 %

  EMBER_FIELDS(expireRound, isEnemy, buffType, percent)
};

class RandomEventManager : public Component {
 public:
  // The story and the choices of an event that was not among the last five. Empty when the table is.
  std::vector<Rec<RougeEvent>> GetRandomEvent();

  // Both draw, and apply nothing. None for a broken value, and with a toast when the gold does not suffice.
  static std::optional<EventEffects> TryPrepareSelect(std::string_view value);
  static std::optional<RouletteOutcome> TryPrepareRouletteSelect(std::string_view value);
  // Cards are lost before anything is gained, unless the player has cards to choose.
  void DoPreparedSelect(const EventEffects& effects);
  bool DoSelect(std::string_view value);
  std::function<bool()> GetSelectFunc(std::string value);
  // In their order, waiting for each choice of cards.
  void ExecuteEventCardSelectionSequence(EventEffects effects, std::function<void()> completion = {});
  // What is chosen before the first deal waits for it.
  void DeferFirstCardUsageEvents(EventEffects effects) { pendingFirstCardUsageEvents = std::move(effects); }
  void ExecuteDeferredFirstCardUsageEvents() { DoPreparedSelect(std::exchange(pendingFirstCardUsageEvents, {})); }

  // For 0 years or less it is permanent. False for an unknown side or type, and for a share of 0.
  bool AddRandomEventBuff(int years, int side, int buffType, float percent);
  // Such a year, with which a visit in the tower ends, does not count for them.
  void PassYearWithoutFight();
  void RemoveExpiredRandomEventBuffs();
  void ClearRandomEventBuffs();
  void RefreshAllRandomEventBuffUnits() const;
  // Replaces what the unit had from events.
  void ApplyActiveRandomEventBuff(StatusC& unit, bool isEnemy) const;

  std::vector<RandomEventBuff> activeRandomEventBuffs;  // oldest first

 private:
  Routine RunSelections(EventEffects effects, std::function<void()> completion);

  std::deque<int> recentEventPoolIds;
  EventEffects pendingFirstCardUsageEvents;
};

}  // namespace ember
