// A player's hand: it feeds the events that a window would, and lets the frames pass in which the game answers. A
// place is a name (eyes.h), which may end in @0.3 for the point at 30 % of its width.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/geometry.h"
#include "engine/input/event.h"

namespace ember {

class Object;

// No frame follows the one in which the game quits.
void PlayFrames(int count = 1);

// Throws when it cannot be seen.
Vec2 PointOfPlace(std::string_view place);
// Also throws when it is switched off, or when something else would get the press.
Vec2 PointToPress(std::string_view place);
// The same for a widget that is in hand: none where that would throw.
std::optional<Vec2> FreePointOn(const Object& widget);

void TapPoint(Vec2 point);
inline void TapWidget(std::string_view place) { TapPoint(PointToPress(place)); }
// Rests before it lets go, so nothing is thrown.
void DragPointer(Vec2 from, Vec2 to, int framesHeldStill = 0);
void TapKey(Key key, bool control = false);
void HoldKey(Key key, float seconds);
// Replaces what the field holds. The field keeps the focus.
void TypeInto(std::string_view field, const std::string& text);

}  // namespace ember
