/*
 * Collects ticked pieces for one sale, names what they bring, and hands them to the player model,
 * which takes them out of the bag and sends the request. Both ways of ticking test the lock at
 * that moment only.
 */
#include "game/player/batch_sale.h"

#include "engine/base/number.h"
#include "game/data/equipment_prices.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

constexpr int kGoldOfAQuality = 50;

}  // namespace

bool BatchSale::Holds(const Rec<PlayerItemData>& piece) const { return std::ranges::count(fenjieList, piece) > 0; }

void BatchSale::Flip(const Rec<PlayerItemData>& piece) {
  // Unticking is tried first, and the lock is tested only when nothing was erased, so a piece that
  // was locked after its ticking can still be unticked.
  if (std::erase(fenjieList, piece) == 0 && piece->lock == 0) fenjieList.push_back(piece);
}

void BatchSale::TickAll(const Records<PlayerItemData>& pieces) {
  fenjieList = RecordsWhere(pieces, [](const PlayerItemData& piece) { return piece.lock == 0; });
}

int BatchSale::Price() const {
  int sum = 0;
  for (const Rec<PlayerItemData>& piece : fenjieList) sum = ClampedSum(sum, SalePrice(Tables(), *piece));
  return sum;
}

int BatchSale::Estimate() const {
  int sum = 0;
  for (const Rec<PlayerItemData>& piece : fenjieList) {
    // A piece of quality 3 adds 150. Each ticked piece needs a row in the item table.
    sum += kGoldOfAQuality * Tables().GetItemDataDictByID(piece->itemid)->Quality;
  }
  return sum;
}

// The list is emptied while the argument is made, so a second call cannot sell the same pieces
// again.
void BatchSale::Sell() { Player().DeleteChangPlayerItemData(true, std::exchange(fenjieList, {})); }

}  // namespace ember
