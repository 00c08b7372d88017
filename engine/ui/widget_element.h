// What all widget elements of templates share; docs/screens.md lists the attributes.
#pragma once

#include <string>
#include <string_view>

#include "engine/store/element.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

// A point of a rectangle in words, "top right", or in shares from its top left corner; y runs down.
struct Spot {
  Vec2 at{0.5f};
  Vec2 Upwards() const { return {at.x, 1 - at.y}; }
};
void ParseValue(std::string_view text, Spot& value);

// Attaches the rectangle, and the components that any widget may ask for. `size` holds where the element names none.
Rect& ReadWidget(Element& element, std::string_view size = "- -");
// Attaches the image of `style`, `sprite` or `color`; null when there is neither that nor a reason to take hits.
Image* ReadSurface(Element& element, bool takesHits, std::string_view style = "");
// The element's own text as a child named "Text"; null when it has none.
Label* ReadCaption(Element& element);
// That of the nearest frame at or above the object.
const TextStyle& TextStyleAt(const Object& object);

// An inner object of an element, with `size` as in templates.
Rect& AttachPart(Object& parent, std::string name, std::string_view size, Spot anchor = {});
Image& AttachPicture(Rect& rect, Sprite sprite);

}  // namespace ember
