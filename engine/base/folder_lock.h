// A lock on a folder, which the system frees with the process. Those who share it keep out whoever wants it alone.
#pragma once

#include <filesystem>

namespace ember {

class FolderLock {
 public:
  enum class Way { Share, WaitAlone, TryAlone };

  FolderLock(const std::filesystem::path& folder, Way way);
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;
  ~FolderLock();

  // False when the folder cannot be opened, or not be had alone.
  bool IsHeld() const { return held_; }

 private:
  int descriptor_;
  bool held_;
};

}  // namespace ember
