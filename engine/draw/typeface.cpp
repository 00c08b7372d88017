#include "engine/draw/typeface.h"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include <memory>

#include "engine/base/log.h"

namespace ember {
namespace {

// In the order of Face. "SC" is the Chinese face of each file; its first face has the Japanese forms.
constexpr const char* kFontNames[] = {"Noto Sans CJK SC:style=Regular", "Noto Sans CJK SC:style=Bold",
                                      "Noto Serif CJK SC:style=Bold"};

// A list, not a match: a match would answer with any other font.
TTF_Font* OpenFont(FcConfig* config, const char* name) {
  const std::unique_ptr<FcPattern, void (*)(FcPattern*)> wanted(FcNameParse(reinterpret_cast<const FcChar8*>(name)),
                                                                &FcPatternDestroy);
  const std::unique_ptr<FcFontSet, void (*)(FcFontSet*)> found(FcFontList(config, wanted.get(), nullptr),
                                                               &FcFontSetDestroy);
  FcChar8* file = nullptr;
  int index = 0;
  if (!found || found->nfont == 0 || FcPatternGetString(found->fonts[0], FC_FILE, 0, &file) != FcResultMatch) {
    return nullptr;
  }
  FcPatternGetInteger(found->fonts[0], FC_INDEX, 0, &index);
  TTF_Font* font = TTF_OpenFontIndex(reinterpret_cast<const char*>(file), 16, index);
  // Vertical hinting only, which keeps the widths of the table.
  if (font) TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
  return font;
}

std::array<TTF_Font*, 3> OpenFonts() {
  const std::unique_ptr<FcConfig, void (*)(FcConfig*)> config(FcInitLoadConfigAndFonts(), &FcConfigDestroy);
  std::array<TTF_Font*, 3> fonts{};
  if (!config || TTF_Init() != 0) return fonts;
  for (size_t face = 0; face < fonts.size(); ++face) fonts[face] = OpenFont(config.get(), kFontNames[face]);
  return fonts;
}

// Open for the life of the process. One font serves every size: opening it anew costs far more than resizing.
TTF_Font* FontOf(Face face) {
  static const std::array<TTF_Font*, 3> fonts = OpenFonts();
  return fonts[static_cast<int>(face)];
}

uint8_t CoverageAt(const SDL_Surface& surface, int x, int y) {
  return static_cast<const uint32_t*>(surface.pixels)[y * surface.pitch / 4 + x] >> 24;
}

Ink Trimmed(const SDL_Surface& surface, glm::ivec2 pen) {
  glm::ivec2 first{surface.w, surface.h}, last{-1};
  for (int y = 0; y < surface.h; ++y) {
    for (int x = 0; x < surface.w; ++x) {
      if (CoverageAt(surface, x, y) == 0) continue;
      first = {std::min(first.x, x), std::min(first.y, y)};
      last = {std::max(last.x, x), y};
    }
  }
  if (last.y < 0) return {};
  Ink ink{.size = last - first + 1, .offset = first - pen};
  for (int y = first.y; y <= last.y; ++y) {
    for (int x = first.x; x <= last.x; ++x) ink.coverage.push_back(CoverageAt(surface, x, y));
  }
  return ink;
}

}  // namespace

bool AreFontsInstalled() { return FontOf(Face::Sans) && FontOf(Face::Bold) && FontOf(Face::Serif); }

bool CanShow(char32_t code) {
  return std::ranges::all_of(std::array{Face::Sans, Face::Bold, Face::Serif}, [code](Face face) {
    return FontOf(face) && TTF_GlyphIsProvided32(FontOf(face), code) != 0;
  });
}

Ink InkOf(char32_t code, Face face, int pixels, int outline) {
  TTF_Font* font = FontOf(face);
  if (!font) {
    LogOnce(fmt::format("缺少字体 {}，文字无法显示。", kFontNames[static_cast<int>(face)]));
    return {};
  }
  TTF_SetFontOutline(font, 0);
  if (TTF_SetFontSize(font, pixels) != 0) return {};
  const int ascent = TTF_FontAscent(font);
  TTF_SetFontOutline(font, outline);
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      TTF_RenderGlyph32_Blended(font, code, {255, 255, 255, 255}), &SDL_FreeSurface);
  int left = 0;  // only asked for now, when the glyph is loaded anyway
  TTF_GlyphMetrics32(font, code, &left, nullptr, nullptr, nullptr, nullptr);
  const glm::ivec2 pen{std::max(-left, 0) + outline, ascent + outline};
  return surface ? Trimmed(*surface, pen) : Ink();
}

}  // namespace ember
