// The notes of one part's line. A word is a beat and its signs share the beat; four beats make a bar.
#pragma once

#include <string_view>
#include <vector>

#include "tools/sounds/tune.h"

namespace ember {

constexpr int kBeatsPerBar = 4;

using Chord = std::vector<int>;        // Semitones above the key note, bass first.
using BarChords = std::vector<Chord>;  // They share the bar evenly.

// What the notes of a section are read against.
struct Harmony {
  int keyNote = 60;
  double beatSeconds = 0;
  std::vector<BarChords> bars;
};

// "135", "35#7", or "246/572" for two in a bar.
BarChords ReadBarChords(std::string_view word, int line);

// Takes what follows the part's name: "78>90 | 3~ - 23 5 | ...". A short line repeats until the section is full.
std::vector<Note> ReadNotes(WordLine& words, const Instrument& instrument, const Harmony& harmony);

}  // namespace ember
