// Effects as texts (docs/sounds.md has the form), and the small synthesiser that plays them.
// An effect is a few layers; a layer is one kind of source, struck once, at several pitches in turn, or scattered.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/sounds/signal.h"
#include "tools/sounds/word_line.h"

namespace ember {

enum class Timbre { Sine, Fm, Pluck, BandNoise, LowNoise, Wood, Bar, Bell, Glass, Blade, Skin };

struct EffectLayer {
  Timbre timbre = Timbre::Sine;
  Sweep hz;
  Sweep index{2, 2};             // Depth of frequency modulation.
  double ratio = 1;              // Of the modulating to the heard frequency.
  std::vector<double> steps{0};  // Semitones, one strike each.
  double every = 0;              // Seconds between the steps.
  double at = 0;
  double length = 0.2;  // Seconds until it has fallen by 60 dB.
  double attack = 0.001;
  double volume = 0;  // Decibels.
  double q = 1.2;
  double drive = 0;
  double flutter = 0;  // Hertz at which the level trembles.
  double times = 1;    // Strikes scattered `over` so many seconds, and by `spread` semitones up and down.
  double over = 0;
  double spread = 0;
};

struct Effect {
  std::string name;
  int line = 0;
  std::string text;  // Its own words, by which the maker sees whether it has changed.
  double room = 0;
  double level = 0;  // Decibels against the common level of effects.
  double duck = 0;   // 1: music steps back while it plays.
  std::vector<EffectLayer> layers;
};

// A broken effect is left out and its fault is added to `faults`.
std::vector<Effect> ReadEffects(std::string_view text, std::vector<TextFault>& faults);

// Each variation is a little off in pitch, length and the balance of layers and partials, and always the same.
Signal Synthesise(const Effect& effect, int variation);

}  // namespace ember
