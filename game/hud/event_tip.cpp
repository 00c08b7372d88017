/*
 * Plays the card's motions as tween sequences on SelfRect. They start in Begin, which stops the
 * running motion and switches the card on; Grow and AddPulses append to the sequence, and
 * VanishAfter hides the card at its end and then calls back. The endless pulse has no such end and
 * lasts until another motion or a reset stops it.
 */
#include "game/hud/event_tip.h"

#include "engine/object/types.h"
#include "engine/ui/label.h"

namespace ember {
namespace {

const RegisterComponent<EventTip> kRegistered("EventTip");

}  // namespace

void EventTip::ShowEventTip(std::string_view title, std::string_view text, float seconds, Callback done) {
  LogMessage("showEventTip");
  // The pulses are taken out of the total: with the defaults, 5 seconds leave 3.5 for growing.
  const Ref<Tween> growth = Grow(title, text, seconds - pulseDuration * pulseCount);
  VanishAfter(AddPulses(growth, pulseCount, pulseDuration, pulseScale), std::move(done));
}

void EventTip::ShowTip(std::string_view title, std::string_view text, int pulses, float pulseSeconds, float scale,
                       Callback done) {
  VanishAfter(AddPulses(Grow(title, text, animDuration), pulses, pulseSeconds, scale), std::move(done));
}

void EventTip::PlayPulse(Callback done) {
  // Without pulses the card is left as it is and the caller is answered at once.
  if (pulseCount <= 0) return done ? done() : void();
  VanishAfter(AddPulses(Begin(), pulseCount, pulseDuration, pulseScale), std::move(done));
}

void EventTip::PlayInfinitePulse(std::optional<float> pulseSeconds, std::optional<float> scale) {
  AddPulses(Begin(), 1, pulseSeconds.value_or(pulseDuration), scale.value_or(pulseScale))->SetLoops(kEndless);
}

void EventTip::HideTip(Callback done) {
  VanishAfter(Begin()->Append(ScaleTo(SelfRect, Vec3(0), animDuration)->SetEase(Ease::InBack)), std::move(done));
}

void EventTip::ResetScale() {
  KillAllTween();
  SelfRect->SetLocalScale(Vec3(0));
  SelfRect->SetActive(false);
}

void EventTip::KillAllTween() { KillTweensOf(*SelfRect); }

Ref<Tween> EventTip::Begin() {
  KillAllTween();
  SelfRect->SetActive(true);
  return Sequence(SelfRect);
}

Ref<Tween> EventTip::Grow(std::string_view title, std::string_view text, float seconds) {
  EventTtile->SetText(std::string(title));
  EventInfo->SetText(std::string(text));
  // Growth has to start from scale 0, whatever the last motion left.
  ResetScale();
  return Begin()->Append(ScaleTo(SelfRect, Vec3(1), std::max(seconds, 0.f))->SetEase(easeType));
}

Ref<Tween> EventTip::AddPulses(Ref<Tween> sequence, int count, float seconds, float scale) const {
  for (int pulse = 0; pulse < count; ++pulse) {
    // Half the time goes up and half back to 1, so pulses can follow each other or loop without a
    // jump.
    for (const float to : {scale, 1.f}) sequence->Append(ScaleTo(SelfRect, Vec3(to), seconds / 2)->SetEase(pulseEase));
  }
  return sequence;
}

void EventTip::VanishAfter(Ref<Tween> sequence, Callback done) {
  sequence->OnComplete([this, done = std::move(done)] {
    // Reset before the callback, so that a callback which shows this card again is not undone.
    ResetScale();
    if (done) done();
  });
}

}  // namespace ember
