// The portraits that the player owns are the text of one record, "1|2|3". Further ones cost gems.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/data/tables/lobby_rows.h"

namespace ember {

// Of the player: the first when the tables no longer have his.
Rec<Portrait> PortraitInUse();
bool OwnsPortrait(int id);
// Its price; for a prize of a ranking the name of that mode, followed by `asPrize`.
std::string HowToGet(const Portrait& portrait, std::string_view asPrize);
// Asks the player, pays, and calls back when it is his.
void OfferPortrait(const Portrait& portrait, std::function<void()> bought);

}  // namespace ember
