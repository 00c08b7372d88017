// The state of a run: a mode's screen fills it, the level reads it. It outlives scene changes, and the copy that comes
// with the next load of the hall removes itself. It also knows where the templates of units lie.
#pragma once

#include <string_view>

#include "engine/store/template.h"
#include "game/framework/singletons.h"

namespace ember {

struct Creature;

class TempDataSave : public SingletonOne<TempDataSave> {
 public:
  // FindTemplate remembers every answer. Where neither a template nor a figure bears the name, those that know the
  // creature give a plain soldier in its place, the others none.
  static Template GetUnitPrefab(std::string_view icon, int creatureId);
  static Template GetHeroPerfab(std::string_view icon);
  static Template GetTroopPerfab(std::string_view icon, std::string_view campFolder);
  // The small figure of a hero, else the large one.
  static Template GetGridBattleHeroPrefab(const Rec<Creature>& hero);

  int wanfa = 0;  // the play mode
  int migongId = 11;
  int pveNandu = 0;  // 1 is hard

 private:
  void OnAwake() override { KeepAcrossScenes(Owner()); }
};

}  // namespace ember
