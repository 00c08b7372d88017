// The player ticks the qualities of equipment that are sold as soon as they are won. The choice is one preference: the
// qualities in the order of their ticking, joined by "|".
#pragma once

#include <vector>

#include "engine/base/rec.h"

namespace ember {

struct PlayerItemData;

// Each once. What is no number is left out.
std::vector<int> AutoSaleQualities();
void SetAutoSaleQualities(const std::vector<int>& qualities);
// Whether a piece that has just been won is sold in place of going into the bag.
bool IsSoldAtOnce(const PlayerItemData& piece);
// Sells those that are, and puts the others into the bag.
void HandOverEquipment(const std::vector<Rec<PlayerItemData>>& pieces);

}  // namespace ember
