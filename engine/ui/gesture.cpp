/*
 * Turns raw input events into gestures and hands them to the components that take them. Hear gets
 * each event: a press looks up its takers once and keeps them in ThePointers, moves may turn it
 * into a drag, and its end tells Up, Click or DragEnd to the kept lists. Point compares what lies
 * under the mouse with what lay there before, and runs again in the late steps when the layout has
 * changed. All of this shares one Pointers, which listeners can change while they are being told,
 * so lists are copied or taken out first.
 */
#include "engine/ui/gesture.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/sight.h"

namespace ember {
namespace {

constexpr float kDragDistance = 10;
constexpr float kDoubleClickSeconds = 0.3f;

// The components of one object that take a gesture.
using Takers = std::vector<Ref<Component>>;

struct Press {
  Vec2 start;
  Vec2 told;  // the position of the last drag
  // Drags look for their takers from here, not from where the pointer has got to since.
  Ref<Object> hit;
  Takers pressed;
  Takers clickable;
  Takers dragged;
};

struct Click {
  int pointer = kPrimaryButton;
  Vec2 position{0};
  double time = 0;
  int frame = 0;
  Takers takers;
  std::string name;  // of the first of them
};

struct Pointers {
  std::map<int, Vec2> positions;  // of the mouse and of each finger
  // Keyed by the button or finger itself, unlike the positions, since several mouse buttons can be
  // down at one place.
  std::map<int, Press> presses;
  Click lastClick;
  Takers pointedAt;
  int layoutCount = 0;  // when that was asked
};

Pointers& ThePointers() { return Immortal<Pointers>(); }

// The mouse's other buttons have lower numbers than the primary one and share its place. Fingers
// have higher numbers and keep their own.
int PlaceKey(int pointer) { return std::max(pointer, kPrimaryButton); }

Gesture OfKind(GestureKind kind, Gesture gesture) {
  gesture.kind = kind;
  return gesture;
}

Takers TakersOf(Ref<Object> object, const Gesture& gesture) {
  Takers takers;
  // Stops at the first object with a taker. All takers on that object get the gesture, and nothing
  // above it does.
  for (; object && takers.empty(); object = object->Parent()) {
    for (Component* component : object->PeekComponents()) {
      const GestureListener* listener = component->IsRunning() ? As<GestureListener>(*component) : nullptr;
      if (listener && listener->Takes(gesture)) takers.push_back(component);
    }
  }
  return takers;
}

// By value: a listener may end the press that holds the list.
void Tell(Takers takers, const Gesture& gesture) {
  for (const Ref<Component>& taker : takers) {
    // An earlier listener in the list may have destroyed or stopped this one.
    if (!taker || !taker->IsRunning()) continue;
    Guarded(PathOf(*taker), [&] { As<GestureListener>(*taker)->OnGesture(gesture); });
  }
}

void Point() {
  Pointers& pointers = ThePointers();
  const auto mouse = pointers.positions.find(kPrimaryButton);
  if (mouse == pointers.positions.end()) return;
  // Noted before anybody is told, so a layout change caused by a Leave or Enter makes the late
  // step point again.
  pointers.layoutCount = LayoutCount();
  const Gesture enter{GestureKind::Enter, kPrimaryButton, mouse->second};
  const Takers now = TakersOf(TopHitAt(enter.position), enter);
  if (now == pointers.pointedAt) return;
  // The new list is stored before the old one hears Leave, so a listener that leads back here
  // finds the current state. A component in both lists gets Leave and then Enter.
  Tell(std::exchange(pointers.pointedAt, now), OfKind(GestureKind::Leave, enter));
  Tell(now, enter);
}

// With what holds it, "TopBar/CloseBtn": so the way back has one name on all pages.
std::string NameOf(const Takers& takers) {
  if (takers.empty()) return "";
  const Object& object = takers.front()->Owner();
  return object.Parent() ? object.Parent()->Name() + "/" + object.Name() : object.Name();
}

// Whether this is the second press of a double click, and something else has come under the pointer. Who goes back may
// go on doing so: the first way back is gone, and the next page's bears its name.
bool IsMeantForLastTarget(Vec2 position, const Takers& clickable) {
  const Click& last = ThePointers().lastClick;
  const bool isSecondPress =
      Clock::Steady() < last.time + kDoubleClickSeconds && glm::distance(position, last.position) < kDragDistance;
  const auto isThere = [](const Ref<Component>& taker) { return taker && taker->IsRunning(); };
  // Needs both: the same name, and none of the clicked components still running. If the old target
  // is merely covered by one of the same name, the press is dropped.
  const bool goesOn = NameOf(clickable) == last.name && std::ranges::none_of(last.takers, isThere);
  return isSecondPress && clickable != last.takers && !goesOn;
}

void BeginPress(Gesture gesture) {
  gesture.pressPosition = gesture.position;
  const Ref<Object> hit = TopHitAt(gesture.position);
  const Takers pressed = TakersOf(hit, OfKind(GestureKind::Down, gesture));
  const Takers clickable = TakersOf(hit, OfKind(GestureKind::Click, gesture));
  // A dropped press leaves no entry, so its release finds nothing in EndPress and cannot click
  // either.
  if (IsMeantForLastTarget(gesture.position, clickable)) return;
  ThePointers().presses[gesture.pointer] = {gesture.position, gesture.position, hit, pressed, clickable, {}};
  Tell(pressed, OfKind(GestureKind::Down, gesture));
}

void BeginDrag(Press& press, const Gesture& gesture) {
  // The delta is the whole way from the start, because `told` does not move before a drag begins.
  // Steps of 6 and 5 in one direction thus add up to 11 and start it.
  if (glm::length(gesture.delta) < kDragDistance) return;
  press.dragged = TakersOf(press.hit, OfKind(GestureKind::DragStart, gesture));
  // Where nobody takes drags the click stays possible, however far the pointer has moved, if it is
  // released over the same takers.
  if (press.dragged.empty()) return;
  press.clickable.clear();
  // If a component that took Down also takes the drag, as a slider may, the press stays held and
  // Up comes at the end. Otherwise Up is told now, and the emptied list keeps EndPress from
  // telling it twice.
  const bool stillHeld = std::ranges::find_first_of(press.pressed, press.dragged) != press.pressed.end();
  if (!stillHeld) Tell(std::exchange(press.pressed, {}), OfKind(GestureKind::Up, gesture));
  Tell(press.dragged, OfKind(GestureKind::DragStart, gesture));
}

void MovePress(int pointer, Press& press, Vec2 position) {
  const Gesture gesture{GestureKind::Drag, pointer, position, press.start, position - press.told};
  if (press.dragged.empty()) BeginDrag(press, gesture);
  // The move that starts a drag goes on to send a Drag with the same delta after DragStart. A move
  // to the same position sends nothing.
  if (press.dragged.empty() || std::exchange(press.told, position) == position) return;
  Tell(press.dragged, gesture);
}

void MovePresses(const InputEvent& event) {
  for (auto& [pointer, press] : ThePointers().presses) {
    // A mouse move names one pointer but carries the presses of all its buttons along.
    if (PlaceKey(pointer) == PlaceKey(event.pointer)) MovePress(pointer, press, event.position);
  }
}

// Whether another finger has just clicked. What that opens may come in the next frame only, too late to cover this.
bool IsSecondOfTwoFingers(int pointer) {
  const Click& last = ThePointers().lastClick;
  // After a click in frame 100, other pointers cannot click in frames 100 and 101, but can again
  // from 102.
  return last.pointer != pointer && Clock::Frame() <= last.frame + 1;
}

void EndPress(Gesture gesture, bool mayClick) {
  // Takes the press out before anyone is told, so a listener that ends it again finds nothing,
  // while the lists here stay alive.
  const auto entry = ThePointers().presses.extract(gesture.pointer);
  if (!entry) return;
  const Press& press = entry.mapped();
  gesture.pressPosition = press.start;
  const Gesture click = OfKind(GestureKind::Click, gesture);
  const bool clicks = mayClick && !press.clickable.empty() && !IsSecondOfTwoFingers(gesture.pointer) &&
                      TakersOf(TopHitAt(gesture.position), click) == press.clickable;
  if (clicks) {
    // Recorded before the click is told, because its handler may destroy the targets and their
    // names with them.
    ThePointers().lastClick = {gesture.pointer, gesture.position, Clock::Steady(),
                               Clock::Frame(),  press.clickable,  NameOf(press.clickable)};
  }
  Tell(press.pressed, OfKind(GestureKind::Up, gesture));
  if (clicks) Tell(press.clickable, click);
  Tell(press.dragged, OfKind(GestureKind::DragEnd, gesture));
}

void Hear(const InputEvent& event) {
  // Serves as the template for presses and releases too. OfKind replaces the kind there.
  const Gesture gesture{GestureKind::Wheel, event.pointer, event.position, event.position, event.wheel};
  switch (event.kind) {
    case EventKind::PointerDown: BeginPress(gesture); break;
    case EventKind::PointerMove: MovePresses(event); break;
    case EventKind::PointerUp:
      // The last stretch counts as a move first, so a quick swipe that reports no move in between
      // still becomes a drag and not a click.
      MovePresses(event);
      EndPress(gesture, true);
      break;
    case EventKind::Wheel: Tell(TakersOf(TopHitAt(event.position), gesture), gesture); break;
    // Up and DragEnd are still told, so nobody stays pressed, but there is no click. The place is
    // not updated.
    case EventKind::PointerCancel: return EndPress(gesture, false);
    default: return;
  }
  ThePointers().positions[PlaceKey(event.pointer)] = event.position;
  // Only the mouse can hover. A finger has a place but never causes Enter or Leave.
  if (event.pointer <= kPrimaryButton) Point();
}

const InputListener kListener(&Hear);
// Something else may have come under a mouse that rests.
const FrameWork kPointAgain(Phase::LateSteps, [] {
  if (ThePointers().layoutCount != LayoutCount()) Point();
});

}  // namespace

bool Gestures::Takes(const Gesture& gesture) const {
  using enum GestureKind;
  const auto anyOf = [&](auto... kinds) { return (!handlers_[static_cast<size_t>(kinds)].IsEmpty() || ...); };
  switch (gesture.kind) {
    // Up goes only to whoever took Down, so a handler for Up or Click alone must claim the press
    // as well. The drag and pointing kinds below follow the same rule.
    case Down: return anyOf(Down, Up, Click);
    case DragStart: return anyOf(DragStart, Drag, DragEnd);
    case Enter: return anyOf(Enter, Leave);
    default: return anyOf(gesture.kind);
  }
}

void Gestures::OnGesture(const Gesture& gesture) { On(gesture.kind).Raise(PathOf(*this), gesture); }

bool IsPointerOverUi(int pointer) {
  const auto& positions = ThePointers().positions;
  const auto position = positions.find(PlaceKey(pointer));
  return position != positions.end() && TopHitAt(position->second);
}

}  // namespace ember
