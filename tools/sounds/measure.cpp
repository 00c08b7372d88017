/*
 * Measures signals in two ways. Loudness comes from ear-weighted power in slices of 10 ms, joined
 * into overlapping blocks. Tone comes from a power spectrum summed over windows; from it and the
 * audible length a print of 24 bands is made, on which sharpness and likeness are judged. The
 * functions share no state, and those that filter work on copies.
 */
#include "tools/sounds/measure.h"

#include <algorithm>
#include <complex>
#include <numeric>
#include <span>

namespace ember {
namespace {

// Must be a power of two, or Fourier does not work.
constexpr size_t kWindow = 4096;
constexpr double kBinHz = static_cast<double>(kSampleRate) / kWindow;
constexpr double kSliceSeconds = 0.01;
constexpr double kBandEdges[] = {20,   100,  200,  300,  400,  510,  630,  770,  920,  1080, 1270,  1480, 1720,
                                 2000, 2320, 2700, 3150, 3700, 4400, 5300, 6400, 7700, 9500, 12000, 15500};

// Ear-weighted power of each slice of 10 ms.
std::vector<double> WeightedSlices(Signal signal) {
  Filter(signal, Biquad::HighShelf(1500, 4));
  Filter(signal, Biquad::HighPass(38, 0.5));
  const size_t slice = SamplesIn(kSliceSeconds);
  // One slice more takes the rest at the end. It also keeps the vector from being empty, which the
  // search for a maximum relies on.
  std::vector<double> powers(signal.size() / slice + 1);
  for (size_t i = 0; i < signal.size(); ++i) {
    powers[i / slice] += signal[i].left * signal[i].left + signal[i].right * signal[i].right;
  }
  for (double& power : powers) power /= static_cast<double>(slice);
  return powers;
}

// Mean power of the `length` slices that begin at each slice.
std::vector<double> BlockPowers(const Signal& signal, size_t length) {
  std::vector<double> powers = WeightedSlices(signal);
  for (size_t i = 0; i < powers.size(); ++i) {
    const auto block = std::span(powers).subspan(i, std::min(length, powers.size() - i));
    // Dividing by the full length counts what is missing at the end as silence. Writing in place
    // is sound, since later blocks begin after `i` and read only slices not yet replaced.
    powers[i] = std::accumulate(block.begin(), block.end(), 0.0) / static_cast<double>(length);
  }
  return powers;
}

double MeanAbove(std::vector<double> powers, double gate) {
  std::erase_if(powers, [gate](double power) { return power <= gate; });
  if (powers.empty()) return 0;
  return std::accumulate(powers.begin(), powers.end(), 0.0) / static_cast<double>(powers.size());
}

double Lufs(double power) { return PowerInDecibels(power) - 0.691; }

void Fourier(std::vector<std::complex<double>>& values) {
  // Puts the values in the order of their mirrored index bits: of eight, 1 (001) changes places
  // with 4 (100). The test `i < mirrored` keeps a pair from being swapped back. The loops below
  // then join halves of 1, 2, 4 and so on.
  for (size_t i = 1, mirrored = 0; i < values.size(); ++i) {
    size_t bit = values.size() / 2;
    for (; mirrored & bit; bit /= 2) mirrored ^= bit;
    mirrored ^= bit;
    if (i < mirrored) std::swap(values[i], values[mirrored]);
  }
  for (size_t half = 1; half < values.size(); half *= 2) {
    for (size_t k = 0; k < half; ++k) {
      const std::complex<double> turn = std::polar(1.0, -kTurn * static_cast<double>(k) / (2.0 * half));
      for (size_t i = k; i < values.size(); i += 2 * half) {
        const std::complex<double> odd = values[i + half] * turn;
        values[i + half] = values[i] - odd;
        values[i] += odd;
      }
    }
  }
}

// Until the level has fallen 30 dB for good.
double HeardSeconds(const Signal& signal) {
  std::vector<double> powers = WeightedSlices(signal);
  // The strongest slice is never below this floor, so the loop ends before the vector is empty.
  // Quiet gaps in the middle still count as heard.
  const double floor = std::ranges::max(powers) / 1000;
  while (powers.back() < floor) powers.pop_back();
  return static_cast<double>(powers.size()) * kSliceSeconds;
}

}  // namespace

double Loudness(const Signal& signal) {
  const std::vector<double> blocks = BlockPowers(signal, 40);
  // The inner mean sets a gate 10 dB below itself. Powers of 1, 1 and 0.01 have a mean of 0.67, so
  // 0.01 falls under the gate of 0.067 and the result is 1.
  return Lufs(MeanAbove(blocks, MeanAbove(blocks, 1e-9) / 10));
}

double LoudestMoment(const Signal& signal) { return Lufs(std::ranges::max(BlockPowers(signal, 10))); }

double SmallSpeakerLoss(const Signal& signal) {
  Signal thin = signal;
  Filter(thin, Biquad::HighPass(250, 0.707));
  return LoudestMoment(signal) - LoudestMoment(thin);
}

// Left and right go through one transform, as the real and the imaginary part. The first window is centred on the
// first sample, so that an attack counts in full.
Spectrum::Spectrum(const Signal& signal) : power_(kWindow / 2) {
  std::vector<double> shape(kWindow);
  for (size_t i = 0; i < kWindow; ++i) shape[i] = std::sin(kTurn / 2 * static_cast<double>(i) / kWindow);
  std::vector<std::complex<double>> values(kWindow);
  // Windows overlap by half. The squares of two half-sine shapes so placed add up to 1, so a
  // sample counts the same wherever it lies.
  for (size_t centre = 0; centre < signal.size() + kWindow / 2; centre += kWindow / 2) {
    for (size_t i = 0; i < kWindow; ++i) {
      const size_t at = centre + i - kWindow / 2;  // Before the beginning this wraps around, far past the end.
      values[i] = at < signal.size() ? std::complex<double>(signal[at].left, signal[at].right) * shape[i] : 0;
    }
    Fourier(values);
    for (size_t bin = 1; bin < power_.size(); ++bin) {
      // A bin and its mirror together hold the power of left plus right, whatever their phase. The
      // sum grows with the length of the signal, so differences between bands tell more than
      // single values.
      power_[bin] += std::norm(values[bin]) + std::norm(values[kWindow - bin]);
    }
  }
}

double Spectrum::DecibelsBetween(double lowHz, double highHz) const {
  const auto at = [&](double hz) { return power_.begin() + std::lround(hz / kBinHz); };
  return PowerInDecibels(std::accumulate(at(lowHz), at(highHz), 0.0));
}

Spectrum Spectrum::Filtered(const Biquad& filter) const {
  Spectrum filtered = *this;
  for (size_t bin = 0; bin < power_.size(); ++bin) filtered.power_[bin] *= filter.PowerGainAt(bin * kBinHz);
  return filtered;
}

// A band masks its neighbours, far more upwards than downwards: what lies below that slope is not heard.
SoundPrint PrintOf(const Signal& signal) {
  constexpr double kUpwardSlope = 10, kDownwardSlope = 25, kFloor = -60;
  const Spectrum spectrum(signal);
  SoundPrint print{.seconds = HeardSeconds(signal)};
  auto& bands = print.bands;
  for (size_t i = 0; i < bands.size(); ++i) bands[i] = spectrum.DecibelsBetween(kBandEdges[i], kBandEdges[i + 1]);
  // Running upwards lets the mask carry on: a band at 0 dB lifts the next to at least -10 and the
  // one after to -20. The pass below does the same downwards in steps of 25.
  for (size_t i = 1; i < bands.size(); ++i) bands[i] = std::max(bands[i], bands[i - 1] - kUpwardSlope);
  for (size_t i = bands.size() - 1; i > 0; --i) bands[i - 1] = std::max(bands[i - 1], bands[i] - kDownwardSlope);
  const double strongest = std::ranges::max(bands);
  for (double& band : bands) band = std::max(band - strongest, kFloor);
  return print;
}

double Sharpness(const SoundPrint& print) {
  double weighted = 0;
  double total = 0;
  for (size_t i = 0; i < print.bands.size(); ++i) {
    const double bark = static_cast<double>(i) + 0.5;
    // The second term brings a band at the floor of -60 dB to exactly 0, so it adds nothing.
    const double loudness = std::pow(10, 0.023 * print.bands[i]) - std::pow(10, 0.023 * -60);
    weighted += loudness * bark * std::max(1.0, 0.066 * std::exp(0.171 * bark));
    total += loudness;
  }
  return 0.11 * weighted / total;
}

// Bands that are faint in both sounds tell nobody apart and are left out.
double SpectralDistance(const SoundPrint& a, const SoundPrint& b) {
  constexpr double kFaint = -30;
  double sum = 0;
  int count = 0;
  for (size_t i = 0; i < a.bands.size(); ++i) {
    if (std::max(a.bands[i], b.bands[i]) <= kFaint) continue;
    // Levels under -30 dB count as -30: against -10, a band at -50 differs by 20, not 40. In
    // prints from PrintOf the strongest band is at 0 dB, so `count` is at least 1.
    sum += std::pow(std::max(a.bands[i], kFaint) - std::max(b.bands[i], kFaint), 2);
    ++count;
  }
  return std::sqrt(sum / count);
}

// The bounds are what the variations of one effect differ by.
bool Confusable(const SoundPrint& a, const SoundPrint& b) {
  // Both must hold: however alike in spectrum, sounds of 1 s and 1.3 s are told apart by length,
  // while 1 s and 1.2 s are not.
  return SpectralDistance(a, b) < 5 && std::max(a.seconds, b.seconds) < 1.25 * std::min(a.seconds, b.seconds);
}

}  // namespace ember
