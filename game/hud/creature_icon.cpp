#include "game/hud/creature_icon.h"

#include <string>

#include "game/framework/atlas_controller.h"

namespace ember {
namespace {

constexpr int kFirstIdAfterHeroes = 200;

}  // namespace

Sprite CreatureIcon(int creatureId, std::string_view icon, bool isHero) {
  if (icon.empty()) return nullptr;
  if (!isHero && creatureId >= kFirstIdAfterHeroes) return Atlases().GetSprite(AtlasType::Budui, icon);
  const Sprite face = Atlases().TryGetSprite(AtlasType::Hero, std::string(icon) + "_head");
  return face ? face : Atlases().GetSprite(AtlasType::Hero, icon);
}

Sprite CreatureFigureIcon(int creatureId, std::string_view icon) {
  return Atlases().GetSprite(creatureId < kFirstIdAfterHeroes ? AtlasType::Hero : AtlasType::Budui, icon);
}

}  // namespace ember
