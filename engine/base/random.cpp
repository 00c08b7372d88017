/*
 * The free functions draw from one shared generator, seeded by the system until SeedRandom
 * replaces it. SeededDraws swaps in another and later puts the old state back, so nested ones must
 * end in reverse order.
 */
#include "engine/base/random.h"

#include <algorithm>
#include <random>
#include <utility>

namespace ember {
namespace {

Dice& Shared() {
  static Dice dice(std::random_device{}());
  return dice;
}

}  // namespace

// SplitMix64. The standard's distributions are left alone, since they differ between libraries.
uint64_t Dice::Next() {
  uint64_t z = state_ += 0x9E3779B97F4A7C15;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
  z = (z ^ z >> 27) * 0x94D049BB133111EB;
  return z ^ z >> 31;
}

int Dice::Int(int least, int bound) {
  if (bound <= least) return least;
  // The span is taken in 64 bits, since it can exceed an int.
  return static_cast<int>(least + static_cast<int64_t>(Next() % static_cast<uint64_t>(int64_t{bound} - least)));
}

float Dice::Float(float least, float most) {
  // The top 24 bits, which a float holds exactly; the largest value gives a share of exactly 1.
  const float share = static_cast<float>(Next() >> 40) / 0xFFFFFF;
  return std::clamp(least + (most - least) * share, std::min(least, most), std::max(least, most));
}

void SeedRandom(uint64_t seed) { Shared() = Dice(seed); }
int RandomInt(int least, int bound) { return Shared().Int(least, bound); }
float RandomFloat(float least, float most) { return Shared().Float(least, most); }

SeededDraws::SeededDraws(uint64_t seed) : before_(std::exchange(Shared(), Dice(seed))) {}
SeededDraws::~SeededDraws() { Shared() = before_; }

}  // namespace ember
