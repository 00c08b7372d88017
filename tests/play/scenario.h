// Plays scenarios (docs/scenarios.md) on the real game, headless and as fast as it can.
#pragma once

#include <filesystem>
#include <string_view>

namespace ember {

// Prints each line that fails with what was seen instead, and answers whether none did. The game runs in copies of
// this process, which must not have started it. Without a folder, pictures are drawn but not stored.
bool PlayScenario(std::string_view name, std::string_view text, const std::filesystem::path& pictureFolder);

}  // namespace ember
