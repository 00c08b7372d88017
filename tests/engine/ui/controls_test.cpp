/*
 * Opens small screens from markup, feeds them pointer, wheel, key and text input, and checks what
 * buttons, gestures, toggles, sliders, scroll views and input fields do and tell. Handlers count
 * clicks or append to one string, so that the order of notifications can be compared as a whole.
 * Screens come from Open, or from OpenList for a scroll view that has yet to be laid out. Tap and
 * Drag include the release, while Pull leaves the pointer down. Positions rest on a canvas whose
 * middle is at x = 960.
 */
#include "engine/input/text_input.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "tests/engine/ui/screen_fixture.h"

namespace ember {
namespace {

class ControlTest : public ScreenFixture {
 protected:
  void Count(std::string_view key) {
    Find<Button>(key)->clicked.Add([this] { ++clicks_; });
  }
  // The key is copied into the handler, which outlives this call. "a+" means that a went on and
  // "a-" that it went off.
  void Listen(const std::string& key) {
    Find<Toggle>(key)->changed.Add([=, this](bool on) { heard_ += key + (on ? "+" : "-"); });
  }
  // The view is 400 high, the content 1000.
  Ref<ScrollView> OpenList(const std::string& attributes = "") {
    // Content 1000 high in a view of 400 can scroll by 600, the figure behind many expected values
    // below. The button fills the top 300, so the middle of the view lies on it.
    Build("<scroll key='view' size='400 400' " + attributes +
          "><col key='list'><button key='b' size='* 300'/><box size='* 700'/></col></scroll>");
    return Find<ScrollView>("view");
  }
  // Reads the object with the key "list", so markup that is to be measured with this needs one.
  // Grows as the content moves up.
  float Scrolled() const { return Find("list")->LocalPosition().y; }

  int clicks_ = 0;
  std::string heard_;
};

TEST_F(ControlTest, AButtonIsClickedByAPrimaryPressThatEndsOnIt) {
  // The image in the middle takes the hits, so these presses reach the button through its child. A
  // drag of 50 ends inside the 200 wide button and still clicks; one of 500 does not.
  Open("<button key='b' style='main' size='200 64'><image hits='true' size='20 20'/></button>");
  Count("b");
  Tap("b");
  Tap(MiddleOf("b"), 0);
  Drag(MiddleOf("b"), {50, 0});
  EXPECT_EQ(clicks_, 3);

  Tap(MiddleOf("b"), kSecondaryButton);
  Drag(MiddleOf("b"), {500, 0});
  Point(EventKind::PointerDown, MiddleOf("b"));
  Point(EventKind::PointerCancel, MiddleOf("b"));
  Find<Button>("b")->interactable = false;
  Tap("b");
  Find<Button>("b")->interactable = true;
  // Switching off a group above the button blocks it although its own flag is on again.
  screen_->Add<FadeGroup>()->interactable = false;
  Tap("b");
  EXPECT_EQ(clicks_, 3);
}

TEST_F(ControlTest, ADoubleClickPressesNeitherWhatItOpensNorWhatItUncovers) {
  Open("<button key='b' size='200 64'/><button key='window' active='false' size='400 400'/>");
  const Ref<Object> window = Find("window");
  Find<Button>("b")->clicked.Add([=] { window->SetActive(true); });
  Find<Button>("window")->clicked.Add([=] { window->SetActive(false); });
  // The first tap of each pair opens or closes the window, and the second lands on what has just
  // appeared. It must do nothing, or the window would be back in its old state. The pause
  // afterwards ends this guard before the next pair.
  for (const bool isOpen : {true, false, true}) {
    Tap("b");
    Tap("b");
    EXPECT_EQ(window->IsActive(), isOpen);
    RunSeconds(0.3f);
  }
}

TEST_F(ControlTest, BackCanBePressedQuicklyPageByPage) {
  Open(
      "<box key='first' size='* *'><row name='TopBar'><button name='Back' size='200 64'/></row></box>"
      "<box key='second' size='* *'><row name='TopBar'><button name='Back' size='200 64'/></row></box>");
  for (const char* page : {"second", "first"}) {
    Find(page)->GetBelow<Button>()->clicked.Add([=, this] { Find(page)->SetActive(false); });
  }
  for (const char* page : {"second", "first"}) {
    // Here the second tap follows without a pause and does press the button that the first one
    // uncovered, unlike the double click above.
    Tap(Vec2(CanvasSize()) / 2.f);
    EXPECT_FALSE(Find(page)->IsActive());
  }
}

TEST_F(ControlTest, OfTwoFingersThatLetGoAtOnceTheFirstThatIsOnAButtonClicks) {
  Open("<row gap='200'><button key='b' size='200 200'/><button key='other' size='200 200'/></row>");
  for (const char* key : {"b", "other"}) Count(key);
  const auto letGo = [](Vec2 first, Vec2 second) {
    for (const EventKind kind : {EventKind::PointerDown, EventKind::PointerUp}) {
      Point(kind, first, 0);
      Point(kind, second, 1);
    }
  };
  // Both fingers go down before either is lifted, and two buttons released together give one
  // click, for the first. In the second round the first finger is on empty screen and does not use
  // up the click.
  letGo(MiddleOf("b"), MiddleOf("other"));
  EXPECT_EQ(clicks_, 1);
  RunSeconds(0.3f);
  letGo({5, 5}, MiddleOf("other"));
  EXPECT_EQ(clicks_, 2) << "the first only steered";
}

TEST_F(ControlTest, AHandlerMayFailRebindOrDestroyItsButton) {
  Open("<button key='b' size='200 64'/>");
  const Ref<Button> button = Find<Button>("b");
  button->clicked.Add([] { Fail("broken"); });
  button->clicked.Add([&] {
    // The handler clears the list it is being called from and then still uses its capture, so it
    // must stay alive until it returns. The counter added after it runs too, although the list is
    // empty and the button destroyed by then.
    button->clicked.Clear();
    Destroy(button->Owner());
  });
  Count("b");
  Tap("b");
  EXPECT_EQ(clicks_, 1);
  expectedProblems_ = 1;
  EXPECT_TRUE(log_.Has("Canvas/Test(Clone)/b"));
}

TEST_F(ControlTest, GesturesGoToTheNearestAncestorThatTakesThem) {
  Open("<box key='card' size='400 400'><button key='b' size='200 200'/></box>");
  Count("b");
  const Ref<Gestures> gestures = Find("card")->Add<Gestures>();
  Vec2 way(0);
  gestures->On(GestureKind::Drag).Add([&](const Gesture& gesture) { way += gesture.delta; });
  gestures->On(GestureKind::DragEnd).Add([&](const Gesture& gesture) { heard_ += std::to_string(gesture.pointer); });
  // Four units are too short for a drag: the click counts and the card hears nothing. The longer
  // drag stays on the button but goes to the card, with its whole way of (50, 25) and no click.
  Drag(MiddleOf("b"), {4, 0});
  EXPECT_EQ(clicks_, 1);
  Drag(MiddleOf("b"), {50, 25});
  EXPECT_EQ(clicks_, 1);
  EXPECT_EQ(way, Vec2(50, 25));
  // The number of the pointer that Drag uses by default, heard once, since the short drag had no
  // end to tell.
  EXPECT_EQ(heard_, "-1");

  EXPECT_TRUE(IsPointerOverUi());
  Point(EventKind::PointerDown, {5, 5}, 1);
  EXPECT_FALSE(IsPointerOverUi(1));
}

TEST_F(ControlTest, TogglesOfAGroupHearFalseFirst) {
  Open(
      "<row exclusive='true'><toggle key='a' style='tab' on='true'>甲</toggle><toggle key='b' style='tab' "
      "onMark='page'>乙</toggle><toggle key='c' style='tab'>丙</toggle></row><box key='page'/>"
      "<toggle key='d' style='check' anchor='top'>丁</toggle>");
  for (const char* key : {"a", "b", "c", "d"}) Listen(key);
  EXPECT_FALSE(Find("page")->IsActive());
  // The second tap on b changes nothing, because a toggle in an exclusive row cannot be tapped
  // off. The free toggle d goes on and off again.
  for (const char* key : {"b", "b", "d", "d"}) Tap(key);
  Find<Toggle>("b")->Set(true);
  EXPECT_EQ(std::exchange(heard_, ""), "a-b+d+d-");
  EXPECT_TRUE(Find("page")->IsActive());

  // Switches b off as well, without telling either of them.
  Find<Toggle>("a")->SetSilently(true);
  EXPECT_FALSE(Find<Toggle>("b")->IsOn());
  // Added after the listener, so "c+" is heard before this handler hands the row back to a.
  Find<Toggle>("c")->changed.Add([&](bool on) {
    if (on) Find<Toggle>("a")->Set(true);
  });
  Tap("c");
  EXPECT_EQ(heard_, "a-c+c-a+");
}

TEST_F(ControlTest, AToggleThatIsSwitchedBackOnEndsTheOuterSwitch) {
  Open("<row exclusive='true'><toggle key='a' on='true'/><toggle key='b'/></row>");
  Listen("a");
  Listen("b");
  // Runs within the switch to b, between "a-" and "b+". Turning a on again switches b off, and b
  // never hears that it was on. The handler is called once more for "a+", where Set(true) changes
  // nothing and the recursion ends.
  Find<Toggle>("a")->changed.Add([&](bool) { Find<Toggle>("a")->Set(true); });
  Find<Toggle>("b")->Set(true);
  EXPECT_EQ(heard_, "a-b-a+");
}

TEST_F(ControlTest, ASliderTellsOnlyRealChanges) {
  Open("<slider key='s' size='400 56' from='10' to='20' value='15'/>");
  const Ref<Slider> slider = Find<Slider>("s");
  std::vector<float> values;
  slider->changed.Add([&](float value) { values.push_back(value); });
  // A quarter along the 400 wide slider is 12.5. The drag first sets 15 where it presses and then
  // stops at 20, the upper end.
  Tap(MiddleOf("s") - Vec2(100, 0));
  Drag(MiddleOf("s"), {900, 0}, 1);
  // Limited to 20, which is the value already, so nothing is told. A slider that is not
  // interactable ignores the tap but still obeys Set, where -1 becomes 10.
  slider->Set(99);
  slider->interactable = false;
  Tap("s");
  slider->Set(-1);
  slider->SetSilently(17.5f);
  EXPECT_EQ(values, (std::vector<float>{12.5f, 15, 20, 10}));
  // 17.5 is three quarters of the range: 300 of 400, with the handle at 960 - 200 + 300.
  EXPECT_EQ(slider->fill->Width(), 300);
  EXPECT_EQ(slider->handle->Owner().Position().x, 1060);
}

TEST_F(ControlTest, ACopyTakesValuesAndItsOwnPartsButNoHandlers) {
  Open(
      "<col key='row' active='false' exclusive='true'><slider key='s' value='0.25'/><input limit='3'>甲</input>"
      "<toggle style='check' on='true'/><text style='good' lines='1'>乙</text></col>");
  Find<Slider>("s")->changed.Add([&](float) { ++clicks_; });
  const Ref<Object> copy = Copy(*Find("row"), {screen_});
  // The copied row is inactive like its original, so the search has to include hidden objects.
  const Ref<Slider> slider = copy->GetBelow<Slider>(Hidden::Include);
  EXPECT_EQ(slider->Value(), 0.25f);
  // The reference to the fill must lead into the copy, or moving the copied slider would stretch
  // the original.
  EXPECT_TRUE(slider->fill->Owner().IsWithin(*copy));
  slider->Set(1);
  EXPECT_EQ(clicks_, 0);
  EXPECT_EQ(copy->Child(1)->Get<InputField>()->Text(), "甲");
  EXPECT_EQ(copy->Child(1)->Get<InputField>()->mostCharacters, 3);
  EXPECT_TRUE(copy->Child(2)->Get<Toggle>()->IsOn());
  EXPECT_EQ(copy->Child(3)->Get<Label>()->color, Color::Hex(0x8fe08a));
  EXPECT_EQ(copy->Child(3)->Get<Label>()->GetFlow().lines, 1);
}

TEST_F(ControlTest, ADragFromAButtonScrollsGlidesOnAndIsNoClick) {
  const Ref<ScrollView> view = OpenList();
  RunFrames();
  Count("b");
  // Sixty units over 20 frames, a third of a second, make the speed of about 180 that is expected
  // at the release.
  Pull(MiddleOf("view"), {0, 60}, 20);
  EXPECT_EQ(Scrolled(), 60);
  EXPECT_NE(Find<Button>("b")->ShownState(), ControlState::Pressed);
  Point(EventKind::PointerUp, MiddleOf("view") + Vec2(0, 60));
  const float speed = view->Velocity().y;
  EXPECT_NEAR(speed, 180, 15);
  RunSeconds(1);
  // Each second of gliding leaves about 13.5 percent of the speed.
  EXPECT_NEAR(view->Velocity().y, speed * 0.135f, 1);
  EXPECT_GT(Scrolled(), 120);
  view->StopMoving();
  const float stopped = Scrolled();
  RunFrames(3);
  EXPECT_EQ(Scrolled(), stopped);
  EXPECT_EQ(clicks_, 0);
}

TEST_F(ControlTest, AScrollViewKeepsToItsEnds) {
  struct Case {
    std::string attributes;
    float leastPulled, mostPulled, atRest;
  };
  // Pulls 100 past the top end. By default the content gives way by less than the pull and springs
  // back to 0, "clamped" does not move, and "free" without inertia stays where it was put.
  const Case cases[] = {{"", -99, -20, 0},
                        {"ends='clamped'", 0, 0, 0},
                        {"ends='free' inertia='false'", -100, -100, -100},
                        {"vertical='false'", 0, 0, 0}};
  for (const Case& one : cases) {
    OpenList(one.attributes);
    RunFrames();
    Pull(MiddleOf("view"), {0, -100});
    EXPECT_GE(Scrolled(), one.leastPulled) << one.attributes;
    EXPECT_LE(Scrolled(), one.mostPulled) << one.attributes;
    Point(EventKind::PointerUp, MiddleOf("view") - Vec2(0, 100));
    RunSeconds(2);
    EXPECT_EQ(Scrolled(), one.atRest) << one.attributes;
  }
}

TEST_F(ControlTest, TheRelativePositionHoldsBeforeTheFirstLayout) {
  const Ref<ScrollView> view = OpenList();
  // Relative height runs from 1 at the top to 0 at the bottom, so 0.25 is 0.75 * 600 = 450.
  EXPECT_EQ(view->RelativePosition(), Vec2(0, 1));
  view->SetRelativeY(0.25f);
  RunFrames(2);
  EXPECT_EQ(Scrolled(), 450);
  // A position past the end is taken at once, 1.5 * 600 = 900, and then springs back to the end at
  // 600.
  view->SetRelativeY(-0.5f);
  EXPECT_EQ(Scrolled(), 900);
  RunSeconds(2);
  EXPECT_EQ(Scrolled(), 600);
}

TEST_F(ControlTest, WhatIsSeenAtAnEndStaysThereWhenTheViewIsResized) {
  const Ref<ScrollView> view = OpenList();
  view->SetRelativeY(0);
  RunFrames();
  for (const float height : {700, 500}) {
    Find<Rect>("view")->SetHeight(height);
    RunFrames();
    // The bottom of the content stays in sight, so a view of 700 is scrolled by 300 and one of 500
    // by 500.
    EXPECT_EQ(Scrolled(), 1000 - height);
  }
}

TEST_F(ControlTest, WheelAndScrollbarMoveTheContent) {
  const Ref<ScrollView> view = OpenList("bar='true'");
  const Ref<Scrollbar> bar = view->verticalBar;
  RunFrames();
  InputEvent wheel;
  wheel.kind = EventKind::Wheel;
  wheel.position = MiddleOf("view");
  wheel.wheel = {0, -2};
  Feed(wheel);
  RunFrames();
  // Each wheel step moves 90 units. The bar then shows 1 - 180 / 600 = 0.7.
  EXPECT_EQ(Scrolled(), 180);
  EXPECT_FLOAT_EQ(bar->Value(), 0.7f);
  // Grabs the thumb 30 above its centre, which must not make it jump. Its 48 units of way count
  // for 120 of content, at the ratio 1000 to 400.
  Drag(bar->thumb->BoxOnCanvas().Center() + Vec2(0, 30), {0, -48});
  EXPECT_NEAR(Scrolled(), 300, 0.1);

  // While detached, the bar gets a different value. Once attached again it has to follow the view,
  // not move it.
  view->verticalBar = nullptr;
  bar->Set(0);
  RunFrames();
  view->verticalBar = bar;
  RunFrames();
  EXPECT_NEAR(Scrolled(), 300, 0.1);
  // Leaves content of 300 in a view of 400. With nothing to scroll, the bar hides.
  Find("list")->Child(1)->SetActive(false);
  RunFrames();
  EXPECT_FALSE(bar->Owner().IsActive());
}

TEST_F(ControlTest, AListIsSoftWhereItGoesOn) {
  const Ref<ScrollView> view = OpenList();
  RunFrames();
  struct Case {
    float scrolled, top, bottom;
  };
  // The soft edge is as deep as what is hidden beyond it, up to 34. Scrolled to 590 of 600, the
  // bottom has 10 left and the top its full 34.
  for (const Case& one : {Case{-50, 0, 34}, {0, 0, 34}, {20, 20, 34}, {300, 34, 34}, {590, 34, 10}, {600, 34, 0}}) {
    Find<Rect>("list")->SetAnchoredPosition({0, one.scrolled});
    const auto [clear, whole] = view->SoftEnds();
    EXPECT_EQ(clear, view->Viewport().BoxOnCanvas());
    EXPECT_EQ(whole.min - clear.min, Vec2(0, one.bottom)) << one.scrolled;
    EXPECT_EQ(clear.max - whole.max, Vec2(0, one.top)) << one.scrolled;
  }
}

TEST_F(ControlTest, ADragAcrossAnInnerViewScrollsTheOuterOne) {
  Open(
      "<scroll size='400 400'><col key='list'><scroll key='inner' horizontal='true' size='* 300'>"
      "<box key='strip' size='900 *'/></scroll><box size='* 700'/></col></scroll>");
  // The sideways drag moves the inner strip and leaves the outer list at 0. The upward pull from
  // the same place moves the list.
  Drag(MiddleOf("inner"), {-50, 0});
  EXPECT_LT(Find("strip")->LocalPosition().x, -49);
  EXPECT_EQ(Scrolled(), 0);
  Pull(MiddleOf("inner"), {0, 50});
  EXPECT_EQ(Scrolled(), 50);
}

TEST_F(ControlTest, AFieldTakesTextOnlyWhileItHasTheFocus) {
  Open("<input key='f' size='400 64' limit='6'/>");
  const Ref<InputField> field = Find<InputField>("f");
  field->changed.Add([&](const std::string& text) { heard_ += text + "|"; });
  Type("无");
  EXPECT_FALSE(TextInputCursor());
  Tap("f");
  Type("阿尔");
  Strike(Key::Left);
  Strike(Key::Backspace);
  // The cursor now stands before the first character, so this strike changes nothing and nothing
  // is told.
  Strike(Key::Backspace);
  SetClipboardText("一\n二三四五六七");
  // The line break is dropped, and the limit of 6 leaves room for five characters next to the one
  // already there. They go in at the cursor, before it.
  Strike(Key::V, true);
  Strike(Key::A, true);
  Type("新");
  field->Set("新");
  field->SetSilently("静");
  EXPECT_EQ(heard_, "阿尔|尔|一二三四五尔|新|");
  Tap({5, 5});
  EXPECT_FALSE(TextInputCursor());
  Tap("f");
  screen_->SetActive(false);
  EXPECT_FALSE(TextInputCursor());
}

TEST_F(ControlTest, UnfinishedTextIsShownAndKeepsItsKeys) {
  Open("<input key='f' size='200 64'>甲</input>");
  const Ref<InputField> field = Find<InputField>("f");
  Tap("f");
  Type("yi", EventKind::Composition);
  // While a composition is open, these keys belong to it: the text stays whole, and Enter does not
  // end the editing.
  Strike(Key::Backspace);
  Strike(Key::Enter);
  EXPECT_EQ(field->label->Text(), "甲yi");
  EXPECT_EQ(field->Text(), "甲");
  // The finished text takes the place of the composition "yi" instead of following it.
  Type("乙丙丁戊己庚辛壬癸");
  EXPECT_EQ(field->label->Text(), "甲乙丙丁戊己庚辛壬癸");
  // The line is longer than the field, and has moved to keep the cursor inside.
  EXPECT_NEAR(TextInputCursor()->min.x, 960 + 100 - 18, 4);
  Strike(Key::Enter);
  EXPECT_FALSE(field->HasFocus());
}

}  // namespace
}  // namespace ember
