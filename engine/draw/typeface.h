// The installed fonts, asked for one character at a time.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/font.h"

namespace ember {

// Chinese characters reach from 0.12 of their size below the baseline to 0.88 above it.
inline constexpr float kAboveBaseline = 0.88f;

// How much of each pixel a character covers, top row first, without clear rows and columns around it.
struct Ink {
  glm::ivec2 size{0};
  glm::ivec2 offset{0};  // of its upper left corner from the pen on the baseline, y down
  std::vector<uint8_t> coverage;
};

bool AreFontsInstalled();
// Whether every face has the character.
bool CanShow(char32_t code);
// With an outline, the line of so many pixels along both sides of the character's edge. Empty without the font.
Ink InkOf(char32_t code, Face face, int pixels, int outline);

}  // namespace ember
