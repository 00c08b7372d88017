/*
 * Checks the way from drawing text to the sprites that the game finds. Painted resolves a snippet
 * and rasterises it on 40 by 40 pixels, so that a test can ask for single pixels; other tests look
 * at the real content. The Maker fixture builds atlases in a scratch copy of the sample drawings,
 * and its tests call Make again after a change to see what is painted, kept or removed. Each Make
 * starts with a new library and workshop on the same folder.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <pugixml.hpp>

#include "engine/base/build.h"
#include "engine/base/failure.h"
#include "engine/base/files.h"
#include "engine/base/folder_lock.h"
#include "engine/base/text.h"
#include "engine/draw/page_file.h"
#include "engine/draw/sprite.h"
#include "tests/support/support.h"
#include "tools/pages/figures/figures.h"
#include "tools/pages/sheet.h"
#include "tools/pages/sprite_files.h"

namespace ember {
namespace {

namespace fs = std::filesystem;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr uint32_t kRed = 0xffff0000, kBlue = 0xff0000ff, kWhite = 0xffffffff;

int Alpha(uint32_t pixel) { return static_cast<int>(pixel >> 24); }
int Green(uint32_t pixel) { return static_cast<int>(pixel >> 8 & 255); }

// The library is new in each call, so no id shared by one case reaches the next. The name "test"
// is the place that a DrawingError gives before its line number.
Bitmap Painted(std::string_view body, const Skin& skin = {}) {
  DrawingLibrary library;
  library.Share(ContentFolder() / "sprites/materials.svg");
  return Rasterise({{0, 0, 40, 40}, 1, 1, library.Resolve(body, skin, "test")});
}

TEST(Drawings, LayersAreTreated) {
  // Covers pixels 10 to 29 on both axes. Grown by 3 it reaches pixel 7 but not 6, and a shadow
  // moved by 5 reaches 34 but leaves 9 clear. A clipped layer shows only where the square has
  // paint: at 15 it covers the square, at 5 there is nothing to cover.
  const std::string square = "<rect x='10' y='10' width='20' height='20' fill='#f00' ";
  const struct {
    std::string body;
    int x, y;
    uint32_t pixel;
  } cases[] = {
      {square + "fx='grow 3 #0000ff'/>", 7, 20, kBlue},
      {square + "fx='grow 3 #0000ff'/>", 6, 20, 0},
      {square + "fx='grow 3 #0000ff'/>", 10, 20, kRed},
      {square + "fx='shadow 5 0 0 1 #0000ff'/>", 34, 20, kBlue},
      {square + "fx='shadow 5 0 0 1 #0000ff'/>", 9, 20, 0},
      {square + "/><rect fx='clip' width='20' height='40' fill='#00f'/>", 15, 20, kBlue},
      {square + "/><rect fx='clip' width='20' height='40' fill='#00f'/>", 25, 20, kRed},
      {square + "/><rect fx='clip' width='20' height='40' fill='#00f'/>", 5, 20, 0},
      {square + "/><rect fx='erase' width='20' height='40'/>", 15, 20, 0},
      {"<g opacity='.5'>" + square + "/>" + square + "/></g>", 20, 20, 0x80ff0000},
      {"<g transform='translate(8 0)'>" + square + "fx='fade 1'/></g>", 36, 20, kRed},
      {"<rect fx='relief 6 1 1;blur 3' width='40' height='40' fill='#f00'/>", 20, 39, kRed},
  };
  // Two squares in a group of half opacity must give alpha 0x80, because the group is faded as one
  // picture. Fading each square by itself would let them add up to about 0xbf.
  for (const auto& [body, x, y, pixel] : cases) EXPECT_EQ(Painted(body).At(x, y), pixel) << body << " at " << x;
}

TEST(Drawings, DashesStayOnTheirLineWhateverWasDrawnBefore) {
  // The zigzag adds about 80 units of path per turn, some 2400 in all, and its opacity of 0 leaves
  // no paint of its own. The ring that follows must look as if nothing had been drawn before it.
  std::string before = "<path fill='none' stroke='#f00' opacity='0' d='M0 20";
  for (int i = 0; i < 30; ++i) before += "h40l-40 3";
  const auto ring = [&](const std::string& dashes) {
    return Painted(before + "'/><circle cx='20' cy='20' r='12' fill='none' stroke='#f00' stroke-width='2'" + dashes +
                   "/>");
  };
  const Bitmap whole = ring(""), dashed = ring(" stroke-dasharray='7 3'");
  // Dashes are pieces of the whole ring, so a dashed pixel may exceed the same pixel of the whole
  // ring by no more than 30 of 255. Paint beside the ring, where the whole one is clear, would
  // break this.
  for (size_t i = 0; i < whole.pixels.size(); ++i) {
    EXPECT_LE(Alpha(dashed.pixels[i]), Alpha(whole.pixels[i]) + 30) << i % 40 << " " << i / 40;
  }
}

TEST(Drawings, LightComesFromAboveEvenWhenMirrored) {
  // The transform maps y to 40 - y, so the rectangle from 8 to 32 lands on its own place upside
  // down. Row 9 of the picture was its lower edge and must still come out lighter than the grey of
  // 128, row 30 darker.
  const Bitmap bitmap = Painted(
      "<rect fx='relief 5 .8 .8' transform='translate(0 40) scale(1 -1)' x='8' y='8' width='24' height='24' "
      "fill='#808080'/>");
  EXPECT_GT(Green(bitmap.At(20, 9)), 160);
  EXPECT_LT(Green(bitmap.At(20, 30)), 96);
}

TEST(Drawings, SkinsRecolourMaterials) {
  const std::string body = "<rect width='40' height='40' fill='url(#main)'/>";
  EXPECT_EQ(Painted(body, {{"main", "jade"}}).pixels, Painted("<rect width='40' height='40' fill='jade'/>").pixels);
  // A skin given as a hex colour becomes a shading from light to dark: the middle keeps the green
  // of 0x80 within 4, and the top is more than 60 lighter than the bottom.
  const Bitmap shaded = Painted(body, {{"main", "208020"}});
  EXPECT_NEAR(Green(shaded.At(20, 20)), 0x80, 4);
  EXPECT_GT(Green(shaded.At(20, 1)), Green(shaded.At(20, 38)) + 60);
}

TEST(Drawings, EachUseHasItsOwnValuesAndGradients) {
  // Both uses stand before their symbol, and another symbol has a white gradient of the same id.
  // The first use keeps the symbol's red, seen at x 10; the second passes its own c and is moved
  // by 20, so x 30 is blue.
  const Bitmap bitmap = Painted(R"(
    <symbol id='other'><linearGradient id='g'><stop offset='0' stop-color='#fff'/></linearGradient></symbol>
    <use href='#half'/><use href='#half' x='20' c='#00f'/>
    <symbol id='half' c='#f00'>
      <rect width='20' height='40' fill='g'/>
      <linearGradient id='g'><stop offset='0' stop-color='$c'/><stop offset='1' stop-color='$c'/></linearGradient>
    </symbol>)");
  EXPECT_EQ(bitmap.At(10, 20), kRed);
  EXPECT_EQ(bitmap.At(30, 20), kBlue);
}

TEST(Drawings, RefusesWhatTheReaderWouldDropWithoutAWord) {
  const std::string withGradient = "<rect fill='g'/><linearGradient id='g' ";
  const std::pair<std::string, std::string> cases[] = {
      {withGradient + "y2='1'><stop/></linearGradient>", "percent"},
      {withGradient + "spreadMethod='repeat'><stop/></linearGradient>", "spreadMethod"},
      {withGradient + "/>", "stops"},
      {"<rect fill='gold' fill-opacity='.5'/>", "fill-opacity"},
      {"<rect clip-path='url(#c)'/>", "clip-path"},
      {"<rect class='a b'/>", "class"},
      {"<rect fill='rgba(0,0,0,.5)'/>", "no colour"},
      {"<rect fill='#ff000080'/>", "no colour"},
      {"<rect fill='tan'/>", "no colour"},
      {"<rect fill='$robe'/>", "$robe"},
      {"<rect width='50%'/>", "no number"},
      {"<text>a</text>", "<text>"},
      {"<path d='M0 0a5 5 0 1110 50'/>", "7 numbers"},
      {"<path d='M0 0C1 2 3 4'/>", "6 numbers"},
      {"<g transform='turn(3)'/>", "no transform"},
      {"<g fx='shine 3'/>", "no treatment"},
      {"<g fx='relief 3'/>", "takes 3"},
      {"<g fx='blur -3'/>", "does not fit"},
      {"<use href='#nothing'/>", "names nothing"},
      {"<symbol id='s'><use href='#s'/></symbol><use href='#s'/>", "uses itself"},
      {"<g><rect></g>", "mismatch"},
  };
  for (const auto& [body, reason] : cases) {
    EXPECT_THAT([&] { Painted("\n\n" + body); },
                testing::ThrowsMessage<DrawingError>(AllOf(HasSubstr("test:3: "), HasSubstr(reason))))
        << body;
  }
}

TEST(Sprites, AllAreSoundAndTheThemeNamesOnlyThose) {
  DrawingLibrary library;
  Workshop workshop(DataFolder());
  ShareFigures(ContentFolder(), library, workshop);
  AddSpriteFiles(ContentFolder() / "sprites", library, workshop);
  AddFigures(ContentFolder(), library, workshop);
  EXPECT_THAT(workshop.Problems(), IsEmpty());
  pugi::xml_document theme;
  ASSERT_TRUE(theme.load_file((ContentFolder() / "theme.xml").c_str()));
  for (const pugi::xml_node frame : theme.document_element().children("frame")) {
    for (const char* role : {"sprite", "fill", "shade", "over", "down", "on", "locked", "mark", "bar"}) {
      const std::string name = frame.attribute(role).value();
      // A role that the frame lacks reads as an empty name and passes. A name with a bracket gives
      // its own atlas, as in Kit[btn_main], and is not looked up here; a plain one must be in Kit.
      EXPECT_TRUE(name.empty() || Contains(name, "[") || workshop.Has("Kit", name)) << name;
    }
  }
}

TEST(Drawings, AFigureStandsInThemInItsOwnColours) {
  DrawingLibrary library;
  Workshop workshop(DataFolder());
  ShareFigures(ContentFolder(), library, workshop);
  library.Share(ContentFolder() / "sprites/materials.svg");
  // The skin would turn main red, but it must not reach into the figure that is used.
  const Layer figure = library.Resolve("<use href='#figure.go_player'/>", {{"main", "ff0000"}}, "test");
  const Bitmap bitmap = Rasterise({{-100, -260, 200, 300}, 1, 1, figure});
  // The box starts at -100, -260, so this pixel lies at -20, -25 in the figure's own coordinates,
  // and the one below his feet at 0, 35.
  const uint32_t hem = bitmap.At(80, 235);
  EXPECT_GT(hem & 255, (hem >> 16 & 255) + 20) << "his robe is blue";
  EXPECT_EQ(Alpha(bitmap.At(100, 295)), 0) << "below his feet";
}

TEST(Sprites, TheGameFindsThemByAddress) {
  const Sprite button = FindSprite("btn_main");
  ASSERT_NE(button, nullptr);
  EXPECT_EQ(FindSprite("Kit[btn_main]"), button);
  // The page holds two pixels for each unit of the sprite's size, and level 1 has half the width
  // and height of level 0, thus a quarter of its pixels.
  EXPECT_EQ(button->source.Size(), button->size * 2.f);
  EXPECT_EQ(button->page->LevelPixels(1).size() * 4, button->page->LevelPixels(0).size());
  EXPECT_TRUE(FindSprite("title")->opaque);
  EXPECT_TRUE(FindSprite("ui_window")->hollow);
  EXPECT_EQ(FindSprite("Common[btn_main]"), nullptr);
  EXPECT_FALSE(HasAtlas("Nowhere"));
  // Starts from a real sprite, so that the null afterwards must have been written by ParseValue.
  Sprite parsed = button;
  ParseValue("", parsed);
  EXPECT_EQ(parsed, nullptr);
  EXPECT_THROW(ParseValue("no_such", parsed), Failure);
}

// Works on a copy of the sample drawings.
class Maker : public testing::Test {
 protected:
  // folder_ is initialised before this body runs, so the scratch folder is there to copy into.
  Maker() { fs::copy(TestData() / "pages", folder_, fs::copy_options::recursive); }
  ~Maker() override { fs::remove_all(folder_); }

  Workshop::Result Make() {
    DrawingLibrary library;
    Workshop workshop(folder_);
    AddSpriteFiles(folder_ / "sprites", library, workshop);
    // Taken before Finish, so the list holds what came up while the files were added.
    problems_ = workshop.Problems();
    return workshop.Finish();
  }
  void Draw(const std::string& file, std::string_view text) { WriteFile(folder_ / "sprites" / file, text); }
  fs::path IndexFile() const { return AtlasIndexPath(folder_ / "pages", "Sample"); }
  // Read from disk at each call, so an entry fetched after another Make describes the new atlas.
  // Throws when the index cannot be read.
  AtlasIndex Index() const { return ReadAtlasIndex(IndexFile()).value(); }
  SpriteEntry Entry(const std::string& name) const {
    // The loop's reference to the member keeps the whole temporary index alive until the loop
    // ends.
    for (const SpriteEntry& entry : Index().sprites) {
      if (entry.name == name) return entry;
    }
    Fail("no sprite {}", name);
  }
  fs::path PageOf(const SpriteEntry& entry) const { return folder_ / "pages" / Index().pages.at(entry.page).file; }

  fs::path folder_ = MakeScratchFolder();
  std::vector<std::string> problems_;
};

TEST_F(Maker, DescribesEachSprite) {
  Make();
  EXPECT_THAT(problems_, IsEmpty());
  const SpriteEntry ring = Entry("ring"), cropped = Entry("cropped");
  EXPECT_THAT(ring.out, ElementsAre(1, 2, 1, 2));
  EXPECT_TRUE(ring.hollow && !ring.opaque);
  EXPECT_TRUE(Entry("blue").opaque && !Entry("blue").hollow);
  EXPECT_EQ(cropped.originX, -2);
  EXPECT_EQ(cropped.width, 16);
  // The one sprite on that page is the wide one itself: it shares its page with no other.
  EXPECT_EQ(std::ranges::count(Index().sprites, Entry("wide").page, &SpriteEntry::page), 1);
}

TEST_F(Maker, NoLevelMixesNeighboursOrDarkensEdges) {
  Make();
  for (int level = 0; level < kPageLevels; ++level) {
    for (const auto& [name, colour] : {std::pair{"blue", kBlue}, {"white", kWhite}}) {
      const SpriteEntry at = Entry(name);
      const PagePixels page = ReadPagePixels(PageOf(at), level).value();
      // Goes from one pixel before the sprite to the place 20 full-size pixels after its corner,
      // held inside the page. With at.y 8 on level 1 that is rows 3 to 14. The rim around the
      // sprite must have the sprite's colour too, or a smaller level would blend in a neighbour.
      for (int y = std::max(0, (at.y >> level) - 1); y <= std::min(page.height - 1, (at.y + 20) >> level); ++y) {
        for (int x = std::max(0, (at.x >> level) - 1); x <= std::min(page.width - 1, (at.x + 20) >> level); ++x) {
          ASSERT_EQ(page.pixels[y * page.width + x], colour) << name << " at level " << level;
        }
      }
    }
  }
  const Bitmap cropped = ReadMadeSprites(folder_, "Sample", "cropped").at(0).bitmap;
  // Clear, yet still white beneath: a clear pixel with black in it would darken the edge when
  // pixels are blended.
  EXPECT_EQ(cropped.At(1, 6), 0x00ffffffu);
  EXPECT_EQ(Alpha(cropped.At(2, 6)), 255);
}

TEST_F(Maker, SpritesBeyondOnePageAllKeepTheirPixels) {
  std::string sprites;
  // The name is also the colour, its digits read as hex: sprite 10 has blue 0x10, which is 16.
  for (int i = 10; i < 30; ++i) sprites += fmt::format("<sprite name='{0}' c='#0000{0}'/>", i);
  Draw("Many/tiles.svg",
       "<svg viewBox='0 0 9 9' density='62'><rect width='9' height='9' fill='$c'/>" + sprites + "</svg>");
  Make();
  const std::vector<NamedBitmap> made = ReadMadeSprites(folder_, "Many");
  ASSERT_EQ(made.size(), 20u);
  for (const auto& [name, bitmap] : made) {
    const uint32_t colour = 0xff000000 | std::stoi(name, nullptr, 16);
    // 9 units at density 62 make 558 pixels a side, and each of them must come back in its own
    // colour.
    EXPECT_EQ(std::ranges::count(bitmap.pixels, colour), 558 * 558) << name;
  }
}

TEST_F(Maker, PaintsOnlyWhatChanged) {
  Draw("Other/dot.svg", "<svg viewBox='0 0 8 8'><circle r='4'/></svg>");
  EXPECT_EQ(Make().painted, 6);
  EXPECT_EQ(Make().atlasesWritten, 0);
  const fs::path oldPage = PageOf(Entry("blue"));
  // Holds the folder as a running game does. An optional, so that the lock can be let go in the
  // middle of the test.
  std::optional<FolderLock> runningGame(std::in_place, folder_, FolderLock::Way::Share);

  Draw("shared.svg",
       "<svg><symbol id='block' colour='#f00'><rect width='10' height='10' fill='$colour'/></symbol></svg>");
  const Workshop::Result result = Make();
  // The shared block is now red. Only the sprites that use it are painted again, and only their
  // atlas is written; the one in Other stays as it was.
  EXPECT_EQ(result.painted, 2);
  EXPECT_EQ(result.atlasesWritten, 1);
  EXPECT_EQ(ReadMadeSprites(folder_, "Sample", "blue").at(0).bitmap.At(5, 5), kRed);
  EXPECT_TRUE(fs::exists(oldPage)) << "a running game may still ask for it";
  runningGame.reset();
  // No drawing has changed since, but with the lock gone this run clears the old page away.
  Make();
  EXPECT_FALSE(fs::exists(oldPage));

  // A lost page is enough to have its atlas written again, with no change in the drawings. The
  // atlas whose drawings are gone loses its index and does not count as written.
  fs::remove(PageOf(Entry("blue")));
  fs::remove_all(folder_ / "sprites/Other");
  EXPECT_EQ(Make().atlasesWritten, 1);
  EXPECT_FALSE(fs::exists(AtlasIndexPath(folder_ / "pages", "Other")));
}

TEST_F(Maker, TellsWhatIsBrokenAndGoesOn) {
  Draw("Sample/cut.svg", "<svg viewBox='0 0 8 8'>\n<g>");
  Draw("Sample/more.svg", R"(<svg viewBox='0 0 8 8'>
    <sprite name='blue'/>
    <sprite name='round' like='round'/>
    <sprite name='tight' slice='4'/>
    <sprite name='good'/></svg>)");
  Make();
  EXPECT_THAT(problems_, ElementsAre(HasSubstr("cut.svg:2: "), HasSubstr("more.svg:2: Sample/blue is already"),
                                     HasSubstr("more.svg:3: "), HasSubstr("more.svg:4: ")));
  EXPECT_EQ(Entry("good").width, 16);
}

TEST_F(Maker, FilesThatAreCutOffReadAsNone) {
  Make();
  const fs::path page = PageOf(Entry("blue"));
  // Five bytes less must be noticed in both files, and the next Make must replace them although
  // the drawings are the same.
  for (const fs::path& file : {page, IndexFile()}) fs::resize_file(file, fs::file_size(file) - 5);
  EXPECT_FALSE(ReadPagePixels(page, kPageLevels - 1));
  EXPECT_FALSE(ReadAtlasIndex(IndexFile()));
  Make();
  EXPECT_TRUE(ReadPagePixels(PageOf(Entry("blue")), kPageLevels - 1));
}

TEST(Sheet, FindsThePairThatDiffersOnlyInColour) {
  // Weighted by .299, .587 and .114, this red and this green both give a grey of about 76, and
  // white gives 255. The closest pair must therefore be entries 0 and 2.
  const std::vector<NamedBitmap> sprites = {
      {"red", Bitmap(8, 8, kRed)}, {"white", Bitmap(8, 8, kWhite)}, {"green", Bitmap(8, 8, 0xff008200)}};
  const AlikePair closest = MostAlike(sprites).at(0);
  EXPECT_EQ(closest.first, 0);
  EXPECT_EQ(closest.second, 2);
}

}  // namespace
}  // namespace ember
