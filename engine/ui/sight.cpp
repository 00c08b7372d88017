/*
 * A depth-first walk from each canvas lists the running drawables, and clip, soft edges, alpha,
 * sinking and order are handed down by value, so siblings cannot affect each other. Painting reads
 * the list forwards, while hits and covers read it from the top. At works out the same state for a
 * single object by climbing to its canvas. Both ways go through Including and ForChildren, which
 * keeps the answers about sight in step with what is drawn.
 */
#include "engine/ui/sight.h"

#include <algorithm>
#include <ranges>

#include "engine/draw/canvas_size.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/theme.h"

namespace ember {
namespace {

constexpr float kFadedOut = 0.05f;
constexpr float kNearlySolid = 0.95f;
constexpr float kWidestRim = 200;  // shadows and outlines reach no further

// What an object hands down to its subtree.
struct Above {
  Box clip{Vec2(0), CanvasSize()};
  SoftEdges soft;
  float alpha = 1;
  float sunk = 0;
  bool hitable = true;
  int order = 0;
  const Control* control = nullptr;
};

template <class T>
const T* Running(const Object& object) {
  const T* const component = object.Get<T>().Get();
  return component && component->IsRunning() ? component : nullptr;
}

float SinkOf(const Control& control) {
  if (control.ShownState() != ControlState::Pressed) return 0;
  const Ref<Image> image = control.Owner().Get<Image>();
  return image && image->Style() ? image->Style()->sink : 0;
}

Above Including(const Object& object, Above above) {
  // An own order also leaves the masks and soft edges of its ancestors, but their alpha and their
  // block on hits still apply.
  if (const OwnOrder* own = Running<OwnOrder>(object)) {
    above.order = own->order;
    above.clip = Above().clip;
    above.soft = {};
  }
  if (const FadeGroup* group = Running<FadeGroup>(object)) {
    above.alpha *= std::clamp(group->alpha, 0.f, 1.f);
    above.hitable &= group->blocksHits;
  }
  // The nearest running control replaces any further up.
  if (const Control* control = Running<Control>(object)) above.control = control;
  return above;
}

Above ForChildren(const Object& object, Above above) {
  const Ref<Rect> rect = Running<Mask>(object) ? object.Get<Rect>() : nullptr;
  // A mask cuts only what is below it, not the object that carries it.
  if (rect) {
    above.clip = above.clip.Within(rect->BoxOnCanvas());
    if (const Ref<ScrollView> view = ViewThrough(*rect)) above.soft = above.soft.Within(view->SoftEnds());
  }
  // Only the children of a pressed control sink, and only at the control's own object, so the
  // amount is added once and not again at each level.
  if (above.control && &above.control->Owner() == &object) above.sunk += SinkOf(*above.control);
  return above;
}

Above At(const Object& object) {
  const Ref<Object> parent = object.Get<Canvas>() ? nullptr : object.Parent();
  // The same order as in Gather: first what the parent does to its children, then what the object
  // does itself.
  return Including(object, parent ? ForChildren(*parent, At(*parent)) : Above());
}

void Gather(const Object& object, Above above, std::vector<Shown>& all) {
  const glm::mat3& axes = object.Axes();
  // Scaled to nothing on an axis, so the whole subtree is left out.
  if (glm::determinant(glm::mat2(axes)) == 0) return;
  above = Including(object, above);
  const Plane plane{Vec2(object.Position()) - Vec2(0, above.sunk), axes[0], axes[1]};
  for (Component* component : object.PeekComponents()) {
    Drawable* const drawable = component->IsRunning() ? As<Drawable>(*component) : nullptr;
    if (!drawable) continue;
    const Showing showing{plane, above.alpha, above.control};
    // The graphic is null for a drawable of another kind, which is then painted by Draw and takes
    // no hits.
    all.push_back({drawable, As<Graphic>(*component), showing, above.clip, above.soft, above.hitable, above.order});
  }
  if (object.ChildCount() == 0) return;
  above = ForChildren(object, above);
  object.PrefetchChildren();
  for (const Object* child : object.PeekChildren()) {
    // A nested canvas inherits nothing from here. ShownOnCanvases starts a walk of its own at each
    // canvas it lists.
    if (child->IsActive() && !child->Get<Canvas>()) Gather(*child, above, all);
  }
}

bool IsFarOutside(const Shown& shown) {
  const auto isNear = [&](const Box& box) { return box.Grown(kWidestRim).Overlaps(shown.clip); };
  // Letters may overflow their rectangle by any length.
  return !isNear(shown.graphic->Area().BoxOnCanvas()) && !isNear(SeenBox(shown.graphic->Owner()));
}

void PaintCanvases(Paint& paint) {
  // The clip is changed for each entry and has to be put back for whatever paints next.
  const Box whole = paint.Clip();
  for (const Shown& shown : ShownOnCanvases()) {
    if (shown.showing.alpha <= 0 || (shown.graphic && IsFarOutside(shown))) continue;
    paint.SetClip(shown.clip);
    paint.SetSoftEdges(shown.soft);
    Guarded(PathOf(*shown.drawable), [&] {
      if (shown.graphic) return shown.graphic->Show(paint, shown.showing);
      shown.drawable->Draw(paint, shown.showing.plane, shown.showing.alpha);
    });
  }
  paint.SetClip(whole);
  paint.SetSoftEdges({});
}

const Painter kCanvases(PaintLayer::Canvases, &PaintCanvases);

// Of a box without an area, all or nothing.
float ShareWithin(const Box& box, const Box& other) {
  // A box of 100 by 50 with a strip of 100 by 20 inside the other gives 0.4.
  return box.IsEmpty() ? other.Contains(box.Center()) : box.Within(other).Area() / box.Area();
}

// Compares as the order of drawing does, also for an object that draws nothing itself.
std::vector<int> DepthOf(const Object& object) {
  std::vector<int> depth;
  const Object* step = &object;
  for (; step->Parent() && !step->Get<Canvas>(); step = step->Parent().Get()) depth.push_back(step->SiblingIndex());
  const Ref<Canvas> canvas = step->Get<Canvas>();
  // Collected from the object upwards and then reversed, so the canvas order counts first, then
  // the canvas id, the own order and the sibling indices from the top down. A parent is the
  // beginning of its child's list and so compares lower.
  depth.insert(depth.end(), {At(object).order, canvas.Id(), canvas ? canvas->order : 0});
  std::ranges::reverse(depth);
  return depth;
}

// Whether all that it has to show is faded out. An object without a picture of its own stands for its children.
bool IsTransparent(const Object& object) {
  const Ref<Drawable> drawable = object.Get<Drawable>();
  // A listener or children may still matter to the player, so such an object does not count as
  // transparent.
  if (!drawable || object.ChildCount() > 0 || object.Get<GestureListener>()) return false;
  return !drawable->IsEnabled() || drawable->color.a < kFadedOut;
}

}  // namespace

std::vector<Shown> ShownOnCanvases() {
  std::vector<Shown> all;
  for (const Ref<Canvas>& canvas : Canvases()) {
    const auto first = std::ssize(all);
    Gather(canvas->Owner(), {}, all);
    const auto own = all | std::views::drop(first);
    // Each canvas is sorted by itself, so an own order never lifts anything above a later canvas.
    // The sort is stable because equal orders must keep the order of the walk.
    if (!std::ranges::is_sorted(own, {}, &Shown::order)) std::ranges::stable_sort(own, {}, &Shown::order);
  }
  return all;
}

std::vector<Ref<Object>> HitsAt(Vec2 point) {
  std::vector<Ref<Object>> hits;
  for (const Shown& shown : ShownOnCanvases()) {
    // Alpha is not asked: a faded graphic still takes hits unless a fade group forbids them.
    const bool open = shown.graphic && shown.graphic->takesHits && shown.hitable && shown.clip.Contains(point);
    if (open && shown.graphic->Area().Contains(point)) hits.push_back(shown.graphic->Owner());
  }
  std::ranges::reverse(hits);
  return hits;
}

Ref<Object> TopHitAt(Vec2 point) {
  const std::vector<Ref<Object>> hits = HitsAt(point);
  return hits.empty() ? Ref<Object>() : hits.front();
}

Box SeenBox(const Object& object) {
  if (const Ref<Label> label = object.Get<Label>()) return label->Area().BoxOnCanvas(label->TextBox());
  const Ref<Rect> rect = object.Get<Rect>();
  return rect ? rect->BoxOnCanvas() : Box{object.Position(), object.Position()};
}

Box UnmaskedBox(const Object& object) { return SeenBox(object).Within(At(object).clip); }

Ref<Object> CoverOf(const Object& object) {
  const Box box = UnmaskedBox(object);
  const std::vector<Shown> all = ShownOnCanvases();
  for (const Shown& shown : all | std::views::reverse) {
    // From the top down, whatever comes after the object's own subtree lies beneath it and cannot
    // cover it.
    if (shown.drawable->Owner().IsWithin(object)) break;
    if (!shown.graphic || !shown.graphic->IsOpaque() || shown.showing.alpha < kNearlySolid) continue;
    if (ShareWithin(box, shown.graphic->Area().BoxOnCanvas().Within(shown.clip)) <= 0.5f) continue;
    Object& cover = shown.graphic->Owner();
    // An object that draws nothing never ends the loop above, so the depths decide. If this
    // candidate lies lower, the remaining ones do too.
    return DepthOf(cover) > DepthOf(object) ? Ref(cover) : nullptr;
  }
  return {};
}

std::optional<std::string> WhyUnseen(const Object& object) {
  if (!object.IsActiveInScene()) return "hidden";
  if (!object.GetAbove<Canvas>()) return "on no canvas";
  const Above above = At(object);
  if (above.alpha < kFadedOut || IsTransparent(object)) return "faded out";
  if (object.Scale().x * object.Scale().y == 0) return "scaled to nothing";
  // Exactly half inside still counts as seen. For a label the box around its letters is measured.
  if (ShareWithin(SeenBox(object), above.clip) < 0.5f) return "outside the canvas or its mask";
  // Asked last, because it gathers the whole list of what is shown.
  if (const Ref<Object> cover = CoverOf(object)) return "covered by " + cover->Path();
  return std::nullopt;
}

}  // namespace ember
