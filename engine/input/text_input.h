// Text input is off until a field asks for it, so that an input method never swallows the game's keys.
#pragma once

#include <optional>
#include <string>

#include "engine/base/geometry.h"

namespace ember {

// The method's candidates appear at `cursor`, in canvas units. Call it again whenever the cursor moves.
void BeginTextInput(const Box& cursor);
void EndTextInput();
// None while text input is off.
std::optional<Box> TextInputCursor();

// The desktop's clipboard; without a window one of the process's own.
std::string ClipboardText();
void SetClipboardText(const std::string& text);

}  // namespace ember
