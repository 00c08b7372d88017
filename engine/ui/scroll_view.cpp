/*
 * The content's anchored position is the only record of where the view stands, and MeasureTravel
 * gives the range it may take. Gestures move the content directly. Each late step then measures
 * the travel, keeps the place after a resize, glides or learns the speed of a drag, settles the
 * scrollbars and raises moved. The position of the last late step is replaced only at the end,
 * since the steps before compare with it.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/ui/layout.h"

namespace ember {
namespace {

const RegisterComponent<ScrollView> kRegistered("ScrollView");

// Rates are e-foldings a second.
constexpr float kSpringRate = 12;
constexpr float kBrakeRate = 25;
constexpr float kThrowRate = 15;  // at which the speed follows the pointer's
constexpr float kStandstill = 5;  // units a second
constexpr float kSoftLength = 34;
constexpr float kMostOfView = 0.25f;  // that one end makes soft

// The further the content is pulled past its end, the less it follows.
float Stretched(float pull, float room) {
  // The result nears the room but never reaches it: with room 400, a pull of 100 moves about 48.
  // No room means no give at all.
  return room > 0 ? std::copysign(room * (1 - 1 / (std::abs(pull) * 0.55f / room + 1)), pull) : 0;
}

}  // namespace

Vec2 ScrollView::Travel::Relative(Vec2 position) const {
  // An axis with nothing hidden keeps these values, the top left. Otherwise, with ends at 0 and
  // -300, position -75 gives 0.25.
  Vec2 relative(0, 1);
  for (const int axis : {0, 1}) {
    if (atZero[axis] > atOne[axis]) relative[axis] = (atZero[axis] - position[axis]) / (atZero[axis] - atOne[axis]);
  }
  return relative;
}

Rect& ScrollView::Viewport() const { return viewport ? *viewport : *Owner().GetOrAdd<Rect>(); }

SoftEdges ScrollView::SoftEnds() const {
  const Box view = Viewport().BoxOnCanvas(), all = content ? content->BoxOnCanvas() : view;
  // A direction that does not scroll gets length 0. A view 100 long softens at most 25 and one of
  // 200 at most 34, and never more than is hidden there.
  const Vec2 most = glm::min(Vec2(kSoftLength), view.Size() * kMostOfView) * Vec2(horizontal, vertical);
  const auto lengths = [&](Vec2 hidden) { return glm::floor(glm::clamp(hidden, Vec2(0), most)); };
  return {view, {view.min + lengths(view.min - all.min), view.max - lengths(all.max - view.max)}};
}

// In the viewport's own units, so that it also holds while a window is scaled to nothing.
ScrollView::Travel ScrollView::MeasureTravel() const {
  // The size may still wait for the frame's layout, and the ends depend on it. The content must be
  // set.
  LayOutNow(*content);
  const Box view = Viewport().InnerBox();
  const Vec2 size = content->Size() * Vec2(content->Owner().LocalScale());
  const Vec2 hidden = glm::max(size - view.Size(), 0.f), spare = glm::max(view.Size() - size, 0.f);
  const Vec2 toAnchored = content->AnchoredPosition() - Vec2(content->Owner().LocalPosition());
  // At 0 the content's lower left corner meets the view's. A view from -200 to 200 and a content
  // of 1000 with pivot 0.5 give 300 for 0 and -300 for 1, before the shift to anchored positions.
  // If the content is smaller, both ends coincide and its pivot stands at the same share of the
  // view.
  const Vec2 atZero = view.min + (size + spare) * content->Pivot() + toAnchored;
  return {atZero, atZero - hidden, view.Size() / glm::max(view.Size() + hidden, 1.f), view.Size()};
}

Vec2 ScrollView::RelativePosition() const {
  const Travel travel = MeasureTravel();
  return travel.Relative(content->AnchoredPosition());
}

void ScrollView::SetRelative(int axis, float value) {
  if (!std::isfinite(value)) return;
  const Travel travel = MeasureTravel();
  Vec2 position = content->AnchoredPosition();
  // Values outside 0 to 1 carry on past the ends, from where Glide brings the content back unless
  // the ends are free.
  position[axis] = std::lerp(travel.atZero[axis], travel.atOne[axis], value);
  content->SetAnchoredPosition(position);
  velocity_[axis] = 0;
}

void ScrollView::MoveContent(Vec2 position) {
  const Vec2 now = content->AnchoredPosition();
  content->SetAnchoredPosition({horizontal ? position.x : now.x, vertical ? position.y : now.y});
}

// In a viewport of another size, what was seen at an end or in the middle still is.
void ScrollView::KeepPlace(const Travel& travel) {
  const std::optional<Travel> last = std::exchange(lastTravel_, travel);
  // If the content was moved since the last late step, that move wins over the old place.
  if (!last || last->room == travel.room || content->AnchoredPosition() != lastPosition_) return;
  MoveContent(glm::mix(travel.atZero, travel.atOne, last->Relative(lastPosition_)));
}

bool ScrollView::Takes(const Gesture& gesture) const {
  if (!content || (!horizontal && !vertical)) return false;
  if (gesture.kind == GestureKind::Wheel) return true;
  if (gesture.kind != GestureKind::DragStart || !gesture.IsPrimary()) return false;
  // A drag across its direction belongs to a view around it that scrolls that way.
  const int axis = std::abs(gesture.delta.x) < std::abs(gesture.delta.y);
  const Ref<ScrollView> outer = Owner().Parent() ? Owner().Parent()->GetAbove<ScrollView>() : nullptr;
  // A vertical drag on a horizontal list inside a vertical one is refused here, so that the outer
  // view can have it.
  return Scrolls(axis) || !outer || !outer->Scrolls(axis);
}

void ScrollView::OnGesture(const Gesture& gesture) {
  if (!content) return;
  if (gesture.kind == GestureKind::Wheel) {
    // A view that scrolls only sideways also takes the vertical wheel: one notch down moves its
    // content left by one wheelStep.
    const Vec2 notches = vertical ? gesture.delta : Vec2(gesture.delta.x - gesture.delta.y, 0);
    const Vec2 wanted = content->AnchoredPosition() - notches * wheelStep;
    StopMoving();
    return MoveContent(ends == ScrollEnds::Free ? wanted : MeasureTravel().Nearest(wanted));
  }
  if (gesture.kind == GestureKind::DragStart && !drag_) {
    const auto grip = Viewport().ScreenToLocal(gesture.pressPosition);
    if (grip) drag_ = Drag{gesture.pointer, *grip, content->AnchoredPosition()};
  }
  // While one pointer drags, the others are ignored.
  if (!drag_ || drag_->pointer != gesture.pointer) return;
  if (gesture.kind == GestureKind::Drag) DragTo(gesture.position);
  if (gesture.kind == GestureKind::DragEnd) drag_.reset();
}

void ScrollView::DragTo(Vec2 point) {
  const auto now = Viewport().ScreenToLocal(point);
  if (!now) return;
  // Reckoned from the start of the drag and not from the last position, so the resistance past an
  // end does not add up and the content returns to the pointer.
  const Vec2 wanted = drag_->start + *now - drag_->grip;
  if (ends == ScrollEnds::Free) return MoveContent(wanted);
  const Vec2 nearest = MeasureTravel().Nearest(wanted), pull = wanted - nearest;
  // Clamped ends have no room, so the pull is dropped and the content stops at the nearest end.
  const Vec2 room = ends == ScrollEnds::Elastic ? Viewport().Size() : Vec2(0);
  MoveContent(nearest + Vec2(Stretched(pull.x, room.x), Stretched(pull.y, room.y)));
}

void ScrollView::Glide(const Travel& travel, float seconds) {
  // The power makes the loss independent of the frame rate: at 0.135 a second, half a second
  // leaves about 0.37.
  velocity_ *= inertia ? std::pow(deceleration, seconds) : 0;
  if (glm::length(velocity_) < kStandstill) StopMoving();
  Vec2 position = content->AnchoredPosition() + velocity_ * seconds;
  const Vec2 nearest = ends == ScrollEnds::Free ? position : travel.Nearest(position);
  for (const int axis : {0, 1}) {
    const float past = position[axis] - nearest[axis];
    if (past == 0) continue;
    // The last quarter unit is closed at once, as the exponential alone would never arrive. From
    // 40 past the end, 0.05 seconds leave about 22, and the outward speed falls faster than that.
    const bool springs = ends == ScrollEnds::Elastic && std::abs(past) > 0.25f;
    position[axis] = nearest[axis] + (springs ? past * std::exp(-kSpringRate * seconds) : 0);
    velocity_[axis] *= springs ? std::exp(-kBrakeRate * seconds) : 0;
  }
  if (position != content->AnchoredPosition()) MoveContent(position);
}

void ScrollView::FollowBar(int axis, const Travel& travel) {
  const Ref<Scrollbar> bar = axis == 0 ? horizontalBar : verticalBar;
  // Taking the value out means that a bar just put back is first set from the content and does not
  // move it.
  const std::optional<float> left = std::exchange(barValues_[axis], std::nullopt);
  if (!bar) return;
  // A value other than the one the view left was set from elsewhere, so here the content follows
  // the bar.
  if (left && *left != bar->Value()) SetRelative(axis, bar->Value());
  bar->Owner().SetActive(travel.atZero[axis] - travel.atOne[axis] >= 1);
  bar->SetThumbLength(travel.shown[axis]);
  bar->Set(travel.Relative(content->AnchoredPosition())[axis]);
  // The bar is tested again after Set, and its value read back rather than assumed.
  if (bar) barValues_[axis] = bar->Value();
}

void ScrollView::LateStep() {
  if (!content) return;
  const float seconds = Clock::RealDelta();
  const Travel travel = MeasureTravel();
  KeepPlace(travel);
  if (Input::PointerWentDown() && Viewport().Contains(Input::PointerPosition())) StopMoving();
  if (!drag_) {
    Glide(travel, seconds);
  } else if (seconds > 0) {
    const Vec2 speed = (content->AnchoredPosition() - lastPosition_) / seconds;
    // A moving average, so that one uneven frame does not decide the throw. At 60 frames a second
    // about 78 percent of the old speed stays.
    velocity_ = glm::mix(speed, velocity_, std::exp(-kThrowRate * seconds));
  }
  for (const int axis : {0, 1}) FollowBar(axis, travel);
  const Vec2 position = content->AnchoredPosition();
  if (std::exchange(lastPosition_, position) != position) moved.Raise(PathOf(*this), travel.Relative(position));
}

void ScrollView::OnDisabled() {
  drag_.reset();
  StopMoving();
}

Ref<ScrollView> ViewThrough(const Rect& viewport) {
  const Ref<ScrollView> view = viewport.Owner().GetAbove<ScrollView>();
  // Rectangles deeper in the content find the same view above them, so the viewport itself is
  // compared.
  return view && &view->Viewport() == &viewport ? view : nullptr;
}

}  // namespace ember
