// Sound as the maker holds it: stereo floats at one rate, and the filters that shape it.
#pragma once

#include <cmath>
#include <cstddef>
#include <numbers>
#include <vector>

namespace ember {

constexpr int kSampleRate = 44100;
constexpr double kTurn = 2 * std::numbers::pi;

struct StereoSample {
  float left = 0;
  float right = 0;
};
using Signal = std::vector<StereoSample>;

inline size_t SamplesIn(double seconds) { return static_cast<size_t>(std::llround(seconds * kSampleRate)); }
inline double SecondsOf(size_t samples) { return static_cast<double>(samples) / kSampleRate; }
inline double GainOf(double decibels) { return std::pow(10, decibels / 20); }
inline double PowerInDecibels(double power) { return 10 * std::log10(power + 1e-20); }

// A filter of second order for one channel.
class Biquad {
 public:
  static Biquad HighPass(double hz, double q);
  static Biquad LowShelf(double hz, double decibels);
  static Biquad HighShelf(double hz, double decibels);

  double operator()(double in) {
    const double out = b0_ * in + z1_;
    z1_ = b1_ * in - a1_ * out + z2_ + 1e-20;  // The tiny sum keeps silence out of the slow subnormal numbers.
    z2_ = b2_ * in - a2_ * out;
    return out;
  }
  double PowerGainAt(double hz) const;

 private:
  Biquad(double b0, double b1, double b2, double a0, double a1, double a2)
      : b0_(b0 / a0), b1_(b1 / a0), b2_(b2 / a0), a1_(a1 / a0), a2_(a2 / a0) {}
  static Biquad Shelf(double hz, double decibels, double side);

  double b0_, b1_, b2_, a1_, a2_;
  double z1_ = 0, z2_ = 0;
};

void Filter(Signal& signal, const Biquad& filter);
void Amplify(Signal& signal, double decibels);
// Adds `part` from sample `offset` on; `sum` grows as needed.
void MixInto(Signal& sum, const Signal& part, size_t offset = 0);
void FadeEnd(Signal& signal, double seconds);
// Cuts off the end from where it stays so many decibels below the peak.
void TrimEnd(Signal& signal, double decibels);
// Lowers the gain smoothly around each peak above the ceiling.
void Limit(Signal& signal, double ceilingDecibels);
double PeakDecibels(const Signal& signal);

}  // namespace ember
