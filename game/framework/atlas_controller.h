// The game's nine atlases, and the sprites that go by a number.
#pragma once

#include <array>
#include <set>
#include <string_view>

#include "engine/draw/sprite.h"
#include "game/core/locator.h"

namespace ember {

enum class AtlasType { Common, Hero, Skill, Budui, Univer, Equip, Jianzhu, Fuben, ShowYear };

constexpr auto EnumNames(AtlasType) {
  return std::array{"Common", "Hero", "Skill", "Budui", "Univer", "Equip", "Jianzhu", "Fuben", "ShowYear"};
}

class AtlasController : public IFController {
 public:
  AtlasController() { Init(); }
  void Init();
  // Whether every load has ended, well or badly.
  bool HasLoaded() const { return loading_ == 0; }
  void UnloadAllAtlas() const;

  // None before the atlas has arrived, and for a missing sprite, which is logged once.
  Sprite GetSprite(AtlasType atlasType, std::string_view spriteName) const;
  // The same without the log, for a caller that tries several names.
  Sprite TryGetSprite(AtlasType atlasType, std::string_view spriteName) const;

  // 1 to 3 are the heroes' camps, 11 to 18 the troops' races.
  Sprite GetCampIcon(int type) const;
  Sprite GetBuduiPinzhiBgSprite(int quality) const;
  Sprite GetSkilPinzhiSprite(int quality) const;
  Sprite GetItemRewardBgSprite(int quality) const;

 private:
  std::set<std::string_view> SpriteAtlas;  // those that have arrived
  int loading_ = 0;
};
using IAtlasController = AtlasController;

inline IAtlasController& Atlases() { return Service<IAtlasController>(); }

}  // namespace ember
