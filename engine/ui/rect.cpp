/*
 * Setters change the anchors, pivot, own size or wish, and FollowAnchors then derives anchor point
 * and size from the parent and hands a changed size down to the children at once. News about
 * content goes the other way: ContentChanged drops the measured sizes and climbs through the
 * parents that it concerns, and the last one reached is queued for LayoutPass. The stale marks
 * left on the way show the pass where to go down again.
 */
#include "engine/ui/rect.h"

#include <utility>

#include "engine/draw/canvas_size.h"
#include "engine/draw/paint.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_pass.h"

namespace ember {
namespace {

std::array<Vec3, 4> CornersInWorld(const Object& object, const Box& box) {
  return {object.ToWorld({box.min, 0}), object.ToWorld({box.min.x, box.max.y, 0}), object.ToWorld({box.max, 0}),
          object.ToWorld({box.max.x, box.min.y, 0})};
}

bool IsFixed(const Rect& rect) { return rect.Wish().sizing == std::array{Sizing::Fixed, Sizing::Fixed}; }

// The parent, if the size of this child means anything to it.
Rect* ConcernedParent(const Rect& child) {
  Rect* const parent = ParentRect(child.Owner()).Get();
  if (!parent || !child.Owner().IsActive() || child.Wish().floats) return nullptr;
  // A parent fixed on both sides and without a Layout neither resizes nor places its children, so
  // the news can stop below it.
  return !IsFixed(*parent) || parent->Owner().Get<Layout>() ? parent : nullptr;
}

}  // namespace

void Rect::SetSize(Vec2 size) {
  SetSide(0, size.x);
  SetSide(1, size.y);
}

void Rect::SetSide(int axis, float length) {
  const bool stretches = anchors_.Size()[axis] != 0;
  if (!stretches && wish_.sizing[axis] == Sizing::Fixed && ownSize_[axis] == length) return;
  // The anchors meet at the pivot's share of their span, which leaves the anchor point where it
  // was. Anchors 0.2 and 0.8 with pivot 0.5 both become 0.5.
  anchors_.min[axis] = anchors_.max[axis] = anchors_.min[axis] + anchors_.Size()[axis] * pivot_[axis];
  wish_.sizing[axis] = Sizing::Fixed;
  ownSize_[axis] = length;
  WishChanged();
}

void Rect::SetOwnSize(Vec2 size) {
  if (size == ownSize_) return;
  for (const int axis : {0, 1}) {
    if (size[axis] != ownSize_[axis] && anchors_.Size()[axis] == 0) wish_.sizing[axis] = Sizing::Fixed;
  }
  ownSize_ = size;
  WishChanged();
}

void Rect::SetAnchoredPosition(Vec2 position) {
  Owner().SetLocalPosition({anchorPoint_ + position, Owner().LocalPosition().z});
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
  anchors_ = {min, max};
  for (const int axis : {0, 1}) {
    if (min[axis] != max[axis]) wish_.sizing[axis] = Sizing::Rest;
  }
  FollowAnchors();
}

void Rect::SetPivot(Vec2 pivot) {
  if (std::exchange(pivot_, pivot) == pivot) return;
  FollowAnchors();
  // Needed even at an unchanged size, because the children's anchors lie in a box measured from
  // the pivot.
  RefitChildren();
}

void Rect::SetOffsets(const Box& offsets) {
  // Offsets from (10, 10) to (-10, -10) give an own size of -20 and, with pivot 0.5, the position
  // 10 - 20 * 0.5 = 0: a margin of 10 all round.
  SetOwnSize(offsets.Size());
  SetAnchoredPosition(offsets.min + offsets.Size() * pivot_);
}

void Rect::StretchOverParent() {
  SetAnchors(Vec2(0), Vec2(1));
  SetOffsets({});
}

void Rect::SetWish(const SizeWish& wish) {
  // One that begins to float leaves a gap among its siblings.
  if (Rect* parent = ConcernedParent(*this)) parent->ContentChanged();
  // The parent had to be told under the old wish, since a floating child does not concern it.
  // WishChanged tells it under the new one.
  wish_ = wish;
  WishChanged();
}

void Rect::SetPadding(const Edges& padding) {
  padding_ = padding;
  RefitChildren();
  ContentChanged();
}

Box Rect::InnerBox() const {
  const Box box = LocalBox();
  return {box.min + Vec2(padding_.left, padding_.bottom), box.max - Vec2(padding_.right, padding_.top)};
}

Box Rect::BoxOnCanvas(const Box& local) const {
  const auto [a, b, c, d] = CornersInWorld(Owner(), local);
  return BoundsOf({a, b, c, d});
}

std::optional<Vec2> Rect::ScreenToLocal(Vec2 screenPoint) const {
  const glm::mat2 axes(Owner().Axes());
  if (std::abs(glm::determinant(axes)) < 1e-8f) return std::nullopt;
  return glm::inverse(axes) * (screenPoint - Vec2(Owner().Position()));
}

bool Rect::Contains(Vec2 screenPoint) const {
  const auto point = ScreenToLocal(screenPoint);
  return point && LocalBox().Contains(*point);
}

void Rect::ContentChanged() {
  stale_ = true;
  contentWidth_.reset();
  contentHeight_.reset();
  // A rectangle fixed on both sides keeps its size whatever it contains, so the climb ends here.
  Rect* const parent = IsFixed(*this) ? nullptr : ConcernedParent(*this);
  parent ? parent->ContentChanged() : AwaitLayout();
}

void Rect::OnCreated() {
  parentId_ = Owner().Parent().Id();
  WishChanged();
  RefitChildren();
}

void Rect::OnEnabled() {
  if (stale_) AwaitLayout();
}

void Rect::OnParentChanged() {
  if (std::exchange(parentId_, Owner().Parent().Id()) == Owner().Parent().Id()) return;
  if (Owner().KeptInLastMove() == Keep::WorldPlacement) {
    // To stay put in the world, the own size takes up the difference: a side of 100 between
    // anchors 300 apart gets -200. With the anchor point already set, FollowAnchors finds nothing
    // to move.
    const Box anchors = AnchorBox();
    anchorPoint_ = anchors.min + anchors.Size() * pivot_;
    ownSize_ = size_ - anchors.Size();
  }
  FollowAnchors();
  AwaitLayout();
}

Box Rect::AnchorBox() const {
  Box area;
  if (const Ref<Rect> parent = ParentRect(Owner())) {
    area = wish_.floats ? parent->LocalBox() : parent->InnerBox();
  } else if (!Owner().Parent()) {
    // A screen that waits at the top level has its true size before it is put on a canvas.
    area = {CanvasSize() * -0.5f, CanvasSize() * 0.5f};
  }
  return {area.min + area.Size() * anchors_.min, area.min + area.Size() * anchors_.max};
}

void Rect::FollowAnchors() {
  const Box anchors = AnchorBox();
  // The anchored position must be read before the anchor point changes, because it is measured
  // from it.
  const Vec2 anchored = AnchoredPosition(), point = anchors.min + anchors.Size() * pivot_;
  if (std::exchange(anchorPoint_, point) != point) SetAnchoredPosition(anchored);
  // The lower limit is applied last and wins if the two cross. A span of 300 with an own size of
  // -20 and a most of 250 gives 250.
  const Vec2 size = glm::max(wish_.least, glm::min(anchors.Size() + ownSize_, wish_.most));
  // Only a changed size goes further down, so the recursion ends at the first child that keeps its
  // size.
  if (std::exchange(size_, size) != size) RefitChildren();
}

void Rect::RefitChildren() {
  AwaitLayout();
  for (const Object* child : Owner().PeekChildren()) {
    if (const Ref<Rect> rect = child->Get<Rect>()) rect->FollowAnchors();
  }
}

void Rect::WishChanged() {
  FollowAnchors();
  AwaitLayout();
  if (Rect* parent = ConcernedParent(*this)) parent->ContentChanged();
}

void Rect::AwaitLayout() {
  stale_ = true;
  LayoutPass::Queue(*this);
}

Ref<Rect> MakeWidget(std::string name, Ref<Object> parent) {
  return Object::Make(std::move(name), parent)->Add<Rect>();
}

Ref<Rect> ParentRect(const Object& object) {
  const Ref<Object> parent = object.Parent();
  return parent ? parent->Get<Rect>() : Ref<Rect>();
}

// Both callbacks use the anchored position, so the goal still holds if the parent is resized on
// the way.
Ref<Tween> MoveAnchoredTo(Ref<Rect> rect, Vec2 position, float seconds) {
  return TweenValue(
      rect->Owner(), position, seconds, [rect] { return rect->AnchoredPosition(); },
      [rect](Vec2 now) { rect->SetAnchoredPosition(now); });
}

}  // namespace ember
