#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

// Where the player's data lies: EMBERVEIL_DATA, or the usual place of the platform. It may not exist yet.
std::filesystem::path DataFolder();

// None when the file cannot be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);
// Both make the folder, and throw with the system's reason. A written file is replaced whole or not at all.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
void AppendToFile(const std::filesystem::path& file, std::string_view bytes);

// All files below a folder that end so (".xml"), sorted by path; none when the folder is missing.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view extension);

}  // namespace ember
