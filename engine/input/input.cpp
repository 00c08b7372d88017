/*
 * Queues fed events and, once a frame, turns them into the state that Input answers from.
 * TakeEvents first wipes what held for one frame, then takes the queue in order: Take changes the
 * shared State, and the listeners hear the event only if it answers true. Some touch events stop
 * the queue until the next frame. The state has no lock, so feeding, taking and asking belong on
 * one thread.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <bitset>
#include <deque>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/input/text_input.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

// The place in this list is the value in Key, from Other to End, so both must change together: Tab
// is 3 in each.
constexpr std::string_view kKeyNames[] = {"",     "Escape", "Enter", "Tab",  "Backspace", "Delete",
                                          "Left", "Right",  "Up",    "Down", "Home",      "End"};

using Keys = std::bitset<static_cast<size_t>(Key::Count)>;

// What is true for one frame only.
struct Changes {
  bool pointerDown = false, pointerUp = false, losesFocus = false;
  std::set<int> buttonsDown;
  Keys pressed, released;
};

struct State {
  std::deque<InputEvent> waiting;
  std::vector<void (*)(const InputEvent&)> listeners;
  std::map<int, Vec2> held;  // buttons and fingers, with their places
  std::vector<Touch> touches;
  int pointer = kPrimaryButton;
  bool pointerHeld = false;  // not whether `held` has its number: a later finger may get that
  Vec2 position{0};
  Keys keys;
  bool composing = false;
  bool losesFocus = false;  // the ends of ReleaseAllInput wait, and before them those that the window system tells
  Changes changes;
};

State& TheState() { return Immortal<State>(); }
bool Has(const Keys& keys, Key key) { return keys[static_cast<size_t>(key)]; }
bool IsFinger(int pointer) { return pointer >= 0; }
bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }
bool IsEnd(EventKind kind) { return kind == EventKind::PointerUp || kind == EventKind::PointerCancel; }

Touch* FindTouch(int finger) {
  const auto found = std::ranges::find(TheState().touches, finger, &Touch::finger);
  return found == TheState().touches.end() ? nullptr : &*found;
}

// A finger has one phase a frame, so the end of a very quick tap, and all after it, waits for the next frame.
bool MustWait(const InputEvent& event) {
  // Only fingers are in the touches, so a mouse button may go down and up within one frame.
  const Touch* touch = FindTouch(event.pointer);
  if (!touch) return false;
  // Down, up and down again of finger 0, fed at once, spread over three frames: Began, then Ended,
  // then Began once the old entry is erased.
  return IsEnd(event.kind) ? touch->phase == TouchPhase::Began : event.kind == EventKind::PointerDown && IsOver(*touch);
}

// Each of these changes the state, and answers whether the listeners hear of the event.

bool TakePress(State& state, const InputEvent& event) {
  // Asked before this finger joins the touches, where it would count as one still down.
  const bool first =
      IsFinger(event.pointer) ? std::ranges::all_of(state.touches, IsOver) : event.pointer == kPrimaryButton;
  // If finger 0 leads and lifts while finger 1 stays, finger 0 does not lead when it comes back,
  // as finger 1 is not over.
  const bool leads = first && !state.pointerHeld;
  // A press that is already held changes nothing and goes unheard.
  if (!state.held.emplace(event.pointer, event.position).second) return false;
  if (IsFinger(event.pointer)) {
    state.touches.push_back({event.pointer, TouchPhase::Began, event.position});
  } else {
    state.changes.buttonsDown.insert(event.pointer);
  }
  if (!leads) return true;
  state.pointer = event.pointer;
  state.position = event.position;
  state.pointerHeld = state.changes.pointerDown = true;
  return true;
}

bool TakeMove(State& state, const InputEvent& event) {
  const bool held = state.held.contains(event.pointer);
  if (held) state.held[event.pointer] = event.position;
  // While the pointer is held only its own moves count, so a second finger or the mouse cannot
  // pull it away; otherwise the mouse moves it by hovering.
  if (state.pointerHeld ? event.pointer == state.pointer : !IsFinger(event.pointer)) state.position = event.position;
  if (Touch* touch = held ? FindTouch(event.pointer) : nullptr) {
    touch->position = event.position;
    // A finger that moves in the frame it began stays Began, so its start is not lost.
    if (touch->phase == TouchPhase::Resting) touch->phase = TouchPhase::Moved;
  }
  return held || !IsFinger(event.pointer);
}

bool TakeEnd(State& state, const InputEvent& event) {
  if (!state.held.contains(event.pointer)) return false;
  // Must come before the erase, since a move finds the touch only while the pointer is held; it
  // records the place of the release.
  TakeMove(state, event);
  state.held.erase(event.pointer);
  if (event.pointer == state.pointer && std::exchange(state.pointerHeld, false)) state.changes.pointerUp = true;
  if (Touch* touch = FindTouch(event.pointer)) {
    touch->phase = event.kind == EventKind::PointerUp ? TouchPhase::Ended : TouchPhase::Cancelled;
  }
  return true;
}

bool TakeKey(State& state, const InputEvent& event) {
  const auto key = static_cast<size_t>(event.key);
  const bool down = event.kind == EventKind::KeyDown;
  // Presses made while text input is on leave the key state alone. Releases go on, so a key held
  // since before then still comes up.
  if (down && TextInputCursor()) return !state.composing;
  // No change of state: a repeated press is still heard but not counted as pressed again, and a
  // release without a counted press is dropped.
  if (state.keys[key] == down) return down;
  state.keys[key] = down;
  (down ? state.changes.pressed : state.changes.released).set(key);
  return true;
}

bool TakeText(State& state, const InputEvent& event) {
  if (!TextInputCursor()) return false;
  state.composing = event.kind == EventKind::Composition && !event.text.empty();
  return true;
}

bool Take(State& state, const InputEvent& event) {
  switch (event.kind) {
    case EventKind::PointerDown: return TakePress(state, event);
    case EventKind::PointerMove: return TakeMove(state, event);
    case EventKind::PointerUp:
    case EventKind::PointerCancel: return TakeEnd(state, event);
    case EventKind::KeyDown:
    case EventKind::KeyUp: return TakeKey(state, event);
    case EventKind::Text:
    case EventKind::Composition: return TakeText(state, event);
    case EventKind::Wheel: return true;
  }
  return false;
}

void TakeEvents() {
  State& state = TheState();
  state.changes = {.losesFocus = std::exchange(state.losesFocus, false)};
  // With text input off, TakeText drops the empty composition that would clear this, and the next
  // field would start with its keys withheld from the listeners.
  if (!TextInputCursor()) state.composing = false;
  std::erase_if(state.touches, IsOver);
  for (Touch& touch : state.touches) touch.phase = TouchPhase::Resting;
  // The count is fixed beforehand, so events that listeners feed meanwhile wait for the next
  // frame.
  for (size_t left = state.waiting.size(); left > 0 && !MustWait(state.waiting.front()); --left) {
    const InputEvent event = std::move(state.waiting.front());
    state.waiting.pop_front();
    if (!Take(state, event)) continue;
    for (const auto hear : state.listeners) Guarded("input", [&] { hear(event); });
  }
}

const FrameWork kEvents(Phase::Input, &TakeEvents);

}  // namespace

std::optional<Key> KeyNamed(std::string_view name) {
  if (name == "Space") return Key::Space;
  if (name.size() == 1 && std::isalnum(static_cast<unsigned char>(name[0]))) {
    // "q" and "Q" both give 81, the value of Key::Q.
    return static_cast<Key>(std::toupper(name[0]));
  }
  const auto found = std::ranges::find(kKeyNames, name);
  // The empty name would otherwise match the entry of Other.
  if (name.empty() || found == std::end(kKeyNames)) return {};
  return static_cast<Key>(found - kKeyNames);
}

void Feed(InputEvent event) { TheState().waiting.push_back(std::move(event)); }

void ReleaseAllInput() {
  State& state = TheState();
  state.losesFocus = true;
  // Presses that still wait are held too by the time these ends are taken.
  std::map<int, Vec2> pointers = state.held;
  Keys keys = state.keys;
  // Gathered in copies first, because Feed adds to the very queue that is walked here.
  for (const InputEvent& event : state.waiting) {
    if (event.kind == EventKind::PointerDown) pointers[event.pointer] = event.position;
    if (event.kind == EventKind::KeyDown) keys.set(static_cast<size_t>(event.key));
  }
  // An end too many does no harm: where the press is over by then, TakeEnd and TakeKey drop it.
  for (const auto& [pointer, position] : pointers) Feed({EventKind::PointerCancel, position, pointer});
  for (size_t key = 0; key < keys.size(); ++key) {
    if (keys[key]) Feed({.kind = EventKind::KeyUp, .key = static_cast<Key>(key)});
  }
}

InputListener::InputListener(void (*hear)(const InputEvent&)) { TheState().listeners.push_back(hear); }

bool Input::PointerWentDown() { return TheState().changes.pointerDown; }
bool Input::PointerHeld() { return TheState().pointerHeld; }
bool Input::PointerWentUp() { return TheState().changes.pointerUp; }
Vec2 Input::PointerPosition() { return TheState().position; }
bool Input::ButtonWentDown(int button) { return TheState().changes.buttonsDown.contains(button); }
std::span<const Touch> Input::Touches() { return TheState().touches; }

bool Input::KeyHeld(Key key) { return Has(TheState().keys, key); }
bool Input::KeyPressed(Key key) { return Has(TheState().changes.pressed, key); }
bool Input::KeyReleased(Key key) { return Has(TheState().changes.released, key); }

bool Input::AnyKeyHeld() {
  const State& state = TheState();
  return state.keys.any() || std::ranges::any_of(state.held, [](const auto& entry) { return !IsFinger(entry.first); });
}

bool Input::AnyKeyPressed() { return TheState().changes.pressed.any() || !TheState().changes.buttonsDown.empty(); }
bool Input::LosesFocus() { return TheState().changes.losesFocus; }

float Input::AxisValue(Axis axis) {
  const auto either = [](Key arrow, Key letter) { return KeyHeld(arrow) || KeyHeld(letter) ? 1.f : 0.f; };
  // Right with D is still 1, and Right with A is 0.
  if (axis == Axis::Horizontal) return either(Key::Right, Key::D) - either(Key::Left, Key::A);
  return either(Key::Up, Key::W) - either(Key::Down, Key::S);
}

}  // namespace ember
