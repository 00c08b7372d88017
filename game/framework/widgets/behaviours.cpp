/*
 * Each component keeps its own small state and writes the result straight to its widget, mostly
 * once a frame in Step. Starting values are taken in OnStart, so that effects are computed from
 * them and do not pile up.
 */
#include "game/framework/widgets/behaviours.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<UI_AnimateScale> kScale("UI_AnimateScale");
const RegisterComponent<UI_Animatexuanzhuan> kSpin("UI_Animatexuanzhuan");
const RegisterComponent<UI_Flashing> kFlashing("UI_Flashing");
const RegisterComponent<AppearLater> kAppear("AppearLater");
const RegisterComponent<MoveImage> kMove("MoveImage");
const RegisterComponent<TextShow> kTyping("TextShow");
const RegisterComponent<LightControl> kLight("LightControl");

constexpr double kFadeInSeconds = 0.2;
constexpr float kFastestTyping = 0.1f;

bool Toss() {
  // Seeded once, at the first toss; later ones draw on from the same dice.
  static Dice dice(Clock::LocalTicks());
  return dice.Int(0, 10) < 5;
}

}  // namespace

void UI_AnimateScale::Step() {
  // The sine is brought into 0 to 1, with a pulse about every 0.63 seconds.
  const auto swing = static_cast<float>(std::sin(10 * Clock::RealTime()) * 0.5 + 0.5);
  Owner().SetLocalScale(defaultScale + magnitude * swing);
}

void UI_Animatexuanzhuan::Step() {
  if (std::abs(value) > 360) value = 0;
  value += shunshizhen ? magnitude : -magnitude;
  Owner().SetLocalAngles(defaultAngles_ + Vec3(0, 0, value));
}

void UI_Flashing::Step() {
  // At a frequency of 2 the counter wraps at 0.5, so the fade gets only halfway; at 0.5 it is
  // complete after one second and holds for another.
  counter = std::fmod(counter + Clock::Delta(), 1 / frequency);
  const float share = std::clamp(counter, 0.f, 1.f);
  canvasG->alpha = inverse ? std::lerp(min, max, share) : std::lerp(max, min, share);
}

void AppearLater::OnEnabled() {
  shownAt_ = Clock::RealTime();
  // Sets the alpha at once, so that the old one does not show until the next step.
  Step();
}

void AppearLater::Step() {
  const double share = (Clock::RealTime() - shownAt_ - delay) / kFadeInSeconds;
  Owner().GetOrAdd<FadeGroup>()->alpha = static_cast<float>(std::clamp(share, 0.0, 1.0));
}

void MoveImage::Step() {
  Rect& rect = *Owner().Get<Rect>();
  if (onMoving) {
    rect.SetAnchoredPosition(
        MoveTowards(Vec3(rect.AnchoredPosition(), 0), destinationPosition, speed * Clock::Delta()));
  }
  if (onScaling) rect.SetSize(MoveTowards(Vec3(rect.Size(), 0), Vec3(size, 0), scalingSpeed * Clock::Delta()));
}

void TextShow::OnStart() {
  TimeInterval = std::max(TimeInterval, kFastestTyping);
  myText = Owner().Get<Label>();
  // Decoded, so that substr cuts between characters and not inside the bytes of one.
  words = Decode(myText->Text());
  myText->SetText("");
  isActive = true;
}

void TextShow::Step() {
  if (!isActive) return;
  timer += Clock::Delta();
  if (timer >= TimeInterval) {
    // Starting from 0 again means at most one character a frame, however long the frame was.
    timer = 0;
    myText->SetText(Encode(words.substr(0, ++currentPos)));
  }
  if (currentPos >= words.size()) OnFinish();
}

void TextShow::OnFinish() {
  isActive = false;
  timer = 0;
  // Back at the beginning, so that StartEffect types the whole text again.
  currentPos = 0;
  if (myText) myText->SetText(Encode(words));
}

void LightControl::OnStart() {
  if (VfxObj) VfxObj->SetActive(Toss());
  const bool isDay = Toss();
  const float power = isDay ? dayPower : nightPower;
  if (const Ref<Drawable> light = Owner().Get<Drawable>())
    light->color = (isDay ? day : night) * Color{power, power, power, 1};
}

}  // namespace ember
