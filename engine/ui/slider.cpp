/*
 * Turns pointer gestures into a slider's or scrollbar's value and shows it by moving the parts'
 * anchors. A screen point becomes a share of the parent's inner box, OnUse makes a value of it,
 * and Set stores it and raises the handlers if it changed. SetSilently does the clamping and the
 * placing, so every change goes through it.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<Slider> kSlider("Slider");
const RegisterComponent<Scrollbar> kScrollbar("Scrollbar");

// Not-a-number gives the least.
float Within(float value, float least, float most) { return value > least ? std::min(value, most) : least; }

// How far along the parent of `part` the pointer is; may lie outside 0 to 1.
std::optional<float> ShareAt(Ref<Rect> part, int axis, Vec2 screenPoint) {
  const Ref<Rect> track = part ? ParentRect(part->Owner()) : nullptr;
  const std::optional<Vec2> point = track ? track->ScreenToLocal(screenPoint) : std::nullopt;
  if (!point || track->InnerBox().Size()[axis] <= 0) return std::nullopt;
  return ((*point - track->InnerBox().min) / track->InnerBox().Size())[axis];
}

void AnchorBetween(Ref<Rect> part, int axis, float from, float to) {
  if (!part) return;
  Box anchors = part->Anchors();
  anchors.min[axis] = from;
  anchors.max[axis] = to;
  part->SetAnchors(anchors.min, anchors.max);
}

bool TakesDrag(const Control& control, const Gesture& gesture) {
  return gesture.kind == GestureKind::DragStart && gesture.IsPrimary() && control.IsUsable();
}

bool Moves(const Gesture& gesture) { return gesture.kind == GestureKind::Down || gesture.kind == GestureKind::Drag; }

}  // namespace

void Slider::Set(float value) {
  const float before = value_;
  SetSilently(value);
  if (value_ != before) changed.Raise(PathOf(*this), value_);
}

void Slider::SetSilently(float value) {
  // The upper bound is at least min_, so a reversed range such as 5 to 2 holds the value at 5.
  value_ = Within(wholeNumbers ? std::nearbyint(value) : value, min_, std::max(min_, max_));
  AnchorBetween(fill, 0, 0, Share());
  // Both anchors of the handle lie at one point, while the fill reaches there from 0.
  AnchorBetween(handle, 0, Share(), Share());
}

void Slider::SetRange(float min, float max) {
  min_ = min;
  max_ = max;
  // Narrowing 0 to 10 down to 0 to 5 turns a value of 8 into 5 and tells the handlers. An
  // unchanged value tells nobody, but the parts still move, since the share depends on the range.
  Set(value_);
}

// A progress bar leaves the pointer to the button that it lies on.
bool Slider::Takes(const Gesture& gesture) const {
  return (interactable || handle) && (Control::Takes(gesture) || TakesDrag(*this, gesture));
}

void Slider::OnUse(const Gesture& gesture) {
  const auto share = Moves(gesture) ? ShareAt(handle ? handle : fill, 0, gesture.position) : std::nullopt;
  // A share of 0.25 in a range from 10 to 20 gives 12.5. Shares outside 0 to 1 are left for Set to
  // clamp.
  if (share) Set(min_ + (max_ - min_) * *share);
}

void Scrollbar::Set(float value) {
  const float before = value_;
  SetSilently(value);
  if (value_ != before) changed.Raise(PathOf(*this), value_);
}

void Scrollbar::SetSilently(float value) {
  value_ = Within(value, 0, 1);
  // The start runs over the part of the track that the thumb leaves free: with length 0.2, value 1
  // starts it at 0.8 and ends it at 1.
  const float start = value_ * (1 - length_);
  // `vertical` serves as the axis index: false is x, true is y.
  AnchorBetween(thumb, vertical, start, start + length_);
}

void Scrollbar::SetThumbLength(float share) {
  length_ = Within(share, 0.08f, 1);
  SetSilently(value_);
}

bool Scrollbar::Takes(const Gesture& gesture) const { return Control::Takes(gesture) || TakesDrag(*this, gesture); }

void Scrollbar::OnUse(const Gesture& gesture) {
  // A thumb as long as the track has nowhere to go, and 1 - length_ would divide by zero below.
  const auto share = Moves(gesture) && length_ < 1 ? ShareAt(thumb, vertical, gesture.position) : std::nullopt;
  if (!share) return;
  if (gesture.kind == GestureKind::Down) {
    // At value 0.5 and length 0.2 the thumb starts at 0.4, so a press at 0.45 gives a grip of
    // 0.05, and dragging to 0.65 sets 0.75. A press beside the thumb centres it on the pointer at
    // once.
    grip_ = *share - value_ * (1 - length_);
    if (grip_ >= 0 && grip_ <= length_) return;
    grip_ = length_ / 2;
  }
  Set((*share - grip_) / (1 - length_));
}

}  // namespace ember
