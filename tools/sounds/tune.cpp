/*
 * Turns text into a band of instruments and a tune of timed notes, and finds parts that clash.
 * ReadBand comes first, since ReadTune copies its result and looks up part names in the copy. Tune
 * lines are read from top to bottom with shared state: a tempo and key, then a section with its
 * chords, then the notes that join that section. A form line copies sections, as they stand by
 * then, end to end into one piece. The first fault throws, so no partial result comes back.
 */
#include "tools/sounds/tune.h"

#include <fmt/format.h>

#include <algorithm>

#include "tools/sounds/notation.h"

namespace ember {
namespace {

constexpr double kLongestPiece = 600;
constexpr double kClashSeconds = 0.35;

// Both bounds are allowed. As "key" starts at 1, no text can set it back to 0, the mark of an
// instrument with pitches.
constexpr NumberSetting<Instrument> kInstrumentSettings[] = {
    {"drum", &Instrument::drum, 0, 1},      {"key", &Instrument::key, 1, 127},     {"low", &Instrument::low, 12, 108},
    {"oct", &Instrument::octave, -3, 3},    {"pan", &Instrument::pan, -64, 63},    {"room", &Instrument::room, 0, 127},
    {"level", &Instrument::level, -40, 10}, {"ring", &Instrument::ring, 0, 10},    {"hold", &Instrument::hold, 0.1, 1},
    {"early", &Instrument::early, 0, 120},  {"breath", &Instrument::breath, 0, 1},
};

// The index is the number of semitones above C. Each key has one spelling: "Eb" is found, "D#" is
// not.
constexpr std::string_view kKeyNames[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};

// Each round takes a word with its value or throws, so the loop ends. Settings left out stay as
// they were.
void ReadSettings(WordLine& words, Instrument& instrument) {
  while (!words.AtEnd()) words.ReadSetting(kInstrumentSettings, instrument);
}

class TuneReader {
 public:
  explicit TuneReader(const Band& band) { tune_.band = band; }

  void Read(WordLine& words) {
    if (words.Skip("tempo")) return ReadTempo(words);
    if (words.Skip("section")) return ReadSection(words);
    if (words.Skip("form")) return ReadForm(words);
    if (words.Skip("part")) return ReadSettings(words, InstrumentNamed(words.Next(), words));
    if (!words.Skip("once")) return ReadPart(words);
    words.ExpectEnd();
    tune_.once = true;
  }

  const Tune& Result() const { return tune_; }

 private:
  // Refers into the tune's own band, so a "part" line affects the notes read after it but not the
  // caller's band.
  Instrument& InstrumentNamed(std::string_view name, const WordLine& words) {
    const auto found = tune_.band.find(std::string(name));
    if (found == tune_.band.end()) words.Fail(fmt::format("the band has no '{}'", name));
    return found->second;
  }

  void ReadTempo(WordLine& words) {
    harmony_.beatSeconds = 60 / words.NextNumber(30, 300);
    if (!words.Skip("key")) words.Fail("after the tempo come 'key' and its name");
    const std::string_view name = words.Next();
    const auto* key = std::ranges::find(kKeyNames, name);
    if (key == std::end(kKeyNames)) words.Fail(fmt::format("'{}' is no key", name));
    // C gives 60 and A, at index 9, gives 69.
    harmony_.keyNote = 60 + static_cast<int>(key - kKeyNames);
    words.ExpectEnd();
  }

  void ReadSection(WordLine& words) {
    if (harmony_.beatSeconds == 0) words.Fail("a tempo comes before the first section");
    const std::string name = words.NextName();
    if (std::ranges::count(tune_.sections, name, &Section::name)) words.Fail(fmt::format("'{}' is there twice", name));
    harmony_.bars.clear();
    do {
      harmony_.bars.push_back(ReadBarChords(words.Next(), words.Line()));
    } while (!words.AtEnd());
    tune_.sections.push_back({name, words.Line(), harmony_.bars.size() * kBeatsPerBar * harmony_.beatSeconds, {}});
  }

  void ReadPart(WordLine& words) {
    const std::string_view part = words.Next();
    const Instrument& instrument = InstrumentNamed(part, words);
    if (tune_.sections.empty()) words.Fail("a section comes before the notes");
    for (Note& note : ReadNotes(words, instrument, harmony_)) {
      note.part = part;
      tune_.sections.back().notes.push_back(note);
    }
  }

  // "A-strings-harp" is section A without those parts.
  Section SectionWithout(std::string_view word, const WordLine& words) const {
    // The last dash splits off one part and the recursion handles the rest, so "A-strings-harp"
    // loses strings first, then harp. It works on a copy; the stored section keeps its notes for
    // other uses in the form. A part that removes nothing is a fault, even one named twice.
    const size_t dash = word.rfind('-');
    if (dash == word.npos) {
      const auto found = std::ranges::find(tune_.sections, word, &Section::name);
      if (found == tune_.sections.end()) words.Fail(fmt::format("there is no section '{}'", word));
      return *found;
    }
    Section section = SectionWithout(word.substr(0, dash), words);
    const std::string_view part = word.substr(dash + 1);
    if (!std::erase_if(section.notes, [&](const Note& note) { return note.part == part; })) {
      words.Fail(fmt::format("section '{}' has no '{}'", section.name, part));
    }
    return section;
  }

  void ReadForm(WordLine& words) {
    Section& whole = tune_.whole;
    whole.line = words.Line();
    while (!words.AtEnd()) {
      Section section = SectionWithout(words.Next(), words);
      // Must come before whole.seconds grows: with A of 16 seconds and B of 8, "A B A" starts them
      // at 0, 16 and 24.
      for (Note& note : section.notes) note.start += whole.seconds;
      whole.notes.insert(whole.notes.end(), section.notes.begin(), section.notes.end());
      whole.seconds += section.seconds;
      if (whole.seconds > kLongestPiece) words.Fail(fmt::format("the piece is longer than {} seconds", kLongestPiece));
    }
  }

  Tune tune_;
  // Carried from line to line; beatSeconds is 0 until a tempo is read.
  Harmony harmony_;
};

bool Clash(const Note& a, const Note& b, const Band& band) {
  const int interval = std::abs(a.key - b.key);
  if (a.part == b.part || (interval != 1 && interval != 13)) return false;
  const Instrument& first = band.at(a.part);
  const Instrument& second = band.at(b.part);
  if (first.key > 0 || second.key > 0) return false;
  // Only the sounding share counts: a note from 0 with length 1 and hold 0.5 ends at 0.5, so it
  // shares 0.3 seconds with a long one from 0.2, which is no clash.
  const double end = std::min(a.start + a.length * first.hold, b.start + b.length * second.hold);
  return end - std::max(a.start, b.start) > kClashSeconds;
}

}  // namespace

Band ReadBand(std::string_view text) {
  Band band;
  for (WordLine& words : ReadWordLines(text)) {
    if (!words.Skip("part")) words.Fail("each line begins with 'part'");
    // An existing entry is left untouched, so a repeated name fails before it can overwrite
    // settings.
    const auto [entry, isNew] = band.try_emplace(words.NextName());
    if (!isNew) words.Fail(fmt::format("'{}' is there twice", entry->first));
    entry->second.program = words.NextNumber(0, 127);
    ReadSettings(words, entry->second);
  }
  return band;
}

Tune ReadTune(std::string_view text, const Band& band) {
  TuneReader reader(band);
  for (WordLine& words : ReadWordLines(text)) reader.Read(words);
  return reader.Result();
}

std::vector<TextFault> FindClashes(const Section& section, const Band& band) {
  std::vector<TextFault> clashes;
  for (auto a = section.notes.begin(); a != section.notes.end(); ++a) {
    // Starting after a meets each pair once. A note reports its first clash at most, and the notes
    // need no order in time.
    const auto b = std::find_if(a + 1, section.notes.end(), [&](const Note& other) { return Clash(*a, other, band); });
    if (b == section.notes.end()) continue;
    clashes.push_back({a->line, fmt::format("bar {}: {} and {} are a semitone apart", a->bar, a->part, b->part)});
  }
  return clashes;
}

}  // namespace ember
