/*
 * Maps a share of time to a share of the way. Eased settles both ends itself, and the formulas see
 * only what lies between. An Out curve is its In curve turned round: 1 - f(1 - t).
 */
#include "engine/time/ease.h"

#include <cmath>
#include <numbers>

namespace ember {
namespace {

float InBack(float t) {
  constexpr float kOvershoot = 1.70158f;
  // Dips below 0 before it rises: t = 0.3 gives about -0.08.
  return t * t * ((kOvershoot + 1) * t - kOvershoot);
}

// A fall and three ever lower hops, all arcs of one parabola.
float OutBounce(float t) {
  // Each arc ends at height 1, where the next begins. For t = 0.5, x is 1.375, which falls in the
  // second arc and gives 0.125² + 0.75 = 0.765625.
  constexpr struct {
    float end, peak, height;
  } kArcs[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
  const float x = t * 2.75f;
  for (const auto& arc : kArcs) {
    if (x < arc.end) return (x - arc.peak) * (x - arc.peak) + arc.height;
  }
  return 1;
}

}  // namespace

float Eased(Ease ease, float t) {
  if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
  const float rest = 1 - t;
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return 1 - rest * rest;
    // Both halves give 0.5 at the middle, so there is no jump.
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
    case Ease::OutCubic: return 1 - rest * rest * rest;
    case Ease::OutQuint: return 1 - rest * rest * rest * rest * rest;
    case Ease::InOutSine: return (1 - std::cos(std::numbers::pi_v<float> * t)) / 2;
    case Ease::OutBack: return 1 - InBack(rest);
    case Ease::InBack: return InBack(t);
    case Ease::OutBounce: return OutBounce(t);
  }
  return t;
}

}  // namespace ember
