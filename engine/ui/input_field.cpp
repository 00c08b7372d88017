/*
 * Turns keys, typed text, input-method compositions and presses into edits of one line. A single
 * listener passes input events to the field held in one shared reference, so two fields cannot
 * have the focus together. Typing, pasting, cutting and deleting meet in ReplaceSelection, while
 * Set and SetSilently put in a whole text. Both ways end in MoveCursor, which clamps the cursor,
 * refreshes the label and then scrolls it and places the caret. Handlers run after the field's own
 * state is settled.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/base/immortal.h"
#include "engine/input/text_input.h"
#include "engine/object/types.h"
#include "engine/ui/sight.h"

namespace ember {
namespace {

const RegisterComponent<InputField> kRegistered("InputField");

constexpr float kCaretRoom = 3;
constexpr float kUnderline = 3;

Ref<InputField>& Focused() { return Immortal<Ref<InputField>>(); }

void HearForFocused(const InputEvent& event) {
  // Copied first, since Hear may unfocus the field and so clear the shared reference.
  if (const Ref<InputField> field = Focused()) field->Hear(event);
}

const InputListener kListener(&HearForFocused);

int Length(const std::u32string& text) { return static_cast<int>(text.size()); }

}  // namespace

Ref<InputField> FocusedField() { return Focused(); }

std::string InputField::Text() const { return Encode(text_); }

void InputField::Set(std::string_view text) {
  if (Decode(text) == text_) return;
  SetSilently(text);
  changed.Raise(PathOf(*this), Text());
}

void InputField::SetSilently(std::string_view text) {
  // The text goes first: the cursor is clamped to its new length, and moving it refreshes the
  // label.
  text_ = Decode(text);
  SetCursor(Length(text_));
}

void InputField::SetCursor(int cursor) { MoveCursor(cursor, false); }

void InputField::SelectAll() {
  selectedFrom_ = 0;
  MoveCursor(Length(text_), true);
}

void InputField::MoveCursor(int cursor, bool selecting) {
  cursor_ = std::clamp(cursor, 0, Length(text_));
  // Without selecting, both ends of the selection meet at the cursor; with it, the other end stays
  // put.
  if (!selecting) selectedFrom_ = cursor_;
  lastMove_ = Clock::RealTime();
  ShowText();
}

bool InputField::HasFocus() const { return Focused().Get() == this; }

void InputField::Focus() {
  if (const Ref<InputField> other = HasFocus() ? nullptr : Focused()) other->Unfocus();
  // Checked after the other field's `ended` handlers have run, as they may have moved the focus or
  // made this field unusable.
  if (HasFocus() || !IsUsable()) return;
  Focused() = this;
  SetCursor(Length(text_));
}

void InputField::Unfocus() {
  if (!HasFocus()) return;
  // Cleared before SetCursor, so that ShowCursor hides the caret, moves the label back to its
  // start and does not begin text input again.
  Focused() = nullptr;
  EndTextInput();
  unfinished_.clear();
  SetCursor(0);
  ended.Raise(PathOf(*this), Text());
}

void InputField::OnDisabled() {
  Control::OnDisabled();
  Unfocus();
}

void InputField::LateStep() {
  if (!HasFocus()) return;
  IsUsable() ? ShowCursor() : Unfocus();
}

void InputField::OnUse(const Gesture& gesture) {
  if (gesture.kind != GestureKind::Down || !unfinished_.empty()) return;
  // Taken before Focus, which moves the cursor to the end and may scroll the label away from under
  // the press.
  const auto point = label ? label->Area().ScreenToLocal(gesture.position) : std::nullopt;
  Focus();
  if (!point) return;
  // Finds the gap nearest to the press. With characters at 0, 10 and 20 and a press at 14, it
  // passes the middle at 5, stops at the one at 15 and gives 1.
  int cursor = 0;
  while (cursor < Length(text_) && (PlaceOf(cursor) + PlaceOf(cursor + 1)) / 2 < point->x) ++cursor;
  SetCursor(cursor);
}

void InputField::Hear(const InputEvent& event) {
  if (event.kind == EventKind::KeyDown) return HearKey(event);
  if (event.kind == EventKind::Text) {
    unfinished_.clear();
    return ReplaceSelection(event.text);
  }
  if (event.kind == EventKind::Composition) {
    // A composition takes the place of the selection as typed text would; an empty one leaves the
    // selection alone.
    if (!event.text.empty()) ReplaceSelection("");
    unfinished_ = Decode(event.text);
    unfinishedCursor_ = std::clamp(event.cursor, 0, Length(unfinished_));
    return MoveCursor(cursor_, true);
  }
  if (event.kind != EventKind::PointerDown) return;
  const Ref<Object> hit = TopHitAt(event.position);
  if (!hit || !hit->IsWithin(Owner())) Unfocus();
}

void InputField::HearKey(const InputEvent& event) {
  if (event.control) return HearShortcut(event.key);
  // Given a braced list, minmax returns copies, so both values hold while the cursor moves.
  const auto [from, to] = std::minmax({selectedFrom_, cursor_});
  const bool collapses = from != to && !event.shift;
  switch (event.key) {
    case Key::Enter: Unfocus(); return submitted.Raise(PathOf(*this));
    case Key::Escape: return Unfocus();
    case Key::Left: return MoveCursor(collapses ? from : cursor_ - 1, event.shift);
    case Key::Right: return MoveCursor(collapses ? to : cursor_ + 1, event.shift);
    case Key::Home: return MoveCursor(0, event.shift);
    case Key::End: return MoveCursor(Length(text_), event.shift);
    case Key::Backspace:
    case Key::Delete:
      // With nothing selected, the neighbouring character gets selected and then removed.
      // Backspace in "abc" at 2 selects from 2 back to 1 and erases "b". At either end of the text
      // the clamp leaves nothing to remove.
      if (from == to) MoveCursor(cursor_ + (event.key == Key::Delete ? 1 : -1), true);
      return ReplaceSelection("");
    default: return;
  }
}

void InputField::HearShortcut(Key key) {
  if (key == Key::A) return SelectAll();
  if (key == Key::V) return ReplaceSelection(ClipboardText());
  const auto [from, to] = std::minmax({selectedFrom_, cursor_});
  if ((key != Key::C && key != Key::X) || from == to || secret) return;
  SetClipboardText(Encode(text_.substr(from, to - from)));
  if (key == Key::X) ReplaceSelection("");
}

void InputField::ReplaceSelection(std::string_view typed) {
  const auto [from, to] = std::minmax({selectedFrom_, cursor_});
  std::u32string added = Decode(typed);
  // Line feeds and tabs go too, which keeps pasted text on one line.
  std::erase_if(added, [](char32_t character) { return character < U' ' || character == U'\x7f'; });
  // Selected characters make room for new ones: with a limit of 10, a text of 9 and 3 selected, 4
  // may come in. A text already over the limit gives 0.
  if (mostCharacters > 0) added.resize(std::clamp(mostCharacters - Length(text_) + to - from, 0, Length(added)));
  const std::u32string before = text_;
  text_.replace(from, to - from, added);
  SetCursor(from + Length(added));
  if (text_ != before) changed.Raise(PathOf(*this), Text());
}

void InputField::ShowText() {
  std::u32string shown = secret ? std::u32string(text_.size(), U'●') : text_;
  shown.insert(cursor_, unfinished_);
  if (label) label->SetText(Encode(shown));
  if (hint) hint->SetActive(shown.empty());
  ShowCursor();
}

// From the label's left edge, which is its pivot.
float InputField::PlaceOf(int character) const {
  // An index past the end gives the right edge of the last character, so INT_MAX asks for the
  // width of the whole text. The label must exist.
  const std::vector<PlacedCharacter>& characters = label->Shaped().characters;
  if (character < std::ssize(characters)) return characters[character].x;
  return characters.empty() ? 0 : characters.back().x + characters.back().width;
}

void InputField::ShowCursor() {
  const Ref<Rect> window = label ? ParentRect(label->Owner()) : nullptr;
  if (!window) return;
  const float x = PlaceOf(cursor_ + (unfinished_.empty() ? 0 : unfinishedCursor_));
  // Not below 0, or the bounds of the clamp below would be in the wrong order.
  const float room = std::max(window->Width() - kCaretRoom, 0.f);
  // Keeps the present scroll, but leaves no gap on the right while text is hidden on the left. The
  // clamp then brings the cursor into sight: with room for 100 and the cursor at 250, the label
  // goes to -150. Once the text has shrunk to 180 it goes to -80.
  const float shift = std::max(label->Area().AnchoredPosition().x, std::min(room - PlaceOf(INT_MAX), 0.f));
  const float left = HasFocus() ? std::clamp(shift, -x, room - x) : 0;
  label->Area().SetAnchoredPosition({left, 0});

  const float height = label->Style().LineHeight();
  if (caret) {
    caret->SetAnchoredPosition({left + x, 0});
    // Counted from the last move, so the caret stays lit while it is being moved.
    caret->Owner().SetActive(HasFocus() && std::fmod(Clock::RealTime() - lastMove_, 1) < 0.6);
  }
  if (highlight) {
    const auto [from, to] = std::minmax({selectedFrom_, cursor_ + Length(unfinished_)});
    highlight->SetSize({PlaceOf(to) - PlaceOf(from), unfinished_.empty() ? height : kUnderline});
    highlight->SetAnchoredPosition({left + PlaceOf(from), unfinished_.empty() ? 0 : -height / 2});
  }
  if (!HasFocus()) return;
  const Vec2 place = label->Owner().ToWorld({x, 0, 0});
  BeginTextInput({place - Vec2(0, height / 2), place + Vec2(kCaretRoom, height / 2)});
}

}  // namespace ember
