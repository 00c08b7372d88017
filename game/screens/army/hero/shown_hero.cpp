#include "game/screens/army/hero/shown_hero.h"

#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"

namespace ember {

void ShownHero::Save() const {
  Player().AddPlayerHeroDatasServer({record});
  redraw();
}

void Tell(std::string_view languageKey) { ShowTips(Tables().GetLanguageByKey(languageKey)); }

}  // namespace ember
