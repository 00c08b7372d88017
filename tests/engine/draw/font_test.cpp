/*
 * Checks how text is broken into lines, measured, coloured and painted as glyph quads. ShapeText
 * settles lines and sizes without needing a font; PaintText turns the shaped text into quads, and
 * TextPainter does the same for a text painted again and again, with the same result. Glyphs live
 * on shared pages that ForgetGlyphsIfTooMany may clear, so the later tests look at what happens
 * when these are reused. Here y runs upwards, and an alignment of 0 means left or top.
 */
#include "engine/draw/font.h"

#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/draw/glyphs.h"
#include "engine/draw/typeface.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr TextStyle kTen{.size = 10, .lead = 2};

// Makes one string per measured line rather than per line with characters, so empty lines survive
// as neighbouring bars.
std::string LinesOf(const ShapedText& text) {
  std::vector<std::string> lines(text.lineWidths.size());
  for (const PlacedCharacter& character : text.characters) lines[character.line] += Encode({&character.code, 1});
  return Join(lines, "|");
}

std::vector<Quad> Painted(std::string_view text, const TextStyle& style, float pixelsPerUnit = 1, Plane plane = {}) {
  Paint paint;
  paint.pixelsPerUnit = pixelsPerUnit;
  // The area starts off the pixel grid on purpose: with whole numbers, glyphs would land on pixels
  // even without being rounded there.
  PaintText(paint, ShapeText(text, style), style, plane, {{{100.3f, 100.3f}, {900, 300.3f}}});
  return paint.Quads();
}

// Width 30 holds three Chinese characters. Closing marks may not begin a line and opening ones may
// not end it, so a neighbour moves along with them. A digit is 5.55 wide: 1250 takes 22.2 and goes
// to the next line whole, but eight zeros fit no line and are split after five, at 27.75. Each
// line takes at least one character, even at width 0. The ellipsis needs a place of its own, and a
// line break with nothing after it counts as no cut.
TEST(Font, BreaksAndCutsLines) {
  const struct {
    std::string_view text;
    TextLimits limits;
    std::string_view lines;
  } cases[] = {
      {"", {}, ""},
      {"一二三四五", {.width = 30}, "一二三|四五"},
      {"一二三，四", {.width = 30}, "一二|三，四"},
      {"一二三。」四", {.width = 40}, "一二|三。」四"},
      {"一二（三）", {.width = 30}, "一二|（三）"},
      {"伤害1250点", {.width = 35}, "伤害|1250点"},
      {"go far away", {.width = 30}, "go far |away"},
      {"00000000", {.width = 30}, "00000|000"},
      {"一二", {.width = 0}, "一|二"},
      {"一\r\n\n二\n", {}, "一||二|"},
      {"一二三", {.width = 30, .lines = 1}, "一二三"},
      {"一二三四", {.width = 30, .lines = 1}, "一二…"},
      {"一二三四五六七", {.width = 30, .lines = 2}, "一二三|四五…"},
      {"一\n二", {.lines = 1}, "一…"},
      {"一\n", {.lines = 1}, "一"},
      {"<color=red>一二</color>三", {.width = 30}, "一二三"},
      {"<b>一</color><color=nope><color=red", {}, "<b>一</color><color=nope><color=red"},
      {"<color=red>一", {.tags = false}, "<color=red>一"},
  };
  for (const auto& [text, limits, lines] : cases) {
    const ShapedText shaped = ShapeText(text, kTen, limits);
    EXPECT_EQ(LinesOf(shaped), lines) << text;
    EXPECT_EQ(shaped.cut, Contains(lines, "…")) << text;
  }
}

TEST(Font, ColourTagsNest) {
  // Closing the inner tag brings back the outer colour, so the colours act as a stack; outside all
  // tags a character has no colour of its own.
  const auto characters = ShapeText("<color=#38DA59>a<color=red>b</color>c</color>d", kTen).characters;
  EXPECT_EQ(characters.at(0).color, Color::Hex(0x38da59));
  EXPECT_EQ(characters.at(1).color, Color::Hex(0xff0000));
  EXPECT_EQ(characters.at(2).color, Color::Hex(0x38da59));
  EXPECT_EQ(characters.at(3).color, std::nullopt);
}

TEST(Font, AlignsEachLineInItsBox) {
  const ShapedText text = ShapeText("一二三\n四", kTen);
  EXPECT_EQ(text.size, Vec2(30, 40));
  const Box area{{100, 100}, {200, 200}};
  // The line break is no character, so index 3 is the one on the second line. Centred in a box 100
  // high, the 40 of text reach from 130 to 170, and the second line takes the lower half, 130 to
  // 150.
  EXPECT_EQ(CharacterBox(text, 1, {area, {0, 0}}), (Box{{110, 180}, {120, 200}}));
  EXPECT_EQ(CharacterBox(text, 3, {area, {0.5f, 0.5f}}), (Box{{145, 130}, {155, 150}}));
  EXPECT_EQ(CharacterBox(text, 3, {area, {1, 1}}), (Box{{190, 100}, {200, 120}}));
}

TEST(Font, MeasuresButPaintsNothingWithoutTheFont) {
  // Set before the first question about fonts in this test, so that fontconfig reads the
  // configuration without any.
  setenv("FONTCONFIG_FILE", (TestData() / "no_fonts.conf").c_str(), true);
  const LogCatcher log;
  EXPECT_FALSE(AreFontsInstalled());
  // Two characters of 10 and two digits of 5.55 give 31.1, so layouts stay the same on a machine
  // that lacks the font.
  EXPECT_FLOAT_EQ(ShapeText("金币10", kTen).size.x, 31.1f);
  EXPECT_THAT(Painted("金币10", kTen), testing::IsEmpty());
  EXPECT_THAT(log.Problems(), testing::ElementsAre(testing::HasSubstr("缺少字体")));
}

TEST(Font, GlyphsAreMadeForTheWindowsPixelsAndFillTheirPlace) {
  for (const Face face : {Face::Sans, Face::Bold, Face::Serif}) {
    for (const float pixelsPerUnit : {2 / 3.f, 1.f, 2.f}) {
      const TextStyle style{.face = face, .size = 60, .outline = 3, .lead = 1};
      const std::vector<Quad> quads = Painted("国", style, pixelsPerUnit);
      // The outline is painted first and the fill over it, hence the order of the two quads.
      ASSERT_EQ(quads.size(), 2u);
      const Box outline = BoundsOf(quads[0].corners), fill = BoundsOf(quads[1].corners);
      // The fill takes as many pixels on the screen as in its source and begins on a whole pixel,
      // so the glyph is neither scaled nor blurred. Its centre is half of 60 in from the upper
      // left corner (100.3, 300.3), give or take the shape of the glyph.
      EXPECT_LT(glm::distance(fill.Size() * pixelsPerUnit, quads[1].source.Size()), 0.01f);
      EXPECT_LT(glm::distance(fill.min * pixelsPerUnit, glm::round(fill.min * pixelsPerUnit)), 0.01f);
      EXPECT_LT(glm::distance(fill.Center(), {130.3f, 270.3f}), 3.5f);
      EXPECT_LT(glm::distance(outline.min, fill.min - 3.f) + glm::distance(outline.max, fill.max + 3.f), 0.1f);
    }
  }
}

TEST(Font, AGrowingTextSharesAFewSizesOfGlyphs) {
  const auto source = [](float scale) {
    return Painted("伤", {.size = 36}, 1, {{}, {scale, 0}, {0, scale}}).at(0).source;
  };
  // Scales 1.2 and 1.35 ask for 43.2 and 48.6 pixels but must share one glyph, or a growing text
  // would make a new one each frame. That glyph may not be much too small either: at least 0.9 *
  // 48.6, about 43.7 wide.
  EXPECT_EQ(source(1.2f), source(1.35f));
  EXPECT_GE(source(1.35f).Size().x, 36 * 1.35f * 0.9f);
}

TEST(Font, GlyphPagesServeAgainWhenThereAreTooMany) {
  std::set<const Page*> pages;
  for (char32_t code = U'乐'; code < U'乐' + 120; ++code) {
    ForgetGlyphsIfTooMany();
    pages.insert(FindGlyph({.code = code, .pixels = 480}).page);
  }
  EXPECT_FALSE(pages.contains(nullptr));
  // The 120 huge glyphs must not each cost new memory: pages are emptied and handed out again, so
  // few different ones turn up.
  EXPECT_LE(pages.size(), 9u);
}

TEST(Font, ATextThatIsPaintedAgainFollowsEveryChange) {
  TextStyle style{.size = 30, .outline = 2};
  Plane plane;
  TextPlace place{{{100, 100}, {900, 300}}};
  Brush brush;
  Paint blank;
  // Crowds out the glyphs the painter has used, then asks for another size so that something new
  // may stand in their old place. Quads kept from before would then show the wrong picture.
  const auto useUpGlyphPages = [] {
    for (char32_t code = U'乐'; code < U'乐' + 60; ++code) FindGlyph({.code = code, .pixels = 480});
    ForgetGlyphsIfTooMany();
    FindGlyph({.code = U'乐', .pixels = 50});
  };
  // The changes add up, since none is taken back. The first one does nothing and covers the very
  // first painting.
  const std::function<void()> changes[] = {[] {},
                                           [&] { style.edge = Color::Hex(0xff0000); },
                                           [&] { plane.origin.x += 5; },
                                           [&] { place.align.y = 1; },
                                           [&] { brush.color.a = 0.5f; },
                                           [&] { blank.SetClip({{0, 0}, {130, 500}}); },
                                           [&] { blank.pixelsPerUnit = 2; },
                                           useUpGlyphPages};
  const ShapedText text = ShapeText("春眠不觉晓", style);
  TextPainter painter;
  blank.AddArea(plane, place.area, Color());
  for (const auto& change : changes) {
    change();
    // All three start from the same content, so their quads can be compared whole. The second
    // painting follows with nothing changed, which is where a painter that keeps its work could go
    // wrong differently from the first.
    Paint afresh = blank, first = blank, second = blank;
    PaintText(afresh, text, style, plane, place, brush);
    for (Paint* paint : {&first, &second}) {
      painter.PaintText(*paint, text, style, plane, place, brush);
      EXPECT_TRUE(paint->Quads() == afresh.Quads()) << &change - changes;
    }
  }
}

}  // namespace
}  // namespace ember
