// From a text to a finished clip: levelled, limited, and checked by measurement.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/sounds/effect.h"
#include "tools/sounds/signal.h"
#include "tools/sounds/tune.h"

namespace ember {

// A looping piece goes on this long into its own beginning, so the loop starts where the end has rung out.
constexpr double kLoopStartSeconds = 5;

struct RenderedClip {
  std::vector<Signal> variations;
  size_t loopSamples = 0;        // 0: it plays once.
  std::vector<TextFault> flaws;  // Failed checks. The clip can still be played.
};

RenderedClip RenderPiece(const Tune& tune, const std::filesystem::path& soundfont);
// One section by itself, at the level of an effect.
RenderedClip RenderMotif(const Section& section, const Band& band, const std::filesystem::path& soundfont);
RenderedClip RenderEffect(const Effect& effect);

}  // namespace ember
