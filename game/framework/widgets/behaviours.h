// Small components that templates put on widgets, and that then run by themselves.
#pragma once

#include <string>

#include "engine/ui/canvas.h"
#include "engine/ui/label.h"

namespace ember {

// Pulses between its own scale and `magnitude` more, on real time.
class UI_AnimateScale : public Component {
 public:
  void OnStart() override { defaultScale = Owner().LocalScale(); }
  void Step() override;

  EMBER_FIELDS(magnitude)

  float magnitude = 0.5f;

 private:
  Vec3 defaultScale{1};
};

// Turns by `magnitude` degrees a frame.
class UI_Animatexuanzhuan : public Component {
 public:
  void OnStart() override { defaultAngles_ = Owner().LocalAngles(); }
  void Step() override;

  EMBER_FIELDS(shunshizhen, magnitude)

  bool shunshizhen = false;  // the angle grows
  float magnitude = 15;

 private:
  Vec3 defaultAngles_{0};
  float value = 0;
};

// Fades from `max` towards `min`, which it would reach in a second, and begins again `frequency` times a second.
class UI_Flashing : public Component {
 public:
  void OnCreated() override { canvasG = Owner().GetOrAdd<FadeGroup>(); }
  void Step() override;

  EMBER_FIELDS(inverse, min, max, frequency)

  bool inverse = false;
  float min = 0;
  float max = 1;
  float frequency = 1;

 private:
  float counter = 0;
  Ref<FadeGroup> canvasG;
};

// Unseen for `delay` real seconds whenever it is shown, then fades in.
class AppearLater : public Component {
 public:
  void OnEnabled() override;
  void Step() override;

  EMBER_FIELDS(delay)

  float delay = 0.5f;

 private:
  double shownAt_ = 0;
};

// Moves and resizes its rectangle at even speeds, in units a second.
class MoveImage : public Component {
 public:
  void Step() override;

  EMBER_FIELDS(onMoving, onScaling, destinationPosition, size, speed, scalingSpeed)

  bool onMoving = false;
  bool onScaling = false;
  Vec3 destinationPosition{0};
  Vec2 size{100};
  float speed = 5;
  float scalingSpeed = 5;
};

// Types the text of its label, a character every `TimeInterval` seconds.
class TextShow : public Component {
 public:
  void OnStart() override;
  void Step() override;
  // Types it again.
  void StartEffect() { isActive = true; }
  void OnFinish();

  EMBER_FIELDS(TimeInterval)

  float TimeInterval = 0.3f;

 private:
  Ref<Label> myText;
  std::u32string words;
  bool isActive = false;
  float timer = 0;
  size_t currentPos = 0;
};

// Day or night by chance, and by another an effect shown or hidden. The light is the picture on its object, which takes
// the colour at that power.
class LightControl : public Component {
 public:
  void OnStart() override;

  EMBER_FIELDS(VfxObj, day, dayPower, night, nightPower)

  Ref<Object> VfxObj;
  Color day, night;
  float dayPower = 1, nightPower = 1;
};

}  // namespace ember
