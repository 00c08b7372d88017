/*
 * Makes the game's plain input events out of SDL's and feeds them. The window passes its current
 * WindowSpace along, since SDL gives places in the window's points and the game wants them on the
 * canvas: points become pixels first, and the letterbox maps those. Keys, mouse and text leave no
 * state here. Fingers are remembered from touch to lift, so that moves and lifts carry the number
 * given at the touch.
 */
#include "engine/app/window_input.h"

#include <algorithm>

#include "engine/draw/letterbox.h"
#include "engine/input/event.h"

namespace ember {
namespace {

// Keys outside the runs that KeyOf computes. Keypad 0 is here because SDL numbers it after keypad
// 9, not before keypad 1.
constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
    {SDLK_ESCAPE, Key::Escape}, {SDLK_RETURN, Key::Enter},        {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},
    {SDLK_DELETE, Key::Delete}, {SDLK_BACKSPACE, Key::Backspace}, {SDLK_LEFT, Key::Left},      {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},      {SDLK_END, Key::End},
    {SDLK_SPACE, Key::Space},   {SDLK_KP_0, Key::Digit0}};

constexpr std::pair<Uint8, int> kButtons[] = {
    {SDL_BUTTON_LEFT, kPrimaryButton}, {SDL_BUTTON_RIGHT, kSecondaryButton}, {SDL_BUTTON_MIDDLE, kMiddleButton}};

// Relies on Key giving letters and digits their character codes: SDLK_c is 2 past SDLK_a, and 'A'
// + 2 is 'C'. Keypad digits become ordinary ones.
Key KeyOf(SDL_Keycode code) {
  if (code >= SDLK_a && code <= SDLK_z) return static_cast<Key>(code - SDLK_a + 'A');
  if (code >= SDLK_0 && code <= SDLK_9) return static_cast<Key>(code - SDLK_0 + '0');
  if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return static_cast<Key>(code - SDLK_KP_1 + '1');
  for (const auto& [known, key] : kKeys) {
    if (known == code) return key;
  }
  return Key::Other;
}

void TakeKey(const SDL_KeyboardEvent& event) {
  Feed({.kind = event.type == SDL_KEYDOWN ? EventKind::KeyDown : EventKind::KeyUp,
        .key = KeyOf(event.keysym.sym),
        .repeat = event.repeat != 0,
        .control = (event.keysym.mod & KMOD_CTRL) != 0,
        .shift = (event.keysym.mod & KMOD_SHIFT) != 0});
}

// The middle of the point that the mouse is on.
Vec2 MouseAt(int x, int y, const WindowSpace& space) { return space.ToCanvas(Vec2(x, y) + 0.5f); }

void TakeWheel(const SDL_MouseWheelEvent& event, const WindowSpace& space) {
  Feed({.kind = EventKind::Wheel,
        .position = MouseAt(event.mouseX, event.mouseY, space),
        .wheel = {event.preciseX, event.preciseY}});
}

void TakeComposition(const char* text, int cursor) {
  Feed({.kind = EventKind::Composition, .text = text, .cursor = cursor});
}

}  // namespace

// With 1280 points across 2560 pixels, the mouse at 100 comes in as 100.5 and lies at pixel 201.
Vec2 WindowSpace::ToCanvas(Vec2 point) const { return Letterbox(pixels).ToCanvas(point * pixels / points); }

// The way back, for the input method's cursor: pixels 200 to 240 of that window are points 100 to
// 120.
Box WindowSpace::ToPoints(const Box& onCanvas) const {
  const Box box = Letterbox(pixels).ToWholePixels(onCanvas);
  return {box.min * points / pixels, box.max * points / pixels};
}

void WindowInput::Take(const SDL_Event& event, const WindowSpace& space) {
  switch (event.type) {
    case SDL_MOUSEMOTION: return Feed({EventKind::PointerMove, MouseAt(event.motion.x, event.motion.y, space)});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return TakeButton(event.button, space);
    case SDL_MOUSEWHEEL: return TakeWheel(event.wheel, space);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return TakeFinger(event.tfinger, space);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return TakeKey(event.key);
    case SDL_TEXTINPUT: return Feed({.kind = EventKind::Text, .text = event.text.text});
    case SDL_TEXTEDITING: return TakeComposition(event.edit.text, event.edit.start);
    case SDL_TEXTEDITING_EXT:
      TakeComposition(event.editExt.text, event.editExt.start);
      // SDL leaves this text to the receiver to free, which must wait until it has been fed.
      return SDL_free(event.editExt.text);
  }
}

void WindowInput::TakeMouseAway() const {
  // With a button held this may be a drag past the edge, so the pointer stays where it was.
  if (SDL_GetMouseState(nullptr, nullptr) == 0) Feed({EventKind::PointerMove, Vec2(-1)});
}

void WindowInput::TakeButton(const SDL_MouseButtonEvent& event, const WindowSpace& space) const {
  const EventKind kind = event.type == SDL_MOUSEBUTTONDOWN ? EventKind::PointerDown : EventKind::PointerUp;
  for (const auto& [button, pointer] : kButtons) {
    if (button == event.button) Feed({kind, MouseAt(event.x, event.y, space), pointer});
  }
}

void WindowInput::TakeFinger(const SDL_TouchFingerEvent& event, const WindowSpace& space) {
  // SDL gives fingers as fractions of the window: 0.25 of 1280 points is 320.
  const Vec2 position = space.ToCanvas(Vec2(event.x, event.y) * space.points);
  if (event.type == SDL_FINGERDOWN) {
    // With fingers 0 and 1 down and 0 lifted, the next touch is 0 again.
    int number = 0;
    while (std::ranges::any_of(fingers_, [&](const auto& finger) { return finger.second == number; })) ++number;
    return Feed({EventKind::PointerDown, position, fingers_[event.fingerId] = number});
  }
  const auto finger = fingers_.find(event.fingerId);
  // A finger whose touch was not seen here has no number, so its moves and lift are dropped.
  if (finger == fingers_.end()) return;
  Feed({event.type == SDL_FINGERUP ? EventKind::PointerUp : EventKind::PointerMove, position, finger->second});
  if (event.type == SDL_FINGERUP) fingers_.erase(finger);
}

}  // namespace ember
