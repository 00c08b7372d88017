/*
 * Requests all atlases as soon as the controller is built, then hands out sprites from those that
 * have arrived. Callers name a sprite directly or give a number, which small tables turn into a
 * name in the Common atlas. Until an atlas arrives its sprites are null, so callers must cope with
 * that.
 */
#include "game/framework/atlas_controller.h"

#include <algorithm>
#include <span>

#include "engine/base/log.h"
#include "game/framework/asset_systems.h"

namespace ember {
namespace {

struct NumberedSprite {
  int number;
  std::string_view name;
};

constexpr NumberedSprite kCampIcons[] = {
    {1, "icon_yingxiong_01"}, {2, "icon_yingxiong_02"}, {3, "icon_yingxiong_03"}, {11, "Toops_Human"},
    {12, "Toops_Woods"},      {13, "Toops_Beast"},      {14, "Toops_Ice"},        {15, "Toops_Demon"},
    {16, "Toops_Ghost"},      {18, "Toops_Jixie"},
};
constexpr NumberedSprite kTroopCards[] = {{2, "troopsbg_A"}, {3, "troopsbg_S"}, {5, "troopsbg_SSS"}};
constexpr NumberedSprite kSkillCards[] = {{2, "skill_A"}, {3, "skill_S"}};

// A linear search; a number that the table lacks takes the fallback, as camp 17 does with
// "icon_shuxing_06".
std::string_view Pick(std::span<const NumberedSprite> sprites, int number, std::string_view otherwise) {
  const auto found = std::ranges::find(sprites, number, &NumberedSprite::number);
  return found == sprites.end() ? otherwise : found->name;
}

// The array is a temporary, but the view points at a string literal and stays valid. A value
// outside the enum makes at() throw.
std::string_view NameOf(AtlasType type) { return EnumNames(type).at(static_cast<size_t>(type)); }

}  // namespace

void AtlasController::Init() {
  for (const char* name : EnumNames(AtlasType{})) {
    // Counted before the request and taken back whether or not the atlas exists, so a missing one
    // cannot keep HasLoaded false. The callback holds this, so the controller must outlive the
    // loads.
    ++loading_;
    Service<IUILoadAsssetSystem>().LoadSpriteAtlas(name, [this, name](bool exists) {
      --loading_;
      if (exists) SpriteAtlas.insert(name);
    });
  }
}

void AtlasController::UnloadAllAtlas() const {
  for (const std::string_view name : SpriteAtlas) {
    AssetLoadManager::Instance().loadHistory.Release(std::string(name));
    LogMessage("释放:{}", name);
  }
}

Sprite AtlasController::TryGetSprite(AtlasType atlasType, std::string_view spriteName) const {
  return SpriteAtlas.contains(NameOf(atlasType)) ? FindSprite(NameOf(atlasType), spriteName) : nullptr;
}

Sprite AtlasController::GetSprite(AtlasType atlasType, std::string_view spriteName) const {
  const Sprite sprite = TryGetSprite(atlasType, spriteName);
  // While loads are still running a missing sprite is normal, so nothing is logged until all have
  // ended.
  if (!sprite && HasLoaded()) LogOnce(fmt::format("there is no sprite {}[{}]", NameOf(atlasType), spriteName));
  return sprite;
}

Sprite AtlasController::GetCampIcon(int type) const {
  return GetSprite(AtlasType::Common, Pick(kCampIcons, type, "icon_shuxing_06"));
}

Sprite AtlasController::GetBuduiPinzhiBgSprite(int quality) const {
  return GetSprite(AtlasType::Common, Pick(kTroopCards, quality, "troopsbg_SS"));
}

Sprite AtlasController::GetSkilPinzhiSprite(int quality) const {
  return GetSprite(AtlasType::Common, Pick(kSkillCards, quality, "skill_SS"));
}

Sprite AtlasController::GetItemRewardBgSprite(int quality) const {
  // Qualities outside 1 to 5 take the nearest frame: 0 gives img_frame1 and 7 gives img_frame5.
  return GetSprite(AtlasType::Common, fmt::format("img_frame{}", std::clamp(quality, 1, 5)));
}

}  // namespace ember
