// Brings a folder of sound files up to date with the texts that they are made from, on all cores.
// Beside each clip lies a receipt with the hash of its text; a clip whose receipt still holds is skipped. A clip that
// failed a check gets none, so its flaw is told in every build until it is mended.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace ember {

// What `faults` held in the last run, a line each. It lies beside the clips, for the content test.
constexpr std::string_view kSoundFaultsFile = "faults.txt";

struct SoundReport {
  int made = 0;
  int kept = 0;
  std::vector<std::string> faults;  // "file:line: reason"
};

// With an empty `soundfont` only the synthesised effects are made. Throws when `made` cannot be written.
SoundReport MakeSounds(const std::filesystem::path& texts, const std::filesystem::path& made,
                       const std::filesystem::path& soundfont);

// The best soundfont that is installed, or an empty path.
std::filesystem::path FindSoundfont();

}  // namespace ember
