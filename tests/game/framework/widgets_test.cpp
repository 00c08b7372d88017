// The recycling grid and the behaviours that run by themselves.
#include <gmock/gmock.h>

#include "engine/store/template.h"
#include "game/framework/widgets/adaptive_reuse_grid.h"
#include "game/framework/widgets/behaviours.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

// The widget's markup becomes the only child of a one-line screen, so Child(0) of the instance is
// the widget itself. The template name is the same on each call, and the caller gets a new
// instance each time.
Ref<Object> Show(std::string_view widget) {
  AddTemplates(fmt::format("<screen name='T'>{}</screen>", widget));
  return Instantiate("T", {MakeCanvas("Canvas", 0)})->Child(0);
}

// A view of 600 by 400, whose size comes from a layout that has not run yet, and cells of 200 by 100.
struct Grid : testing::Test {
  // The handler is set after Init and before SetItemCount, so the first window is filled through
  // it and each label carries its own index. The list is emptied at the end, so that a test sees
  // only what its own steps have filled.
  void Make(int count, std::string_view values = "") {
    grid = Show(fmt::format(R"(<col size='600 400'><use part='ReuseList' item='cell' cell='190 90' spacing='10 10'
                                 bar='false' {}><text key='cell' holder='true' active='false'/></use></col>)",
                            values))
               ->GetBelow<AdaptiveReuseGrid>();
    content = grid->Owner().Get<Rect>();
    grid->Init();
    grid->OnItemShow = [this](GridItem& item) {
      filled.push_back(item.index);
      item.itemData->Owner().Get<Label>()->SetText(std::to_string(item.index));
    };
    grid->SetItemCount(count);
    filled.clear();
  }
  void ScrollTo(Vec2 position) const {
    content->SetAnchoredPosition(position);
    RunFrames();
  }
  // Where the widgets stand that are in use, by what they say.
  std::map<int, Vec2> Shown() const {
    // Widgets out of use stay in the tree at scale 0. The scale is tested first, so stoi reads
    // only labels that the handler has given a number.
    std::map<int, Vec2> shown;
    for (const Ref<Label>& label : grid->Owner().GetAllBelow<Label>()) {
      if (label->Owner().LocalScale().x > 0) shown[std::stoi(label->Text())] = label->Area().AnchoredPosition();
    }
    return shown;
  }
  size_t Made() const { return grid->Owner().GetAllBelow<Label>().size(); }

  Ref<AdaptiveReuseGrid> grid;
  Ref<Rect> content;
  std::vector<int> filled;
};

// Three columns and 40 entries make 14 rows, hence the height of 1400. At 250 the first row in
// view is 250 / 100 = 2, so the 15 widgets hold 6 to 20, and of these 15 to 20 are new. Entry 19
// is column 1 of row 6, which puts it at (200, -600).
TEST_F(Grid, MakesOneWindowOfWidgetsAndFillsOnlyThoseThatComeIn) {
  Make(40);
  EXPECT_EQ(content->Size(), Vec2(600, 1400));
  ScrollTo({0, 250});
  EXPECT_THAT(filled, ElementsAre(15, 16, 17, 18, 19, 20));
  EXPECT_EQ(Shown().begin()->first, 6);
  EXPECT_EQ(Shown().at(19), Vec2(200, -600));
  ScrollTo({0, 1000});
  EXPECT_EQ(Shown().rbegin()->first, 39);

  // Fewer entries hide three of the 15 widgets but keep them; Init is what throws them away.
  grid->SetItemCount(12);
  EXPECT_EQ(Made(), 15u);
  EXPECT_EQ(Shown().size(), 12u);
  EXPECT_EQ(Shown().at(0), Vec2(0));
  grid->Init();
  EXPECT_EQ(Made(), 0u);
}

// Sideways the columns are filled first: 400 / 100 gives four rows, and 40 entries make ten
// columns of 200. A drag of 500 to the left passes two whole columns, so the first entry is 2 * 4
// = 8.
TEST_F(Grid, FollowsADragSideways) {
  Make(40, "scrollType='Horizontal'");
  EXPECT_EQ(content->Size(), Vec2(2000, 400));
  ScrollTo({30, 0});
  EXPECT_THAT(filled, IsEmpty());
  RunSeconds(1);
  DragPointer({1200, 540}, {700, 540});
  EXPECT_EQ(Shown().begin()->first, 8);
  EXPECT_EQ(Shown().at(13), Vec2(600, -100));
}

TEST_F(Grid, InsertingAndDeletingFillTheEntriesThatHaveChanged) {
  Make(5);
  grid->InsertItem(3);
  EXPECT_THAT(std::exchange(filled, {}), ElementsAre(3, 4, 5));
  grid->InsertItem(-1);
  EXPECT_THAT(std::exchange(filled, {}), ElementsAre(6));

  grid->SetItemCount(40);
  ScrollTo({0, 1000});
  filled.clear();
  // With 40 entries the last window holds 25 to 39, with 39 it holds 24 to 38. So 24 comes in at
  // the front, while 37 and 38 have new content under an old index.
  grid->DeleteItem(37);
  EXPECT_THAT(filled, UnorderedElementsAre(24, 37, 38));
  filled.clear();
  grid->CallShow_OnItemShow();
  EXPECT_THAT(filled, SizeIs(1));
  grid->RefrashTaoZhuangItemGrid();
  for (const auto& [index, place] : Shown()) EXPECT_THAT(filled, testing::Contains(index));
  grid->DeleteALL();
  EXPECT_THAT(Shown(), IsEmpty());
}

// Entry 39 is in row 13, at 1300, but the content ends at 1400 - 400 = 1000. Entry 7 is in row 2,
// at 200, and the later call wins over the one to 0 that has just begun.
TEST_F(Grid, ScrollsToAnEntryAsFarAsTheContentAllows) {
  Make(40);
  grid->ToIndex(39);
  RunSeconds(2);
  EXPECT_EQ(content->AnchoredPosition(), Vec2(0, 1000));
  grid->ToIndex(0);
  grid->ToIndex(7);
  RunSeconds(2);
  EXPECT_EQ(content->AnchoredPosition(), Vec2(0, 200));
}

TEST_F(Grid, StepScrollingReachesTheFirstEntryAfterTheWindowAndEndsWhenNothingMoves) {
  Make(40);
  grid->TaoZhuanDongHua(15, 5);
  RunSeconds(1);
  EXPECT_EQ(filled.back(), 15);

  filled.clear();
  // Steps backwards from near the top cannot get to 35, so the scroll has to give up. If it were
  // still waiting, 35 would be filled a second time when the jump below brings it into view.
  grid->TaoZhuanDongHua(35, -5);
  ScrollTo({0, 1000});
  RunSeconds(1);
  EXPECT_EQ(std::ranges::count(filled, 35), 1) << "only by coming into the window";
}

// The interval of 0.05 is raised to 0.1. The waits add up: nothing after 0.07 seconds, two
// characters after 0.27, all four after 1.27. StartEffect begins again from the empty text.
TEST(Behaviours, TypingTakesATenthOfASecondACharacterAtLeast) {
  const Ref<Object> text = Show("<text><TextShow TimeInterval='0.05'/>余烬之幕</text>");
  const auto after = [&](float seconds) {
    RunSeconds(seconds);
    return text->Get<Label>()->Text();
  };
  EXPECT_EQ(after(0.07f), "");
  EXPECT_EQ(after(0.2f), "余烬");
  EXPECT_EQ(after(1), "余烬之幕");
  text->Get<TextShow>()->StartEffect();
  EXPECT_EQ(after(0.15f), "余");
}

TEST(Behaviours, SpinFlashAndMove) {
  const Ref<Object> box = Show(R"(<box size='10 10'><UI_Animatexuanzhuan shunshizhen='true'/><UI_Flashing/>
    <MoveImage onMoving='true' destinationPosition='30 40 0' speed='60' onScaling='true' size='12 10'/></box>)");
  // The spin adds 15 degrees a frame, so 25 frames give 375, and only the frame after that starts
  // the circle again at 15. The way to (30, 40) is 50 long; at speed 60, 25 frames cover 25 of it,
  // which is half, so x is 15.
  RunFrames(25);
  EXPECT_FLOAT_EQ(box->LocalAngles().z, 375);
  EXPECT_NEAR(box->Get<FadeGroup>()->alpha, 1 - 25 / 60.f, 1e-3f);
  EXPECT_NEAR(box->Get<Rect>()->AnchoredPosition().x, 15, 1e-2f);
  EXPECT_EQ(box->Get<Rect>()->Size(), Vec2(12, 10));
  RunFrames();
  EXPECT_FLOAT_EQ(box->LocalAngles().z, 15);
}

TEST(Behaviours, OnlyThePulseGoesOnWhileTheGameStands) {
  Clock::SetScale(0);
  const Ref<Object> box = Show("<box scale='2'><UI_AnimateScale/><UI_Flashing/></box>");
  RunFrames(9);
  EXPECT_NEAR(box->LocalScale().x, 2.5f, 0.01f);
  EXPECT_EQ(box->Get<FadeGroup>()->alpha, 1);
}

// Day gives a red of 1 and night white at half power, 0.5. The choice is random, so twenty lights
// are made to meet both, and the set keeps each value once.
TEST(Behaviours, ALightIsThatOfDayOrNight) {
  std::set<float> reds;
  for (int i = 0; i < 20; ++i) {
    const Ref<Object> light = Show("<image><LightControl day='ff0000' night='ffffff' nightPower='0.5'/></image>");
    RunFrames();
    reds.insert(light->Get<Drawable>()->color.r);
  }
  EXPECT_THAT(reds, ElementsAre(0.5f, 1));
}

}  // namespace
}  // namespace ember
