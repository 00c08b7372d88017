// The made form of the drawings, below <made>/pages/: one index for each atlas ("Kit.atlas", a text) and its pages.
//
// A page file holds one picture at kPageLevels sizes, each half the one before, packed apart, so that a window reads
// only the size that it shows. Page files are named by their content and every file is replaced by rename: a game
// that runs while the maker works never reads half a file or the wrong page.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

inline constexpr int kPageLevels = 3;

struct PageEntry {
  std::string file;  // in the folder "pages"
  int width = 0, height = 0;
};

struct SpriteEntry {
  std::string name;
  int page = 0;
  int x = 0, y = 0, width = 0, height = 0;  // pixels of level 0
  float density = 1;                        // such pixels a unit
  float originX = 0, originY = 0;           // where its upper left corner lies in the drawing, in units
  std::array<float, 4> slice{};             // left, top, right, bottom, in units
  std::array<float, 4> out{};
  bool opaque = false;  // needs no blending
  bool hollow = false;  // the centre of its nine slices is clear
};

struct AtlasIndex {
  uint64_t stamp = 0;  // of everything it was made from
  std::vector<PageEntry> pages;
  std::vector<SpriteEntry> sprites;
};

// Rows from the top, 0xAARRGGBB with straight alpha; clear pixels bear the colour of their painted neighbours.
struct PagePixels {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;
};

std::filesystem::path AtlasIndexPath(const std::filesystem::path& pagesFolder, std::string_view atlas);

// None when the file is missing or damaged.
std::optional<AtlasIndex> ReadAtlasIndex(const std::filesystem::path& file);
std::optional<PagePixels> ReadPagePixels(const std::filesystem::path& file, int level);
// False also when they do not fill `into` exactly.
bool ReadPagePixels(const std::filesystem::path& file, int level, std::span<uint32_t> into);

// Both throw std::runtime_error and leave the old file as it was.
void WriteAtlasIndex(const std::filesystem::path& file, const AtlasIndex& index);
void WritePage(const std::filesystem::path& file, std::span<const PagePixels> levels);

}  // namespace ember
