/*
 * Runs the one RunBench linked into the program, on a clock driven by hand and with a scratch data
 * folder that is removed afterwards; the exit code is 0 only if nothing failed.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "engine/base/failure.h"
#include "engine/time/clock.h"
#include "tests/bench/bench.h"
#include "tests/support/support.h"

int main(int count, char** arguments) {
  using namespace ember;
  // Takes the library's own flags out of `arguments` and lowers `count`, so RunBench gets only the
  // rest.
  benchmark::Initialize(&count, arguments);
  const std::filesystem::path data = MakeScratchFolder();
  setenv("EMBERVEIL_DATA", data.c_str(), true);
  Clock::DriveByHand(kTestCalendar);
  const bool wentWell = Guarded("benchmark", [&] { RunBench({arguments + 1, arguments + count}); });
  std::filesystem::remove_all(data);
  return wentWell ? 0 : 1;
}
