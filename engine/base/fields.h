// A type names its fields once:
//
//   template <class V> void Fields(V& v) { v("ID", ID); v("Name", Name); }
//
// Whatever reads, writes, copies or prints such a type is a visitor: a function of a name and a field. This file
// holds what visitors ask about a field's type.
#pragma once

#include <optional>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/rec.h"

namespace ember {

struct IgnoreFields {
  void operator()(std::string_view, auto&) const {}
};

template <class T>
concept HasFields = requires(T& value, IgnoreFields& visitor) { value.Fields(visitor); };

template <class T, template <class...> class Template>
inline constexpr bool kIsKindOf = false;
template <class... Args, template <class...> class Template>
inline constexpr bool kIsKindOf<Template<Args...>, Template> = true;

template <class T>
concept IsList = kIsKindOf<T, std::vector>;
template <class T>
concept IsOptional = kIsKindOf<T, std::optional>;
template <class T>
concept IsRec = kIsKindOf<T, Rec>;

template <HasFields T, class Visitor>
void VisitFields(T& value, Visitor visitor) {
  value.Fields(visitor);
}

// For visitors that only read: the one list serves both, so it cannot be const.
template <HasFields T, class Visitor>
void ReadFields(const T& value, Visitor visitor) {
  const_cast<T&>(value).Fields(visitor);
}

}  // namespace ember
