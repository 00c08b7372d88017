// A card that announces something: it grows out of nothing, pulses and vanishes.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/object/object.h"
#include "engine/time/ease.h"

namespace ember {

class Label;
class Tween;

class EventTip : public Component {
 public:
  using Callback = std::function<void()>;

  // All of it takes `seconds`.
  void ShowEventTip(std::string_view title, std::string_view text, float seconds, Callback done = {});
  void ShowTip(std::string_view title, std::string_view text, int pulses, float pulseSeconds, float scale,
               Callback done = {});
  void PlayPulse(Callback done = {});
  void PlayInfinitePulse(std::optional<float> pulseSeconds = {}, std::optional<float> scale = {});
  void HideTip(Callback done = {});
  void ResetScale();
  void KillAllTween();

  void OnCreated() override { ResetScale(); }

  EMBER_FIELDS(EventTtile, EventInfo, SelfRect, animDuration, easeType, pulseDuration, pulseScale, pulseCount,
               pulseEase)

  Ref<Label> EventTtile, EventInfo;
  Ref<Object> SelfRect;
  float animDuration = 10;
  Ease easeType = Ease::OutBack;
  float pulseDuration = 0.5f, pulseScale = 1.1f;
  int pulseCount = 3;
  Ease pulseEase = Ease::InOutSine;

 private:
  // An empty sequence, in place of whatever moves the card.
  Ref<Tween> Begin();
  Ref<Tween> Grow(std::string_view title, std::string_view text, float seconds);
  Ref<Tween> AddPulses(Ref<Tween> sequence, int count, float seconds, float scale) const;
  void VanishAfter(Ref<Tween> sequence, Callback done);
};

}  // namespace ember
