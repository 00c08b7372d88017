/*
 * Finds a troop's tier, growing values and upgrade price, and adds cards to the player's record of
 * it. Id and level lead to the id of a tier, and that to its row, while prices read the first
 * tier's row directly. TakeTroopCards changes the player model and leaves saving to its caller.
 */
#include "game/player/troops.h"

#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"

namespace ember {

Rec<Creature> TierOf(int baseTroopId, int level) {
  return Tables().GetBaseCreatureDataByID(Tables().GetTrueTroopidByBaseID(baseTroopId, level));
}

Rec<Creature> TierOf(int baseTroopId) { return TierOf(baseTroopId, Player().GeBuduiDataById(baseTroopId)->buduiLevel); }

// Levels of one tier share an id, so a new tier shows as a different one. An id of 0 counts as no
// next level.
bool CanTroopJinhua(int baseTroopId, int buduiLv) {
  const int next = Tables().GetTrueTroopidByBaseID(baseTroopId, buduiLv + 1);
  return buduiLv < kHighestTroopLevel && next > 0 && next != Tables().GetTrueTroopidByBaseID(baseTroopId, buduiLv);
}

float TroopValue(int base, float growth, int level) {
  return PlayerDataController::SetCretureSingleCalculatedValue(base, growth, level, 0, 0);
}

std::optional<TroopCost> UpgradeCostOf(int baseTroopId) {
  const int level = Player().GeBuduiDataById(baseTroopId)->buduiLevel;
  if (level >= kHighestTroopLevel) return std::nullopt;
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(baseTroopId);
  // Priced by the level that the troop leaves, not the one it reaches.
  return TroopCost{Tables().GetTroopsUpNum(row->Quality, level, row->GachaPool),
                   Tables().GetTroopsUpGold(row->Quality, level, row->GachaPool)};
}

bool HasCardsToUpgrade(int baseTroopId) {
  const auto cost = UpgradeCostOf(baseTroopId);
  // At the highest level there is no cost, so this is false however many cards there are. Gold is
  // not looked at.
  return cost && Player().GeBuduiDataById(baseTroopId)->buduiNum >= cost->cards;
}

Rec<PlayerBuduiData> TakeTroopCards(int baseTroopId, int cards) {
  const Rec<PlayerBuduiData> troop = Player().GeBuduiDataById(baseTroopId);
  AddCards(*troop, baseTroopId, cards);
  Player().UpDataLocalPlayerBuduiDataList({troop});
  return troop;
}

}  // namespace ember
