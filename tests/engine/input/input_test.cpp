/*
 * Checks what Input reports after raw events, for pointer, touches, keys and text fields. Feed
 * only queues an event; it is heard by listeners and changes the state when the next frame runs.
 * Frame does one such round, and the tests then read Input's state or the kinds of events gathered
 * in heard.
 */
#include "engine/input/input.h"

#include <gmock/gmock.h>

#include "engine/input/text_input.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using enum EventKind;
using testing::ElementsAre;

// Defined before the listener that writes to it, so it is built first and destroyed last.
std::vector<EventKind> heard;
const InputListener kListener([](const InputEvent& event) { heard.push_back(event.kind); });

void Frame(std::initializer_list<InputEvent> events = {}) {
  // Cleared before feeding, so heard holds the events of one frame. Events fed earlier but not yet
  // delivered still count, as the focus test needs.
  heard.clear();
  for (const InputEvent& event : events) Feed(event);
  RunFrames();
}

InputEvent Down(Key key) { return {.kind = KeyDown, .key = key}; }
InputEvent Up(Key key) { return {.kind = KeyUp, .key = key}; }

// Puts the pointer's state into words, so one comparison also shows that nothing else is set. A
// press that ends within its frame gives "down up" without "held".
std::string Pointer() {
  return fmt::format("{}{}{}{}", Input::PointerWentDown() ? "down " : "", Input::PointerHeld() ? "held " : "",
                     Input::PointerWentUp() ? "up " : "", Input::PointerPosition().x);
}

std::vector<TouchPhase> Phases() {
  std::vector<TouchPhase> phases;
  for (const Touch& touch : Input::Touches()) phases.push_back(touch.phase);
  return phases;
}

TEST(Input, ThePointerIsThePrimaryButton) {
  Frame({{PointerDown, {5, 0}}});
  EXPECT_EQ(Pointer(), "down held 5");
  // The secondary button moves the pointer but neither presses nor releases it, although it is
  // reported on its own.
  Frame({{PointerMove, {6, 0}}, {PointerDown, {6, 0}, kSecondaryButton}, {PointerUp, {6, 0}, kSecondaryButton}});
  EXPECT_EQ(Pointer(), "held 6");
  EXPECT_TRUE(Input::ButtonWentDown(kSecondaryButton));
  Frame({{PointerUp, {7, 0}}});
  EXPECT_EQ(Pointer(), "up 7");
  Frame({{PointerDown, {8, 0}}, {PointerUp, {8, 0}}});
  EXPECT_EQ(Pointer(), "down up 8");
  // A release without a press before it is dropped and not even heard; only the move gets through.
  Frame({{PointerUp, {1, 0}}, {PointerMove, {9, 0}}});
  EXPECT_EQ(Pointer(), "9");
  EXPECT_THAT(heard, ElementsAre(PointerMove));
}

TEST(Input, ASecondFingerDoesNotDisturbTheFirst) {
  Frame({{PointerDown, {5, 0}, 0}});
  Frame({{PointerDown, {50, 0}, 1}, {PointerMove, {51, 0}, 1}});
  EXPECT_EQ(Pointer(), "held 5");
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Resting, TouchPhase::Began));
  Frame({{PointerUp, {6, 0}, 0}, {PointerMove, {52, 0}, 1}});
  EXPECT_EQ(Pointer(), "up 6");
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended, TouchPhase::Moved));
  // The lifted finger's number is free again, but who takes it is not the first.
  Frame({{PointerDown, {70, 0}, 0}});
  // The pointer stays at 6, where the first finger left. As the second finger is still down, a
  // newcomer does not become the pointer, even with the same number 0.
  EXPECT_EQ(Pointer(), "6");
}

TEST(Input, AQuickTapIsSeenToBeginAndToEnd) {
  // All three events arrive in one frame, but a touch has one phase per frame. They are spread
  // over three frames, and the second tap waits until the end of the first has been seen.
  Frame({{PointerDown, {5, 0}, 0}, {PointerUp, {5, 0}, 0}, {PointerDown, {9, 0}, 0}});
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began}) {
    EXPECT_THAT(Phases(), ElementsAre(phase));
    Frame();
  }
}

TEST(Input, KeysAndAxes) {
  Frame({Down(Key::A), Down(Key::Up)});
  EXPECT_TRUE(Input::KeyPressed(Key::A) && Input::AnyKeyPressed());
  EXPECT_EQ(Vec2(Input::AxisValue(Axis::Horizontal), Input::AxisValue(Axis::Vertical)), Vec2(-1, 1));
  // A repeat keeps A held without counting as a new press. A and Right pull the axis to -1 and 1,
  // which adds up to 0.
  Frame({{.kind = KeyDown, .key = Key::A, .repeat = true}, Down(Key::Right), Up(Key::Up)});
  EXPECT_TRUE(Input::KeyHeld(Key::A) && !Input::KeyPressed(Key::A) && Input::KeyReleased(Key::Up));
  EXPECT_EQ(Vec2(Input::AxisValue(Axis::Horizontal), Input::AxisValue(Axis::Vertical)), Vec2(0, 0));
  EXPECT_THAT((std::array{KeyNamed("End"), KeyNamed("q"), KeyNamed("7"), KeyNamed("")}),
              ElementsAre(Key::End, Key::Q, Key::Digit7, std::nullopt));
}

TEST(Input, LosingTheFocusEndsEveryPressWithoutAClick) {
  Frame({Down(Key::W)});
  // Fed without running a frame, so the press is still waiting when the release comes. It must be
  // heard first and then cancelled; a PointerUp in its place would count as a click.
  Feed({PointerDown, {5, 0}});
  ReleaseAllInput();
  Frame();
  EXPECT_THAT(heard, ElementsAre(PointerDown, PointerCancel, KeyUp));
  EXPECT_TRUE(Input::LosesFocus() && !Input::AnyKeyHeld());
  // The loss of focus is reported for a single frame.
  Frame();
  EXPECT_FALSE(Input::LosesFocus());
}

TEST(Input, TypingBelongsToTheFieldAndUnfinishedTextToTheMethod) {
  Frame({{.kind = Text, .text = "q"}});
  EXPECT_THAT(heard, ElementsAre());
  BeginTextInput({});
  // While the method holds unfinished text, Escape belongs to it and is not heard. The finished
  // text ends that state, so Enter gets through again. Neither Q nor Enter counts as pressed for
  // the game, because the field has the keyboard.
  Frame({Down(Key::Q),
         {.kind = Composition, .text = "ni"},
         Down(Key::Escape),
         {.kind = Text, .text = "你"},
         Down(Key::Enter)});
  EXPECT_THAT(heard, ElementsAre(KeyDown, Composition, Text, KeyDown));
  EXPECT_FALSE(Input::AnyKeyPressed());
}

}  // namespace
}  // namespace ember
