// A scroll view moves its content behind its viewport: by dragging, by the wheel, by its scrollbars, and on by itself
// after a throw. It keeps no position of its own, so code may move the content as well. It runs on real frame time.
// Where the content goes on beyond the viewport it fades out.
#pragma once

#include <array>
#include <optional>

#include "engine/draw/soft_edges.h"
#include "engine/ui/slider.h"

namespace ember {

// What happens at the ends of the content.
enum class ScrollEnds { Elastic, Clamped, Free };
constexpr auto EnumNames(ScrollEnds) { return std::array{"elastic", "clamped", "free"}; }

class ScrollView : public Component, public GestureListener {
 public:
  Ref<Rect> viewport;  // none: the view's own rectangle
  Ref<Rect> content;
  bool horizontal = false;
  bool vertical = true;
  ScrollEnds ends = ScrollEnds::Elastic;
  bool inertia = true;
  float deceleration = 0.135f;  // the share of its speed that is left after a second
  float wheelStep = 90;         // units a notch
  // Either may be taken off and put back. A bar hides while there is nothing to scroll.
  Ref<Scrollbar> horizontalBar;
  Ref<Scrollbar> verticalBar;
  // With the relative position, in the late step of a frame in which the content has moved.
  Handlers<Vec2> moved;

  // From 0 to 1, with (0, 1) at the top left. Both lay the content out first. A value outside is accepted, and the view
  // brings it back.
  Vec2 RelativePosition() const;
  void SetRelativeX(float x) { SetRelative(0, x); }
  void SetRelativeY(float y) { SetRelative(1, y); }
  Vec2 Velocity() const { return velocity_; }
  void StopMoving() { velocity_ = Vec2(0); }

  Rect& Viewport() const;
  // On the canvas, as everything stands now.
  SoftEdges SoftEnds() const;

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;
  void LateStep() override;
  void OnDisabled() override;

  EMBER_FIELDS(viewport, content, horizontal, vertical, ends, inertia, deceleration, wheelStep, horizontalBar,
               verticalBar)

 private:
  struct Drag {
    int pointer;
    Vec2 grip;   // in the viewport's units
    Vec2 start;  // the content's anchored position
  };
  // The content's anchored positions at which it meets either end, by relative position 0 and 1.
  struct Travel {
    Vec2 atZero, atOne;
    Vec2 shown;  // the share of the content that the viewport holds
    Vec2 room;   // the viewport's size
    Vec2 Nearest(Vec2 position) const { return glm::clamp(position, atOne, atZero); }
    Vec2 Relative(Vec2 position) const;
  };

  Travel MeasureTravel() const;
  bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }
  void MoveContent(Vec2 position);
  void KeepPlace(const Travel& travel);
  void SetRelative(int axis, float value);
  void DragTo(Vec2 point);
  void Glide(const Travel& travel, float seconds);
  void FollowBar(int axis, const Travel& travel);

  std::optional<Drag> drag_;
  Vec2 velocity_{0};
  Vec2 lastPosition_{0};
  std::optional<Travel> lastTravel_;
  std::array<std::optional<float>, 2> barValues_;  // as the view left them
};

// The view that has this as its viewport.
Ref<ScrollView> ViewThrough(const Rect& viewport);

}  // namespace ember
