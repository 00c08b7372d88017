// The look by style name, read from content/theme.xml at first use. Styles never end, so pointers to them may be kept.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"
#include "engine/draw/font.h"
#include "engine/draw/sprite.h"

namespace ember {

struct FrameStyle {
  std::string name;
  Sprite fill = nullptr;   // tiled, at the back
  Sprite shade = nullptr;  // over the fill
  Sprite sprite = nullptr;
  // In place of the sprite, by the state of a control.
  Sprite over = nullptr;
  Sprite down = nullptr;
  Sprite locked = nullptr;
  Sprite on = nullptr;
  Sprite mark = nullptr;  // tick, knob or thumb
  Sprite bar = nullptr;   // the filled part
  Edges pad;
  float sink = 0;  // how far the content moves down while pressed
  const TextStyle* text = nullptr;
  const TextStyle* lockedText = nullptr;

  EMBER_FIELDS(fill, shade, sprite, over, down, locked, on, mark, bar, pad, sink, text, lockedText)
};

// For tests: this text in place of the file, before the first style is asked for.
void ReplaceTheme(std::string text);

// Both throw for an unknown name.
const TextStyle& TextStyleNamed(std::string_view name);
const FrameStyle& FrameStyleNamed(std::string_view name);

void ParseValue(std::string_view text, const TextStyle*& value);
// One value for all sides, two for left and right, top and bottom, or left top right bottom.
void ParseValue(std::string_view text, Edges& value);

}  // namespace ember
