/*
 * Reads and writes the atlas index, a text of words and numbers, and page files, a fixed head
 * followed by separately compressed levels. Readers check sizes and positions before they use them
 * and answer with nothing or false instead of throwing for damaged content. Both ways of reading
 * pixels go through ReadPackedLevel, which fetches the bytes of one level, and Unpack, which
 * accepts them only if they fill the destination exactly. Writers build the whole file in memory
 * and hand it to WriteFile last, so a failure while packing touches no file.
 */
#include "engine/draw/page_file.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <zstd.h>

#include <cstring>
#include <fstream>
#include <iomanip>
#include <locale>
#include <sstream>
#include <stdexcept>

#include "engine/base/files.h"

namespace ember {
namespace {

constexpr std::string_view kIndexMark = "atlas1";
constexpr uint32_t kPageMark = 0x31677065;
constexpr int kLargestSide = 16384;

// Goes to and from the file byte for byte, so the order and types of the fields are the file
// format: 24 bytes, in the byte order of the machine.
struct PageHead {
  uint32_t mark = kPageMark;
  int32_t width = 0, height = 0;
  std::array<uint32_t, kPageLevels> bytes{};  // of each packed level; 0 where the file has none
};

// The upper bound also limits what is allocated for a picture: at most 16384 * 16384 * 4 bytes,
// which is 1 GiB.
bool IsSide(int pixels) { return pixels > 0 && pixels <= kLargestSide; }

bool ReadSprite(std::istream& in, SpriteEntry& sprite) {
  in >> std::quoted(sprite.name) >> sprite.page >> sprite.x >> sprite.y >> sprite.width >> sprite.height;
  in >> sprite.density >> sprite.originX >> sprite.originY;
  for (float& side : sprite.slice) in >> side;
  for (float& side : sprite.out) in >> side;
  // A failed read makes all later ones fail too, so one test at the end covers the whole sprite.
  return static_cast<bool>(in >> sprite.opaque >> sprite.hollow);
}

bool LiesOnItsPage(const SpriteEntry& sprite, const std::vector<PageEntry>& pages) {
  if (sprite.page < 0 || sprite.page >= std::ssize(pages) || sprite.density <= 0) return false;
  const PageEntry& page = pages[sprite.page];
  // Subtracting on the page's side avoids an overflow that adding a huge `x` to the width could
  // cause. On a page 100 wide, a sprite 30 wide may start at 70 at most.
  return IsSide(sprite.width) && IsSide(sprite.height) && sprite.x >= 0 && sprite.y >= 0 &&
         sprite.x <= page.width - sprite.width && sprite.y <= page.height - sprite.height;
}

struct PackedLevel {
  int width = 0, height = 0;
  std::string bytes;
};

std::optional<PackedLevel> ReadPackedLevel(const std::filesystem::path& file, int level) {
  std::ifstream in(file, std::ios::binary);
  PageHead head;
  in.read(reinterpret_cast<char*>(&head), sizeof head);
  if (!in || head.mark != kPageMark || level < 0 || level >= kPageLevels) return std::nullopt;
  if (!IsSide(head.width) || !IsSide(head.height)) return std::nullopt;
  // Halves are rounded down: a width of 1025 gives 512 at level 1 and 256 at level 2. The writer's
  // levels must follow the same rule, since only the size of level 0 is stored.
  PackedLevel packed{head.width >> level, head.height >> level, {}};
  // Tested before the resize below, so that a damaged count cannot ask for a huge allocation.
  if (head.bytes[level] > ZSTD_compressBound(size_t{4} * packed.width * packed.height)) return std::nullopt;
  for (int skipped = 0; skipped < level; ++skipped) in.seekg(head.bytes[skipped], std::ios::cur);
  // A level that the file lacks has 0 bytes here. Reading them succeeds, and Unpack then refuses,
  // as nothing fills the destination.
  packed.bytes.resize(head.bytes[level]);
  if (!in.read(packed.bytes.data(), std::ssize(packed.bytes))) return std::nullopt;
  return packed;
}

bool Unpack(const PackedLevel& packed, std::span<uint32_t> into) {
  // Errors come back as very large numbers and too small a destination is an error, so this one
  // comparison catches failure and both wrong lengths.
  return ZSTD_decompress(into.data(), into.size_bytes(), packed.bytes.data(), packed.bytes.size()) == into.size_bytes();
}

}  // namespace

std::filesystem::path AtlasIndexPath(const std::filesystem::path& pagesFolder, std::string_view atlas) {
  return pagesFolder / fmt::format("{}.atlas", atlas);
}

std::optional<AtlasIndex> ReadAtlasIndex(const std::filesystem::path& file) {
  std::ifstream in(file);
  // Keeps the decimal point a point, whatever the global locale is.
  in.imbue(std::locale::classic());
  AtlasIndex index;
  std::string word;
  if (!(in >> word >> index.stamp) || word != kIndexMark) return std::nullopt;
  // The word that ends this loop is already read and goes on to the next one. Pages must come
  // first, because each sprite is checked against them.
  while (in >> word && word == "page") {
    PageEntry& page = index.pages.emplace_back();
    in >> page.file >> page.width >> page.height;
    if (!IsSide(page.width) || !IsSide(page.height)) return std::nullopt;
  }
  for (; in && word == "sprite"; in >> word) {
    SpriteEntry& sprite = index.sprites.emplace_back();
    if (!ReadSprite(in, sprite) || !LiesOnItsPage(sprite, index.pages)) return std::nullopt;
  }
  // The closing word shows that the text was not cut off after a complete entry.
  if (word != "end") return std::nullopt;
  return index;
}

std::optional<PagePixels> ReadPagePixels(const std::filesystem::path& file, int level) {
  std::optional<PackedLevel> packed = ReadPackedLevel(file, level);
  if (!packed) return std::nullopt;
  PagePixels page{packed->width, packed->height, {}};
  page.pixels.resize(static_cast<size_t>(page.width) * page.height);
  if (!Unpack(*packed, page.pixels)) return std::nullopt;
  return page;
}

bool ReadPagePixels(const std::filesystem::path& file, int level, std::span<uint32_t> into) {
  const std::optional<PackedLevel> packed = ReadPackedLevel(file, level);
  return packed && Unpack(*packed, into);
}

void WriteAtlasIndex(const std::filesystem::path& file, const AtlasIndex& index) {
  std::ostringstream out;
  out << fmt::format("{} {}\n", kIndexMark, index.stamp);
  // File names are written without quotes and read up to the next blank, so they must not contain
  // any. Sprite names are quoted and may.
  for (const PageEntry& page : index.pages) out << fmt::format("page {} {} {}\n", page.file, page.width, page.height);
  for (const SpriteEntry& s : index.sprites) {
    out << "sprite " << std::quoted(s.name)
        << fmt::format(" {}  {} {} {} {}  {}  {} {}  {}  {}  {:d} {:d}\n", s.page, s.x, s.y, s.width, s.height,
                       s.density, s.originX, s.originY, fmt::join(s.slice, " "), fmt::join(s.out, " "), s.opaque,
                       s.hollow);
  }
  WriteFile(file, out.str() + "end\n");
}

// Needs at least one level, the largest first, and no more than kPageLevels: `at` throws
// std::out_of_range beyond that.
void WritePage(const std::filesystem::path& file, std::span<const PagePixels> levels) {
  PageHead head{.width = levels[0].width, .height = levels[0].height};
  // Room for the head, which is filled in last because the packed sizes are known only then.
  std::string bytes(sizeof head, '\0');
  for (size_t level = 0; level < levels.size(); ++level) {
    const size_t size = levels[level].pixels.size() * 4, at = bytes.size();
    // Grown to the worst case for packing, then trimmed to what was used, so the next level
    // follows directly.
    bytes.resize(at + ZSTD_compressBound(size));
    const size_t packed = ZSTD_compress(&bytes[at], bytes.size() - at, levels[level].pixels.data(), size, 1);
    if (ZSTD_isError(packed) != 0) throw std::runtime_error(file.string() + ": " + ZSTD_getErrorName(packed));
    bytes.resize(at + packed);
    head.bytes.at(level) = static_cast<uint32_t>(packed);
  }
  std::memcpy(bytes.data(), &head, sizeof head);
  WriteFile(file, bytes);
}

}  // namespace ember
