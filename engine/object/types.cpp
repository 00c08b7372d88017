/*
 * Maps component names to types: NameComponentType fills the map as types register, and
 * FindComponentType looks names up.
 */
#include "engine/object/types.h"

#include <map>

#include "engine/base/immortal.h"

namespace ember {
namespace {

struct NamedTypes : std::map<std::string, const ComponentType*, std::less<>> {};

}  // namespace

size_t NextTypeNumber() {
  static size_t count = 0;
  // Numbers run from 0 in the order of the calls.
  return count++;
}

const ComponentType* FindComponentType(std::string_view name) {
  const auto& types = Immortal<NamedTypes>();
  const auto found = types.find(name);
  return found == types.end() ? nullptr : found->second;
}

void NameComponentType(ComponentType& type, std::string_view name) {
  type.name = name;
  // The map keeps the first type of a name; a second one ends in Fail.
  if (!Immortal<NamedTypes>().emplace(name, &type).second) Fail("two components are named {}", name);
}

}  // namespace ember
