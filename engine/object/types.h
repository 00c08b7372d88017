// Components by name, for templates. A type registers itself in its own source file:
//
//   const RegisterComponent<Lantern> kRegistered("Lantern");
//
// Its fields are then set from texts (engine/base/value_text.h). A list is written with blanks between its entries,
// or with ";" where the entries hold blanks; a reference names an object of the same template. A field of a type that
// has no text form is still copied.
#pragma once

#include <string_view>

#include "engine/base/failure.h"
#include "engine/base/text.h"
#include "engine/base/value_text.h"
#include "engine/object/object.h"

namespace ember {

// Null for an unknown name.
const ComponentType* FindComponentType(std::string_view name);
void NameComponentType(ComponentType& type, std::string_view name);

template <class T>
void SetFromText(T& value, std::string_view text, const ObjectFinder& find) {
  if constexpr (requires { ParseValue(text, value); }) {
    ParseValue(text, value);
  } else if constexpr (std::is_same_v<T, Ref<Object>>) {
    value = find(text);
  } else if constexpr (kIsKindOf<T, Ref>) {
    value = find(text)->Get<typename T::Target>();
    if (!value) Fail("\"{}\" lacks the component that this value needs", text);
  } else if constexpr (IsOptional<T>) {
    SetFromText(value.emplace(), text, find);
  } else if constexpr (IsList<T>) {
    value.clear();
    for (const std::string& entry : Contains(text, ";") ? Split(text, ';') : Words(text)) {
      if (!Trim(entry).empty()) SetFromText(value.emplace_back(), Trim(entry), find);
    }
  } else {
    Fail("this value cannot be set by a template");
  }
}

template <class T>
struct RegisterComponent {
  explicit RegisterComponent(std::string_view name) {
    NameComponentType(TypeOf<T>(), name);
    TypeOf<T>().setField = &SetField;
  }

 private:
  static bool SetField(Component& component, std::string_view field, std::string_view text, const ObjectFinder& find) {
    bool found = false;
    if constexpr (HasFields<T>) {
      VisitFields(static_cast<T&>(component), [&](std::string_view name, auto& value) {
        if (name != field) return;
        SetFromText(value, text, find);
        found = true;
      });
    }
    return found;
  }
};

}  // namespace ember
