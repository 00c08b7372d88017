// What is seen for a moment on the board: texts that rise, effects and dust.
#pragma once

#include <string_view>

#include "engine/object/object.h"

namespace ember {

// How high texts begin.
inline constexpr float kOverCell = 0.5f, kOverBuilding = 1;
// It rises in yellow, over a thing or from any place. Of stacked ones none covers another.
void ShowBoardText(Object& object, float height, std::string_view text);
void FloatText(std::string_view text, Vec3 place, Vec3 direction, bool isStacked);
// One of VfxCreater's.
void ShowBoardEffect(const char* name, Object& object);
// Dust, where something is set down.
void ShowLanding(const Object& cell);

}  // namespace ember
