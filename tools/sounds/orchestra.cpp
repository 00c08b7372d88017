/*
 * Renders a section to stereo sound, one part at a time. Perform sorts the notes by part,
 * GesturesOf turns them into timed presses, releases, bends and swells, and a fresh Player renders
 * sound up to each gesture before it makes it. The finished part is measured, brought to its level
 * and mixed in. Chance is seeded by the part's name, so it repeats from run to run.
 */
#include "tools/sounds/orchestra.h"

#include <fluidsynth.h>
#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <mutex>

#include "engine/base/hash.h"
#include "engine/base/random.h"
#include "tools/sounds/measure.h"

namespace ember {
namespace {

constexpr int kChannels = 32;  // Notes take turns on them, so that each can bend and swell by itself.
constexpr int kDrumBank = 128;
constexpr int kPanControl = 10, kExpressionControl = 11, kRoomControl = 91;
constexpr double kLeadLoudness = -24;
constexpr double kGestureStep = 0.012;
constexpr double kSlideSeconds = 0.14;
constexpr double kVibratoDelay = 0.35;
constexpr double kTremoloStep = 0.085;

struct Gesture {
  enum Kind { Bend, Swell, Press, Release };
  Kind kind;
  int channel;
  double value;  // Semitones, expression or velocity.
  const Note* note;
};
using Gestures = std::multimap<double, Gesture>;  // By time.

// Slides come from a whole tone below. Vibrato sets in late and grows.
double BendAt(double age, const Note& note, const Instrument& instrument) {
  // From -2 semitones at the start through -0.5 at half of kSlideSeconds to 0 at its end.
  const double slide = note.slide ? -2 * std::pow(std::max(0.0, 1 - age / kSlideSeconds), 2) : 0;
  const double depth = instrument.breath * 0.16 * std::clamp((age - kVibratoDelay) / 0.4, 0.0, 1.0);
  return slide + depth * std::sin(kTurn * 5.3 * age);
}

double SwellAt(double age, double length, const Instrument& instrument) {
  const bool held = instrument.breath > 0 && length > 2 * kVibratoDelay;
  // A held note runs through 0.55 of a sine turn: from 106 up to 124 at about 45% of its length,
  // then down to about 100.
  return held ? 106 + 18 * std::sin(kTurn * 0.55 * age / length) : 112;
}

Gestures GesturesOf(const std::vector<Note>& notes, const Instrument& instrument, Dice dice) {
  Gestures gestures;
  int channel = 0;
  for (const Note& note : notes) {
    channel = (channel + 1) % kChannels;
    // The lead-in of 130 ms leaves room for 6 ms of chance and an `early` of up to 124 ms before
    // the first note's time falls below zero, which the unsigned result of SamplesIn cannot
    // express.
    const double start = kLeadInSeconds + note.start - instrument.early / 1000 + dice.Float(-0.006, 0.006);
    const double length = note.length * instrument.hold;
    // The extra step puts the last bend at or after the slide's end, so even a very short note
    // arrives at its pitch. With 0 the loop still runs once, which resets what an earlier note
    // left on the channel.
    const double shaped = instrument.breath > 0 || note.slide ? std::max(length, kSlideSeconds + kGestureStep) : 0;
    for (double age = 0; age <= shaped; age += kGestureStep) {
      // A multimap keeps equal times in order of insertion, so bend and expression are set before
      // the key is pressed.
      gestures.insert({start + age, {Gesture::Bend, channel, BendAt(age, note, instrument), &note}});
      gestures.insert({start + age, {Gesture::Swell, channel, SwellAt(age, length, instrument), &note}});
    }
    // Without tremolo the step equals the length, and the key is pressed once.
    for (double age = 0; age < length; age += note.tremolo ? kTremoloStep : length) {
      const double velocity = note.velocity * (age > 0 ? 0.8 : 1) + dice.Float(-4, 4);
      gestures.insert({start + age, {Gesture::Press, channel, std::clamp(velocity, 1.0, 127.0), &note}});
    }
    gestures.insert({start + std::max(length, instrument.ring), {Gesture::Release, channel, 0, &note}});
  }
  return gestures;
}

// One instrument in a synthesiser of its own, so that nothing of another part lingers in it.
class Player {
 public:
  Player(const Instrument& instrument, const std::filesystem::path& soundfont) {
    // The library sets up its tables with the first synthesiser, and not safely for threads.
    static std::mutex setUp;
    const std::lock_guard lock(setUp);
    // With the library's messages off, a failure shows only where a result is checked, as for the
    // soundfont below and in Press.
    for (int level : {FLUID_PANIC, FLUID_ERR, FLUID_WARN}) fluid_set_log_function(level, nullptr, nullptr);
    CreateSynth();
    DarkenSoftNotes();
    const int font = fluid_synth_sfload(synth_.get(), soundfont.c_str(), 0);
    if (font == FLUID_FAILED) throw TextFault{1, fmt::format("the soundfont {} cannot be read", soundfont.string())};
    for (int channel = 0; channel < kChannels; ++channel) {
      fluid_synth_program_select(synth_.get(), channel, font, instrument.drum > 0 ? kDrumBank : 0,
                                 static_cast<int>(instrument.program));
      fluid_synth_cc(synth_.get(), channel, kPanControl, 64 + static_cast<int>(instrument.pan));
      fluid_synth_cc(synth_.get(), channel, kRoomControl, static_cast<int>(instrument.room));
    }
  }

  Signal Play(const Gestures& gestures, size_t samples) {
    Signal signal(samples);
    size_t done = 0;
    const auto renderUntil = [&](size_t end) {
      if (end <= done) return;
      // Left and right go interleaved into the same memory, from offsets 0 and 1 in steps of 2.
      // This relies on StereoSample being just two floats, left first.
      fluid_synth_write_float(synth_.get(), static_cast<int>(end - done), &signal[done], 0, 2, &signal[done], 1, 2);
      done = end;
    };
    for (const auto& [time, gesture] : gestures) {
      renderUntil(std::min(samples, SamplesIn(time)));
      Make(gesture);
    }
    renderUntil(samples);
    return signal;
  }

 private:
  void CreateSynth() {
    fluid_settings_t* settings = settings_.get();
    fluid_settings_setnum(settings, "synth.sample-rate", kSampleRate);
    fluid_settings_setint(settings, "synth.midi-channels", kChannels);
    fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
    fluid_settings_setint(settings, "synth.lock-memory", 0);
    fluid_settings_setint(settings, "synth.chorus.active", 0);
    fluid_settings_setnum(settings, "synth.reverb.room-size", 0.7);
    fluid_settings_setnum(settings, "synth.reverb.damp", 0.35);
    fluid_settings_setnum(settings, "synth.reverb.width", 1);
    fluid_settings_setnum(settings, "synth.reverb.level", 0.9);
    synth_.reset(new_fluid_synth(settings));
  }

  // No soundfont gets brighter when it is played louder, as real instruments do.
  void DarkenSoftNotes() {
    const std::unique_ptr<fluid_mod_t, decltype(&delete_fluid_mod)> rule(new_fluid_mod(), delete_fluid_mod);
    fluid_mod_set_source1(rule.get(), FLUID_MOD_VELOCITY, FLUID_MOD_NEGATIVE | FLUID_MOD_CONCAVE);
    fluid_mod_set_source2(rule.get(), FLUID_MOD_NONE, 0);
    fluid_mod_set_dest(rule.get(), GEN_FILTERFC);
    // Lowers the filter by up to 6000 cents, which is five octaves, for the softest notes and not
    // at all at velocity 127.
    fluid_mod_set_amount(rule.get(), -6000);
    fluid_synth_add_default_mod(synth_.get(), rule.get(), FLUID_SYNTH_ADD);
  }

  void Make(const Gesture& gesture) {
    switch (gesture.kind) {
      case Gesture::Bend:
        // 8192 is the middle of the 14-bit range, and the default reach of two semitones makes
        // 4096 one semitone: -2 gives 0, the lowest value.
        fluid_synth_pitch_bend(synth_.get(), gesture.channel, static_cast<int>(8192 + 4096 * gesture.value));
        break;
      case Gesture::Swell:
        fluid_synth_cc(synth_.get(), gesture.channel, kExpressionControl, static_cast<int>(gesture.value));
        break;
      case Gesture::Press: Press(gesture); break;
      case Gesture::Release: fluid_synth_noteoff(synth_.get(), gesture.channel, gesture.note->key);
    }
  }

  // Outside its range an instrument stays silent without a word.
  void Press(const Gesture& gesture) {
    const Note& note = *gesture.note;
    // A key without a sample starts no voice, so an unchanged count is taken as out of range.
    const int voices = fluid_synth_get_active_voice_count(synth_.get());
    fluid_synth_noteon(synth_.get(), gesture.channel, note.key, static_cast<int>(gesture.value));
    if (fluid_synth_get_active_voice_count(synth_.get()) != voices) return;
    throw TextFault{note.line, fmt::format("bar {}: key {} is beyond the range of {}", note.bar, note.key, note.part)};
  }

  std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings_{new_fluid_settings(),
                                                                                delete_fluid_settings};
  // Declared after the settings and so destroyed before them, as the library requires.
  std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth_{nullptr, delete_fluid_synth};
};

}  // namespace

Signal Perform(const Section& section, const Band& band, double tailSeconds, const std::filesystem::path& soundfont) {
  if (section.notes.empty()) throw TextFault{std::max(1, section.line), "no notes: parts or a form are missing"};
  std::map<std::string, std::vector<Note>> parts;
  for (const Note& note : section.notes) parts[note.part].push_back(note);
  Signal mix;
  for (const auto& [name, notes] : parts) {
    const Instrument& instrument = band.at(name);
    const size_t samples = SamplesIn(section.seconds) + SamplesIn(tailSeconds);
    // The gestures point into `notes`, which stays in `parts` until the mix is done. As the seed
    // is the name alone, a part keeps its small shifts when other parts change.
    Signal part = Player(instrument, soundfont).Play(GesturesOf(notes, instrument, Dice(Hash(name))), samples);
    // A part measured at -30 with a level of 3 is raised by -24 + 3 + 30 = 9 dB.
    Amplify(part, kLeadLoudness + instrument.level - Loudness(part));
    MixInto(mix, part);
  }
  return mix;
}

}  // namespace ember
