/*
 * Renders a tune, one section or an effect to samples, brings them to a set loudness and measures
 * the result. The gain comes after filtering, trimming and loop closing, which change the
 * loudness; the limiter follows the gain, which can lift peaks over the ceiling. Values out of
 * bounds become entries in `flaws` and do not stop the work. Pieces are levelled by their overall
 * loudness, motifs and effects by their loudest moment.
 */
#include "tools/sounds/clip.h"

#include <fmt/format.h>

#include <algorithm>

#include "tools/sounds/measure.h"
#include "tools/sounds/orchestra.h"

namespace ember {
namespace {

constexpr double kMusicLoudness = -18;
constexpr double kEffectLoudness = -15;
constexpr double kCeiling = -1.5;  // Half a decibel is left for what the encoder adds.
constexpr double kLowAgainstMiddle = -3;
constexpr double kHighAgainstMiddle = -13;
constexpr double kStrongestShelf = 12;
constexpr double kShortestLoop = 60;
constexpr int kVariations = 3;

struct Bound {
  std::string_view what;
  double low;
  double high;
};

void Check(RenderedClip& clip, int line, double value, const Bound& bound) {
  // A NaN fails both comparisons and so becomes a flaw. The message rounds to one decimal: -18.54
  // fails a low bound of -18.5 and yet reads "-18.5".
  if (value >= bound.low && value <= bound.high) return;
  clip.flaws.push_back({line, fmt::format("{} is {:.1f}, not {} to {}", bound.what, value, bound.low, bound.high)});
}

double LowOf(const Spectrum& spectrum) {
  return spectrum.DecibelsBetween(30, 120) - spectrum.DecibelsBetween(250, 2000);
}

double HighOf(const Spectrum& spectrum) {
  return spectrum.DecibelsBetween(3000, 9000) - spectrum.DecibelsBetween(250, 2000);
}

// Two shelves give all pieces one tone. Each also moves the middle a little, so they are found step by step.
void BalanceTone(Signal& signal) {
  const Spectrum raw(signal);
  double low = 0;
  double high = 0;
  for (int step = 0; step < 12; ++step) {
    const Spectrum shaped = raw.Filtered(Biquad::LowShelf(120, low)).Filtered(Biquad::HighShelf(2500, high));
    // The raw spectrum is filtered anew in each step, so the gains are totals, and what is still
    // missing is added to them: from a gain of 0, with lows 7 dB under the middle, the next is 0 -
    // 3 + 7 = 4 dB. At the clamp a piece stays off target.
    low = std::clamp(low + kLowAgainstMiddle - LowOf(shaped), -kStrongestShelf, kStrongestShelf);
    high = std::clamp(high + kHighAgainstMiddle - HighOf(shaped), -kStrongestShelf, kStrongestShelf);
  }
  Filter(signal, Biquad::LowShelf(120, low));
  Filter(signal, Biquad::HighShelf(2500, high));
}

// Returns a copy, so it can be mixed back into the same signal. The caller must keep `start` plus
// the length within the signal.
Signal Slice(const Signal& signal, size_t start, double seconds) {
  const auto first = signal.begin() + static_cast<ptrdiff_t>(start);
  return {first, first + static_cast<ptrdiff_t>(SamplesIn(seconds))};
}

// Lays the beginning over the ringing end. Both ends of the loop then hold the same samples, and a little more
// follows: a player ignores loop tags that reach past the file.
void CloseLoop(RenderedClip& clip, int line) {
  Signal& signal = clip.variations[0];
  // Measured before the fade below, which would hide an end that still rings.
  const double stillRinging = LoudestMoment(Slice(signal, signal.size() - SamplesIn(0.5), 0.5)) - Loudness(signal);
  Check(clip, line, std::max(stillRinging, -99.0), {"what still rings at the loop's seam (dB)", -99, -25});
  Check(clip, line, SecondsOf(clip.loopSamples), {"the loop's length (s)", kShortestLoop, 600});
  FadeEnd(signal, 0.5);
  MixInto(signal, Slice(signal, 0, kLoopStartSeconds), clip.loopSamples);
  // In a loop of 90 s rendered to 95 s, seconds 0 to 5 now lie over 90 to 95, so what follows
  // second 5 must also follow second 95. The loop runs from 5 to 95.
  MixInto(signal, Slice(signal, SamplesIn(kLoopStartSeconds), 0.1), signal.size());
}

void CheckPiece(RenderedClip& clip, int line) {
  const Signal& signal = clip.variations[0];
  const Spectrum spectrum(signal);
  Check(clip, line, Loudness(signal), {"the loudness (LUFS)", kMusicLoudness - 0.5, kMusicLoudness + 0.5});
  Check(clip, line, LowOf(spectrum),
        {"the lows against the middle (dB)", kLowAgainstMiddle - 2, kLowAgainstMiddle + 2});
  Check(clip, line, HighOf(spectrum),
        {"the highs against the middle (dB)", kHighAgainstMiddle - 2, kHighAgainstMiddle + 2});
}

void AddShortVariation(RenderedClip& clip, Signal signal, double level) {
  Filter(signal, Biquad::HighPass(35, 0.707));
  TrimEnd(signal, 50);
  // With a `level` of -2 and a loudest moment of -23, the gain is -15 - 2 + 23 = 6 dB.
  Amplify(signal, kEffectLoudness + level - LoudestMoment(signal));
  Limit(signal, kCeiling);
  clip.variations.push_back(std::move(signal));
}

void CheckShortClip(RenderedClip& clip, int line, double level) {
  const Signal& signal = clip.variations[0];
  const double wanted = kEffectLoudness + level;
  Check(clip, line, LoudestMoment(signal), {"the loudest moment (LUFS)", wanted - 3, wanted + 1});
  Check(clip, line, SmallSpeakerLoss(signal), {"what a small speaker loses (dB)", -1, 3});
  Check(clip, line, Sharpness(PrintOf(signal)), {"the sharpness (acum)", 0, 2.3});
}

}  // namespace

RenderedClip RenderPiece(const Tune& tune, const std::filesystem::path& soundfont) {
  RenderedClip clip;
  for (const Section& section : tune.sections) {
    std::ranges::move(FindClashes(section, tune.band), std::back_inserter(clip.flaws));
  }
  Signal& signal = clip.variations.emplace_back(Perform(tune.whole, tune.band, kLoopStartSeconds, soundfont));
  BalanceTone(signal);
  if (tune.once) {
    TrimEnd(signal, 55);
  } else {
    // Must be set before CloseLoop, which mixes the beginning in at this place. A tune that plays
    // once leaves it at 0.
    clip.loopSamples = SamplesIn(tune.whole.seconds);
    CloseLoop(clip, tune.whole.line);
  }
  Amplify(signal, kMusicLoudness - Loudness(signal));
  Limit(signal, kCeiling);
  CheckPiece(clip, tune.whole.line);
  return clip;
}

// What still rings a second after the last bar is faded away: a motif answers a press and must not linger.
RenderedClip RenderMotif(const Section& section, const Band& band, const std::filesystem::path& soundfont) {
  RenderedClip clip;
  clip.flaws = FindClashes(section, band);
  Signal signal = Perform(section, band, 1, soundfont);
  FadeEnd(signal, 0.9);
  // Cuts the quiet lead so that the motif sounds at once. With a peak of -6 dB, the samples before
  // the first one over -56 dB go; the left channel alone decides.
  const auto audible = [floor = GainOf(PeakDecibels(signal) - 50)](StereoSample s) { return std::abs(s.left) > floor; };
  signal.erase(signal.begin(), std::ranges::find_if(signal, audible));
  AddShortVariation(clip, std::move(signal), 0);
  CheckShortClip(clip, section.line, 0);
  return clip;
}

RenderedClip RenderEffect(const Effect& effect) {
  RenderedClip clip;
  for (int variation = 0; variation < kVariations; ++variation) {
    AddShortVariation(clip, Synthesise(effect, variation), effect.level);
  }
  CheckShortClip(clip, effect.line, effect.level);
  return clip;
}

}  // namespace ember
