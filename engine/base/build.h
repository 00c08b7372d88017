// What the build tells the program about itself.
#pragma once

#include <filesystem>
#include <string>

namespace ember {

std::string VersionText();
// The texts that people write: screens, tables, drawings, tunes.
std::filesystem::path ContentFolder();
// What the makers made of them: texture pages and sound files.
std::filesystem::path MadeFolder();

}  // namespace ember
