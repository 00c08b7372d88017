/*
 * Spreads a screen's choice over the fields of the shared run, which have to be filled before the
 * scene changes.
 */
#include "game/level/runs/level_entry.h"

#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/framework/scene_system.h"
#include "game/level/level_parts.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

void EnterLevel(const LevelChoice& choice) {
  const int mode = choice.mode;
  // A won tower run leaves the same 0 behind.
  if (!choice.continuesRun) Preferences::SetInt(PreferenceKey::SavedLevel(mode), 0);
  TempDataSave& run = ThisRun();
  run.wanfa = mode;
  run.migongId = choice.levelId;
  run.wanfaTroopId = choice.troopOfTheDay;
  // No run inherits the difficulty of an earlier one.
  run.pveNandu = mode == WanFaType::Normal ? choice.difficulty : 0;
  // Entering HuanJin at difficulty 3 sets 3 here and 0 in `pveNandu`.
  run.huanjinNandu = mode == WanFaType::HuanJin ? choice.difficulty : 0;
  run.wujinNandu = RulesOfMode(mode).hasWaves ? choice.difficulty : 0;
  SendEvent(UINotifEnum::CLOSE_MAIN_PANEL);
  ChangeScene("MiGong");
}

}  // namespace ember
