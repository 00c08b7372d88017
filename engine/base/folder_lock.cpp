/*
 * Takes a flock on a folder's own descriptor and lets go by closing it.
 */
#include "engine/base/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace ember {
namespace {

// Indexed by FolderLock::Way, so the order must match. LOCK_NB fails at once instead of waiting.
constexpr int kOperations[] = {LOCK_SH, LOCK_EX, LOCK_EX | LOCK_NB};

}  // namespace

FolderLock::FolderLock(const std::filesystem::path& folder, Way way)
    : descriptor_(open(folder.c_str(), O_RDONLY | O_CLOEXEC)),
      held_(flock(descriptor_, kOperations[static_cast<int>(way)]) == 0) {}

FolderLock::~FolderLock() { close(descriptor_); }

}  // namespace ember
