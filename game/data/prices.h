// Prices and wares that a screen shows and the record service then takes and gives. Each asks with its own tables.
#pragma once

#include <cstdint>
#include <optional>

#include "game/data/text_forms.h"

namespace ember {

class AllConfigController;
struct Shop;

struct Price {
  int64_t gold = 0;
  int64_t gems = 0;
};

// How an award request says which of two prices is paid.
enum PaidIn { kInGold = 1, kInGems = 2 };

// Of a draw in tier 1 to 3 of the camp: either amount, not both.
Price TroopDrawPrice(int tier);
// By its GlobalSet row: a star-up to `count` stars, or a forging with `count` attributes locked. Both amounts.
Price SmithingPrice(const AllConfigController& tables, int rowId, int count);
// What a row of the shop's resources gives to a player who has come so far. None for any other row, and for
// energy, which has a rule of its own.
std::optional<RewardEntry> WareOf(const AllConfigController& tables, const Shop& row, int pveMaxLevel);

}  // namespace ember
