/*
 * Keeps the one cursor box whose presence means that text input is on, and passes clipboard text
 * to SDL or, without its video subsystem, to a string of the process.
 */
#include "engine/input/text_input.h"

#include <SDL.h>

#include <memory>

#include "engine/base/immortal.h"

namespace ember {
namespace {

constinit std::optional<Box> textCursor;

struct OwnClipboard {
  std::string text;
};

bool HasDesktop() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

void BeginTextInput(const Box& cursor) { textCursor = cursor; }
void EndTextInput() { textCursor.reset(); }
std::optional<Box> TextInputCursor() { return textCursor; }

std::string ClipboardText() {
  if (!HasDesktop()) return Immortal<OwnClipboard>().text;
  // SDL's string is the caller's to free, so it is copied into the result first.
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

void SetClipboardText(const std::string& text) {
  Immortal<OwnClipboard>().text = text;
  if (HasDesktop()) SDL_SetClipboardText(text.c_str());
}

}  // namespace ember
