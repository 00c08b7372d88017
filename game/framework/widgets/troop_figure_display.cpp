/*
 * Decides whether a troop appears as an animated figure or as a still picture, and switches the
 * parts of the widget to match. BindTroopInfoFigure searches a holder for both parts and turns to
 * the picture when no figure data is found; BindTroopFigureGraphic is given the figure and has no
 * such second choice. LoadTroopFigureData derives the path from the troop's icon, and found data
 * goes on to ApplyTroopFigureGraphic. The state lies in the components passed in, so each call
 * must undo what an earlier one switched.
 */
#include "game/framework/widgets/troop_figure_display.h"

#include "engine/base/log.h"
#include "game/framework/atlas_controller.h"

namespace ember::TroopFigureDisplayHelper {
namespace {

constexpr std::string_view kFigureChild = "img_hero (1)", kIconChild = "img_hero (2)";

Ref<Object> ChildNamed(Ref<Object> holder, std::string_view name) {
  if (!holder) return nullptr;
  // A direct child wins over one of the same name further down.
  const Ref<Object> direct = holder->Child(name);
  return direct ? direct : holder->FindBelow(name);
}

// When figure and picture share one object, switching that object would hide both, so just the
// component is switched.
void Switch(Component& component, bool sharesItsObject, bool active) {
  sharesItsObject ? component.SetEnabled(active) : component.Owner().SetActive(active);
}

void ShowFigure(Figure& graphic, const FigureData* data, float scale) {
  graphic.SetEnabled(true);
  ApplyTroopFigureGraphic(graphic, data);
  graphic.Owner().SetLocalScale(Vec3(scale));
}

}  // namespace

void BindTroopInfoFigure(Ref<KeyList> keys, Ref<Object> holder, Rec<Creature> troop, float scale) {
  if (!troop || !holder) return;
  const Ref<Figure> graphic = GetTroopDetailFigureGraphic(keys, holder, true);
  const Ref<Image> image = GetTroopDetailStaticImage(keys, holder);
  const FigureData* data = graphic ? LoadTroopFigureData(*troop) : nullptr;
  if (!data) {
    // The figure may be null here, which this call ignores. Turning it off keeps an earlier
    // troop's figure from standing over the picture.
    SetTroopFigureGraphicActive(graphic, false);
    return ShowTroopInfoStaticImage(image, troop);
  }
  HideTroopInfoStaticImage(image);
  SetTroopInfoFigureChildImagesActive(graphic->Owner(), false);
  ShowFigure(*graphic, data, scale);
}

void BindTroopFigureGraphic(Ref<Figure> graphic, Rec<Creature> troop, float scale) {
  if (!graphic || !troop) return;
  graphic->Owner().SetActive(true);
  const FigureData* data = LoadTroopFigureData(*troop);
  if (!data) {
    LogWarning("[TroopFigure] Load failed icon={} camp={}", troop->Icon, troop->Camp);
    // The figure keeps the data it had, since there is no picture here to take its place.
    return graphic->SetEnabled(true);
  }
  if (const Ref<Image> image = graphic->Owner().Get<Image>()) image->SetEnabled(false);
  ShowFigure(*graphic, data, scale);
}

// Tries the key, then the figure on the named child, then those below it. With `create` it may add
// a figure to that child, so it changes the widget; without it, null can come back even though the
// child exists.
Ref<Figure> GetTroopDetailFigureGraphic(Ref<KeyList> keys, Ref<Object> holder, bool create) {
  if (const Ref<Figure> keyed = keys ? keys->Find<Figure>("info_icongo_img_hero (1)_FigureGraphic") : nullptr)
    return keyed;
  const Ref<Object> child = ChildNamed(holder, kFigureChild);
  if (!child) return nullptr;
  if (const Ref<Figure> own = child->Get<Figure>()) return own;
  const auto below = child->GetAllBelow<Figure>(Hidden::Include);
  // A child that is an image and has figures below it only frames them.
  if (create && (below.empty() || !child->Get<Image>())) return child->Add<Figure>();
  if (below.empty()) return nullptr;
  // The first figure found is the one used. The others are hidden so that they do not show beside
  // it.
  for (size_t i = 1; i < below.size(); ++i) below[i]->Owner().SetActive(false);
  return below.front();
}

Ref<Image> GetTroopDetailStaticImage(Ref<KeyList> keys, Ref<Object> holder) {
  const auto keyed = [&](std::string_view key) { return keys ? keys->Find(key) : nullptr; };
  // The order is the preference, and the first place that has an image wins. Places that are null
  // or carry no image are passed over.
  for (const Ref<Object>& place :
       {keyed("info_icongo_img_hero (2)_Image"), ChildNamed(holder, kIconChild), ChildNamed(holder, kFigureChild),
        keyed("troopicon"), holder ? holder->Child("Image") : nullptr}) {
    if (place && place->Get<Image>()) return place->Get<Image>();
  }
  if (!holder) return nullptr;
  for (const Ref<Image>& image : holder->GetAllBelow<Image>(Hidden::Include)) {
    // The last resort is an image anywhere in the holder, but not one that shares its object with
    // a figure.
    if (!image->Owner().Get<Figure>()) return image;
  }
  return nullptr;
}

void ShowTroopInfoStaticImage(Ref<Image> image, Rec<Creature> troop) {
  const Sprite icon = image && troop ? Atlases().GetSprite(AtlasType::Budui, troop->Icon) : nullptr;
  // Without an image, a troop or a sprite nothing changes, so a hidden picture stays hidden.
  if (!icon) return;
  image->SetSprite(icon);
  image->color = Color();
  // Component and object are both turned on, because Switch may have turned off either of them.
  image->SetEnabled(true);
  image->Owner().SetActive(true);
}

void HideTroopInfoStaticImage(Ref<Image> image) {
  if (image) Switch(*image, static_cast<bool>(image->Owner().Get<Figure>()), false);
}

void SetTroopFigureGraphicActive(Ref<Figure> graphic, bool active) {
  if (graphic) Switch(*graphic, static_cast<bool>(graphic->Owner().Get<Image>()), active);
}

void SetTroopInfoFigureChildImagesActive(Ref<Object> root, bool active) {
  if (!root) return;
  for (const Ref<Image>& image : root->GetAllBelow<Image>(Hidden::Include)) {
    // The image on the root itself loses just its component, as the figure stands on the same
    // object. Those below are switched with their objects.
    Switch(*image, &image->Owner() == root.Get(), active);
  }
}

const FigureData* LoadTroopFigureData(const Creature& troop) {
  const std::string& icon = troop.Icon;
  // The tier is read from the last character, so an icon that does not end in a digit has no
  // figure.
  if (icon.empty() || icon.back() < '0' || icon.back() > '9') return nullptr;
  // Camp 11 and the icon "archer_2" give ".../Figure/11/archer/3/archer_2": the folder is the part
  // before the first underscore, and the tier is the last digit plus 1. Without an underscore the
  // whole icon names the folder.
  const std::string path = fmt::format("Prefabs/Role_Troops/Figure/{}/{}/{}/{}", troop.Camp,
                                       icon.substr(0, icon.find('_')), icon.back() - '0' + 1, icon);
  LogMessage("{}", path);
  return FindFigure(path);
}

// For root "r", prefix "p" and tier 2 it tries "r/2/p_2", "r/2/p" and at last "r/p". An entry
// without tiers goes straight to the last.
const FigureData* TryLoadTroopFigureAsset(const std::string& root, const TroopFigureEntry& entry, int tier) {
  const std::string inTier = fmt::format("{}/{}/{}", root, tier, entry.AssetPrefix);
  for (const std::string& path : {fmt::format("{}_{}", inTier, tier), inTier}) {
    if (const FigureData* data = entry.isTiered ? FindFigure(path) : nullptr) return data;
  }
  return FindFigure(root + "/" + entry.AssetPrefix);
}

void ApplyTroopFigureGraphic(Figure& graphic, const FigureData* data) {
  if (graphic.skin.empty()) graphic.skin = "default";
  // Checked against the new data, since the animation that the figure played before may not exist
  // there.
  graphic.animation = ResolveTroopFigureAnimationName(graphic, data);
  graphic.loop = true;
  graphic.Owner().SetActive(true);
  graphic.SetData(data);
}

// Prefers the present animation, then "animation", then "idle", then the first that the data has.
// Data that holds just "attack" gives "attack"; no data or no animations give "idle".
std::string ResolveTroopFigureAnimationName(const Figure& graphic, const FigureData* data) {
  if (!data) return "idle";
  for (const std::string& name : {graphic.animation, std::string("animation"), std::string("idle")}) {
    if (!name.empty() && data->HasAnimation(name)) return name;
  }
  const std::vector<std::string> all = data->Animations();
  return all.empty() ? "idle" : all.front();
}

}  // namespace ember::TroopFigureDisplayHelper
