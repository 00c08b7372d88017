// Plays written notes on the instruments of a soundfont, as a player would: never quite on the beat, slow
// instruments early, held notes with a swell and vibrato. The same notes always give the same samples.
#pragma once

#include <filesystem>

#include "tools/sounds/signal.h"
#include "tools/sounds/tune.h"

namespace ember {

// Silence before the first beat, in which early notes begin.
constexpr double kLeadInSeconds = 0.13;

// Every part is played alone, measured, and brought to its level: at equal velocity instruments lie 18 dB apart.
// Throws TextFault for a note that an instrument does not have.
Signal Perform(const Section& section, const Band& band, double tailSeconds, const std::filesystem::path& soundfont);

}  // namespace ember
