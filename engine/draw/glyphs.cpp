/*
 * Finds the glyph for a key, making it on first request and remembering it in one shared store. A
 * miss takes the ink from InkOf and packs it into the last page in use, or into a further page
 * when that one is full. Pages hold inks and compose pixels only in WriteLevel; their version
 * rises with each added glyph. When too many pages are in use, ForgetGlyphsIfTooMany drops all
 * glyphs at once and raises the era, by which holders of old quads notice that these are stale.
 */
#include "engine/draw/glyphs.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "engine/base/immortal.h"
#include "engine/draw/typeface.h"

namespace ember {
namespace {

constexpr int kPageSide = 1024;
// Checked only between pictures, so a single picture may use more.
constexpr size_t kMostPages = 8;
// Clear pixels around each glyph: the inner ring is drawn with it, so that a scaled glyph has a soft edge.
constexpr int kMargin = 2;

// Leaves the top byte 0, where PlacedInk::Write puts the coverage. Fractions are cut off: halfway
// from 0 to 255 is 127.
uint32_t Mixed(uint32_t from, uint32_t to, float share) {
  uint32_t mixed = 0;
  for (const int shift : {0, 8, 16}) {
    mixed |= static_cast<uint32_t>(std::lerp(from >> shift & 255, to >> shift & 255, share)) << shift;
  }
  return mixed;
}

std::vector<uint32_t> RowColors(const Ink& ink, const GlyphKey& key) {
  std::vector<uint32_t> colors;
  for (int y = 0; y < ink.size.y; ++y) {
    // The gradient spans the em square and not the ink, so low and tall characters have the same
    // colour at the same height. Outline rows beyond it are clamped to the end colours.
    const float down = static_cast<float>(ink.offset.y + y) / static_cast<float>(key.pixels) + kAboveBaseline;
    colors.push_back(Mixed(key.head, key.foot, std::clamp(down, 0.f, 1.f)));
  }
  return colors;
}

struct PlacedInk {
  Ink ink;
  std::vector<uint32_t> rowColors;
  glm::ivec2 corner;

  void Write(std::span<uint32_t> page) const {
    const int width = ink.size.x;
    for (int y = 0; y < ink.size.y; ++y) {
      const uint32_t color = rowColors[y];
      uint32_t* row = &page[(corner.y + y) * kPageSide + corner.x];
      const uint8_t* coverage = &ink.coverage[y * width];
      for (int x = 0; x < width; ++x) row[x] = uint32_t{coverage[x]} << 24 | color;
    }
  }
};

// The renderer keeps its pixels, so it keeps only the inks, a byte a pixel.
class GlyphPage : public Page {
 public:
  glm::ivec2 Size() const override { return glm::ivec2(kPageSide); }
  int Version() const override { return version_; }

  void WriteLevel(int /*level*/, std::span<uint32_t> into) const override {
    // Clear pixels are white and not black, so that blending with neighbours in a scaled glyph
    // does not darken its edge.
    std::ranges::fill(into, 0x00ffffff);
    for (const PlacedInk& placed : inks_) placed.Write(into);
  }

  void Wipe() {
    inks_.clear();
    // With as many nodes as the page is wide, the packer need not round widths up. Add needs this
    // call first, since the packer starts out zeroed.
    stbrp_init_target(&packer_, kPageSide, kPageSide, nodes_.data(), kPageSide);
  }

  // None when the page is full.
  std::optional<Glyph> Add(const Ink& ink, const GlyphKey& key) {
    stbrp_rect room{.w = ink.size.x + 2 * kMargin, .h = ink.size.y + 2 * kMargin};
    if (!stbrp_pack_rects(&packer_, &room, 1)) return {};
    const glm::ivec2 corner{room.x + kMargin, room.y + kMargin};
    inks_.push_back({ink, RowColors(ink, key), corner});
    ++version_;
    // Ink offsets count down from the baseline, areas count up: an offset of -10 with 12 rows puts
    // the foot at -2, two pixels below the baseline.
    const Vec2 foot{ink.offset.x, -ink.offset.y - ink.size.y};
    // Source and area grow by the same one pixel on each side, so the scale between them stays 1.
    return Glyph{this, {corner - 1, corner + ink.size + 1}, {foot - 1.f, foot + Vec2(ink.size) + 1.f}};
  }

 private:
  std::vector<PlacedInk> inks_;
  stbrp_context packer_{};
  std::array<stbrp_node, kPageSide> nodes_{};
  int version_ = 0;
};

struct KeyHash {
  size_t operator()(const GlyphKey& key) const noexcept {
    const size_t shape = (key.pixels * size_t{64} + key.outline) * 4 + static_cast<size_t>(key.face);
    // A character code fits into the 21 bits left free for it. Colliding keys cost only time, as
    // the map compares whole keys.
    return (shape << 21 | key.code) + key.head * size_t{31} + key.foot;
  }
};

struct GlyphStore {
  std::deque<GlyphPage> pages;  // pages never end, so they serve again
  size_t pagesInUse = 0;
  int era = 0;
  std::unordered_map<GlyphKey, Glyph, KeyHash> glyphs;

  Glyph Make(const GlyphKey& key) {
    const Ink ink = InkOf(key.code, key.face, key.pixels, key.outline);
    // The blank is remembered too, so InkOf is not asked again.
    if (ink.coverage.empty()) return {};
    if (const auto glyph = pagesInUse > 0 ? pages[pagesInUse - 1].Add(ink, key) : std::nullopt) return *glyph;
    // A deque that grows at its end leaves its elements in place, so the page pointers in glyphs
    // stay valid.
    if (pagesInUse == pages.size()) pages.emplace_back();
    GlyphPage& page = pages[pagesInUse++];
    page.Wipe();
    // Ink that does not fit even into an empty page becomes a blank.
    return page.Add(ink, key).value_or(Glyph());
  }
};

}  // namespace

const Glyph& FindGlyph(const GlyphKey& key) {
  GlyphStore& store = Immortal<GlyphStore>();
  const auto [entry, isNew] = store.glyphs.try_emplace(key);
  if (isNew) entry->second = store.Make(key);
  // The reference survives later insertions, but not ForgetGlyphsIfTooMany.
  return entry->second;
}

void ForgetGlyphsIfTooMany() {
  GlyphStore& store = Immortal<GlyphStore>();
  if (store.pagesInUse <= kMostPages) return;
  store.glyphs.clear();
  store.pagesInUse = 0;
  ++store.era;
}

int GlyphEra() { return Immortal<GlyphStore>().era; }

}  // namespace ember
