// What whoever builds the game may choose (cmake/settings.cmake). An empty text switches its feature off.
#pragma once

#include <string>

namespace ember {

struct BuildSettings {
  bool isSteam = false;
  std::string groupNumber;  // of the players' chat groups
  std::string secondGroupNumber;
  std::string storeAddress;   // where the rating prompt leads
  std::string updateAddress;  // from which update files are downloaded
};

// Tests may change them.
BuildSettings& TheBuildSettings();

}  // namespace ember
