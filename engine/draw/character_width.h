#pragma once

#include "engine/draw/font.h"

namespace ember {

// From a table, never from the font. Chinese characters are as wide as the style's size.
float CharacterWidth(char32_t code, const TextStyle& style);

}  // namespace ember
