// make_sounds CONTENT_DIR MADE_DIR: turns CONTENT_DIR/sounds/ into MADE_DIR/sounds/.
// A broken text costs a line and its own clips, not the build; only a folder that cannot be written does.
#include <fmt/format.h>

#include "tools/sounds/maker.h"

int main(int argc, char** argv) try {
  using std::filesystem::path;
  if (argc != 3) {
    fmt::print(stderr, "usage: make_sounds CONTENT_DIR MADE_DIR\n");
    return 2;
  }
  const path soundfont = ember::FindSoundfont();
  if (soundfont.empty()) fmt::print(stderr, "no soundfont (package fluid-soundfont-gm), so no music\n");
  const ember::SoundReport report = ember::MakeSounds(path(argv[1]) / "sounds", path(argv[2]) / "sounds", soundfont);
  for (const std::string& fault : report.faults) fmt::print(stderr, "{}\n", fault);
  fmt::print("sounds: {} made, {} kept, {} faults\n", report.made, report.kept, report.faults.size());
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "make_sounds: {}\n", error.what());
  return 1;
}
