// Handing out reward lists. Everything goes into a draft, so a list is granted whole or not at all.
#pragma once

#include <string>
#include <vector>

#include "game/data/text_forms.h"
#include "game/records/player_messages.h"
#include "game/records/service/record_store.h"

namespace ember {

// What the player model has to load again.
struct Granted {
  std::vector<int> skills;
  std::vector<TroopCards> troops;
  bool heroes = false;
};

// Equipment and boxes are ignored: the screens that show them make the pieces.
void Getaward(Draft& draft, Granted& granted, const std::vector<RewardEntry>& rewards);
// A currency, or experience with the levels that it brings. Other items are ignored.
void GrantItem(PlayerBaseInfo& base, int id, int count);

// At level 1, with the skills of his table row.
Rec<PlayerHeroData> NewHero(int heroId);
// The formation that the service gives to a beginner.
std::string StartingFormation(int firstTroopId);

}  // namespace ember
