// make_pages: turns the drawings and figures into texture pages, and shows them on contact sheets.
#include <fmt/format.h>
#include <malloc.h>

#include <exception>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/build.h"
#include "tools/pages/figures/figures.h"
#include "tools/pages/sheet.h"
#include "tools/pages/sprite_files.h"

namespace ember {
namespace {

constexpr const char* kUsage = R"(make_pages CONTENT_DIR MADE_DIR              makes what has changed
make_pages --sheet ATLAS[:PART] OUT.png      the made sprites, or those with PART in their names
make_pages --figures OUT.png PATTERN...      figures side by side
make_pages --moves OUT.png PATTERN...        their animations in four moments
)";

// A broken drawing is told and left out: the game goes on without it, so the build does too.
void Make(const std::filesystem::path& content, const std::filesystem::path& made) {
  DrawingLibrary library;
  Workshop workshop(made);
  ShareFigures(content, library, workshop);
  AddSpriteFiles(content / "sprites", library, workshop);
  AddFigures(content, library, workshop);
  const Workshop::Result result = workshop.Finish();
  if (result.atlasesWritten == 0) return;
  fmt::print("pages: {} sprites painted, {} atlases written\n", result.painted, result.atlasesWritten);
}

void SaveSheet(const std::string& which, const std::string& file) {
  const size_t colon = which.find(':');
  const std::string part = colon == std::string::npos ? "" : which.substr(colon + 1);
  const std::vector<NamedBitmap> sprites = ReadMadeSprites(MadeFolder(), which.substr(0, colon), part);
  SavePng(ContactSheet(sprites, MostAlike(sprites)), file);
}

void SaveFigures(const std::string& file, const std::vector<std::string>& patterns, bool moves) {
  DrawingLibrary library;
  Workshop unused(MadeFolder());
  ShareFigures(ContentFolder(), library, unused);
  AddSpriteFiles(ContentFolder() / "sprites", library, unused);
  SavePng(FigureSheet(ContentFolder(), library, patterns, moves), file);
}

bool Run(const std::vector<std::string>& words) {
  if (words.size() == 2 && !words[0].starts_with("--")) {
    Make(words[0], words[1]);
  } else if (words.size() == 3 && words[0] == "--sheet") {
    SaveSheet(words[1], words[2]);
  } else if (words.size() >= 3 && (words[0] == "--figures" || words[0] == "--moves")) {
    SaveFigures(words[1], {words.begin() + 2, words.end()}, words[0] == "--moves");
  } else {
    fmt::print(stderr, "{}", kUsage);
    return false;
  }
  return true;
}

}  // namespace
}  // namespace ember

int main(int count, char** words) {
  // What was freed is kept: memory fresh from the system takes longer than most paintings.
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  try {
    return ember::Run({words + 1, words + count}) ? 0 : 2;
  } catch (const std::exception& error) {
    fmt::print(stderr, "make_pages: {}\n", error.what());
    return 1;
  }
}
