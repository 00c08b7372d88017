// The player owns a troop under the id of its first tier. What is shown and fights is the tier of its level; what the
// next level costs always goes by the first.
#pragma once

#include <optional>

#include "engine/base/rec.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

struct PlayerBuduiData;

inline constexpr int kHighestTroopLevel = 12;

// None when the table lacks it. The second is at the player's level, 1 for a troop that is not owned.
Rec<Creature> TierOf(int baseTroopId, int level);
Rec<Creature> TierOf(int baseTroopId);
// Whether the next level begins a new tier.
bool CanTroopJinhua(int baseTroopId, int buduiLv);
// One of its growing values: `TroopValue(tier.Atk, tier.UpAtk, level)`.
float TroopValue(int base, float growth, int level);

struct TroopCost {
  int cards = 0;
  int gold = 0;
};
// From the player's level to the next; none at the highest.
std::optional<TroopCost> UpgradeCostOf(int baseTroopId);
bool HasCardsToUpgrade(int baseTroopId);
// Into the player model, whose record is returned for a save. The first card of a troop unlocks it.
Rec<PlayerBuduiData> TakeTroopCards(int baseTroopId, int cards);

}  // namespace ember
