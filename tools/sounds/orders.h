// Reads the folder of sound texts and says which clips they order:
//   band.txt              the instruments
//   music/NAME.tune       one piece
//   effects/*.fx          synthesised effects
//   effects/*.tune        effects played by the band, a section each
//   motifs/*.tune         the same, but told apart by their melodies and not by spectrum and length
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/sound/clip_list.h"
#include "tools/sounds/clip.h"

namespace ember {

struct ClipOrder {
  std::string name;
  ClipKind kind = ClipKind::Effect;
  std::filesystem::path file;
  int line = 1;
  std::string source;  // All text that the sound depends on.
  bool mustDiffer = false;
  std::function<RenderedClip()> render;
};

// "file:line: reason"
std::string DescribeFault(const std::filesystem::path& file, const TextFault& fault);

// Broken texts are left out and described in `faults`. With an empty `soundfont` tunes are read but not ordered.
std::vector<ClipOrder> ReadOrders(const std::filesystem::path& folder, const std::filesystem::path& soundfont,
                                  std::vector<std::string>& faults);

}  // namespace ember
