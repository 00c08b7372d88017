/*
 * Turns one part's line of text into timed notes. ReadNotes takes the loudness sweep first, has
 * the rest cut into bars of beats, cuts each beat into signs and hands them to a NoteWriter. The
 * writer carries the state from sign to sign: a hold lengthens what the last other sign began, so
 * signs must come in playing order. Keys are worked out last, against the instrument and the chord
 * that sounds at that beat.
 */
#include "tools/sounds/notation.h"

#include <fmt/format.h>

#include <algorithm>

namespace ember {
namespace {

constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11};
constexpr std::string_view kTones = "1234567abcdefvxXo";
constexpr std::string_view kMarks = "',#_~*";
constexpr double kAccent = 16;
constexpr double kGhostStroke = -22;

// A tone with the marks after it, such as "5#'~".
using Tone = std::string_view;

// What takes one share of a beat: a rest (no tones), a hold, or tones that sound together.
struct Sign {
  bool hold = false;
  std::vector<Tone> tones;
};

bool IsStep(Tone tone) { return tone[0] >= '1' && tone[0] <= '7'; }
bool IsStroke(Tone tone) { return tone[0] == 'x' || tone[0] == 'X' || tone[0] == 'o'; }
int Marks(Tone tone, char mark) { return static_cast<int>(std::ranges::count(tone, mark)); }
int Shift(Tone tone) { return 12 * (Marks(tone, '\'') - Marks(tone, ',')) + Marks(tone, '#') - Marks(tone, '_'); }

std::vector<Tone> ReadTones(std::string_view text, int line) {
  std::vector<Tone> tones;
  while (!text.empty()) {
    if (kTones.find(text[0]) == kTones.npos) throw TextFault{line, fmt::format("'{}' is no note", text)};
    // The search starts behind the tone itself, so "5#'3" gives "5#'" and then "3". The pieces are
    // views, so the characters behind `text` have to outlive them.
    tones.push_back(text.substr(0, text.find_first_not_of(kMarks, 1)));
    text.remove_prefix(tones.back().size());
  }
  return tones;
}

std::vector<Sign> ReadBeat(std::string_view word, int line) {
  std::vector<Sign> signs;
  while (!word.empty()) {
    size_t length = 1;
    if (word[0] == '.' || word[0] == '-') {
      signs.push_back({word[0] == '-', {}});
    } else if (word[0] == '(') {
      // Without a closing bracket npos + 1 wraps to 0, which the next line tests. Otherwise the
      // length counts both brackets: 5 for "(135)", of which 3 are tones.
      length = word.find(')') + 1;
      if (length == 0) throw TextFault{line, fmt::format("'{}' has no closing bracket", word)};
      signs.push_back({false, ReadTones(word.substr(1, length - 2), line)});
    } else {
      const std::string_view run = word.substr(0, word.find_first_of(".-("));
      for (Tone tone : ReadTones(run, line)) signs.push_back({false, {tone}});
      length = run.size();
    }
    word.remove_prefix(length);
  }
  return signs;
}

// The words of all bars in a row.
std::vector<std::string_view> ReadBeats(WordLine& words, size_t sectionBars) {
  std::vector<std::string_view> beats;
  size_t bars = 0;
  while (words.Skip("|")) {
    const size_t before = beats.size();
    while (!words.AtEnd() && words.Peek() != "|") beats.push_back(words.Next());
    ++bars;
    const size_t count = beats.size() - before;
    if (count != kBeatsPerBar) words.Fail(fmt::format("bar {} has {} beats, not {}", bars, count, kBeatsPerBar));
  }
  if (bars == 0) words.Fail("after the loudness come '|' and notes");
  // The line has to repeat a whole number of times: 2 bars fill a section of 8, but 3 would leave
  // 2 over.
  if (sectionBars % bars != 0) words.Fail(fmt::format("{} bars do not fill the section's {}", bars, sectionBars));
  return beats;
}

// The lowest key from `floor` up that lies whole octaves from `key`. C++ remainders can be
// negative, hence the second + 12 and % 12: for floor 60 and key 55, -5 becomes 7 and the result
// is 67.
int AtOrAbove(int floor, int key) { return floor + ((key - floor) % 12 + 12) % 12; }

// "v" keeps every tone within the octave above `low`, so chords change by small steps; "a", "b", ... climb from the
// bass.
std::vector<int> KeysOf(Tone tone, const Instrument& instrument, int keyNote, const Chord& chord) {
  if (IsStroke(tone)) return {static_cast<int>(instrument.key)};
  if (IsStep(tone)) return {keyNote + kScale[tone[0] - '1'] + 12 * static_cast<int>(instrument.octave)};
  int floor = static_cast<int>(instrument.low);
  if (tone[0] == 'v') {
    std::vector<int> keys;
    for (int step : chord) keys.push_back(AtOrAbove(floor, keyNote + step));
    return keys;
  }
  // Each letter looks from one above the key before it, and the index wraps around the chord. With
  // low 40, key note 60 and chord {0, 4, 7}, "a" to "d" are 48, 52, 55 and 60.
  for (int i = 0; i <= tone[0] - 'a'; ++i) floor = AtOrAbove(floor, keyNote + chord[i % chord.size()]) + 1;
  return {floor - 1};
}

// Collects the notes of one line, sign by sign.
class NoteWriter {
 public:
  NoteWriter(const Instrument& instrument, const Harmony& harmony, Sweep velocity, int line)
      : instrument_(instrument), harmony_(harmony), velocity_(velocity), line_(line) {}

  void Write(const Sign& sign, double beat, double beats) {
    // A rest moves this mark to the end too, so a hold after it lengthens nothing. A hold leaves
    // the mark alone: "1-" gives its one note both halves of the beat.
    if (!sign.hold) firstSounding_ = notes_.size();
    for (Tone tone : sign.tones) Begin(tone, beat);
    for (size_t i = firstSounding_; i < notes_.size(); ++i) notes_[i].length += beats * harmony_.beatSeconds;
  }

  const std::vector<Note>& Notes() const { return notes_; }

 private:
  void Begin(Tone tone, double beat) {
    if (IsStroke(tone) != (instrument_.key > 0)) throw TextFault{line_, fmt::format("it cannot play '{}'", tone)};
    const double place = beat / kBeatsPerBar;
    const int bar = static_cast<int>(place);
    const BarChords& chords = harmony_.bars[bar];
    // Beat 6 lies at place 1.5: bar 1, counted from 0, and the second of two chords.
    const Chord& chord = chords[static_cast<size_t>((place - bar) * chords.size())];
    // Comes on top of the sweep, so a velocity can leave 1 to 127 here; GesturesOf clamps it.
    const double stress = tone[0] == 'X' ? kAccent : tone[0] == 'o' ? kGhostStroke : 0;
    for (int key : KeysOf(tone, instrument_, harmony_.keyNote, chord)) {
      notes_.push_back({.part = {},
                        .line = line_,
                        .bar = bar + 1,
                        .start = beat * harmony_.beatSeconds,
                        .key = key + Shift(tone),
                        .velocity = velocity_.At(place / harmony_.bars.size()) + stress,
                        .slide = Marks(tone, '~') > 0,
                        .tremolo = Marks(tone, '*') > 0});
    }
  }

  const Instrument& instrument_;
  const Harmony& harmony_;
  Sweep velocity_;
  int line_;
  std::vector<Note> notes_;
  size_t firstSounding_ = 0;
};

}  // namespace

// Reads up to the first slash, calls itself for the rest and puts its own chord in front, which
// keeps the order of the text.
BarChords ReadBarChords(std::string_view word, int line) {
  const size_t slash = word.find('/');
  Chord chord;
  for (Tone tone : ReadTones(word.substr(0, slash), line)) {
    if (!IsStep(tone)) throw TextFault{line, fmt::format("the chord '{}' has other tones than 1 to 7", word)};
    chord.push_back(kScale[tone[0] - '1'] + Shift(tone));
  }
  if (chord.empty()) throw TextFault{line, "'/' needs a chord on either side"};
  BarChords chords = slash == word.npos ? BarChords{} : ReadBarChords(word.substr(slash + 1), line);
  chords.insert(chords.begin(), chord);
  return chords;
}

std::vector<Note> ReadNotes(WordLine& words, const Instrument& instrument, const Harmony& harmony) {
  NoteWriter writer(instrument, harmony, words.NextSweep(1, 127), words.Line());
  const std::vector<std::string_view> beats = ReadBeats(words, harmony.bars.size());
  // A short line starts over by the remainder: with 2 bars written, beat 8 reads word 0 again. The
  // loudness sweep still runs just once over the section.
  for (size_t beat = 0; beat < harmony.bars.size() * kBeatsPerBar; ++beat) {
    const std::vector<Sign> signs = ReadBeat(beats[beat % beats.size()], words.Line());
    const double share = 1.0 / signs.size();
    for (size_t i = 0; i < signs.size(); ++i) writer.Write(signs[i], beat + i * share, share);
  }
  return writer.Notes();
}

}  // namespace ember
