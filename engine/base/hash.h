#pragma once

#include <cstdint>
#include <string_view>

namespace ember {

// FNV-1a: the same in every build, so it may be stored. Pass an earlier hash to go on from it.
constexpr uint64_t Hash(std::string_view bytes, uint64_t hash = 0xCBF29CE484222325) {
  for (const char byte : bytes) hash = (hash ^ static_cast<unsigned char>(byte)) * 0x100000001B3;
  return hash;
}

}  // namespace ember
