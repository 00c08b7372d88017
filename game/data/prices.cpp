/*
 * Prices troop draws and smithing, and turns a shop row into the reward it gives. Draw prices and
 * reroll gems are constants here, while smithing amounts, hourly rates and the shop's Give come
 * from the tables passed in. Nothing is charged or stored.
 */
#include "game/data/prices.h"

#include <algorithm>
#include <array>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/global_set_type_num.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

constexpr std::array<Price, 3> kDrawPrices = {{{3000, 500}, {5000, 800}, {8000, 1000}}};
constexpr Price kOtherDrawPrice{5000, 500};
constexpr std::array kRerollGemsByLockedAttributes = {100, 500, 1000, 2000, 4000, 10000};

// A row's Give is an amount, or a number of hours on the training ground.
struct Ware {
  int shopId;
  ItemId item;
  int XunLianChang::* perHour;
};
constexpr Ware kWares[] = {
    {201, kGold, &XunLianChang::Money},
    {202, kGold, &XunLianChang::Money},
    {203, kHeroExp, &XunLianChang::ExpReward},
    {204, kHeroExp, &XunLianChang::ExpReward},
    {205, kSkillPoints, nullptr},
};

}  // namespace

Price TroopDrawPrice(int tier) {
  return tier >= 1 && tier <= std::ssize(kDrawPrices) ? kDrawPrices.at(tier - 1) : kOtherDrawPrice;
}

Price SmithingPrice(const AllConfigController& tables, int rowId, int count) {
  // Gold comes first, then gems; `at` throws if the second amount is absent.
  const auto amounts = Split(tables.GetGlobalByID(rowId)->Value2, '|');
  const Price listed{ParseInt(amounts.at(0)), ParseInt(amounts.at(1))};
  if (rowId == globalSetTypeNum::EquipdUpstatPrice) return {listed.gold * count, listed.gems * count};
  if (rowId != globalSetTypeNum::EquipdazaoPrice) return listed;
  const int lastStep = kRerollGemsByLockedAttributes.size() - 1;
  // The listed gems are ignored here. The clamp keeps the index within 0 to 5, so 7 locked
  // attributes cost 10000 gems like 5.
  return {listed.gold, kRerollGemsByLockedAttributes.at(std::clamp(count, 0, lastStep))};
}

std::optional<RewardEntry> WareOf(const AllConfigController& tables, const Shop& row, int pveMaxLevel) {
  const auto ware = std::ranges::find(kWares, row.ShopID, &Ware::shopId);
  if (ware == std::end(kWares)) return {};
  // With an hourly rate, a Give of 4 at 250 an hour yields 1000; without one, Give is the amount
  // itself.
  const int factor = ware->perHour ? (*tables.GetXunlianchangDataByID(pveMaxLevel)).*ware->perHour : 1;
  return RewardEntry{RewardType::Item, ware->item, ClampedProduct(factor, ParseInt(row.Give))};
}

}  // namespace ember
