// Sprites lie on a grid of cells that are one pixel at the smallest level, each inside a cell-wide rim of its own last
// pixels: so no level mixes neighbours, and filtering at a sprite's edge finds only that sprite. A big picture gets a
// page of its own, so that it is read only by the screen that shows it.
#include "tools/pages/packer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#define STBRP_STATIC
#define STB_RECT_PACK_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

namespace ember {
namespace {

constexpr int kCell = 1 << (kPageLevels - 1);
constexpr int kPageCells = 1024 / kCell;  // a screen that enlarges one icon reads its whole page
constexpr int kLargestShared = 250 * 250;

int Cells(int pixels) { return (pixels + kCell - 1) / kCell; }

struct Placed {
  const PaintedSprite* sprite = nullptr;
  SpriteEntry entry;
};

template <class Test>
bool AllAlpha(const Bitmap& bitmap, Test test) {
  return std::ranges::all_of(bitmap.pixels, [&](uint32_t pixel) { return test(pixel >> 24); });
}

bool IsHollow(const Bitmap& bitmap, const SpriteEntry& entry) {
  const auto side = [&](int i) { return static_cast<int>(entry.slice[i] * entry.density); };
  const PixelBox centre{side(0), side(1), bitmap.width - side(0) - side(2), bitmap.height - side(1) - side(3)};
  return centre.width > 0 && centre.height > 0 && AllAlpha(Cut(bitmap, centre), [](auto alpha) { return alpha == 0; });
}

// Keeps a clear rim, so that the edge stays soft when the sprite is turned.
PixelBox TrimmedBox(const Bitmap& bitmap) {
  const PixelBox paint = PaintedBox(bitmap);
  if (paint.width == 0) return {};
  constexpr int kRim = kCell / 2;
  return {paint.x - kRim, paint.y - kRim, Cells(paint.width + 2 * kRim) * kCell,
          Cells(paint.height + 2 * kRim) * kCell};
}

SpriteEntry Describe(PaintedSprite& sprite) {
  const SpriteOrder& order = *sprite.order;
  const PixelBox kept = order.trim ? TrimmedBox(sprite.bitmap) : PixelBox{};
  if (order.trim) sprite.bitmap = Cut(sprite.bitmap, kept);
  SpriteEntry entry;
  entry.name = order.name;
  entry.width = sprite.bitmap.width;
  entry.height = sprite.bitmap.height;
  entry.density = order.drawing.density;
  entry.originX = order.drawing.box.x + static_cast<float>(kept.x) / entry.density;
  entry.originY = order.drawing.box.y + static_cast<float>(kept.y) / entry.density;
  entry.slice = order.slice;
  entry.out = order.out;
  entry.opaque = AllAlpha(sprite.bitmap, [](auto alpha) { return alpha == 255; });
  entry.hollow = IsHollow(sprite.bitmap, entry);
  return entry;
}

// Filtering mixes the colour of clear pixels in, which would give light sprites a dark rim.
PagePixels Bled(const Bitmap& page) {
  PagePixels bled{page.width, page.height, page.pixels};
  for (int y = 0; y < page.height; ++y) {
    for (int x = 0; x < page.width; ++x) {
      if (page.At(x, y) >> 24 != 0) continue;
      uint32_t strongest = 0;
      for (int row = std::max(y - 1, 0); row <= std::min(y + 1, page.height - 1); ++row) {
        strongest = std::max({strongest, page.At(std::max(x - 1, 0), row), page.At(x, row),
                              page.At(std::min(x + 1, page.width - 1), row)});
      }
      bled.pixels[static_cast<size_t>(y) * page.width + x] = strongest & 0xffffff;
    }
  }
  return bled;
}

void PasteWithRim(Bitmap& page, const Placed& placed) {
  const Bitmap& bitmap = placed.sprite->bitmap;
  const SpriteEntry& at = placed.entry;
  const int right = std::min(page.width, at.x + (Cells(at.width) + 1) * kCell);
  const int bottom = std::min(page.height, at.y + (Cells(at.height) + 1) * kCell);
  for (int y = std::max(0, at.y - kCell); y < bottom; ++y) {
    for (int x = std::max(0, at.x - kCell); x < right; ++x) {
      page.At(x, y) = bitmap.At(std::clamp(x - at.x, 0, at.width - 1), std::clamp(y - at.y, 0, at.height - 1));
    }
  }
}

void WriteLevels(const std::filesystem::path& file, const PageEntry& entry, const std::vector<Placed>& sprites) {
  Bitmap page(entry.width, entry.height);
  for (const Placed& placed : sprites) PasteWithRim(page, placed);
  std::vector<PagePixels> levels{Bled(page)};
  while (levels.size() < kPageLevels) {
    page = Resized(page, page.width / 2, page.height / 2);
    levels.push_back(Bled(page));
  }
  WritePage(file, levels);
}

void AddPage(AtlasIndex& index, const std::vector<Placed>& sprites, const std::filesystem::path& folder) {
  PageEntry page;
  uint64_t key = Hash("page");
  for (const auto& [sprite, at] : sprites) {
    page.width = std::max(page.width, at.x + Cells(at.width) * kCell);
    page.height = std::max(page.height, at.y + Cells(at.height) * kCell);
    key = Hash(fmt::format("{} {} {} {};", sprite->key, sprite->order->trim, at.x, at.y), key);
    index.sprites.emplace_back(at).page = static_cast<int>(index.pages.size());
  }
  page.file = fmt::format("{:016x}.page", key);
  if (!ReadPagePixels(folder / page.file, kPageLevels - 1)) WriteLevels(folder / page.file, page, sprites);
  index.pages.push_back(page);
}

// Takes as many of the waiting sprites as one page holds. A page that they do not fill comes out about square.
std::vector<Placed> TakePage(std::vector<Placed>& waiting) {
  std::vector<stbrp_rect> rects(waiting.size());
  int area = 0, width = 0;
  for (size_t i = 0; i < rects.size(); ++i) {
    rects[i].w = Cells(waiting[i].entry.width) + 2;
    rects[i].h = Cells(waiting[i].entry.height) + 2;
    area += rects[i].w * rects[i].h;
    width = std::max(width, rects[i].w);
  }
  width = std::clamp(static_cast<int>(std::sqrt(area) * 1.2), width, kPageCells);
  std::vector<stbrp_node> nodes(width);
  stbrp_context context;
  stbrp_init_target(&context, width, kPageCells, nodes.data(), width);
  stbrp_pack_rects(&context, rects.data(), static_cast<int>(rects.size()));
  std::vector<Placed> taken, left;
  for (size_t i = 0; i < rects.size(); ++i) {
    // The rim of those at the page's edge is not needed.
    waiting[i].entry.x = rects[i].was_packed != 0 ? rects[i].x * kCell : 0;
    waiting[i].entry.y = rects[i].was_packed != 0 ? rects[i].y * kCell : 0;
    (rects[i].was_packed != 0 ? taken : left).push_back(std::move(waiting[i]));
  }
  waiting = std::move(left);
  return taken;
}

bool IsBig(const SpriteEntry& entry) {
  return entry.width * entry.height > kLargestShared || Cells(std::max(entry.width, entry.height)) + 2 > kPageCells;
}

}  // namespace

AtlasIndex PackAtlas(std::vector<PaintedSprite> sprites, const std::filesystem::path& pagesFolder) {
  AtlasIndex index;
  std::map<std::string, std::vector<Placed>> groups;
  for (PaintedSprite& sprite : sprites) {
    const Placed placed{&sprite, Describe(sprite)};
    if (sprite.bitmap.pixels.empty()) continue;
    if (IsBig(placed.entry)) {
      AddPage(index, {placed}, pagesFolder);
    } else {
      groups[sprite.order->page].push_back(placed);
    }
  }
  for (auto& [name, waiting] : groups) {
    while (!waiting.empty()) AddPage(index, TakePage(waiting), pagesFolder);
  }
  return index;
}

}  // namespace ember
