// Tunes in numbered notation, and the band that plays them (docs/sounds.md has both forms).
// Reading gives sections of notes with their keys and their times in seconds.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/sounds/word_line.h"

namespace ember {

struct Instrument {
  double program = 0;  // General MIDI, from 0.
  double drum = 0;     // 1: the program is a drum kit.
  double key = 0;      // The key that x, X and o strike; 0 for an instrument with pitches.
  double low = 48;     // Lowest key for chord tones.
  double octave = 0;   // Of written notes.
  double pan = 0;      // -64 to 63.
  double room = 40;    // 0 to 127.
  double level = 0;    // Decibels against the lead, as measured.
  double ring = 0;     // Seconds that a note sounds at least.
  double hold = 1;     // Share of its written length that a note sounds.
  double early = 0;    // Milliseconds before the beat, for a slow attack.
  double breath = 0;   // 1: held notes swell and get vibrato.
};
using Band = std::map<std::string, Instrument>;

struct Note {
  std::string part;
  int line = 0;
  int bar = 0;  // In its section, from 1.
  double start = 0;
  double length = 0;
  int key = 0;
  double velocity = 0;
  bool slide = false;
  bool tremolo = false;
};

struct Section {
  std::string name;
  int line = 0;
  double seconds = 0;
  std::vector<Note> notes;
};

struct Tune {
  Band band;  // With the tune's own changes.
  bool once = false;
  std::vector<Section> sections;
  Section whole;  // The sections in the order of the form; empty without one.
};

// Both throw TextFault.
Band ReadBand(std::string_view text);
Tune ReadTune(std::string_view text, const Band& band);

// Places where two parts stay a semitone or a minor ninth apart long enough to hurt.
std::vector<TextFault> FindClashes(const Section& section, const Band& band);

}  // namespace ember
