// A panel view names the widgets that code uses, by their keys in the template:
//
//   struct MailRow {
//     Ref<Button> mailbtn;
//     EMBER_FIELDS(mailbtn)
//   };
//   const auto row = BindKeys<MailRow>(*copy);
//
// A field is a Ref to an object or a component, or another such struct for a holder under that key. The key "." is the
// holder itself. What the template lacks stays none and is logged, which is how the tests find it.
#pragma once

#include <string_view>

#include "engine/base/fields.h"
#include "engine/object/key_list.h"

namespace ember {

// The widgets of a holder, by key.
using SerializableKeyObject = KeyList;

// None for a missing key, and for an object that is no holder.
Ref<Object> ObjectOfKey(Object& holder, std::string_view key);
void ReportMissingKey(const Object& holder, std::string_view key);

template <HasFields Panel>
Panel BindKeys(Object& holder) {
  Panel panel;
  VisitFields(panel, [&]<class Field>(std::string_view key, Field& field) {
    const Ref<Object> object = ObjectOfKey(holder, key);
    if (!object) return ReportMissingKey(holder, key);
    if constexpr (HasFields<Field>) {
      field = BindKeys<Field>(*object);
    } else if constexpr (std::is_same_v<Field, Ref<Object>>) {
      field = object;
    } else if (!(field = object->Get<typename Field::Target>())) {
      ReportMissingKey(holder, key);
    }
  });
  return panel;
}

}  // namespace ember
