// What a hand does, as plain values. The window and the tests feed the same events; they wait for the next frame's
// Phase::Input, where each one changes the state of engine/input/input.h and is then told to the listeners.
// Places are canvas units, origin bottom left, y up.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/geometry.h"

namespace ember {

// A pointer is a mouse button or, from 0 up, a finger. The mouse moves as kPrimaryButton.
inline constexpr int kPrimaryButton = -1;
inline constexpr int kSecondaryButton = -2;
inline constexpr int kMiddleButton = -3;

// Letters and digits have the value of their capital character.
// clang-format off
enum class Key {
  Other, Escape, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End,
  Space = ' ',
  Digit0 = '0', Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  A = 'A', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Count
};
// clang-format on

// "Escape", "Left", "Q", "7".
std::optional<Key> KeyNamed(std::string_view name);

enum class EventKind {
  PointerDown,
  PointerMove,
  PointerUp,
  PointerCancel,  // an end that is no click: the window lost the focus
  Wheel,
  KeyDown,
  KeyUp,
  Text,         // finished text, typed or chosen in the input method
  Composition,  // the input method's unfinished text; empty when there is none any more
};

struct InputEvent {
  EventKind kind = EventKind::PointerMove;
  Vec2 position{0};  // of pointer events and the wheel
  int pointer = kPrimaryButton;
  Vec2 wheel{0};  // notches; y is positive away from the player
  Key key = Key::Other;
  bool repeat = false;  // the key is being held
  bool control = false;
  bool shift = false;
  std::string text;
  int cursor = 0;  // characters into the unfinished text
};

void Feed(InputEvent event);
// Feeds the end of every press, as when the window loses the focus.
void ReleaseAllInput();

// Hears every event: const InputListener kWidgets(&HandleEvent). It hears no text while text input is off, no key
// that belongs to the input method, and no end of a press that never began.
struct InputListener {
  explicit InputListener(void (*hear)(const InputEvent&));
};

}  // namespace ember
