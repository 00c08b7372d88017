// Words and numbers that rise from a place of the field and fade.
#pragma once

#include <string_view>

#include "engine/base/geometry.h"

namespace ember {

inline constexpr Color kFloatingGrey{0.5f, 0.5f, 0.5f, 1};
inline constexpr Color kFloatingYellow{1, 0.92156863f, 0.015686275f, 1};
inline constexpr Color kFloatingRed{1, 0, 0, 1};
inline constexpr Color kFloatingGreen{0, 1, 0, 1};
inline constexpr Color kFloatingBlue{0, 0, 1, 1};

// `age` is how many seconds into its rise it begins.
void ShowFloatingText(Vec3 place, std::string_view text, Color color, float scale = 1, float age = 0);
void ShowFloatingNumber(Vec3 place, int amount, Color color);

}  // namespace ember
