// The lower-case elements of templates. Each makes one object; the function registered for it attaches the components:
//
//   const RegisterElement kLamp("lamp", [](Element& element) {
//     Lamp& lamp = element.Owner().Attach<Lamp>();
//     element.Read("glow", lamp.glow);
//   });
//
// It runs for every instance, before the element's capitalised components and children exist and before any callback,
// so it uses Attach, never Add. Attributes that it does not read are set, when the whole tree stands, on the first
// field of that name among the components that it attached to the object; those that nobody knows are errors.
// The root of a <screen> is the element "screen".
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/base/value_text.h"
#include "engine/object/object.h"

namespace ember {

class Element {
 public:
  // Has its name, tag, layer, active flag, placement and parent already.
  virtual Object& Owner() const = 0;
  // "row" for <row>.
  virtual std::string_view Kind() const = 0;
  // What stands between its tags, without the blanks around it.
  virtual std::string_view Text() const = 0;
  virtual bool Has(std::string_view attribute) const = 0;

  // Calls `take` with the attribute's value if there is one, and answers whether that went well. What `take` throws is
  // reported with the attribute's file and line.
  virtual bool With(std::string_view attribute, const std::function<void(std::string_view value)>& take) = 0;
  // Leaves the value as it is when the attribute is missing or does not fit.
  template <class T>
  bool Read(std::string_view attribute, T& value) {
    return With(attribute, [&](std::string_view text) {
      T read = value;
      ParseValue(text, read);
      value = std::move(read);
    });
  }
  template <class T>
  T Value(std::string_view attribute, T otherwise = {}) {
    Read(attribute, otherwise);
    return otherwise;
  }

  // For an element that makes inner objects of its own: its children go below this one.
  virtual void PutChildrenInto(Object& inner) = 0;
  // Runs when the whole tree stands with all its values, still before any callback. `find` resolves a reference as for
  // a component's field, or throws.
  virtual void WhenBuilt(std::function<void(const ObjectFinder& find)> finish) = 0;

 protected:
  ~Element() = default;
};

struct RegisterElement {
  RegisterElement(std::string_view kind, std::function<void(Element&)> build);
};

}  // namespace ember
