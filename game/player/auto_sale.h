// The player ticks the qualities of equipment that are sold as soon as they are won. The choice is one preference: the
// qualities in the order of their ticking, joined by "|".
#pragma once

#include <vector>

#include "engine/base/rec.h"

namespace ember {

struct PlayerItemData;
struct RewardEntry;

// Each once. What is no number is left out.
std::vector<int> AutoSaleQualities();
void SetAutoSaleQualities(const std::vector<int>& qualities);
// Makes a piece of each box, and hands them over. The pieces as rewards: one that was sold at once has the count 0.
std::vector<RewardEntry> OpenBoxes(const std::vector<RewardEntry>& boxes, int level);
// Sells those that are, and puts the others into the bag.
void HandOverEquipment(const std::vector<Rec<PlayerItemData>>& pieces);

}  // namespace ember
