/*
 * Checks drawing from single quads up to finished pixels. A test stores a function in onCanvas,
 * the registered painter runs it whenever a frame is painted, and the test then looks at the quads
 * in a Paint, at a Snapshot from TakePicture, or at the pixels that a Renderer holds. TakePicture
 * serves as the reference for both the partial redrawing of the Renderer and the OpenGL output.
 * The canvas is 320 by 180 units with y pointing up, while picture rows count down from the top,
 * so expected places are flipped by hand.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include <mutex>

#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/font.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/draw/world_sprite.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// Packed from the top byte down as alpha, red, green and blue.
constexpr uint32_t kBlack = 0xff000000, kRed = 0xffff0000, kGreen = 0xff00ff00, kBlue = 0xff0000ff, kWhite = 0xffffffff;

// Red and green above blue and white.
struct Quarters : Page {
  glm::ivec2 Size() const override { return {side, side}; }
  // The levels are 64, 32 and 16 pixels wide while side is 64.
  int Levels() const override { return 3; }
  int Version() const override { return version; }
  void WriteLevel(int level, std::span<uint32_t> into) const override {
    const std::lock_guard lock(reading);  // a picture reads several levels at once
    levelsRead.push_back(level);
    const int width = side >> level;
    // Evaluated from left to right: row * 2 / width is 0 or 1 and picks the upper or lower pair,
    // and the column picks within it. With width 64, row 40 and column 10 give 1 * 2 + 0, which is
    // blue.
    for (int i = 0; i < width * width; ++i) into[i] = colors[i / width * 2 / width * 2 + i % width * 2 / width];
  }

  int side = 64;
  std::array<uint32_t, 4> colors{kRed, kGreen, kBlue, kWhite};
  // Must be raised after a change of colors, since this is how a renderer learns that the pixels
  // it has read are stale.
  int version = 0;
  // Records each read in order, so tests can tell which levels were read and whether a page was
  // read again. It is mutable because WriteLevel is const.
  mutable std::vector<int> levelsRead;
  mutable std::mutex reading;
};

// Looked up anew at each painting, so assigning it is enough to change the next picture. Lambdas
// that capture by reference need their variables alive until the last picture is taken.
std::function<void(Paint&)> onCanvas;
const Painter kOnCanvas(PaintLayer::Canvases, [](Paint& paint) {
  if (onCanvas) onCanvas(paint);
});

struct Draw : testing::Test {
  Draw() { SetCanvasSize({320, 180}); }

  // Ten up, ten back and pitched down by 45 degrees, the camera looks straight at the world's
  // origin, which therefore appears at the middle of the canvas, (160, 90).
  Ref<Camera> MakeCamera() {
    const Ref<Object> object = Object::Make("Camera");
    object->SetPosition({0, 10, -10});
    object->SetAngles({45, 0, 0});
    return object->Add<Camera>();
  }
  // The sprite is white, so the tint alone decides the colour that is seen.
  Ref<WorldSprite> MakeSquare(uint32_t rgb) {
    const Ref<WorldSprite> square = Object::Make("Square")->Add<WorldSprite>();
    square->sprite = &white;
    square->size = {2, 2};
    square->color = Color::Hex(rgb);
    return square;
  }

  Quarters page;
  // The source counts page pixels and the size counts canvas units, so one unit shows two pixels
  // of the page.
  SpriteData sprite{.page = &page, .source = {{0, 0}, {64, 64}}, .size = {32, 32}};
  // Stays 8 pixels inside the white quarter, which begins at 32, so that smoothing does not mix in
  // the neighbouring colours.
  SpriteData white{.page = &page, .source = {{40, 40}, {56, 56}}, .size = {8, 8}};
};

// The OpenGL renderer needs no display with this driver.
struct UnseenWindow {
  // Declare this before the Renderer that uses it: locals are destroyed in reverse order, so the
  // renderer is gone before SDL shuts down.
  explicit UnseenWindow(glm::ivec2 size) {
    // SDL picks its video driver during SDL_Init, so this has to be set first.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    SDL_Init(SDL_INIT_VIDEO);
    window = SDL_CreateWindow("", 0, 0, size.x, size.y, 0);
  }
  ~UnseenWindow() { SDL_Quit(); }
  SDL_Window* window;
};

// The second axis is the first one turned a further quarter, which keeps lengths and right angles.
// For 90 degrees the axes are (0, 1) and (-1, 0).
Plane Turned(Vec2 origin, float degrees) {
  const Vec2 x{std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))};
  return {origin, x, {-x.y, x.x}};
}

// Gives the largest distance in one colour channel and ignores alpha, so expected colours may be
// written without it. For 0xff800080 and 0x7f0083 the channels differ by 1, 0 and 3, and the
// answer is 3.
int Difference(uint32_t a, uint32_t b) {
  int most = 0;
  for (const int shift : {0, 8, 16}) most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
  return most;
}

TEST_F(Draw, QuadsOfEveryShapeShowTheRightCornerOfTheirSprite) {
  const Vec2 middle{160, 90};
  // In turn: plain, mirrored, upside down, both, turned, with the axes exchanged, and slanted.
  const Plane planes[] = {
      {middle},           {middle, {-1, 0}},        {middle, {1, 0}, {0, -1}},     {middle, {-1, 0}, {0, -1}},
      Turned(middle, 30), {middle, {0, 1}, {1, 0}}, {middle, {1, 0}, {0.5f, 0.7f}}};
  for (const Plane& plane : planes) {
    onCanvas = [&](Paint& paint) { paint.AddSprite(&sprite, plane, {{-40, -30}, {40, 30}}); };
    const Snapshot picture = TakePicture();
    // Places are given in the sprite's own axes, before the plane moves them. The last one lies 8
    // units beyond the edge and must stay black.
    const std::pair<Vec2, uint32_t> spots[] = {
        {{-30, 20}, kRed}, {{30, 20}, kGreen}, {{-30, -20}, kBlue}, {{30, -20}, kWhite}, {{0, 38}, kBlack}};
    for (const auto& [spot, color] : spots) {
      EXPECT_LT(Difference(picture.At(plane(spot).x, 180 - plane(spot).y), color), 8) << &plane - planes;
    }
  }
}

TEST_F(Draw, TheCanvasKeepsItsShapeBetweenBarsAndClipsHold) {
  onCanvas = [](Paint& paint) {
    paint.AddArea({}, {{-500, -500}, {900, 900}}, Color::Hex(kRed));
    paint.SetClip({{10, 10}, {20, 20}});
    paint.AddArea({}, {{0, 0}, {100, 100}}, Color::Hex(kGreen));
  };
  const Snapshot picture = TakePicture({640, 400});
  // The canvas is doubled to 640 by 360, which leaves bars of 20 rows above and below: rows 20 to
  // 379 show it.
  EXPECT_THAT((std::array{picture.At(5, 19), picture.At(5, 20), picture.At(639, 379), picture.At(639, 380)}),
              testing::ElementsAre(kBlack, kRed, kRed, kBlack));
  // The clip from 10 to 20 units covers columns 20 to 39. Counted up from the canvas's lower edge
  // at row 380, it covers rows 340 to 359.
  EXPECT_THAT((std::array{picture.At(19, 359), picture.At(20, 359), picture.At(39, 340), picture.At(39, 339)}),
              testing::ElementsAre(kRed, kGreen, kGreen, kRed));
}

TEST_F(Draw, GreyAddedAndFadedLooks) {
  onCanvas = [&](Paint& paint) {
    paint.AddSprite(&sprite, {}, {{0, 0}, {40, 180}}, {.grey = true});
    paint.AddArea({}, {{100, 0}, {300, 180}}, Color::Hex(kRed));
    paint.AddSprite(&white, {}, {{100, 0}, {200, 180}}, {Color::Hex(kGreen), Blend::Add});
    paint.AddSprite(&white, {}, {{200, 0}, {300, 180}}, {Color::Hex(kBlue, 0.5f)});
  };
  const Snapshot picture = TakePicture();
  EXPECT_LT(Difference(picture.At(5, 5), 0x393939), 4);
  // Added green leaves the red beneath it whole, while blue at half strength below replaces half
  // of it.
  EXPECT_LT(Difference(picture.At(150, 5), 0xffff00), 4);
  EXPECT_LT(Difference(picture.At(250, 5), 0x800080), 4);
}

TEST_F(Draw, SlicesKeepTheirCornersAndShrinkWhenThereIsNoRoom) {
  // The order is left, top, right, bottom. The last value of out lowers the bottom edge from 20 to
  // 15, and the bottom slice of 8 units then ends at 23.
  sprite.slice = {10, 4, 10, 8};
  sprite.out = {0, 0, 0, 5};
  sprite.hollow = true;
  Paint paint;
  paint.AddSprite(&sprite, {}, {{20, 20}, {120, 70}});
  ASSERT_EQ(paint.Quads().size(), 8u);
  EXPECT_EQ(BoundsOf(paint.Quads()[0].corners), (Box{{20, 15}, {30, 23}}));
  // Two page pixels to a unit make the corner 20 by 16 pixels. Page rows count downwards, so the
  // bottom corner ends at 64.
  EXPECT_EQ(paint.Quads()[0].source, (Box{{0, 48}, {20, 64}}));
  paint.Clear();
  paint.AddSprite(&sprite, {}, {{20, 20}, {30, 70}});
  // The sides want 10 units each but only 10 are there, so both shrink to 5 and the middle column
  // vanishes, which leaves two columns of three. The height has room, so the top slice keeps its 4
  // units.
  ASSERT_EQ(paint.Quads().size(), 6u);
  EXPECT_EQ(BoundsOf(paint.Quads()[5].corners), (Box{{25, 66}, {30, 70}}));
}

TEST_F(Draw, TilesLeaveNoGapInAnyWindow) {
  onCanvas = [&](Paint& paint) { paint.AddTiled(&white, {}, {{-0.3f, -0.3f}, {320.4f, 180.4f}}); };
  // A tile of 8 units becomes 5.2, 8 and 18.8 pixels wide, so its edges fall between pixels in two
  // of the windows.
  for (const int steps : {13, 20, 47}) {
    const Snapshot picture = TakePicture(glm::ivec2(16, 9) * steps);
    EXPECT_EQ(std::ranges::count_if(picture.pixels, [](uint32_t pixel) { return Difference(pixel, kWhite) > 8; }), 0);
  }
}

TEST_F(Draw, AHugeSpriteCostsOnlyWhatIsSeenOfIt) {
  // The sprite is 120,000 units wide and centred on -30,000, so the whole canvas lies in its upper
  // right quarter, which is green.
  onCanvas = [&](Paint& paint) { paint.AddSprite(&sprite, {}, {{-90'000, -90'000}, {30'000, 30'000}}); };
  EXPECT_LT(Difference(TakePicture().At(160, 90), kGreen), 8);
}

TEST_F(Draw, ATurnedSpriteOverTheWholeWindowHasNoSeams) {
  const Plane plane = Turned({160, 90}, 30);
  onCanvas = [&](Paint& paint) {
    paint.AddSprite(&white, plane, {Vec2(-4e4f), Vec2(4e4f)}, {Color().WithAlpha(0.5f)});
  };
  const std::vector<uint32_t> pixels = TakePicture({960, 540}).pixels;
  EXPECT_LT(Difference(pixels[0], 0xff808080), 3);
  // With a half clear sprite a seam shows either way: pieces that overlap come out brighter, and a
  // gap comes out darker. Equal pixels rule out both.
  EXPECT_EQ(std::ranges::count(pixels, pixels[0]), std::ssize(pixels));
}

TEST_F(Draw, ATurnedSpriteSoHugeThatItsCornersAreRoundedIsStillShown) {
  // Turned corners of the largest square lie more than 8.4 million units out, where a float holds
  // whole numbers only, so the corners cannot be exact.
  for (const float side : {1e5f, 1e6f, 1e7f}) {
    for (const float degrees : {10.f, 30.f, 77.f}) {
      const Box area{Vec2(-0.3f * side), Vec2(0.7f * side)};
      onCanvas = [&](Paint& paint) { paint.AddSprite(&white, Turned({160, 90}, degrees), area); };
      EXPECT_EQ(std::ranges::count(TakePicture().pixels, kWhite), 320 * 180) << side << " " << degrees;
    }
  }
}

TEST_F(Draw, PlainQuadsThatShareASlantedSideNeitherOverlapNorGape) {
  // The half units put the slanted sides exactly through pixel centres, where each pixel must fall
  // to one square alone. Counted twice it would be about 0xc0c0c0, and left out it would be black.
  const Vec2 middle{160.5f, 90.5f};
  const Plane plane = Turned(middle, 45);
  onCanvas = [&](Paint& paint) {
    for (const Vec2 corner : {Vec2(0, 0), {-400, 0}, {0, -400}, {-400, -400}}) {
      paint.AddArea(plane, {corner, corner + 400.f}, Color().WithAlpha(0.5f));
    }
  };
  EXPECT_EQ(std::ranges::count_if(TakePicture().pixels, [](uint32_t pixel) { return Difference(pixel, 0x808080) > 2; }),
            0);
}

TEST_F(Draw, AHairlineStaysInASmallWindow) {
  for (const float x : {10.f, 11.f, 12.f}) {
    onCanvas = [&](Paint& paint) { paint.AddArea({}, {{x, 0}, {x + 1, 180}}, Color()); };
    // The line is half a pixel wide here, beginning at 5, 5.5 and 6 pixels. It must fill one
    // column of 90 pixels, neither none nor two.
    EXPECT_EQ(std::ranges::count(TakePicture({160, 90}).pixels, kWhite), 90) << x;
  }
}

TEST_F(Draw, AWindowReadsOnlyTheLevelThatItShows) {
  sprite.slice = {8, 8, 8, 8};
  onCanvas = [&](Paint& paint) { paint.AddSprite(&sprite, {}, {{0, 0}, {300, 170}}); };
  for (const int steps : {10, 14, 20, 40}) TakePicture(glm::ivec2(16, 9) * steps);
  // The corners keep their natural size, so they set the level: the 64 pixels of the page cover
  // 16, 22.4, 32 and 64 window pixels. The smallest level that is not below this is read, with
  // sides of 16, 32, 32 and 64.
  EXPECT_THAT(page.levelsRead, testing::ElementsAre(2, 1, 1, 0));
}

TEST_F(Draw, PagesOutOfSightAreDroppedWhenTheyAreManyOrOld) {
  SetCanvasSize({64, 64});  // as large as a page
  const UnseenWindow unseen({64, 64});
  Renderer renderer(SDL_CreateRenderer(unseen.window, -1, SDL_RENDERER_SOFTWARE));
  Quarters pages[10];
  // Answers how many of the pages had to be read.
  const auto show = [&](std::vector<int> indices, float secondsLater = 0.1f) {
    // Time has to pass before the frame, because pages are dropped by how long they have been out
    // of sight.
    RunSeconds(secondsLater);
    onCanvas = [&](Paint& paint) {
      for (const int index : indices) {
        sprite.page = &pages[index];
        paint.AddSprite(&sprite, {}, {{0, 0}, {64, 64}});
      }
    };
    renderer.DrawFrame();
    // Emptying each record while counting makes the next call count its own reads alone.
    return std::ranges::count_if(pages, [](Quarters& shown) { return !std::exchange(shown.levelsRead, {}).empty(); });
  };
  // Afterwards page 0 has been out of sight the longest, so it is the one that was dropped, while
  // page 1 is still held.
  for (int index = 0; index < 8; ++index) show({index});
  EXPECT_EQ(show({1}), 0);
  EXPECT_EQ(show({0}), 1);
  // Page 0 was shown just before this, so here its age and not the number of pages costs it its
  // place.
  show({1}, 30);
  EXPECT_EQ(show({0}), 1);
  // The new page 9 comes first in the list, so room for it is sought before the others have been
  // drawn in that frame.
  const std::vector<int> nine{0, 1, 2, 3, 4, 5, 6, 7, 8}, ten{9, 0, 1, 2, 3, 4, 5, 6, 7, 8};
  show(nine);
  EXPECT_EQ(show(ten), 1) << "a new page must not push out those that are still to come in its picture";
  show(nine);
  EXPECT_EQ(show(ten), 0) << "a page that blinks is spared, however much else is in sight";
}

TEST_F(Draw, NothingIsDrawnWhileNothingChanges) {
  const UnseenWindow unseen({320, 180});
  Renderer renderer(SDL_CreateRenderer(unseen.window, -1, SDL_RENDERER_SOFTWARE));
  Box area{{0, 0}, {320, 179}};
  onCanvas = [&](Paint& paint) { paint.AddSprite(&sprite, {}, area); };
  // The first entry changes nothing, as a new renderer has to draw its first picture anyway. The
  // last recolours the page and raises its version, without which the drawn quads would look the
  // same as before.
  const std::function<void()> changes[] = {[] {}, [&] { area.max.y = 180; }, [&] { renderer.ForgetPicture(); },
                                           [&] { page.colors[0] = kBlue, ++page.version; }};
  for (const auto& change : changes) {
    change();
    EXPECT_TRUE(renderer.DrawFrame());
    // Nothing changed since the call above, so no picture is due.
    EXPECT_FALSE(renderer.DrawFrame());
  }
  EXPECT_LT(Difference(renderer.ReadPixels()[0], kBlue), 8);
}

TEST_F(Draw, WhatMovesBehindAnOpaqueScreenCausesNoPicture) {
  const UnseenWindow unseen({320, 180});
  Renderer renderer(SDL_CreateRenderer(unseen.window, -1, SDL_RENDERER_SOFTWARE));
  SpriteData solid = sprite;
  solid.opaque = true;
  // The smaller box leaves out the lowest row, which the moving area crosses.
  const Box all{{-10, 0}, {330, 180}}, most{{0, 1}, {320, 180}};
  const struct {
    Sprite cover;
    Plane plane;
    Box area, clip;
    Brush brush;
    bool hides;
    // The default lets the other cases leave it out.
    SoftEdges soft = {};
  } cases[] = {{&solid, {}, all, all, {}, true},
               {&sprite, {}, all, all, {}, false},
               {&solid, {}, most, all, {}, false},
               {&solid, {}, all, most, {}, false},
               {&solid, {}, all, all, {}, false, {all, most}},
               {&solid, {}, all, all, {Color().WithAlpha(0.9f)}, false},
               {&solid, {}, all, all, {Color(), Blend::Add}, false},
               {&solid, Turned({160, 90}, 45), {Vec2(-120), Vec2(120)}, all, {}, false}};
  for (const auto& screen : cases) {
    float x = 0;
    onCanvas = [&](Paint& paint) {
      // Grows by one unit with each painting, so something behind the screen differs in every
      // frame.
      paint.AddArea({}, {{0, 0}, {++x, 20}}, Color());
      paint.SetClip(screen.clip);
      paint.SetSoftEdges(screen.soft);
      paint.AddSprite(screen.cover, screen.plane, screen.area, screen.brush);
    };
    renderer.DrawFrame();
    EXPECT_EQ(renderer.DrawFrame(), !screen.hides) << &screen - cases;
  }
}

TEST_F(Draw, DrawingOnlyWhatChangedGivesTheSamePictureAsDrawingAll) {
  // The scale is 1.5625 and the canvas 281.25 pixels high, so edges rarely meet whole pixels,
  // which is where partial redrawing could differ.
  const glm::ivec2 size{500, 300};
  const UnseenWindow unseen(size);
  Renderer renderer(SDL_CreateRenderer(unseen.window, -1, SDL_RENDERER_SOFTWARE));
  for (int step = 0; step < 30; ++step) {
    onCanvas = [&](Paint& paint) {
      paint.AddSprite(&sprite, {}, {{-20, 10}, {330, 170}}, {Color::Hex(0x808080, 0.8f)});
      paint.AddSprite(&sprite, {{200, 150}, {-1, 0}, {0, -1}}, {{0, 0}, {111, 73}}, {Color().WithAlpha(0.6f)});
      // Comes and goes, so both its arrival and the place it leaves have to be redrawn.
      if (step % 7 == 0) paint.AddArea({}, {{280, 20}, {300, 40}}, Color::Hex(kRed, 0.5f));
      paint.AddSprite(&sprite, Turned({100 + step * 3.3f, 90}, step * 13.f), {{-30, -20}, {30, 20}});
      paint.AddSprite(&sprite, Turned({150, 60}, 50), {{-30, -20}, {30, 20}}, {Color().WithAlpha(0.5f)});
      paint.AddSprite(&sprite, {{120, 100}, {1, 0}, {0.4f, 1}}, {{0, 0}, {60, 40}}, {Color::Hex(kGreen), Blend::Add});
      // The whole-number division moves the soft edge at every third step and leaves it alone in
      // between.
      paint.SetSoftEdges({{{0, 0}, {320, 60}}, {{0, 1.f + step / 3}, {300, 60}}});
      paint.AddSprite(&sprite, {}, {{240, -20}, {320, 60}});
    };
    renderer.DrawFrame();
    // Compared inside ASSERT_TRUE so that a mismatch does not print 150,000 pixels. The pictures
    // must be equal to the last bit.
    ASSERT_TRUE(renderer.ReadPixels() == TakePicture(size).pixels) << step;
  }
}

TEST_F(Draw, WhatReachesIntoASoftEdgeFades) {
  onCanvas = [](Paint& paint) {
    paint.AddArea({}, {{0, 0}, {320, 180}}, Color::Hex(0x400000));
    // Full strength holds within the second box and fades to nothing at the first: over 20 units
    // on the left and 40 at the top, with no fade on the other two sides.
    paint.SetSoftEdges({{{20, 20}, {300, 160}}, {{40, 20}, {300, 120}}});
    paint.AddArea({}, {{-50, -50}, {500, 500}}, Color::Hex(kBlue));
  };
  const Snapshot picture = TakePicture({640, 360});
  // Strength is the square of the way into the fade. Pixel row 80 is at about y 139.75, so 20.25 /
  // 40 is 0.51, squared 0.26, and blue becomes 0x41. Where two fades meet, their strengths
  // multiply: 0.26 * 0.26 gives 0x11. The last two spots lie just outside.
  const std::tuple<int, int, uint32_t> spots[] = {{200, 300, 0x0000ff}, {200, 80, 0x300041}, {60, 300, 0x2f0043},
                                                  {60, 80, 0x3c0011},   {200, 39, 0x400000}, {39, 300, 0x400000}};
  for (const auto& [x, y, color] : spots) EXPECT_LT(Difference(picture.At(x, y), color), 6) << x << " " << y;
}

TEST_F(Draw, OpenGlAndSoftwareAgree) {
  const glm::ivec2 size{800, 500};
  const UnseenWindow unseen(size);
  SDL_Renderer* card = MakeCardRenderer(unseen.window);
  if (!card) GTEST_SKIP() << "no OpenGL here";
  onCanvas = [&](Paint& paint) {
    paint.AddTiled(&sprite, {}, {{3.3f, 3.3f}, {150, 100}}, {Color::Hex(0x806040)});
    paint.AddSprite(&sprite, Turned({220, 50}, 20), {{-30, -30}, {30, 30}}, {Color().WithAlpha(0.7f)});
    paint.AddSprite(&sprite, {{300, 0}, {-1, 0}}, {{0, 110}, {50, 170}}, {.grey = true});
    paint.AddSprite(&white, {}, {{100, 20}, {220, 40}}, {Color::Hex(0x402000), Blend::Add});
    // Repeating the last corner makes a triangle of the quad.
    paint.Add({.corners = {Vec2(10, 10), {90, 10}, {50, 90}, {50, 90}}, .color = Color::Hex(0, 0.66f)});
    // Of the tiles' page and blending, but it must not join their call: that would put it under the triangle.
    paint.AddSprite(&white, {}, {{20, 12}, {80, 50}});
    paint.SetClip({{0, 0}, {200, 180}});
    paint.AddSprite(&sprite, {{260, 0}, {-1, 0}}, {{20, 135}, {120, 195}});  // mirrored, and cut on two sides
    const TextStyle style{Face::Serif, 30, Color::Hex(0xfff6d8), Color::Hex(0xe8b65c), 2, Color::Hex(0x4a1210), 3};
    const ShapedText text = ShapeText("春眠<color=red>不觉</color>晓 Spring", style);
    PaintText(paint, text, style, {}, {{{10, 80}, {300, 130}}});
    // Things of every shape at the soft edges of a list.
    paint.SetClip({{200, 60}, {315, 175}});
    paint.SetSoftEdges({paint.Clip(), {{230, 100}, {315, 150}}});
    paint.AddArea({}, {{190, 50}, {320, 110}}, Color::Hex(0x208040));
    paint.AddSprite(&sprite, Turned({220, 110}, 20), {{-30, -30}, {30, 30}});
    paint.AddSprite(&sprite, {{300, 0}, {-1, 0}}, {{0, 110}, {50, 190}});
    paint.Add({.corners = {Vec2(240, 60), {300, 60}, {260, 170}, {260, 170}}, .color = Color::Hex(0, 0.66f)});
    PaintText(paint, text, style, {}, {{{210, 50}, {320, 100}}});
  };
  Renderer renderer(card);
  renderer.DrawFrame();
  const std::vector<uint32_t> drawn = renderer.ReadPixels(), expected = TakePicture(size).pixels;
  ASSERT_EQ(drawn.size(), expected.size());
  size_t differing = 0;
  for (size_t i = 0; i < drawn.size(); ++i) differing += Difference(drawn[i], expected[i]) > 24;
  // Edges may be smoothed differently, so up to one pixel in 200, here 2,000 of 400,000, may be
  // clearly off.
  EXPECT_LT(differing, drawn.size() / 200);
}

// The library refuses a whole call for one place outside the page, such as the end of half a row of 63 pixels.
TEST_F(Draw, ACardShowsATurnedSpriteThatReachesTheRimOfItsPage) {
  const UnseenWindow unseen({320, 180});
  SDL_Renderer* card = MakeCardRenderer(unseen.window);
  if (!card) GTEST_SKIP() << "no OpenGL here";
  page.side = 63;
  // Follows the smaller page, since the source must not reach beyond it.
  sprite.source.max = Vec2(63);
  onCanvas = [&](Paint& paint) { paint.AddSprite(&sprite, Turned({160, 90}, 30), {{-16, -16}, {16, 16}}); };
  const LogCatcher log;
  Renderer renderer(card);
  renderer.DrawFrame();
  EXPECT_THAT(page.levelsRead, testing::ElementsAre(1)) << "half its size";
  // Ten pixels right of the middle. Turned back by 30 degrees, this is right and below in the
  // sprite, which is its white quarter.
  EXPECT_LT(Difference(renderer.ReadPixels()[90 * 320 + 170], kWhite), 8);
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

TEST_F(Draw, AFailedCallIsToldOnce) {
  const LogCatcher log;
  // SDL_SetError returns -1, the same as a failed SDL call. The second reason differs but must
  // still not be logged.
  for (const char* reason : {"no memory", "no device"}) TellFailure(SDL_SetError("%s", reason));
  EXPECT_THAT(log.Problems(), testing::ElementsAre(testing::HasSubstr("no memory")));
}

TEST_F(Draw, GatheringQuadsIntoFewCallsKeepsTheirOrderAndClips) {
  const UnseenWindow unseen({320, 180});
  SDL_Renderer* card = MakeCardRenderer(unseen.window);
  if (!card) GTEST_SKIP() << "no OpenGL here";
  onCanvas = [&](Paint& paint) {
    // Made inside the function so that both paintings, the renderer's and the reference, get the
    // same 700 things.
    Dice dice(1);
    for (int i = 0; i < 700; ++i) {
      const Vec2 corner(dice.Int(-20, 320), dice.Int(-20, 180));
      const Box area{corner, corner + Vec2(dice.Int(1, 25), dice.Int(1, 25))};
      const Color color = Color::Hex(dice.Int(0, 1 << 24));
      // Every fifth thing has the narrow clip, so joining calls across a change of clip would
      // show.
      paint.SetClip(i % 5 == 0 ? Box{{50, 30}, {200, 140}} : Box{{0, 0}, {320, 180}});
      i % 3 == 0 ? paint.AddArea({}, area, color) : paint.AddTiled(&white, {}, area, {color, Blend(i % 2)});
    }
  };
  Renderer renderer(card);
  renderer.DrawFrame();
  EXPECT_TRUE(std::ranges::equal(renderer.ReadPixels(), TakePicture().pixels,
                                 [](uint32_t a, uint32_t b) { return Difference(a, b) < 24; }));
}

TEST_F(Draw, SavesAPictureOrSaysWhyNot) {
  SavePicture(DataFolder() / "new/picture.png");
  EXPECT_THAT(ReadFile(DataFolder() / "new/picture.png").value_or(""), testing::StartsWith("\x89PNG"));
  // The first save made this a folder, so no file can be written under its name.
  EXPECT_ANY_THROW(SavePicture(DataFolder() / "new"));
}

TEST_F(Draw, ScreenPointsAndRaysAreInverses) {
  const Ref<Camera> camera = MakeCamera();
  // Seen from the camera the point is 1 to the right, √2 up and 11√2 away. At 18 canvas units to a
  // world unit, that is 160 + 18 across and 90 + 18√2 up.
  EXPECT_LT(glm::distance(camera->ToScreen({1, 0, 2}), Vec3(178, 90 + 18 * std::sqrt(2.f), 11 * std::sqrt(2.f))),
            1e-3f);
  camera->Owner().SetAngles({45, 30, 0});
  // Its height is 0, so a ray through its place on the screen meets the ground exactly there.
  const Vec3 point{3, 0, -2};
  EXPECT_LT(glm::distance(camera->ToWorld(camera->ToScreen(point)), point), 1e-4f);
  EXPECT_LT(glm::distance(camera->RayAt(camera->ToScreen(point)).OnPlane({0, 0, 0}).value(), point), 1e-4f);
}

TEST_F(Draw, TheWorldIsDrawnByOrderThenAgeNeverByDepth) {
  const Ref<WorldSprite> older = MakeSquare(kRed), younger = MakeSquare(kGreen);
  const auto sees = [](uint32_t color) { return Difference(TakePicture().At(160, 90), color) < 8; };
  // Without a camera the world is not drawn.
  EXPECT_TRUE(sees(kBlack));
  // The shift follows the line of sight, so both squares share the middle of the canvas and the
  // younger, though farther away, must be on top.
  younger->Owner().SetPosition(MakeCamera()->Owner().Forward() * 5.f);
  older->SetEnabled(false);
  // Switching off and on must not make the older one count as younger.
  older->SetEnabled(true);
  EXPECT_TRUE(sees(kGreen));
  // Larger than 16 bits can hold, so the order must not be cut down when sorting.
  older->order = 70000;
  EXPECT_TRUE(sees(kRed));

  const Ref<Object> canvas = Object::Make("Canvas");
  canvas->MarkAsCanvas();
  // Beneath a canvas the sprite no longer belongs to the world, and it returns with its order once
  // it is taken out.
  older->Owner().SetParent(canvas);
  EXPECT_TRUE(sees(kGreen));
  older->Owner().SetParent({});
  EXPECT_TRUE(sees(kRed));
  Destroy(Ref(older->Owner()));
  EXPECT_TRUE(sees(kGreen));
  onCanvas = [](Paint& paint) { paint.AddArea({}, {{0, 0}, {320, 180}}, Color::Hex(kBlue)); };
  EXPECT_TRUE(sees(kBlue));
}

TEST_F(Draw, AWorldSpriteStandsWhateverItsRotationUnlessItLies) {
  MakeCamera();
  const Ref<WorldSprite> square = MakeSquare(kRed);
  square->Owner().SetAngles({90, 0, 0});
  const auto shown = [] {
    Paint paint;
    PaintFrame(paint);
    return BoundsOf(paint.Quads().at(0).corners).Size();
  };
  // Two world units at 18 canvas units each, with no shortening by the camera's pitch. When lying,
  // the height shrinks by the sine of 45 degrees to about 25.5.
  EXPECT_LT(glm::distance(shown(), {36, 36}), 0.01f);
  square->lying = true;
  EXPECT_LT(glm::distance(shown(), {36, 36 * std::sqrt(0.5f)}), 0.01f);
}

}  // namespace
}  // namespace ember
