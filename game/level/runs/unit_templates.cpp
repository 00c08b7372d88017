// Where the figures of heroes and troops lie, and who stands in for one that is missing.
#include <string>

#include "game/data/tables/all_config_controller.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

constexpr std::string_view kHeroPath = "Prefabs/Role_Heroes/Battle_Q/";
constexpr std::string_view kHeroNormalPath = "Prefabs/Role_Heroes/";
constexpr std::string_view kTroopsPath = "Prefabs/Role_Troops/Battle/";
constexpr int kFirstIdWithCamp = 999;

Template Find(std::string_view folder, std::string_view name) { return FindTemplate(std::string(folder).append(name)); }

// A creature without a figure of its own can still fight.
Template StandInFor(const Rec<Creature>& creature) {
  // A range above 500 gets the archer; a shorter one, or an unknown creature, gets the spearman.
  return Find(kTroopsPath, creature && creature->Range > 500 ? "h_bow_Lv0" : "h_spear_Lv0");
}

}  // namespace

Template TempDataSave::GetUnitPrefab(std::string_view icon, int creatureId) {
  // The folder comes from the thousands of the id: 3005 gives "13". Ids below 999 have no camp
  // folder.
  const std::string camp = creatureId < kFirstIdWithCamp ? "" : std::to_string(creatureId / 1000 + 10);
  const Template own = creatureId < kHeroIdsBelow ? GetHeroPerfab(icon) : GetTroopPerfab(icon, camp);
  return own ? own : StandInFor(Tables().GetBaseCreatureDataByID(creatureId));
}

Template TempDataSave::GetHeroPerfab(std::string_view icon) { return Find(kHeroPath, icon); }

Template TempDataSave::GetTroopPerfab(std::string_view icon, std::string_view campFolder) {
  // The folder of the camp goes before the shared one, so a camp can have its own figure under the
  // same icon name.
  const Template inCamp = campFolder.empty() ? nullptr : Find(fmt::format("{}{}/", kTroopsPath, campFolder), icon);
  return inCamp ? inCamp : Find(kTroopsPath, icon);
}

Template TempDataSave::GetGridBattleHeroPrefab(const Rec<Creature>& hero) {
  if (!hero || hero->Icon.empty()) return nullptr;
  // The small figure bears the icon's name with "_Q" added.
  if (const Template small = GetHeroPerfab(hero->Icon + "_Q")) return small;
  const Template large = Find(kHeroNormalPath, hero->Icon);
  return large ? large : StandInFor(hero);
}

}  // namespace ember
