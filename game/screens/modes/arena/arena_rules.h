// What the arena decides on the device: tiers, prizes, captives, points, and the start of a fight.
#pragma once

#include <cstdint>
#include <string>

#include "engine/time/task.h"
#include "game/player/player_data_controller.h"

namespace ember {

inline constexpr int kTiers = 3;
// In place of an occupier's id: the player is shown, and cannot be attacked.
inline constexpr int64_t kNoAttack = -1;

const PlayerPVPBaseData& OwnArenaCard();
// The card of whoever holds the city; its id is 0 when the city is free.
PlayerPVPBaseData OccupierOf(const PlayerPVPData& city);

std::string getLevelName(int rankLevel);
// How many captives the player's city holds.
int getfulumaxnum();
// The points for a win.
int addRank(int winPower, int losePower);

struct WeeklyPrize {
  int gems = 0, gold = 0, troops = 0;
  bool operator==(const WeeklyPrize&) const = default;
};
inline constexpr int kPrizeRows = 4;
// The tiers count from 1, the rows from 0.
WeeklyPrize PrizeOf(int tier, int row);
int TroopOfTheWeek(int dayOfYear);

// None until it has been fetched; after that it is never fetched again.
Rec<FightInfo> KnownArmy(int64_t userId);
Task<bool> FetchArmy(int64_t userId);

Rec<PlayerOneEventData> ArenaTickets();
// For a fight against him: a board of either side, or a ticket. Empty when nothing is missing.
std::string WhatIsMissing(const FightInfo& opponent);
// Spends a ticket if nothing is missing; else tells the player what is.
bool PayForFight(const FightInfo& opponent);

}  // namespace ember
