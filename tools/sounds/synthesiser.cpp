// Every strike is a bare wave under one envelope. Struck bodies do most of the work: a few partials, each dying at
// its own pace. A small room of echoes makes the stereo.
#include <algorithm>

#include "engine/base/hash.h"
#include "engine/base/random.h"
#include "tools/sounds/effect.h"

namespace ember {
namespace {

using Wave = std::vector<double>;

constexpr double kHighestHz = 16000;
// The natural logarithm of 0.001, so its exponential is a factor of 1/1000.
constexpr double kFallBy60Decibels = -6.9078;

struct Partial {
  double ratio;
  double decibels;
  double life;  // Share of the layer's length.
};

std::vector<Partial> PartialsOf(Timbre timbre) {
  switch (timbre) {
    case Timbre::Wood: return {{1, 0, 1}, {1.83, -6, 0.6}, {2.71, -7, 0.45}, {4.2, -13, 0.3}};
    case Timbre::Bar: return {{1, 0, 1}, {2.76, -7, 0.4}, {5.4, -16, 0.15}};
    case Timbre::Bell:
      return {{0.5, -14, 1},   {1, 0, 1},     {1.004, -8, 0.9}, {2, -6, 0.6},
              {2.4, -13, 0.4}, {3, -12, 0.3}, {4.2, -17, 0.2}};
    case Timbre::Glass: return {{1, 0, 1}, {2.32, -10, 0.5}, {4.25, -18, 0.25}};
    case Timbre::Blade:
      return {{1, -2, 1}, {1.47, 0, 0.9}, {2.09, -2, 0.7}, {2.56, -5, 0.6}, {3.39, -6, 0.45}, {4.53, -11, 0.3}};
    case Timbre::Skin:
      return {{1, 0, 1}, {1.59, -4, 0.6}, {2.14, -6, 0.45}, {2.65, -8, 0.35}, {3.6, -11, 0.25}, {5.1, -14, 0.15}};
    case Timbre::Pluck:
      return {{1, 0, 1},        {2, -3, 0.75},     {3, -6, 0.55},    {4.01, -11, 0.4},
              {5.02, -13, 0.3}, {6.03, -15, 0.22}, {8.06, -19, 0.15}};
    default: return {{1, 0, 1}};
  }
}

double ShareOf(size_t sample, const Wave& wave) { return static_cast<double>(sample) / wave.size(); }

// Most of a sweep is over in the first half, while the strike is still loud.
double HzAt(const EffectLayer& layer, double share) {
  // From 400 to 100 Hz, share 0.5 has covered 0.875 of the two octaves and stands at about 119 Hz.
  // Both ends must be above zero.
  return layer.hz.from * std::pow(layer.hz.to / layer.hz.from, 1 - std::pow(1 - share, 3));
}

void AddPartials(Wave& wave, const EffectLayer& layer, Dice& dice) {
  const double depth = layer.timbre == Timbre::Fm ? 1 : 0;
  for (const Partial& partial : PartialsOf(layer.timbre)) {
    // Judged by the higher end of the sweep, so that no partial climbs past half the sample rate
    // and folds back.
    if (partial.ratio * std::max(layer.hz.from, layer.hz.to) > kHighestHz) continue;
    double gain = GainOf(partial.decibels + (partial.ratio == 1 ? 0 : dice.Float(-5, 5)));
    // Shape already takes the layer down by 60 dB over its length, so this adds only the rest:
    // nothing for a life of 1, another 60 dB for 0.5, which thus reaches -60 dB about halfway.
    const double fall = std::exp(kFallBy60Decibels * (1 / partial.life - 1) / wave.size());
    double phase = 0;
    for (size_t i = 0; i < wave.size(); ++i, gain *= fall) {
      const double share = ShareOf(i, wave);
      // Adding up the phase keeps the wave unbroken while the frequency moves.
      phase += kTurn * partial.ratio * HzAt(layer, share) / kSampleRate;
      wave[i] += gain * std::sin(phase + depth * layer.index.At(share) * std::sin(phase * layer.ratio));
    }
  }
}

// White noise through a state variable filter, which stays stable while it sweeps. A band also passes a low-pass
// above it: its wide upper skirt would hiss.
void AddNoise(Wave& wave, const EffectLayer& layer, Dice& dice) {
  double bandState = 0, lowState = 0, softened = 0;
  for (size_t i = 0; i < wave.size(); ++i) {
    // The cap keeps the tangent away from half the sample rate, where it grows without bound.
    const double g = std::tan(kTurn / 2 * std::min(HzAt(layer, ShareOf(i, wave)), kHighestHz) / kSampleRate);
    const double band = (bandState + g * (dice.Float(-1, 1) - lowState)) / (1 + g * (g + 1 / layer.q));
    const double low = lowState + g * band;
    bandState = 2 * band - bandState;
    lowState = 2 * low - lowState;
    softened += std::min(1.0, 3 * g) * (band - softened);
    // The noise that passes gains power with both frequency and q, so the division keeps the
    // loudness about even through a sweep.
    wave[i] = (layer.timbre == Timbre::LowNoise ? low : softened) / std::sqrt(g * layer.q);
  }
}

void Shape(Wave& wave, const EffectLayer& layer) {
  for (size_t i = 0; i < wave.size(); ++i) {
    const double time = SecondsOf(i);
    // With an attack of 0 the first branch is never taken, so nothing is divided by zero.
    const double envelope = time < layer.attack ? std::pow(time / layer.attack, 2)
                                                : std::exp(kFallBy60Decibels * (time - layer.attack) / layer.length);
    // Swings between 0.2 and 1; a flutter of 0 leaves the wave as it is.
    wave[i] *= envelope * (0.6 + 0.4 * std::cos(kTurn * layer.flutter * time));
    // Comes after the envelope, so the distortion fades with the sound. The division keeps an
    // input of 1 at 1.
    if (layer.drive > 0) wave[i] = std::tanh(wave[i] * layer.drive) / std::tanh(layer.drive);
  }
}

void Strike(Wave& sum, EffectLayer layer, double semitones, double start, double decibels, Dice& dice) {
  const double pitch = std::exp2(semitones / 12);
  layer.hz = {layer.hz.from * pitch, layer.hz.to * pitch};
  Wave wave(SamplesIn(layer.attack + layer.length));
  const bool noisy = layer.timbre == Timbre::BandNoise || layer.timbre == Timbre::LowNoise;
  (noisy ? AddNoise : AddPartials)(wave, layer, dice);
  Shape(wave, layer);
  // Chance can move the start of an early layer to just before zero.
  const size_t offset = SamplesIn(std::max(0.0, start));
  const double gain = GainOf(decibels);
  sum.resize(std::max(sum.size(), offset + wave.size()));
  for (size_t i = 0; i < wave.size(); ++i) sum[offset + i] += wave[i] * gain;
}

void AddLayer(Wave& sum, const EffectLayer& layer, double semitones, Dice& dice) {
  const double decibels = layer.volume + dice.Float(-1.5, 1.5);
  double start = layer.at + dice.Float(-0.004, 0.004);
  for (double step : layer.steps) {
    for (int grain = 0; grain < layer.times; ++grain) {
      // The first grain is on time. Of 4 grains the third lands at 0.5, give or take 0.0875, and
      // at 0.5 it is struck 3.5 dB softer.
      const double late = (grain + (grain > 0 ? dice.Float(-0.35, 0.35) : 0)) / layer.times;
      const double pitch = semitones + step + dice.Float(-layer.spread, layer.spread);
      Strike(sum, layer, pitch, start + late * layer.over, decibels - 7 * late, dice);
    }
    start += layer.every;
  }
}

// Damped echoes side by side, then smeared. `side` makes the left and the right room differ.
Wave Reverberate(const Wave& dry, double seconds, size_t side) {
  Wave wet(dry.size());
  for (size_t delay : {1013 + side, 1153 + side, 1297 + side, 1409 + side, 1531 + side, 1667 + side}) {
    // Makes the echoes lose 60 dB in `seconds`: a delay of 1013 samples is 23 ms, which for 2.3 s
    // gives about 0.93 a pass.
    const double feedback = std::exp(kFallBy60Decibels * SecondsOf(delay) / seconds);
    Wave echo(dry.size());
    for (size_t i = delay; i < dry.size(); ++i) {
      // The weights add up to 1, so the loop gain stays below 1 and the echoes die out. The share
      // of the previous sample dulls them a little more with each pass.
      echo[i] = 0.65 * (dry[i - delay] + feedback * echo[i - delay]) + 0.35 * echo[i - 1];
      wet[i] += echo[i] / 3;
    }
  }
  for (size_t delay : {541 + side, 337 + side, 127 + side}) {
    // A copy, since the loop overwrites `wet` while it still needs the old values.
    const Wave in = wet;
    for (size_t i = delay; i < wet.size(); ++i) wet[i] = in[i - delay] + 0.6 * (wet[i - delay] - in[i]);
  }
  return wet;
}

Signal PlaceInRoom(Wave dry, double room) {
  const double seconds = 0.2 + 3.5 * room;
  // Reverberate keeps the length it is given, so the silence that holds the tail has to be added
  // first.
  dry.resize(dry.size() + SamplesIn(seconds));
  // The dry sound is the same on both sides; only the echoes differ, by 26 samples a delay, so a
  // room of 0 stays in the middle.
  const Wave left = Reverberate(dry, seconds, 0);
  const Wave right = Reverberate(dry, seconds, 26);
  Signal signal(dry.size());
  for (size_t i = 0; i < dry.size(); ++i) {
    signal[i] = {static_cast<float>(dry[i] + room * left[i]), static_cast<float>(dry[i] + room * right[i])};
  }
  return signal;
}

}  // namespace

Signal Synthesise(const Effect& effect, int variation) {
  constexpr double kSemitonesOff[] = {0, 0.7, -0.7};
  // Layers and strikes draw from this one sequence in turn, so an added or moved draw changes what
  // comes after it.
  Dice dice(Hash(effect.name) + variation);
  // Melodies would sound out of tune with the music, so they keep nearly their pitch.
  const bool melodic =
      std::ranges::any_of(effect.layers, [](const EffectLayer& layer) { return layer.steps.size() > 2; });
  // A melody's variation 1 is just 0.7 * 0.2 = 0.14 semitones higher.
  const double semitones = kSemitonesOff[variation % 3] * (melodic ? 0.2 : 1);
  // Variation 0 keeps the written lengths and draws no number here.
  const double stretch = variation == 0 ? 1 : 1 + dice.Float(-0.1, 0.1);
  Wave sum;
  for (EffectLayer layer : effect.layers) {
    layer.length *= stretch;
    AddLayer(sum, layer, semitones, dice);
  }
  return PlaceInRoom(std::move(sum), effect.room);
}

}  // namespace ember
