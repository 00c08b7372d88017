// A button that is held, dragged and let go, by one finger or the mouse: for aiming and for steering. Letting go over
// its cancel zone cancels. It may show a waiting time, by a label and a mask.
//
//   <box sprite="slot"> <TouchButton index="0" image="Icon" label="Time" mask="Shade" cancelZone="Drop"/> ... </box>
#pragma once

#include <optional>
#include <string>

#include "engine/ui/gesture.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

class TouchButton : public Component, public GestureListener {
 public:
  enum class State { Active, Inactive, Pressed };

  // Each is told the button's index. An inactive button cannot be pressed.
  Handlers<int> pressed, dragged, released, cancelled;

  State GetState() const;
  void SetUsable(bool usable) { usable_ = usable; }
  // A fill of 0 and the empty text show nothing.
  void ShowWait(std::string text, float fill);

  bool IsHeld() const { return finger_.has_value(); }
  // These four only mean something while it is held.
  Vec2 FirstPosition() const { return first_; }
  Vec2 Position() const { return position_; }
  // The way dragged, as x and z, in aim radii; at most 1 long.
  Vec3 Direction() const;
  bool IsOverCancelZone() const;
  // Forgets the finger, without telling anybody.
  void LetGo();

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;
  void OnCreated() override { LetGo(); }
  void OnDisabled() override;

  EMBER_FIELDS(index, aimRadius, image, label, mask, aimer, pointer, cancelZone)

  int index = 0;
  float aimRadius = 150;
  // Each may be missing.
  Ref<Image> image;
  Ref<Label> label;
  Ref<Image> mask;
  // These three are shown while it is held. The pointer follows the finger within the aim radius.
  Ref<Object> aimer, pointer;
  Ref<Rect> cancelZone;

 private:
  void ShowAim();
  void End(const Handlers<int>& outcome);

  bool usable_ = true;
  std::optional<int> finger_;
  Vec2 first_{0}, position_{0};
};

}  // namespace ember
