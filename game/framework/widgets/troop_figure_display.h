// Shows a troop on a screen as its moving figure, or as its icon when it has none. An info panel has a holder with the
// children "img_hero (1)" for the figure and "img_hero (2)" for the icon: the part TroopInfo of content/parts/game.xml.
// A key list, where one is asked for, may be none.
#pragma once

#include <string>

#include "engine/base/rec.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/key_list.h"
#include "engine/ui/image.h"
#include "game/data/tables/unit_rows.h"

namespace ember::TroopFigureDisplayHelper {

// These two do nothing without a troop. A bare figure that gets no data stays as it is.
void BindTroopInfoFigure(Ref<KeyList> keys, Ref<Object> holder, Rec<Creature> troop, float scale);
void BindTroopFigureGraphic(Ref<Figure> graphic, Rec<Creature> troop, float scale);

Ref<Figure> GetTroopDetailFigureGraphic(Ref<KeyList> keys, Ref<Object> holder, bool create);
Ref<Image> GetTroopDetailStaticImage(Ref<KeyList> keys, Ref<Object> holder);

void ShowTroopInfoStaticImage(Ref<Image> image, Rec<Creature> troop);
// An image and a figure that share an object are switched as components, else with their objects.
void HideTroopInfoStaticImage(Ref<Image> image);
void SetTroopFigureGraphicActive(Ref<Figure> graphic, bool active);
void SetTroopInfoFigureChildImagesActive(Ref<Object> root, bool active);

// Null for a troop without a figure, and for an icon that does not end in the digit of its tier.
const FigureData* LoadTroopFigureData(const Creature& troop);
struct TroopFigureEntry {
  std::string AssetPrefix;
  bool isTiered = false;
};
// From the tier's folder, with and without the tier in its name; else from the root itself. Null when none is there.
const FigureData* TryLoadTroopFigureAsset(const std::string& root, const TroopFigureEntry& entry, int tier);
void ApplyTroopFigureGraphic(Figure& graphic, const FigureData* data);
std::string ResolveTroopFigureAnimationName(const Figure& graphic, const FigureData* data);

}  // namespace ember::TroopFigureDisplayHelper
