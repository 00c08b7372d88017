#include "engine/ui/layout.h"

#include "engine/draw/canvas_size.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "tests/engine/ui/screen_fixture.h"

namespace ember {
namespace {

class LayoutTest : public ScreenFixture {};

Box At(float left, float top, float width, float height) { return {{left, top}, {left + width, top + height}}; }

// Without an anchor a widget lies in the middle of its parent: (1920 - 100) / 2 = 910 and (1080 -
// 50) / 2 = 515. An anchored child of a column is out of the flow, so it ignores the padding of 30
// and takes no room from the others.
TEST_F(LayoutTest, PlacesWidgetsAsWritten) {
  const std::string cell = "<box size='100 50'/>", last = "<box key='a' size='100 50'/>";
  // In the shared row 1920 - 2 * 10 - 2 * 20 - 100 leaves 1760 for three shares of 586.67. The
  // last box would start at 1323.33 but is expected at 1323 with its full width, so places are
  // whole numbers while sizes are not. A grid without fixed columns centres a short last row by
  // itself, (230 - 100) / 2 = 65; with two columns the third cell stays in the first, 1920 - 2 *
  // 60 = 1800.
  const std::pair<std::string, Box> cases[] = {
      {last, At(910, 515, 100, 50)},
      {"<box key='a' size='100 50' anchor='bottom right' pos='-10 -6'/>", At(1810, 1024, 100, 50)},
      {"<box key='a' size='100 50' anchor='top left' pivot='center' pos='300 200'/>", At(250, 175, 100, 50)},
      {"<box key='a' size='* *' margin='10 20 30 40'/>", At(10, 20, 1880, 1020)},
      {"<box key='a' size='* 50' max='600 -' anchor='top'/>", At(660, 0, 600, 50)},
      {"<box key='a' pad='10 5' anchor='top left'>" + cell + "<box size='20 80'/></box>", At(0, 0, 120, 90)},
      {"<row size='* *' pad='10' gap='20'>" + cell + "<box size='2* 9'/><box key='a' size='* *'/></row>",
       At(1323, 10, 1760 / 3.f, 1060)},
      {"<row size='* *'><box size='* *' max='100 -'/><box key='a' size='* *'/></row>", At(100, 0, 1820, 1080)},
      {"<row size='* *'><box size='* *' min='1500 -'/><box key='a' size='* *'/></row>", At(1500, 0, 420, 1080)},
      {"<row size='* *' align='end'>" + cell + "<space/>" + last + "</row>", At(1820, 1030, 100, 50)},
      {"<col size='* *' gap='-10' align='center' justify='end'>" + last + cell + "</col>", At(910, 990, 100, 50)},
      {"<col size='* *'><box size='9 9' active='false'/><box size='9 9' anchor='top'/>" + last + "</col>",
       At(0, 0, 100, 50)},
      {"<col size='* *' pad='30'><box key='a' size='9 9' anchor='top left'/></col>", At(0, 0, 9, 9)},
      {"<col key='a' anchor='top left' gap='4' pad='1'>" + cell + cell + "</col>", At(0, 0, 102, 106)},
      {"<grid size='230 *' anchor='left' gap='10 5' justify='center'>" + cell + cell + last + "</grid>",
       At(65, 55, 100, 50)},
      {"<grid size='* *' cell='60 70' columns='2' justify='end'>" + cell + cell + last + "</grid>",
       At(1800, 70, 60, 70)},
      {"<grid size='* *' cell='60 70' rows='2' gap='-5'>" + cell + cell + last + "</grid>", At(55, 0, 60, 70)},
      {"<col size='210 *' anchor='left'><grid key='a' gap='10'>" + cell + cell + cell + "</grid></col>",
       At(0, 0, 210, 110)},
      {"<scroll size='300 -' max='- 80' anchor='top left' key='a'><col>" + cell + cell + "</col></scroll>",
       At(0, 0, 300, 80)},
  };
  for (const auto& [body, place] : cases) {
    Open(body);
    // Adds up how far both corners are off, so a wrong size fails as well as a wrong place; the
    // tolerance is for thirds such as 1760 / 3.
    EXPECT_LT(glm::distance(PlaceOf("a").min, place.min) + glm::distance(PlaceOf("a").max, place.max), 0.01f)
        << body << " lies at " << testing::PrintToString(PlaceOf("a"));
  }
}

TEST_F(LayoutTest, ALongerTextWrapsAndPushesWhatFollows) {
  Open(
      "<col size='104 -' anchor='top left'><box><text key='t' style='body'>一二</text></box>"
      "<text key='u' style='body'/><box key='a' size='9 9'/></col>");
  // Two lines of 39: the empty text still takes the height of one.
  EXPECT_EQ(PlaceOf("a").min.y, 78);
  Find<Label>("t")->SetText("一\n二");
  Find<Label>("u")->SetText("一二三四<color=red>五</color>");
  // Asks for a width of 52 that the label doesn't have: two characters fit into a line, so five
  // need three lines. The colour tag takes no room.
  EXPECT_EQ(PreferredHeight(*Find<Rect>("u"), 52), 3 * 39);
  RunFrames();
  // The break gives the first text two lines, and five characters of 26 are 130 wide, too much for
  // 104, so the second has two as well.
  EXPECT_EQ(PlaceOf("a").min.y, 4 * 39);
  EXPECT_EQ(Find<Label>("u")->PlainText(), "一二三四五");
  EXPECT_FALSE(Find<Label>("u")->IsCutOff());
}

TEST_F(LayoutTest, ACentredTextHasNoShortLastLine) {
  Open("<text key='t' style='body' align='center' size='160 200'>一二三四五六七</text>");
  // Six characters would fill 156 of the 160 and leave one alone, so a centred text is split into
  // four and three instead.
  EXPECT_EQ(Find<Label>("t")->Shaped().lineWidths, (std::vector<float>{104, 78})) << "six would fit into a line";
  Find<Label>("t")->align.x = 0;
  Find<Label>("t")->SetText("一二三四五六七。");
  // Aligned to the left, lines are filled greedily again: six characters, then the last one with
  // its full stop.
  EXPECT_EQ(Find<Label>("t")->Shaped().lineWidths, (std::vector<float>{156, 52}));
}

TEST_F(LayoutTest, TellsWhenATextIsCutOff) {
  // Five characters need 130 by 39. A box that is merely too low for its single line, 30 instead
  // of 39, doesn't count as cutting it; a second line that finds no room does. Shrinking helps at
  // 104 by 39 but not at 40 by 20.
  const std::pair<std::string, bool> cases[] = {
      {"size='130 30'", false},
      {"size='104 39'", true},
      {"size='104 -' lines='1'", true},
      {"size='104 39' wrap='false'", true},
      {"size='104 39' overflow='cut'", true},
      {"size='104 39' overflow='shrink'", false},
      {"size='40 20' overflow='shrink'", true},
  };
  for (const auto& [attributes, cut] : cases) {
    Open("<text key='t' style='body' " + attributes + ">一二三四五</text>");
    EXPECT_EQ(Find<Label>("t")->IsCutOff(), cut) << attributes;
  }
}

TEST_F(LayoutTest, FollowsChildrenThatComeGoAndMove) {
  Open(
      "<col key='list' anchor='top left'><box key='a' size='50 10'/><box key='b' size='50 20'/></col>"
      "<row key='row' active='false' size='* 30'><text size='* *'>x</text></row>");
  // The row is inactive, and so is its copy until it is switched on; only then does it take room
  // in the list.
  const Ref<Object> copy = Copy(*Find("row"), {Find("list")});
  copy->SetActive(true);
  copy->MakeFirstSibling();
  Destroy(Find("a"));
  RunFrames();
  // The copy is now first and 30 high, so it pushes the other box down by 30. Its own width is the
  // 50 that this box gives the list.
  EXPECT_EQ(PlaceOf("b"), At(0, 30, 50, 20));
  EXPECT_EQ(copy->Child(0)->Get<Rect>()->Size(), Vec2(50, 30));

  Find<Layout>("list")->SetEnabled(false);
  copy->SetActive(false);
  RunFrames();
  // A disabled layout leaves its children where they were, even though the copy above has gone;
  // switching it on again must catch up without any further change.
  EXPECT_EQ(PlaceOf("b").min.y, 30);
  Find<Layout>("list")->SetEnabled(true);
  RunFrames();
  EXPECT_EQ(PlaceOf("b").min.y, 0);
}

TEST_F(LayoutTest, AnImageTakesTheSizeOfAnotherFrame) {
  Open("<image key='a' style='check'/><image key='b' style='medal'/>");
  ASSERT_NE(PlaceOf("a"), PlaceOf("b"));
  Find<Image>("a")->SetStyle("medal");
  RunFrames();
  EXPECT_EQ(PlaceOf("a"), PlaceOf("b"));
}

TEST_F(LayoutTest, WorksOnlyWhereSomethingChanged) {
  std::string rows;
  for (int i = 0; i < 100; ++i) rows += "<row size='* 10'><text>x</text><box size='* *'/></row>";
  Open("<row size='* *'><col size='* *'>" + rows + "</col><col size='300 300'><text key='t'/></col></row>");
  // The count after the first layout is the base. Idle frames may not raise it, and one changed
  // text may cost two layouts, not one for each of the hundred rows.
  const int before = LayoutCount();
  RunFrames(5);
  EXPECT_EQ(LayoutCount(), before);
  Find<Label>("t")->SetText("longer");
  RunFrames();
  EXPECT_EQ(LayoutCount(), before + 2);
}

TEST_F(LayoutTest, LaysOutOnDemandBeforeTheFirstFrameAndWhileHidden) {
  // Uses Build instead of Open, so no frame has run, and the row is inactive too. The request
  // alone must work out the parents first: 1920 - 920 = 1000.
  Build("<row size='* *' active='false'><box size='920 *'/><col size='* *'><box key='a' size='* *'/></col></row>");
  LayOutNow(*Find<Rect>("a"));
  EXPECT_EQ(Find<Rect>("a")->Size(), Vec2(1000, 1080));
}

TEST_F(LayoutTest, FollowsAWiderCanvasAlsoWhenShownLater) {
  Open("<row key='row' size='* *' active='false'><space/><box key='a' size='100 50'/></row>");
  SetCanvasSize({2340, 1080});
  // This frame passes while the row is still hidden, so the new width must not be forgotten before
  // the row is shown: 2340 - 100 = 2240.
  RunFrames();
  Find("row")->SetActive(true);
  RunFrames();
  EXPECT_EQ(PlaceOf("a"), At(2240, 0, 100, 50));
}

TEST_F(LayoutTest, CatchesUpWithWhatChangedWhileHidden) {
  // Both boxes have fixed sizes, so nothing around the text changes with it; the text itself must
  // remember that it is out of date.
  Open("<box size='500 500'><box size='400 400'><text key='t' style='body'/></box></box>");
  screen_->SetActive(false);
  Find<Label>("t")->SetText("一二");
  RunFrames();
  screen_->SetActive(true);
  RunFrames();
  EXPECT_EQ(Find<Rect>("t")->Width(), 52);
}

TEST_F(LayoutTest, AnotherParentKeepsTheWorldPlaceOrTheAnchoredOne) {
  Open(
      "<box key='small' size='200 200'/><box key='a' size='* 50' anchor='top left' pos='0 10'><box key='b' "
      "size='10 10' anchor='right'/></box>");
  const Box a = PlaceOf("a"), b = PlaceOf("b");
  Find("a")->SetParent(Find("small"), Keep::WorldPlacement);
  RunFrames();
  EXPECT_EQ(PlaceOf("a"), a);
  EXPECT_EQ(PlaceOf("b"), b);
  Find("a")->SetParent(screen_, Keep::WorldPlacement);
  Find("a")->SetParent(Find("small"), Keep::LocalPlacement);
  // The stretched width and the offset of 10 now refer to the small box, which covers 860 to 1060
  // across and starts at 440, hence 200 wide at 450. No frame runs before this is read.
  EXPECT_EQ(PlaceOf("a"), At(860, 450, 200, 50));
}

TEST_F(LayoutTest, CodeBuildsAndMovesAWidgetPieceByPiece) {
  const Ref<Rect> rect = MakeWidget("Made", canvas_);
  const Ref<Image> image = rect->Owner().Add<Image>();
  rect->StretchOverParent();
  rect->SetOffsets({{10, 20}, {-30, -40}});
  // BoxOnCanvas has y up, unlike PlaceOf: the offsets count from the lower left and the upper
  // right corner, 1920 - 30 = 1890 and 1080 - 40 = 1040.
  EXPECT_EQ(rect->BoxOnCanvas(), (Box{{10, 20}, {1890, 1040}}));

  rect->SetSize({100, 100});
  rect->SetAnchor({0, 0});
  MoveAnchoredTo(rect, {300, 200}, 0.2f);
  FadeTo(image, 0.5f, 0.2f);
  // Longer than both animations of 0.2, so each must have landed exactly on its end value.
  RunSeconds(0.3f);
  EXPECT_EQ(rect->Owner().Position(), Vec3(300, 200, 0));
  EXPECT_EQ(image->color.a, 0.5f);

  rect->Owner().SetLocalScale(Vec3(2));
  // The point is 20 to the right of the widget's position, which is 10 in its own measure at a
  // scale of 2. At a scale of zero there is no way back, so the result is empty.
  EXPECT_EQ(rect->ScreenToLocal({320, 200}), Vec2(10, 0));
  rect->Owner().SetLocalScale(Vec3(0));
  EXPECT_FALSE(rect->ScreenToLocal({300, 200}));
}

TEST_F(LayoutTest, NamesTheLineOfAFaultAndBuildsTheRest) {
  Open("\n<box size='wide'/>\n<text style='gaudy'/>\n<box anchor='middle'/>\n<scroll/>\n<box key='a'/>");
  expectedProblems_ = 4;
  for (const char* line : {":2:", ":3:", ":4:", ":5:"}) EXPECT_TRUE(log_.Has(line)) << line;
  EXPECT_TRUE(Find<Rect>("a"));
}

}  // namespace
}  // namespace ember
