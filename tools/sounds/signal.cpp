/*
 * Changes stereo signals in place and works out the filters for them. Loudness comes in as
 * decibels and is turned into a factor by GainOf. Scaling uses one gain for both channels, so
 * limiting or fading does not shift the sound sideways.
 */
#include "tools/sounds/signal.h"

#include <algorithm>
#include <complex>

namespace ember {
namespace {

float Height(const StereoSample& sample) { return std::max(std::abs(sample.left), std::abs(sample.right)); }

void Scale(StereoSample& sample, float gain) {
  sample.left *= gain;
  sample.right *= gain;
}

}  // namespace

Biquad Biquad::HighPass(double hz, double q) {
  const double cosine = std::cos(kTurn * hz / kSampleRate);
  const double alpha = std::sin(kTurn * hz / kSampleRate) / (2 * q);
  return {(1 + cosine) / 2, -(1 + cosine), (1 + cosine) / 2, 1 + alpha, -2 * cosine, 1 - alpha};
}

Biquad Biquad::LowShelf(double hz, double decibels) { return Shelf(hz, decibels, 1); }
Biquad Biquad::HighShelf(double hz, double decibels) { return Shelf(hz, decibels, -1); }

// The high shelf is the low one mirrored at a quarter of the sample rate, which only turns signs.
Biquad Biquad::Shelf(double hz, double decibels, double side) {
  // Half the decibels, because the shelf ends up at a * a: for +6 dB, a is about 1.41 and the
  // shelf about 2.
  const double a = GainOf(decibels / 2);
  const double cosine = side * std::cos(kTurn * hz / kSampleRate);
  const double slope = std::sqrt(2 * a) * std::sin(kTurn * hz / kSampleRate);
  const double above = (a + 1) - (a - 1) * cosine;
  const double below = (a + 1) + (a - 1) * cosine;
  return {a * (above + slope), side * 2 * a * ((a - 1) - (a + 1) * cosine), a * (above - slope),
          below + slope,       side * -2 * ((a - 1) + (a + 1) * cosine),    below - slope};
}

double Biquad::PowerGainAt(double hz) const {
  // The negative angle makes `z` a delay of one sample, and std::norm squares the magnitude, so
  // the result is power and not amplitude.
  const std::complex<double> z = std::polar(1.0, -kTurn * hz / kSampleRate);
  return std::norm((b0_ + (b1_ + b2_ * z) * z) / (1.0 + (a1_ + a2_ * z) * z));
}

void Filter(Signal& signal, const Biquad& filter) {
  // Each channel needs its own copy, since a filter remembers its past samples.
  Biquad left = filter;
  Biquad right = filter;
  for (StereoSample& sample : signal) {
    sample = {static_cast<float>(left(sample.left)), static_cast<float>(right(sample.right))};
  }
}

void Amplify(Signal& signal, double decibels) {
  const auto gain = static_cast<float>(GainOf(decibels));
  for (StereoSample& sample : signal) Scale(sample, gain);
}

void MixInto(Signal& sum, const Signal& part, size_t offset) {
  sum.resize(std::max(sum.size(), offset + part.size()));
  for (size_t i = 0; i < part.size(); ++i) {
    sum[offset + i].left += part[i].left;
    sum[offset + i].right += part[i].right;
  }
}

void FadeEnd(Signal& signal, double seconds) {
  const size_t count = std::min(signal.size(), SamplesIn(seconds));
  for (size_t i = 0; i < count; ++i) {
    // Counts from the end, so the very last sample becomes 0; with a count of 4 the factors before
    // it are 0.25, 0.5 and 0.75.
    Scale(signal[signal.size() - 1 - i], static_cast<float>(i) / static_cast<float>(count));
  }
}

void TrimEnd(Signal& signal, double decibels) {
  // Pure silence counts as -200 dB, so the floor stays above zero and a silent signal is cut to
  // nothing.
  const double floor = GainOf(PeakDecibels(signal) - decibels);
  while (!signal.empty() && Height(signal.back()) < floor) signal.pop_back();
  FadeEnd(signal, SecondsOf(signal.size()) / 10);
}

void Limit(Signal& signal, double ceilingDecibels) {
  constexpr float kFallPerSample = 1 / (0.004f * kSampleRate);
  constexpr float kRisePerSample = 1 / (0.15f * kSampleRate);
  const auto ceiling = static_cast<float>(GainOf(ceilingDecibels));
  std::vector<float> gains(signal.size());
  float gain = 1;
  for (size_t i = signal.size(); i-- > 0;) {
    // Running backwards lets the gain drop over about 176 samples (4 ms) ahead of a peak, so it is
    // low enough in time. Below the ceiling the quotient is 1.
    gains[i] = gain = std::min(gain + kFallPerSample, ceiling / std::max(ceiling, Height(signal[i])));
  }
  for (size_t i = 0; i < signal.size(); ++i) {
    // The second pass slows the recovery to 150 ms from 0 to 1 and never exceeds what the first
    // one allowed.
    gain = std::min(gain + kRisePerSample, gains[i]);
    Scale(signal[i], gain);
  }
}

double PeakDecibels(const Signal& signal) {
  float peak = 0;
  for (const StereoSample& sample : signal) peak = std::max(peak, Height(sample));
  return PowerInDecibels(static_cast<double>(peak) * peak);
}

}  // namespace ember
