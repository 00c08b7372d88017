/*
 * Checks what a player can see and touch: which widget takes a hit, why one is unseen, and what
 * colour a pixel gets. Hits and pointer events count y from the bottom, pictures from the top, so
 * one spot has two notations here. Tests that open several screens in a row destroy each before
 * the next, as the old one would still cover the middle. The last two work through the sample
 * screen, first in two widths, then under random input, and check what must hold afterwards.
 */
#include "engine/ui/sight.h"

#include <set>

#include "engine/base/random.h"
#include "engine/draw/canvas_size.h"
#include "engine/draw/picture.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "tests/engine/ui/screen_fixture.h"

namespace ember {
namespace {

constexpr Vec2 kMiddle{960, 540};

// Pixels of a glance are canvas places divided by ten: 96, 54 is the middle.
class SightTest : public ScreenFixture {
 protected:
  // A tenth of the canvas is enough, and quick.
  static auto Glance() { return TakePicture({192, 108}); }
};

TEST_F(SightTest, TheTopmostGraphicThatTakesHitsWins) {
  const std::string a = "<button key='a' size='99 99'/>", b = "<button key='b' size='99 99'/>";
  // Later siblings lie on top. Pictures, texts and plain boxes let a hit through, and so does a
  // scale of zero, but an alpha of zero doesn't. The mask is 9 wide around 980 and so leaves out
  // 960, though the button inside reaches there. An order lifts a box above later siblings, but a
  // nested canvas goes before the order of any box outside it.
  const std::pair<std::string, std::string> cases[] = {
      {a + b, "b"},
      {a + "<image color='red' size='99 99'/><text>字</text><box size='99 99'/>", "a"},
      {a + "<box active='false'>" + b + "</box>", "a"},
      {a + "<box><FadeGroup blocksHits='false'/>" + b + "</box>", "a"},
      {a + "<box alpha='0'>" + b + "</box>", "b"},
      {a + "<box scale='0'>" + b + "</box>", "a"},
      {a + "<box mask='true' size='9 9' pos='20 0'>" + b + "</box>", "a"},
      {"<box order='1'>" + a + "</box>" + b, "a"},
      {"<canvas order='30'>" + a + "</canvas><box order='100'>" + b + "</box>", "a"},
  };
  for (const auto& [body, top] : cases) {
    Open(body);
    EXPECT_EQ(TopHitAt(kMiddle), Find(top)) << body;
    Destroy(screen_);
  }
  Open(a + b);
  // All hits at the spot, the topmost first.
  EXPECT_EQ(HitsAt(kMiddle), (std::vector{Find("b"), Find("a")}));
}

// Stands for any drawable that raises an error in the middle of painting.
struct Unpaintable : Drawable {
  void Draw(Paint&, const Plane&, float) const override { Fail("no paint"); }
};

TEST_F(SightTest, AWidgetThatFailsToPaintTakesNoOtherWithIt) {
  Open("<box key='a'/><image color='ff0000' size='* *' grey='true'/>");
  Find("a")->Add<Unpaintable>();
  // The image comes after the failing widget and must still be painted. Equal channels show that
  // the red was turned grey.
  EXPECT_EQ(Glance().At(96, 54), 0xff393939);
  EXPECT_TRUE(log_.Has("Test(Clone)/a"));
  expectedProblems_ = 1;
}

TEST_F(SightTest, SaysWhyAPlayerDoesNotSeeAWidget) {
  const std::string a = "<text key='a'>看得见</text>", wall = "<box name='Wall' color='red' size='* *'/>";
  // What lies before a widget or inside it doesn't cover it. Alphas multiply: 0.2 * 0.2 = 0.04 is
  // too faint to count as seen. The text in the narrow mask is centred there, and is still
  // reported because it doesn't show in full.
  const std::pair<std::string, std::string> cases[] = {
      {wall + a + "<use part='Shade'/>", ""},
      {"<box key='a' size='50 50'>" + wall + "</box>", ""},
      {"<box key='a' size='50 50'/>" + wall, "covered by Canvas/Test(Clone)/Wall"},
      {wall + "<box key='a' size='50 50'/>", ""},
      {a + wall, "covered by Canvas/Test(Clone)/Wall"},
      {"<box active='false'>" + a + "</box>", "hidden"},
      {"<box alpha='0.2'><box alpha='0.2'>" + a + "</box></box>", "faded out"},
      {"<box scale='0'>" + a + "</box>", "scaled to nothing"},
      {"<box pos='970 0'>" + a + "</box>", "outside the canvas or its mask"},
      {"<box mask='true' size='30 99'>" + a + "</box>", "outside the canvas or its mask"},
  };
  for (const auto& [body, reason] : cases) {
    Open(body);
    // A widget that is seen has no reason at all, which the table writes as an empty text.
    EXPECT_EQ(WhyUnseen(*Find("a")).value_or(""), reason) << body;
    Destroy(screen_);
  }
}

TEST_F(SightTest, AnImageShowsItsFilledPartAndNothingWithoutASprite) {
  Open("<image color='000000' size='* *'/><box alpha='0.5'><image key='a' color='ff0000' size='1920 1080'/></box>");
  const Ref<Image> image = Find<Image>("a");
  image->fillFrom = FillFrom::Bottom;
  image->SetFill(0.25f);
  // A quarter from the bottom covers 810 to 1080, rows 81 and below in the glance, so row 90 is
  // filled and row 70 isn't. Half of the red over black gives about 128.
  EXPECT_NEAR(Glance().At(96, 90) >> 16 & 255, 128, 2);
  EXPECT_EQ(Glance().At(96, 70), 0xff000000);
  image->SetSprite(nullptr);
  EXPECT_EQ(Glance().At(96, 90), 0xff000000);
}

TEST_F(SightTest, AListFadesOutWhereItGoesOnAndIsHitThereAllTheSame) {
  Open(
      "<scroll size='400 400'><col><button key='a' color='ff0000' size='* 1000'>"
      "<box order='1' color='0000ff' size='100 *' anchor='left'/></button></col></scroll>");
  const Snapshot picture = TakePicture();
  // The view reaches from 340 to 740. Its upper edge stays at full red because the list begins
  // there; the lower one fades because the list goes on.
  const std::tuple<int, int, int> spots[] = {{960, 341, 255}, {960, 700, 255}, {960, 722, 68}, {960, 738, 0}};
  for (const auto& [x, y, red] : spots) EXPECT_NEAR(picture.At(x, y) >> 16 & 255, red, 8) << y;
  // The blue box has an order of its own and keeps its full colour in the same row where the red
  // has faded to nothing.
  EXPECT_EQ(picture.At(800, 738), 0xff0000ff);
  EXPECT_EQ(TopHitAt({960, 1080 - 738}), Find("a"));
}

TEST_F(SightTest, AnImageThatIsCutToItsRectangleStaysWhenItTurns) {
  Open("<image key='a' sprite='bg_dusk' fit='cover' size='400 400'/>");
  Find("a")->SetLocalAngles({0, 0, 45});
  EXPECT_NE(Glance().At(90, 54), 0xff000000);
}

TEST_F(SightTest, ATurnedTextIsSeenWithAllItsCorners) {
  Open("<text key='a'>余烬之幕</text>");
  const Vec2 upright = SeenBox(*Find("a")).Size();
  Find("a")->SetLocalAngles({0, 0, 45});
  const Vec2 turned = SeenBox(*Find("a")).Size();
  // Turned by 45 degrees, a box of w by h needs (w + h) / sqrt(2) both ways: 100 by 40 would need
  // about 99.
  EXPECT_NEAR(turned.x, (upright.x + upright.y) / std::sqrt(2), 0.1);
  EXPECT_NEAR(turned.y, turned.x, 0.1);
}

TEST_F(SightTest, ATextShowsWhereverItOverflowsTo) {
  // The box lies around -540, wholly left of the canvas; only the unwrapped line reaches into it.
  Open("<text size='100 100' pos='-1500 0' wrap='false'>" + std::string(100, 'W') + "</text>");
  EXPECT_TRUE(std::ranges::any_of(Glance().pixels, [](uint32_t pixel) { return pixel != 0xff000000; }));
}

TEST_F(SightTest, EveryKindOfButtonAnswersVisibly) {
  for (const std::string rest : {"style='main'>好", "sprite='re_gold'>", "><image sprite='re_gold' size='* *'/>"}) {
    Open("<button key='b' size='400 400' " + rest + "</button>");
    // Collects different pictures: at rest, under the pointer, pressed and disabled make four.
    std::set<std::vector<uint32_t>> looks{Glance().pixels};
    for (const EventKind kind : {EventKind::PointerMove, EventKind::PointerDown}) {
      Point(kind, kMiddle);
      looks.insert(Glance().pixels);
    }
    // Lets go far from the button, so it must return to a look already in the set, the one at
    // rest; otherwise the count at the end would be wrong.
    Point(EventKind::PointerUp, {5, 5});
    EXPECT_TRUE(looks.contains(Glance().pixels));
    Find<Button>("b")->interactable = false;
    looks.insert(Glance().pixels);
    EXPECT_EQ(looks.size(), 4u) << rest;
    Destroy(screen_);
  }
}

TEST_F(SightTest, NoTextOfTheSampleScreenIsCutOffInEitherWidth) {
  screen_ = Instantiate("Sample", {canvas_});
  // The wider canvas reuses the same screen, so the frames after the change must lay it out anew
  // before the texts are checked.
  for (const float width : {1920, 2340}) {
    SetCanvasSize({width, 1080});
    RunFrames();
    for (const Ref<Label>& label : screen_->GetAllBelow<Label>()) EXPECT_FALSE(label->IsCutOff()) << label->Text();
    for (const Ref<Button>& button : screen_->GetAllBelow<Button>()) EXPECT_FALSE(WhyUnseen(button->Owner()));
  }
}

TEST_F(SightTest, TheSampleScreenStandsAThousandRandomPressesAndDrags) {
  screen_ = Instantiate("Sample", {canvas_});
  // A fixed seed, so a failing run can be repeated. Places reach 50 beyond each edge, since a
  // pointer may also leave the canvas.
  Dice dice(7);
  const auto anywhere = [&] { return Vec2{dice.Float(-50, 1970), dice.Float(-50, 1130)}; };
  for (int i = 0; i < 1000; ++i) {
    const int pointer = dice.Int(kSecondaryButton, 2);
    Vec2 position = anywhere();
    Point(EventKind::PointerDown, position, pointer);
    // Moves position itself, so that the pointer is later released where it was dragged to.
    if (dice.Int(0, 2)) Point(EventKind::PointerMove, position = glm::mix(position, anywhere(), 0.3f), pointer);
    if (dice.Int(0, 4) == 0) Type("字", dice.Int(0, 2) ? EventKind::Text : EventKind::Composition);
    if (dice.Int(0, 4) == 0) Strike(static_cast<Key>(dice.Int(0, static_cast<int>(Key::End) + 1)));
    // Now and then a finger stays down while the others go on.
    if (dice.Int(0, 8)) Point(dice.Int(0, 9) ? EventKind::PointerUp : EventKind::PointerCancel, position, pointer);
    if (i % 200 == 0) Glance();
  }
  // Fingers may still be down here. They are lifted, and the seconds after that let movement come
  // to rest before the lasting rules are checked.
  ReleaseAllInput();
  RunSeconds(5);
  const std::vector<Ref<Toggle>> rows = Find<ToggleGroup>("HeroList")->Toggles();
  EXPECT_EQ(std::ranges::count_if(rows, [](const Ref<Toggle>& row) { return row->IsOn(); }), 1);
  EXPECT_NE(Find("SkillPage")->IsActive(), Find("DrillPage")->IsActive());
  // Allows 0 to 1 with a hair of tolerance; a position that isn't a number fails too.
  EXPECT_NEAR(Find<ScrollView>("HeroView")->RelativePosition().y, 0.5, 0.5001);
  for (const Ref<Toggle>& row : rows) EXPECT_NE(row->ShownState(), ControlState::Pressed);
}

}  // namespace
}  // namespace ember
