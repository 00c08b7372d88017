// The reward texts of chests: entries "weight:type:amount", joined by "|".
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ember {

// Crystals and coins have the numbers of their items.
enum class PickupType { Stones = 0, Equipment = 1, Troop = 4, Crystals = 11, Coins = 12 };

struct PickupEntry {
  int weight = 0;
  PickupType type = PickupType::Stones;
  int amount = 0;
  std::string amountText;  // as it is written
};

// Throws for a text of another form.
PickupEntry ParsePickupEntry(std::string_view entry);
// One entry by weight; that of the first counts one more. None for the empty text and for "0".
std::optional<PickupEntry> CalResultReward(std::string_view text);

}  // namespace ember
