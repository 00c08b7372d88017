/*
 * Prices a piece by one formula of level and quality, of which the offer takes the whole and a
 * sale a share, each cut to whole gold.
 */
#include "game/data/equipment_prices.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/number.h"
#include "game/data/player_records.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

constexpr std::array kFactorsByQuality = {10, 25, 40, 70, 100, 200};
constexpr int kBestQuality = kFactorsByQuality.size();
constexpr double kSaleShare = 0.3f;  // single precision on purpose: it decides the last coin

// Level 1 at quality 1 gives (1 + 2) * 10 = 30 gold, and its sale brings 9.
double Worth(double level, int quality) {
  return (std::pow(level, 1.6) + 2 * level) * kFactorsByQuality.at(quality - 1);
}

}  // namespace

int OfferPrice(const AllConfigController& tables, int itemId, int level) {
  const Rec<Item> row = tables.GetItemDataDictByID(itemId);
  // The clamp keeps the factor lookup in range: a quality above 6 is priced as 6.
  return Truncate(Worth(std::max(level, 1), row ? std::clamp(row->Quality, 1, kBestQuality) : 1));
}

int SalePrice(const AllConfigController& tables, const PlayerItemData& piece) {
  const Rec<Item> row = tables.GetItemDataDictByID(piece.itemid);
  if (!row || row->Quality < 1 || row->Quality > kBestQuality) return 0;
  return Truncate(Worth(piece.level, row->Quality) * kSaleShare);
}

}  // namespace ember
