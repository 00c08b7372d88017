/*
 * Gives marked rectangles their sizes and places, from parents down to children. Queue collects
 * them and SettleQueued, which runs in two phases of the frame, settles those that still exist and
 * are active. Settle fits a rectangle to its content unless a parent lines it up, places its
 * children and goes on into them. Measuring runs the other way: Width and Height ask the
 * components and children below, and keep the answers in the rectangle. LayOutNow does the same
 * work at once for one rectangle.
 */
#include "engine/ui/layout_pass.h"

#include <algorithm>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/time/frame.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace ember {
namespace {

struct Waiting {
  std::vector<Ref<Rect>> rects;
  int settled = 0;
};

const FrameWork kLayout(Phase::Layout, &LayoutPass::SettleQueued);
const FrameWork kSecondLayout(Phase::SecondLayout, &LayoutPass::SettleQueued);

Vec2 PaddingOf(const Rect& rect) {
  const Edges& edges = rect.Padding();
  return {edges.left + edges.right, edges.top + edges.bottom};
}

Layout* WorkingLayout(const Object& object) {
  Layout* const layout = object.Get<Layout>().Get();
  return layout && layout->IsEnabled() ? layout : nullptr;
}

bool IsLinedUp(const Rect& rect) {
  const Ref<Object> parent = rect.Owner().Parent();
  // Must leave out the same children as CountedChildren; otherwise a rectangle would be neither
  // fitted to its content nor sized by its parent.
  return parent && rect.Owner().IsActive() && !rect.Wish().floats && WorkingLayout(*parent);
}

// What a stretched child leaves free around itself.
float MarginOf(const Rect& child, int axis) { return child.Anchors().Size()[axis] > 0 ? -child.OwnSize()[axis] : 0; }

// The largest of what the object's components and, unless it lines them up, its children need.
template <class OfComponent, class OfChild>
float Largest(const Object& object, OfComponent ofComponent, OfChild ofChild) {
  float length = 0;
  for (Component* component : object.PeekComponents()) {
    if (const Measured* measured = As<Measured>(*component)) length = std::max(length, ofComponent(*measured));
  }
  // The layout was measured above as one of the components, and its measure covers the children.
  // This asks for any layout, also a disabled one, whose children stay where they are.
  if (object.Get<Layout>()) return length;
  for (Rect* child : CountedChildren(object)) length = std::max(length, ofChild(*child));
  return length;
}

void SettleFromTop(const Object& object) {
  // Parents first, as a rectangle's size may depend on theirs.
  if (const Ref<Object> parent = object.Parent()) SettleFromTop(*parent);
  if (const Ref<Rect> rect = object.Get<Rect>()) LayoutPass::Settle(*rect);
}

}  // namespace

std::vector<Rect*> CountedChildren(const Object& object) {
  std::vector<Rect*> rects;
  for (const Object* child : object.PeekChildren()) {
    Rect* const rect = child->IsActive() ? child->Get<Rect>().Get() : nullptr;
    if (rect && !rect->Wish().floats) rects.push_back(rect);
  }
  return rects;
}

float WithinWish(const Rect& rect, int axis, float length) {
  // If the two limits contradict each other, the least wins: a least of 50 and a most of 30 give
  // 50.
  return std::max(rect.Wish().least[axis], std::min(length, rect.Wish().most[axis]));
}

void LayoutPass::Queue(Rect& rect) {
  if (!std::exchange(rect.queued_, true)) Immortal<Waiting>().rects.push_back(rect);
}

void LayoutPass::SettleQueued() {
  FitCanvases();
  std::vector<Ref<Rect>>& rects = Immortal<Waiting>().rects;
  // Settling one may queue more.
  for (size_t i = 0; i < rects.size(); ++i) {
    Rect* const rect = rects[i].Get();
    if (!rect) continue;
    // A hidden rectangle leaves the queue but stays stale, so a later Settle still works on it.
    if (rect->Owner().IsActiveInScene()) Settle(*rect);
    rect->queued_ = false;
  }
  rects.clear();
}

void LayoutPass::Settle(Rect& rect) {
  if (!rect.stale_) return;
  ++Immortal<Waiting>().settled;
  // Its own size has to be final before the children are placed inside it.
  if (!IsLinedUp(rect)) FitToContent(rect);
  // Cleared before the children are placed, so that a new mark made during that work is not lost.
  rect.stale_ = false;
  PlaceChildren(rect);
  for (const Object* child : rect.Owner().PeekChildren()) {
    const Ref<Rect> below = child->IsActive() ? child->Get<Rect>() : nullptr;
    if (below) Settle(*below);
  }
}

void LayoutPass::SettleSubtree(Object& object) {
  if (const Ref<Rect> rect = object.Get<Rect>()) Settle(*rect);
  for (Object* child : object.PeekChildren()) {
    // Unlike Settle, this also goes on below rectangles that are not stale and objects that have
    // none. The starting object may itself be hidden.
    if (child->IsActive()) SettleSubtree(*child);
  }
}

void LayoutPass::FitToContent(Rect& rect) {
  if (rect.wish_.sizing[0] == Sizing::Content) {
    rect.ownSize_.x = Width(rect);
    // Updates size_ from the new width, which the height below is measured for.
    rect.FollowAnchors();
  }
  if (rect.wish_.sizing[1] == Sizing::Content) {
    rect.ownSize_.y = Height(rect, rect.size_.x);
    rect.FollowAnchors();
  }
}

void LayoutPass::PlaceChildren(Rect& rect) {
  const Layout* const layout = WorkingLayout(rect.Owner());
  if (!layout) return;
  for (const auto& [child, corner, size] : layout->Arrange(rect.InnerBox().Size())) {
    // Both anchors sit in the parent's top left corner, so that ownSize_ is the whole size and not
    // a difference to the parent's.
    child->anchors_ = {{0, 1}, {0, 1}};
    child->ownSize_ = size;
    child->FollowAnchors();
    // On whole units, so that texts and thin lines stay sharp.
    const Vec2 topLeft = glm::round(corner) * Vec2(1, -1);
    // Moves from the corner to the pivot: a child of 100 by 40 with a centred pivot and its corner
    // at (10, 20) goes to (60, -40).
    child->SetAnchoredPosition(topLeft + child->size_ * (child->pivot_ - Vec2(0, 1)));
  }
}

float LayoutPass::ContentWidth(Rect& rect) {
  if (!rect.contentWidth_) {
    rect.contentWidth_ = Largest(
        rect.Owner(), [](const Measured& measured) { return measured.ContentWidth(); },
        [](Rect& child) { return Width(child) + MarginOf(child, 0); });
  }
  return *rect.contentWidth_;
}

float LayoutPass::ContentHeight(Rect& rect, float width) {
  // The height for just the last width is kept, since another width may wrap texts differently.
  if (rect.contentHeight_ && rect.contentHeight_->x == width) return rect.contentHeight_->y;
  const auto ofChild = [&](Rect& child) {
    const float span = child.anchors_.Size().x;
    // Derived from the width being tried, not from the child's present size: stretched over the
    // full span with an own size of -20, it is 280 wide at 300.
    const float childWidth = span > 0 ? WithinWish(child, 0, span * width + child.ownSize_.x) : Width(child);
    return Height(child, childWidth) + MarginOf(child, 1);
  };
  const float height =
      Largest(rect.Owner(), [&](const Measured& measured) { return measured.ContentHeight(width); }, ofChild);
  rect.contentHeight_ = Vec2(width, height);
  return height;
}

float LayoutPass::Width(Rect& rect) {
  const bool fixed = rect.wish_.sizing[0] == Sizing::Fixed;
  // A rectangle that takes the rest is measured by its content too, as its share is not known
  // here.
  return WithinWish(rect, 0, fixed ? rect.ownSize_.x : ContentWidth(rect) + PaddingOf(rect).x);
}

float LayoutPass::Height(Rect& rect, float width) {
  const bool fixed = rect.wish_.sizing[1] == Sizing::Fixed;
  const Vec2 padding = PaddingOf(rect);
  return WithinWish(rect, 1, fixed ? rect.ownSize_.y : ContentHeight(rect, width - padding.x) + padding.y);
}

float PreferredWidth(Rect& rect) { return LayoutPass::Width(rect); }
float PreferredHeight(Rect& rect, float width) { return LayoutPass::Height(rect, width); }

void LayOutNow(Rect& rect) {
  FitCanvases();
  // With nothing waiting, an active rectangle is already settled. A hidden one may still be stale,
  // as the queue passes it over.
  if (rect.Owner().IsActiveInScene() && Immortal<Waiting>().rects.empty()) return;
  // The queue is left as it is; whatever gets settled here is skipped there because it is no
  // longer stale.
  SettleFromTop(rect.Owner());
  LayoutPass::SettleSubtree(rect.Owner());
}

int LayoutCount() { return Immortal<Waiting>().settled; }

}  // namespace ember
