/*
 * Passes on macros that the build must define, or this does not compile.
 */
#include "engine/base/build.h"

namespace ember {

std::string VersionText() { return EMBERVEIL_VERSION; }
std::filesystem::path ContentFolder() { return EMBERVEIL_CONTENT; }
std::filesystem::path MadeFolder() { return EMBERVEIL_MADE; }

}  // namespace ember
