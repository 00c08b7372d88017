// A field of one line. It has the focus from a press on it until Enter, Escape or a press elsewhere, and text input is
// on for just that time. The unfinished text of an input method is shown at the cursor, underlined.
#pragma once

#include <string>

#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace ember {

class InputField : public Control {
 public:
  Handlers<const std::string&> changed;
  // When it loses the focus.
  Handlers<const std::string&> ended;
  // After that, when it was by Enter.
  Handlers<> submitted;
  int mostCharacters = 0;  // that a player can enter; 0 is any number
  bool secret = false;     // shows dots
  // The label is moved inside its parent to keep the cursor in sight; the other three may be none.
  Ref<Label> label;
  Ref<Object> hint;
  Ref<Rect> caret;
  Ref<Rect> highlight;

  std::string Text() const;
  // Raises the handlers inside the call when the text changes.
  void Set(std::string_view text);
  void SetSilently(std::string_view text);
  // In characters.
  void SetCursor(int cursor);
  void SelectAll();

  bool HasFocus() const;
  void Focus();
  void Unfocus();
  bool IsOn() const override { return HasFocus(); }
  // Keys and texts, while it has the focus.
  void Hear(const InputEvent& event);

  void OnCreated() override { ShowText(); }
  void OnDisabled() override;
  void LateStep() override;

  void Fields(auto& v) {
    Control::Fields(v);
    EMBER_VISIT(v, text_);
    v("limit", mostCharacters);
    EMBER_VISIT(v, secret, label, hint, caret, highlight);
  }

 protected:
  void OnUse(const Gesture& gesture) override;

 private:
  void HearKey(const InputEvent& event);
  void HearShortcut(Key key);
  void MoveCursor(int cursor, bool selecting);
  void ReplaceSelection(std::string_view typed);
  void ShowText();
  void ShowCursor();
  float PlaceOf(int character) const;

  std::u32string text_;
  std::u32string unfinished_;
  int unfinishedCursor_ = 0;
  int cursor_ = 0;
  int selectedFrom_ = 0;  // the selection lies between this and the cursor
  double lastMove_ = 0;
};

// None while no field has the focus.
Ref<InputField> FocusedField();

}  // namespace ember
