// Characters are rasterised when they are first painted, in the pixels that they will cover, and packed into pages.
#pragma once

#include <cstdint>

#include "engine/draw/font.h"

namespace ember {

inline constexpr int kLargestGlyph = 512;

struct GlyphKey {
  char32_t code = 0;
  Face face = Face::Sans;
  int pixels = 0;
  int outline = 0;
  // A gradient is baked in, as 0xRRGGBB: corners of different colours are slow in software. All else is white.
  uint32_t head = 0xffffff, foot = 0xffffff;

  bool operator==(const GlyphKey&) const = default;
};

struct Glyph {
  const Page* page = nullptr;  // none for a blank
  Box source;
  Box area;  // pixels from the pen on the baseline, y up
};

const Glyph& FindGlyph(const GlyphKey& key);
// Between two pictures only: quads point into the pages.
void ForgetGlyphsIfTooMany();
// Another one each time that they were forgotten.
int GlyphEra();

}  // namespace ember
