/*
 * Reads finished sprites back from the page files of an atlas and lays them out on one picture,
 * followed by the pairs that are hardest to tell apart in grey. ReadMadeSprites returns them
 * sorted by name, MostAlike measures each pair, and ContactSheet draws both lists. A pair holds
 * positions in the sprite list, so ContactSheet needs the very list, in the same order, that
 * MostAlike was given. The likeness is measured on the same small grey tiles that the sheet shows.
 */
#include "tools/pages/sheet.h"

#include <SDL_ttf.h>
#include <fmt/format.h>
#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/draw/page_file.h"

namespace ember {
namespace {

constexpr int kLarge = 128, kSmall = 64, kGap = 6, kCaption = 20;
// A cell is 128 + 64 + 18 = 210 wide. It holds a large and a small tile, or two small ones and
// their difference.
constexpr int kCellWidth = kLarge + kSmall + 3 * kGap, kColumns = 9;
constexpr int kSpriteRow = kLarge + kCaption + kGap, kPairRow = kSmall + 2 * kCaption + kGap;
constexpr size_t kPairs = 30;
constexpr uint32_t kWood = 0xff4c2a1e;

// On a square of wood, as large as it fits.
Bitmap Tile(const Bitmap& bitmap, int side) {
  // Scaled by the longer side and centred: 200 x 100 on a side of 128 becomes 128 x 64, laid 32
  // down. Smaller pictures are enlarged. The shorter side keeps at least one pixel.
  const int longer = std::max(bitmap.width, bitmap.height);
  const Bitmap fitted =
      Resized(bitmap, std::max(1, bitmap.width * side / longer), std::max(1, bitmap.height * side / longer));
  Bitmap tile(side, side, kWood);
  LayOver(tile, fitted, (side - fitted.width) / 2, (side - fitted.height) / 2);
  return tile;
}

Bitmap GreyTile(const Bitmap& bitmap) {
  Bitmap tile = Tile(bitmap, kSmall);
  for (uint32_t& pixel : tile.pixels) {
    // The weights add up to 1000, so the grey stays within 0 to 255; the multiplication below
    // copies it into all three channels.
    const uint32_t grey = (299 * (pixel >> 16 & 255) + 587 * (pixel >> 8 & 255) + 114 * (pixel & 255)) / 1000;
    pixel = 0xff000000 | grey * 0x010101;
  }
  return tile;
}

// The root of the mean squared step: 0 for equal tiles, 255 for black against white. Both must
// have the same size, and the lowest byte suffices because the tiles are grey. For tiles of 64 x
// 64 the sum stays below 267 million, which fits an int.
float Difference(const Bitmap& a, const Bitmap& b) {
  int sum = 0;
  for (size_t i = 0; i < a.pixels.size(); ++i) {
    const int step = static_cast<int>(a.pixels[i] & 255) - static_cast<int>(b.pixels[i] & 255);
    sum += step * step;
  }
  return std::sqrt(static_cast<float>(sum) / static_cast<float>(a.pixels.size()));
}

// Writes names in the machine's usual font; without one the sheet has none.
class Captions {
 public:
  Captions() {
    TTF_Init();
    // Fontconfig answers with the nearest font it has when this one is missing.
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("Noto Sans CJK SC"));
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* file = nullptr;
    if (found != nullptr && FcPatternGetString(found, FC_FILE, 0, &file) == FcResultMatch) {
      // The file name belongs to the found pattern, so the font is opened before that is
      // destroyed.
      font_ = TTF_OpenFont(reinterpret_cast<const char*>(file), 15);
    }
    FcPatternDestroy(found);
    FcPatternDestroy(wanted);
  }
  // A copy would close the same font a second time.
  Captions(const Captions&) = delete;
  Captions& operator=(const Captions&) = delete;
  ~Captions() {
    TTF_CloseFont(font_);
    TTF_Quit();
  }

  void Write(Bitmap& sheet, const std::string& text, int x, int y) const {
    SDL_Surface* line = font_ != nullptr ? TTF_RenderUTF8_Blended(font_, text.c_str(), {240, 220, 180, 255}) : nullptr;
    if (line == nullptr) return;
    // Rows may be padded, so the bitmap is as wide as the pitch and whole rows are copied. Cut
    // then removes the padding and whatever would run into the next cell.
    Bitmap glyphs(line->pitch / 4, line->h);
    std::copy_n(static_cast<const uint32_t*>(line->pixels), glyphs.pixels.size(), glyphs.pixels.begin());
    LayOver(sheet, Cut(glyphs, {0, 0, std::min(line->w, kCellWidth - kGap), line->h}), x, y - 2);
    SDL_FreeSurface(line);
  }

 private:
  TTF_Font* font_ = nullptr;
};

// Rounds up: 9 cells take one row, 10 take two, none take no row.
int Rows(size_t cells) { return (static_cast<int>(cells) + kColumns - 1) / kColumns; }

}  // namespace

std::vector<NamedBitmap> ReadMadeSprites(const std::filesystem::path& madeFolder, std::string_view atlas,
                                         std::string_view part) {
  const std::filesystem::path folder = madeFolder / "pages", file = AtlasIndexPath(folder, atlas);
  const std::optional<AtlasIndex> index = ReadAtlasIndex(file);
  if (!index) throw std::runtime_error(file.string() + ": no such atlas has been made");
  std::vector<Bitmap> pages(index->pages.size());
  std::vector<NamedBitmap> sprites;
  // A full name picks that sprite alone: 'hat' leaves out 'hat_red' if there is a 'hat'. Otherwise
  // each name containing the part is taken.
  const bool wholeName = std::ranges::count(index->sprites, part, &SpriteEntry::name) > 0;
  for (const SpriteEntry& sprite : index->sprites) {
    if (wholeName ? sprite.name != part : sprite.name.find(part) == std::string::npos) continue;
    Bitmap& page = pages[sprite.page];
    // Pages are read when first needed and kept for later sprites. An empty one means not read yet
    // here, and unreadable on the next line.
    if (page.pixels.empty()) page = ReadBitmap(folder / index->pages[sprite.page].file);
    if (page.pixels.empty()) throw std::runtime_error(file.string() + ": one of its pages is damaged");
    sprites.push_back({sprite.name, Cut(page, {sprite.x, sprite.y, sprite.width, sprite.height})});
  }
  std::ranges::sort(sprites, {}, &NamedBitmap::name);
  return sprites;
}

std::vector<AlikePair> MostAlike(const std::vector<NamedBitmap>& sprites) {
  std::vector<Bitmap> greys;
  std::vector<AlikePair> pairs;
  for (int i = 0; i < std::ssize(sprites); ++i) {
    greys.push_back(GreyTile(sprites[i].bitmap));
    // Each sprite meets those before it, so a pair comes up once: 100 sprites give 4950 pairs, of
    // which the 30 closest remain.
    for (int earlier = 0; earlier < i; ++earlier) pairs.push_back({earlier, i, Difference(greys[earlier], greys[i])});
  }
  std::ranges::sort(pairs, {}, &AlikePair::difference);
  pairs.resize(std::min(pairs.size(), kPairs));
  return pairs;
}

Bitmap ContactSheet(const std::vector<NamedBitmap>& sprites, const std::vector<AlikePair>& pairs) {
  // A single sprite is shown in its own size, without tiles or captions.
  if (sprites.size() == 1) {
    Bitmap sheet(sprites[0].bitmap.width, sprites[0].bitmap.height, kWood);
    LayOver(sheet, sprites[0].bitmap, 0, 0);
    return sheet;
  }
  // Ten sprites fill two rows, so the pairs start at 6 + 2 * 154 + 20 = 334.
  const int pairsTop = kGap + Rows(sprites.size()) * kSpriteRow + kCaption;
  Bitmap sheet(kColumns * kCellWidth + kGap, pairsTop + Rows(pairs.size()) * kPairRow, 0xff2b1510);
  const Captions captions;
  for (int i = 0; i < std::ssize(sprites); ++i) {
    // Sprite 10 stands in the second column of the second row, at x = 216 and y = 160.
    const int x = kGap + i % kColumns * kCellWidth, y = kGap + i / kColumns * kSpriteRow;
    LayOver(sheet, Tile(sprites[i].bitmap, kLarge), x, y);
    // The small tile stands on the same bottom line as the large one.
    LayOver(sheet, Tile(sprites[i].bitmap, kSmall), x + kLarge + kGap, y + kLarge - kSmall);
    captions.Write(sheet, sprites[i].name, x, y + kLarge);
  }
  for (int i = 0; i < std::ssize(pairs); ++i) {
    const int x = kGap + i % kColumns * kCellWidth, y = pairsTop + i / kColumns * kPairRow;
    const NamedBitmap &first = sprites[pairs[i].first], &second = sprites[pairs[i].second];
    LayOver(sheet, GreyTile(first.bitmap), x, y);
    LayOver(sheet, GreyTile(second.bitmap), x + kSmall + kGap, y);
    captions.Write(sheet, fmt::format("{:.1f}", pairs[i].difference), x + 2 * (kSmall + kGap), y);
    captions.Write(sheet, first.name, x, y + kSmall);
    captions.Write(sheet, second.name, x, y + kSmall + kCaption);
  }
  return sheet;
}

}  // namespace ember
