/*
 * Keeps drifting texts as entries that are shaped once, when added, and placed and faded anew from
 * the clock at each painting. ShareOf, the part of the lifetime gone by, drives both drift and
 * fading, and Step removes entries whose share has reached 1. Covering is judged on the screen, so
 * Add tests it only while there is a main camera.
 */
#include "engine/draw/floating_texts.h"

#include <algorithm>

#include "engine/base/immortal.h"
#include "engine/draw/camera.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "engine/time/ease.h"

namespace ember {
namespace {

const RegisterComponent<FloatingTexts> kRegistered("FloatingTexts");

constexpr float kFadingShare = 0.2f;

Color Lightened(Color color, float share) {
  return {glm::mix(color.r, 1.f, share), glm::mix(color.g, 1.f, share), glm::mix(color.b, 1.f, share), color.a};
}

Vec2 OnScreen(const Camera& camera, const FloatingText& text, float share) {
  return Vec2(camera.ToScreen(text.place)) + text.drift * camera.Zoom() * Eased(Ease::OutQuint, share);
}

}  // namespace

Ref<FloatingTexts> FloatingTexts::Main() {
  const Ref<FloatingTexts> last = Immortal<Ref<FloatingTexts>>();
  return last && last->IsRunning() ? last : Ref<FloatingTexts>();
}

void FloatingTexts::OnEnabled() {
  Drawable::OnEnabled();
  Immortal<Ref<FloatingTexts>>() = this;
}

void FloatingTexts::Add(FloatingText text) {
  // A text added at time 10 with age 0.2 counts as born at 9.8.
  const Entry entry{text, Clock::Time() - text.age, ShapeText(text.text, StyleOf(text))};
  if (const Ref<Camera> camera = Camera::Main(); camera && !text.isStacked) {
    const auto covers = [&](const Entry& older, float olderShare, float share) {
      const Vec2 apart = glm::abs(OnScreen(*camera, older, olderShare) - OnScreen(*camera, entry, share));
      // Both texts are centred on their places, so they overlap when closer than half their summed
      // sizes on both axes.
      return glm::all(glm::lessThan(apart, (older.shaped.size + entry.shaped.size) / 2.f));
    };
    // Now, or where both come to rest.
    const auto isCovered = [&](const Entry& older) {
      return covers(older, ShareOf(older), ShareOf(entry)) || covers(older, 1, 1);
    };
    const auto outranks = [&](const Entry& older) { return older.scale > entry.scale && isCovered(older); };
    // Decided before anything is erased, so a text that gives way ends no other. At equal scale
    // the newer one wins.
    if (std::ranges::any_of(entries_, outranks)) return;
    std::erase_if(entries_, isCovered);
  }
  entries_.push_back(entry);
  // The first of several smallest is the oldest. The new text may itself be the one to go.
  if (std::ssize(entries_) > most) entries_.erase(std::ranges::min_element(entries_, {}, &Entry::scale));
}

TextStyle FloatingTexts::StyleOf(const FloatingText& text) const {
  TextStyle own = style;
  own.size *= text.scale;
  own.outline *= text.scale;
  own.color = Lightened(text.color, 0.9f);
  own.color2 = Lightened(text.color, 0.3f);
  return own;
}

float FloatingTexts::ShareOf(const Entry& entry) const {
  return std::min(1.f, static_cast<float>(Clock::Time() - entry.born) / lifetime);
}

void FloatingTexts::Step() {
  std::erase_if(entries_, [&](const Entry& entry) { return ShareOf(entry) >= 1; });
}

void FloatingTexts::Draw(Paint& paint, const Plane& /*plane*/, float alpha) const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  for (const Entry& entry : entries_) {
    const float share = ShareOf(entry);
    // Full until 0.8 of the lifetime; at 0.9 it is (1 - 0.9) / 0.2, half.
    const Brush brush{Color().WithAlpha(alpha * std::min(1.f, (1 - share) / kFadingShare))};
    PaintText(paint, entry.shaped, StyleOf(entry), {OnScreen(*camera, entry, share)}, {Box(), Vec2(0.5f)}, brush);
  }
}

}  // namespace ember
