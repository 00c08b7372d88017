// What stands in for an ear: loudness, spectrum, sharpness, and how alike two sounds are.
#pragma once

#include <array>
#include <vector>

#include "tools/sounds/signal.h"

namespace ember {

// Loudness of the whole in LUFS, pauses left out.
double Loudness(const Signal& signal);
// Loudness of the loudest 100 ms, on the same scale.
double LoudestMoment(const Signal& signal);
// Decibels of loudness lost on a speaker that gives nothing below 250 Hz.
double SmallSpeakerLoss(const Signal& signal);

// Power over frequency, of the whole signal.
class Spectrum {
 public:
  explicit Spectrum(const Signal& signal);
  double DecibelsBetween(double lowHz, double highHz) const;
  Spectrum Filtered(const Biquad& filter) const;

 private:
  std::vector<double> power_;
};

// What a listener keeps of a short sound: its level in each of the ear's bands, the strongest at 0 dB, and how long
// it is heard.
struct SoundPrint {
  std::array<double, 24> bands{};
  double seconds = 0;
};

SoundPrint PrintOf(const Signal& signal);
// In acum: a narrow noise at 1 kHz has 1.
double Sharpness(const SoundPrint& print);
// Mean difference of the bands, in decibels.
double SpectralDistance(const SoundPrint& a, const SoundPrint& b);
bool Confusable(const SoundPrint& a, const SoundPrint& b);

}  // namespace ember
