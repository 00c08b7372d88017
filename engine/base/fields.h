// A type names its fields once:
//
//   EMBER_FIELDS(ID, Name, speed_)   // makes Fields(v), which calls v("ID", ID), v("Name", Name), v("speed", speed_)
//
// A type that has a base with fields, or a field under another name, writes the function and uses the inner form:
//
//   void Fields(auto& v) { Base::Fields(v); EMBER_VISIT(v, ID, Name); v("img_hero (1)", figure); }
//
// Whatever reads, writes, copies or prints such a type is a visitor: a function of a name and a field. This file
// also holds what visitors ask about a field's type.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/rec.h"

#define EMBER_VISIT(visitor, ...)                                                                       \
  do {                                                                                                  \
    constexpr auto kFieldNames = ::ember::FieldNames<::ember::CountFields(#__VA_ARGS__)>(#__VA_ARGS__); \
    ::ember::VisitNamed(visitor, kFieldNames.data(), __VA_ARGS__);                                      \
  } while (false)

#define EMBER_FIELDS(...) \
  void Fields(auto& fieldVisitor) { EMBER_VISIT(fieldVisitor, __VA_ARGS__); }

namespace ember {

consteval size_t CountFields(std::string_view list) { return std::count(list.begin(), list.end(), ',') + 1; }

// "a, b_" gives "a" and "b".
template <size_t count>
consteval std::array<std::string_view, count> FieldNames(std::string_view list) {
  std::array<std::string_view, count> names;
  for (std::string_view& name : names) {
    const size_t end = std::min(list.find(','), list.size());
    name = list.substr(0, end);
    name.remove_prefix(name.find_first_not_of(' '));
    if (name.ends_with('_')) name.remove_suffix(1);
    list.remove_prefix(std::min(end + 1, list.size()));
  }
  return names;
}

void VisitNamed(auto& visitor, const std::string_view* name, auto&... fields) { (visitor(*name++, fields), ...); }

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
