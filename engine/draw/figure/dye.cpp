/*
 * Recolours a drawn page while keeping its light and shade. WriteLevel lets the drawn page fill
 * the pixels, has TraceFor measure how much of them is of the main colour, then dyes them in
 * place. Pixels like the main colour take the whole dye, the others only a trace.
 */
#include "engine/draw/figure/dye.h"

#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<Dye> kRegistered("Dye");

constexpr float kLeastTrace = 0.12f, kMostTrace = 0.35f;
constexpr float kMuchMain = 0.1f;  // of a page
constexpr float kPale = 0.6f;
constexpr float kDarkest = 0.08f;  // below that light a pixel's tone is chance

Vec3 ColorOf(uint32_t pixel) { return Vec3(pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255) / 255.f; }
bool IsClear(uint32_t pixel) { return pixel >> 24 == 0; }

float LightOf(Vec3 color) { return glm::dot(color, {0.3f, 0.59f, 0.11f}); }
// A colour without its light: the same for a cloth and its folds.
Vec3 ToneOf(Vec3 color) { return color / std::max(LightOf(color), kDarkest) - 1.f; }

}  // namespace

// A strong main colour allows more deviation: grey has tone 0 and tolerance 0.05, pure red a tone
// of length 2.73 and tolerance 0.73.
DyedPage::DyedPage(const Page& drawn, Color main, Color dye)
    : drawn_(drawn),
      tone_(ToneOf({main.r, main.g, main.b})),
      light_(LightOf({main.r, main.g, main.b})),
      tolerance_(0.05f + 0.25f * glm::length(tone_)),
      // What is pale stays so.
      dye_(glm::mix(Vec3(dye.r, dye.g, dye.b), Vec3(1), std::max(light_ - kPale, 0.f))) {}

void DyedPage::WriteLevel(int level, std::span<uint32_t> into) const {
  drawn_.WriteLevel(level, into);
  const float trace = TraceFor(into);
  for (uint32_t& pixel : into) {
    if (IsClear(pixel)) continue;
    // Adding a half rounds to the nearest, as the conversion to integers cuts off.
    const glm::uvec3 dyed = Dyed(ColorOf(pixel), trace) * 255.f + 0.5f;
    pixel = (pixel & 0xff000000) | dyed.r << 16 | dyed.g << 8 | dyed.b;
  }
}

float DyedPage::Likeness(Vec3 color) const {
  // Gives 1 up to the tolerance and falls smoothly to 0 at twice that.
  return 1 - glm::smoothstep(tolerance_, 2 * tolerance_, glm::distance(ToneOf(color), tone_));
}

float DyedPage::TraceFor(std::span<const uint32_t> pixels) const {
  constexpr size_t kEvery = 16;
  // Starting at 1 avoids dividing by zero when no pixel counts.
  float main = 0, all = 1;
  for (size_t i = 0; i < pixels.size(); i += kEvery) {
    if (IsClear(pixels[i]) || LightOf(ColorOf(pixels[i])) < 2 * kDarkest) continue;  // or an outline
    main += Likeness(ColorOf(pixels[i]));
    ++all;
  }
  // The less main colour there is, the stronger the trace: a share of 0.05 gives 0.235, and from
  // 0.1 up it stays 0.12.
  return glm::mix(kMostTrace, kLeastTrace, std::min(main / all / kMuchMain, 1.f));
}

Vec3 DyedPage::Dyed(Vec3 color, float trace) const {
  const float light = LightOf(color);
  // Shadows darken the dye and highlights move it towards white: with a main light of 0.5, a pixel
  // of 0.25 gets half the dye's brightness.
  const Vec3 dyed = light < light_ ? dye_ * (light / light_) : glm::mix(dye_, Vec3(1), light - light_);
  return glm::mix(color, dyed, glm::mix(trace, 1.f, Likeness(color)));
}

}  // namespace ember
