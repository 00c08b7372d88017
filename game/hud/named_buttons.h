// A button that only calls an operation of a widget needs no field: it bears the operation's name in the template.
#pragma once

#include <string_view>

#include "game/framework/ui_tools.h"

namespace ember {

// `widget` must live as long as the button.
template <class Widget, class Base>
void OnPress(Ref<Button> button, Widget& widget, void (Base::*operation)()) {
  UIToolsHelper::SetListener(button, [&widget, operation] { (widget.*operation)(); });
}

inline Ref<Button> ButtonBelow(const Object& root, std::string_view name) {
  return root.FindBelow(name)->Get<Button>();
}

// The button of this name below the widget.
template <class Widget, class Base>
void OnPress(std::string_view name, Widget& widget, void (Base::*operation)()) {
  OnPress(ButtonBelow(widget.Owner(), name), widget, operation);
}

}  // namespace ember
