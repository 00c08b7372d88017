// Energy can be bought twice a day, wherever it is offered. The count is the text of the training ground's record.
#pragma once

#include "engine/time/task.h"

namespace ember {

inline constexpr int kDailyEnergyPurchases = 2;

int PurchasesToday();
// Pays, and counts at the reply: a new day may have begun while the offer was open.
Task<bool> BuyEnergy();

}  // namespace ember
