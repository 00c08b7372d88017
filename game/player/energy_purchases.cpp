/*
 * Buys energy with an awaited request and keeps the day's count as text in an event record, which
 * must exist before either function is called.
 */
#include "game/player/energy_purchases.h"

#include "engine/base/number.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

Rec<PlayerOneEventData> EnergyPurchases() { return Player().GetFindOneEventData(OneEventEnums::Xunlianchang); }

}  // namespace

int PurchasesToday() { return TryParseInt(EnergyPurchases()->EventStr).value_or(0); }

Task<bool> BuyEnergy() {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::BuyEnery, 0, 0)) co_return false;
  // The record is looked up again after the wait, not held across it. A refused purchase has
  // returned by now and is not counted.
  EnergyPurchases()->EventStr = std::to_string(PurchasesToday() + 1);
  Player().SingerUpDatePlayerOneEventServerDict({EnergyPurchases()});
  co_return true;
}

}  // namespace ember
