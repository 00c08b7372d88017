// Pieces move between the bag and a hero, who wears one of each of the six types. Each move sends bag and hero in the
// same frame, so that they are stored together.
#pragma once

#include "game/data/player_records.h"
#include "game/data/tables/item_rows.h"

namespace ember {

// 0 for one that the tables no longer have: it stays with its hero, unseen.
int TypeOfPiece(const PlayerItemData& piece);
// What he wears of this type, or none.
Rec<PlayerItemData> getBuweiEquip(const PlayerHeroData& hero, int type);
// Stronger than what he wears in its place, or he wears nothing there.
bool IsBetterFor(const PlayerHeroData& hero, const PlayerItemData& piece);

// A piece of the bag. What he wore in its place goes there. False, and nothing changes, when there is no place for it.
bool WearPiece(const Rec<PlayerHeroData>& hero, Rec<PlayerItemData> piece);
// False, and nothing changes, when the bag is full.
bool TakeOffPiece(const Rec<PlayerHeroData>& hero, Rec<PlayerItemData> piece);

}  // namespace ember
