// What whoever builds the game may choose (cmake/settings.cmake). An empty text switches its feature off.
#pragma once

#include <string>

namespace ember {

struct BuildSettings {
  bool isSteam = false;     // the desktop store's build, with tables of its own
  std::string groupNumber;  // of the players' chat groups
  std::string secondGroupNumber;
  std::string storeAddress;        // where the rating prompt leads
  std::string updateAddress;       // from which update files are downloaded
  bool isChannelSdkLogin = false;  // login goes through a mobile channel
  bool channelHasExitDialog = false;
  bool isStoreBuild = true;  // the lobby may ask for a rating
  bool isNewGuide = true;    // the tutorial is on; tests start without it
};

// Tests may change them.
BuildSettings& TheBuildSettings();

inline bool IsSteam() { return TheBuildSettings().isSteam; }

}  // namespace ember
