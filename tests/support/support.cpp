/*
 * Steps the engine frame by frame, keeps test folders, and runs code in a forked child. RunSeconds
 * and RunUntil turn seconds into a number of frames and go through RunFrames, so they wait for
 * frames and not for the wall clock.
 */
#include "tests/support/support.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/base/build.h"
#include "engine/base/failure.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/time/frame.h"

namespace ember {

void RunFrames(int count) {
  for (int i = 0; i < count; ++i) RunFrame(kFrameSeconds);
}

void RunSeconds(float seconds) { RunFrames(Round(seconds / kFrameSeconds)); }

bool RunUntil(const std::function<bool()>& condition, float mostSeconds) {
  // The condition is asked before the first frame and again after the last: 10 seconds give at
  // most 600 frames, and 0 seconds ask once and run none.
  for (int left = Round(mostSeconds / kFrameSeconds); !condition(); --left) {
    if (left == 0) return false;
    RunFrames();
  }
  return true;
}

std::filesystem::path TestData() { return ContentFolder().parent_path() / "tests/data"; }

std::filesystem::path MakeScratchFolder() {
  std::string name = std::filesystem::temp_directory_path() / "emberveil-XXXXXX";
  if (!mkdtemp(name.data())) Fail("cannot make {}", name);
  return name;
}

bool IsLongRun() { return std::getenv("EMBERVEIL_LONG") != nullptr; }

bool RunInOwnProcess(const std::function<void()>& life) {
  // Output still in the buffers would be copied by the fork and written twice.
  std::fflush(nullptr);
  const pid_t child = fork();
  if (child == 0) {
    // The child inherits the test's earlier failures, so one from before the fork also counts.
    const bool well = Guarded("own process", life) && !testing::Test::HasFailure();
    std::fflush(nullptr);
    // Skips the exit handlers and static destructors copied from the parent, hence the flush by
    // hand.
    _exit(well ? 0 : 1);
  }
  int status = 1;
  return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

bool LogCatcher::Has(std::string_view part) const {
  return std::ranges::any_of(all_, [&](const std::string& text) { return Contains(text, part); });
}

}  // namespace ember

// The OpenGL driver leaks a little, from code that is unloaded before the report.
// The font library loses 288 bytes when it loads its settings.
extern "C" const char* __lsan_default_suppressions() { return "leak:<unknown module>\nleak:libfontconfig"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
