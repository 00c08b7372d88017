/*
 * Caps a figure's scale by comparing its painted height with the space between its anchor and the
 * parent's upper edge.
 */
#include "game/framework/widgets/figure_room.h"

#include "engine/draw/figure/figure_paint.h"
#include "engine/ui/rect.h"

namespace ember {

void ScaleWithinRoom(Figure& figure, float scale) {
  Object& object = figure.Owner();
  const float room = object.Parent()->Get<Rect>()->Height() - object.Get<Rect>()->AnchoredPosition().y;
  const float height = figure.Data() ? PaintedHeightOf(*figure.Data()) / kFigureHeight * kWidgetFigureHeight : 0;
  // A height of 400 in a room of 300 turns scale 1 into 0.75.
  object.SetLocalScale(Vec3(height * scale > room ? room / height : scale));
}

}  // namespace ember
