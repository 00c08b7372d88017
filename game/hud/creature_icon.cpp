/*
 * Chooses a creature's atlas by its id, where CreatureIcon's `isHero` overrides a troop's id.
 */
#include "game/hud/creature_icon.h"

#include <string>

#include "game/data/tables/unit_rows.h"
#include "game/framework/atlas_controller.h"

namespace ember {

Sprite CreatureIcon(int creatureId, std::string_view icon, bool isHero) {
  if (icon.empty()) return nullptr;
  if (!isHero && creatureId >= kHeroIdsBelow) return Atlases().GetSprite(AtlasType::Budui, icon);
  // A hero with the icon "abc" gets "abc_head" if the atlas has it, otherwise "abc".
  const Sprite face = Atlases().TryGetSprite(AtlasType::Hero, std::string(icon) + "_head");
  return face ? face : Atlases().GetSprite(AtlasType::Hero, icon);
}

Sprite CreatureFigureIcon(int creatureId, std::string_view icon) {
  return Atlases().GetSprite(creatureId < kHeroIdsBelow ? AtlasType::Hero : AtlasType::Budui, icon);
}

}  // namespace ember
