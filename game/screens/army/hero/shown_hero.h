// What the panels of the hero screen share. Each panel is a struct of its widgets that is opened for one hero, changes
// the player's own record of him, and then has the screen drawn anew.
#pragma once

#include <functional>

#include "game/data/player_records.h"
#include "game/data/tables/unit_rows.h"
#include "game/framework/ui_tools.h"

namespace ember {

struct ShownHero {
  bool IsOwned() const { return record->heroId != 0; }
  // Stores and sends his record, and draws the screen anew.
  void Save() const;

  Rec<Creature> row;
  Rec<PlayerHeroData> record;  // empty, and stored nowhere, for a hero who is not owned
  std::function<void()> redraw;
};

}  // namespace ember
