// A slider runs from left to right, and a progress bar is one that is not interactable. A scrollbar's thumb has a
// length, and runs either way. Both move their parts by anchors, inside the parts' parents.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/rect.h"

namespace ember {

class Slider : public Control {
 public:
  Handlers<float> changed;
  bool wholeNumbers = false;
  Ref<Rect> fill;
  Ref<Rect> handle;

  float Value() const { return value_; }
  float Min() const { return min_; }
  float Max() const { return max_; }
  // From 0 to 1.
  float Share() const { return max_ > min_ ? (value_ - min_) / (max_ - min_) : 0; }
  // Raises the handlers inside the call when the clamped value changes.
  void Set(float value);
  void SetSilently(float value);
  // Sets the value again, within the new range.
  void SetRange(float min, float max);

  bool Takes(const Gesture& gesture) const override;
  void OnCreated() override { SetSilently(value_); }

  void Fields(auto& v) {
    Control::Fields(v);
    EMBER_VISIT(v, value_);
    v("from", min_);
    v("to", max_);
    v("whole", wholeNumbers);
    EMBER_VISIT(v, fill, handle);
  }

 protected:
  void OnUse(const Gesture& gesture) override;

 private:
  float value_ = 0;
  float min_ = 0;
  float max_ = 1;
};

class Scrollbar : public Control {
 public:
  Handlers<float> changed;
  bool vertical = true;
  Ref<Rect> thumb;

  // 0 at the left or the bottom, 1 at the other end.
  float Value() const { return value_; }
  void Set(float value);
  void SetSilently(float value);
  // As a share of the track.
  void SetThumbLength(float share);

  bool Takes(const Gesture& gesture) const override;
  void OnCreated() override { SetSilently(value_); }

  void Fields(auto& v) {
    Control::Fields(v);
    EMBER_VISIT(v, vertical, thumb, value_, length_);
  }

 protected:
  void OnUse(const Gesture& gesture) override;

 private:
  float value_ = 1;
  float length_ = 0.2f;
  float grip_ = 0;  // where the pointer holds the thumb, as a share of the track
};

}  // namespace ember
