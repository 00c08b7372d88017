/*
 * Reads, writes and lists files, and settles where the player's data goes. Both ways of writing
 * pass through one helper that makes the parent folder and throws on failure, while a file or
 * folder that cannot be opened gives an empty result. A full write goes to a file beside the
 * target first and is then renamed onto it, which is what makes the replacement whole.
 */
#include "engine/base/files.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "engine/base/failure.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

// A variable that is set but empty counts as unset, so the next choice applies.
std::optional<fs::path> PathSetting(const char* name) {
  const char* value = std::getenv(name);
  return value && *value ? std::optional<fs::path>(value) : std::nullopt;
}

void Put(const fs::path& file, const char* mode, std::string_view bytes) {
  // Not looked at, because a folder that could not be made lets fopen fail next.
  std::error_code toldByOpening;
  fs::create_directories(file.parent_path(), toldByOpening);
  std::FILE* stream = std::fopen(file.c_str(), mode);
  // Without bytes fwrite returns 0, which would look like a failure.
  const bool written = stream && (bytes.empty() || std::fwrite(bytes.data(), bytes.size(), 1, stream) == 1);
  // Buffered bytes may go out only here, so a full disk can show up as late as this.
  const bool closed = stream && std::fclose(stream) == 0;
  if (!written || !closed) Fail("无法写入 {}：{}", file.string(), std::strerror(errno));
}

}  // namespace

fs::path DataFolder() {
  if (const auto chosen = PathSetting("EMBERVEIL_DATA")) return *chosen;
  return PathSetting("XDG_DATA_HOME").value_or(PathSetting("HOME").value_or(".") / ".local/share") / "emberveil";
}

std::optional<std::string> ReadFile(const fs::path& file) {
  std::error_code error;
  const auto size = fs::file_size(file, error);
  std::FILE* stream = error ? nullptr : std::fopen(file.c_str(), "rb");
  if (!stream) return std::nullopt;
  std::string bytes(size, '\0');
  const bool whole = std::fread(bytes.data(), 1, size, stream) == size;
  std::fclose(stream);
  return whole ? std::optional(std::move(bytes)) : std::nullopt;
}

void WriteFile(const fs::path& file, std::string_view bytes) {
  // The thread's number keeps two threads that write the same file out of each other's unfinished
  // one.
  const fs::path unfinished = fmt::format("{}.{}.part", file.string(), gettid());
  const AtExit tidy([&] {
    std::error_code ignored;
    fs::remove(unfinished, ignored);
  });
  Put(unfinished, "wb", bytes);
  fs::rename(unfinished, file);
}

void AppendToFile(const fs::path& file, std::string_view bytes) { Put(file, "ab", bytes); }

std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view extension) {
  std::vector<fs::path> files;
  std::error_code missing;
  for (const auto& entry : fs::recursive_directory_iterator(folder, missing)) {
    if (entry.is_regular_file() && entry.path().extension() == extension) files.push_back(entry.path());
  }
  std::ranges::sort(files);
  return files;
}

}  // namespace ember
