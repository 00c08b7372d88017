/*
 * Stores the changed record before the redraw that reads it.
 */
#include "game/screens/army/hero/shown_hero.h"

#include "game/player/player_data_controller.h"

namespace ember {

void ShownHero::Save() const {
  Player().AddPlayerHeroDatasServer({record});
  redraw();
}

}  // namespace ember
