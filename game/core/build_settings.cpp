/*
 * Makes the one settings object on the first call, from the build's macros; members not listed
 * keep their defaults.
 */
#include "game/core/build_settings.h"

namespace ember {

BuildSettings& TheBuildSettings() {
  static BuildSettings settings{EMBERVEIL_STEAM, EMBERVEIL_GROUP, EMBERVEIL_SECOND_GROUP, EMBERVEIL_STORE_ADDRESS,
                                EMBERVEIL_UPDATE_ADDRESS};
  return settings;
}

}  // namespace ember
