/*
 * Plays the scenario files named on the command line and exits with 0 if all passed, 1 if some
 * failed and 2 if the arguments make no sense.
 */
#include <fmt/core.h>

#include <span>
#include <string_view>

#include "engine/base/files.h"
#include "tests/play/scenario.h"

int main(int count, char** arguments) {
  std::span<char*> files = std::span(arguments, count).subspan(1);
  std::filesystem::path pictures;
  if (files.size() >= 2 && std::string_view(files[0]) == "--pictures") {
    pictures = files[1];
    files = files.subspan(2);
  }
  if (files.empty() || files[0][0] == '-') {
    fmt::print(stderr, "usage: tests/play/run [--pictures FOLDER] FILE...\n");
    return 2;
  }
  size_t failed = 0;
  for (const char* file : files) {
    const std::optional<std::string> text = ember::ReadFile(file);
    if (!text) fmt::print("{}: cannot be read\n", file);
    // An unreadable file counts as failed, and the rest are still played.
    if (!text || !ember::PlayScenario(file, *text, pictures)) ++failed;
  }
  fmt::print("{} passed, {} failed\n", files.size() - failed, failed);
  return failed > 0;
}
