/*
 * Turns taps, drags, keys and typing into input events and plays the frames in which the game
 * answers them. PointToPress looks a widget up by name and tries points on it until the topmost
 * object there would pass a press on to that widget. TapPoint and DragPointer press wherever they
 * are told, without such a check, so their points should come from there. Each press or key down
 * is paired with its release, and the pointer is moved away after the release.
 */
#include "tests/play/hand.h"

#include "engine/app/application.h"
#include "engine/base/failure.h"
#include "engine/base/number.h"
#include "engine/ui/input_field.h"
#include "engine/ui/sight.h"
#include "tests/play/eyes.h"
#include "tests/play/script.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kAnswerFrames = 3;
constexpr int kDragFrames = 12;
constexpr int kRestFrames = 20;
// Where a widget is tried: its middle first, but of a mask only the rim may be free.
constexpr float kShares[] = {0.5f, 0.25f, 0.75f, 0.05f, 0.95f};

struct NamedPlace {
  std::string_view name;
  std::optional<float> share;
};

NamedPlace ParsePlace(std::string_view place) {
  const size_t at = IsQuoted(place) ? place.npos : place.rfind('@');
  if (at == place.npos) return {place, {}};
  return {place.substr(0, at), ParseFloat(place.substr(at + 1))};
}

// The shares are spread over the unmasked part, but a share given in the place counts along the
// whole width. For a widget from x = 100 to 300, @0.3 gives 160, whatever part of it is masked.
Vec2 PointOn(const Object& widget, const NamedPlace& place, Vec2 shares) {
  constexpr float kInside = 0.01f;  // the right edge itself is not part of a box
  const Box seen = UnmaskedBox(widget), whole = SeenBox(widget);
  Vec2 point = glm::mix(seen.min, seen.max, shares);
  if (place.share) point.x = glm::mix(whole.min.x + kInside, whole.max.x - kInside, *place.share);
  return point;
}

// Climbs from the object to the nearest one with a GestureListener, itself included, and gives
// null when there is none up to the root.
const Object* ReceiverOf(const Object& object) {
  if (object.Get<GestureListener>()) return &object;
  return object.Parent() ? ReceiverOf(*object.Parent()) : nullptr;
}

// A caption stands for its button, and a holder for whatever is in it.
bool Reaches(const Object& hit, const Object& widget) {
  // A widget with a Control of its own does not accept just any hit inside it: the hit must lead
  // to the same receiver, so a smaller button lying within a larger one does not count as the
  // larger.
  if (hit.IsWithin(widget) && !widget.Get<Control>()) return true;
  return ReceiverOf(hit) && ReceiverOf(hit) == ReceiverOf(widget);
}

bool IsSwitchedOff(const Object& object) {
  const Object* const receiver = ReceiverOf(object);
  const Ref<Control> control = receiver ? receiver->Get<Control>() : nullptr;
  return control && !control->IsUsable();
}

// Tries up to 25 points, the centre first, then the rest of the middle row, then the other rows.
// An unseen or switched off widget has none.
std::optional<Vec2> FreePoint(const Object& widget, const NamedPlace& place) {
  if (WhyUnseen(widget) || IsSwitchedOff(widget)) return {};
  for (const float y : kShares) {
    for (const float x : kShares) {
      const Vec2 point = PointOn(widget, place, {x, y});
      const Ref<Object> hit = TopHitAt(point);
      if (hit && Reaches(*hit, widget)) return point;
    }
  }
  return {};
}

// The mouse leaves too, so that pictures show nothing pointed at.
void LetGo(Vec2 point) {
  Feed({EventKind::PointerUp, point});
  // The game gets its frames to answer while the pointer is still there; only then does it leave.
  PlayFrames(kAnswerFrames);
  Feed({EventKind::PointerMove, Vec2(-1)});
  PlayFrames();
}

void PressDown(Vec2 point) {
  Feed({EventKind::PointerMove, point});
  Feed({EventKind::PointerDown, point});
  PlayFrames();
}

void Strike(Key key, bool control, int frames) {
  Feed({.kind = EventKind::KeyDown, .key = key, .control = control});
  PlayFrames(frames);
  Feed({.kind = EventKind::KeyUp, .key = key});
  PlayFrames(kAnswerFrames);
}

}  // namespace

void PlayFrames(int count) {
  for (int i = 0; i < count && !Application::IsQuitting(); ++i) RunFrames();
}

Vec2 PointOfPlace(std::string_view text) {
  const NamedPlace place = ParsePlace(text);
  const Ref<Object> widget = SeeWidget(place.name);
  if (!widget->IsOnCanvas()) Fail("{} is on no canvas", place.name);
  return PointOn(*widget, place, Vec2(0.5f));
}

Vec2 PointToPress(std::string_view text) {
  const NamedPlace place = ParsePlace(text);
  for (const Ref<Object>& widget : WidgetsNamed(place.name)) {
    // All widgets of that name are tried, so a covered one does not stand in the way of a free one
    // further on.
    if (const auto point = FreePoint(*widget, place)) return *point;
  }
  // From here on only the reason is sought, for the likeliest widget. PointOfPlace throws by
  // itself when that is missing, unseen or on no canvas, so these reasons come before the ones
  // below.
  const Ref<Object> hit = TopHitAt(PointOfPlace(text)), widget = WidgetNamed(place.name);
  if (IsSwitchedOff(*widget)) Fail("{} is switched off", place.name);
  // Nothing hit, or only something that holds the widget, means that the press falls through it.
  // Any other hit is a cover and is named.
  if (!hit || widget->IsWithin(*hit)) Fail("{} takes no presses", place.name);
  Fail("{} is covered by {}", place.name, hit->Path());
}

std::optional<Vec2> FreePointOn(const Object& widget) { return FreePoint(widget, {}); }

void TapPoint(Vec2 point) {
  PressDown(point);
  LetGo(point);
}

void DragPointer(Vec2 from, Vec2 to, int framesHeldStill) {
  PressDown(from);
  PlayFrames(framesHeldStill);
  // Counting from 1 to 12 makes the first move a twelfth of the way and the last one end exactly
  // at the target.
  for (int frame = 1; frame <= kDragFrames; ++frame) {
    Feed({EventKind::PointerMove, glm::mix(from, to, static_cast<float>(frame) / kDragFrames)});
    PlayFrames();
  }
  PlayFrames(kRestFrames);
  LetGo(to);
}

void TapKey(Key key, bool control) { Strike(key, control, 1); }
void HoldKey(Key key, float seconds) { Strike(key, false, Round(seconds / kFrameSeconds)); }

void TypeInto(std::string_view field, const std::string& text) {
  TapWidget(field);
  if (!FocusedField()) Fail("{} takes no text", field);
  // Control+A selects the old text, so the typed one replaces it. An empty text would replace
  // nothing, hence the Backspace.
  TapKey(Key::A, true);
  if (text.empty()) return TapKey(Key::Backspace);
  Feed({.kind = EventKind::Text, .text = text});
  PlayFrames(kAnswerFrames);
}

}  // namespace ember
