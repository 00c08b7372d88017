#include "game/screens/army/hero/shown_hero.h"

#include "game/data/player/player_data_controller.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/events.h"
#include "game/screens/lobby/guide_marks.h"

namespace ember {

void ShownHero::Save() const {
  Player().AddPlayerHeroDatasServer({record});
  redraw();
}

void Tell(std::string_view languageKey) { ShowTips(Tables().GetLanguageByKey(languageKey)); }

void NoteFirstTime(HeroMark mark) {
  if (HasGuideMark(mark)) return;
  AddGuideMark(mark);
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

}  // namespace ember
